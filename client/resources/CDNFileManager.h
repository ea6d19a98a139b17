// Caches for images that the hall shows from web servers. Each image is downloaded once, and saved in a file that is
// named after the last part of its address. So two addresses with the same last part share a file. One cache is for the
// activities' banners, the other for the popups after login.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <string_view>

#include "base/Singleton.h"
#include "client/resources/Asset.h"

namespace hc {

class CDNFileManager {
public:
    using OnTexture = std::function<void(Loaded<Texture>)>;

    // Returns the cache's folder, and creates it on the first call.
    const std::string& CDNFolder();
    // Returns the path of the image's file in the cache, or "" if `url` isn't an http or https address or names no
    // file.
    std::string CDNFile(std::string_view url);

    // Downloads the image unless the cache has it. In both cases, the next ClearCache() keeps the image.
    void DownLoadFile(const std::string& url);
    // Deletes all images for which DownLoadFile() hasn't been called since the last ClearCache().
    void ClearCache();
    // Loads the image from the cache, without downloading it. The callback gets nullptr if the image is missing or
    // damaged. A damaged file is deleted, so that the next DownLoadFile() downloads it again.
    void LoadTexture(const std::string& url, OnTexture callBack);

protected:
    CDNFileManager(const char* name, const char* folder) : m_name(name), m_folder(folder) {}
    ~CDNFileManager() = default;

private:
    const char* m_name;
    const char* m_folder;
    std::string cdnFolder;
    std::set<std::string> filesSet;
};

class CDNActiveFileManager : public CDNFileManager, public Singleton<CDNActiveFileManager> {
public:
    CDNActiveFileManager() : CDNFileManager("CDNActiveFileManager", "CDN/Active") {}
};

class CDNPushPopFileManager : public CDNFileManager, public Singleton<CDNPushPopFileManager> {
public:
    CDNPushPopFileManager() : CDNFileManager("CDNPushPopFileManager", "CDN/PushPop") {}
};

}  // namespace hc
