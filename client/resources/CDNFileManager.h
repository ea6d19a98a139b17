// Caches for pictures that the hall shows from web servers. Each picture is downloaded once, and saved in a file that
// is named after the last part of its address. So two addresses with the same last part share a file. One cache is for
// the activities' banners, the other for the popups after login.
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
    // Returns the picture's file, or "" if `url` isn't an http or https address or names no file.
    std::string CDNFile(std::string_view url);

    // Downloads the picture unless the cache has it. In both cases, the next ClearCache() keeps it.
    void DownLoadFile(const std::string& url);
    // Deletes all pictures for which DownLoadFile() hasn't been called since the last ClearCache().
    void ClearCache();
    // Loads the picture from the cache only. The callback gets nullptr if the picture isn't there or is damaged.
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
