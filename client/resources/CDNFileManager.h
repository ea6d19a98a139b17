// Pictures that the hall shows from web servers, kept as files so that each is downloaded once. A file is named after
// the last part of its address, so two addresses that end alike share one. There is a cache for the activities' banners
// and one for the popups after login.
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

    // Made when it is first asked for.
    const std::string& CDNFolder();
    // Empty for an address that isn't of the web, or names no file.
    std::string CDNFile(std::string_view url);

    // Fetches the picture unless it is there, and saves it from the next ClearCache.
    void DownLoadFile(const std::string& url);
    // Deletes all that nobody has asked to download since the last time.
    void ClearCache();
    // Only from the cache. The callback gets none when the picture isn't there, or is broken.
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
