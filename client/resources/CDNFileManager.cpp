/*
 * Keeps pictures from web servers in a folder on the device. DownLoadFile() and LoadTexture() both
 * turn the address into a path with CDNFile(), so they meet at the same file without any other
 * record. The transfer and the decoding run as coroutines of the Scheduler, after the call has
 * returned. filesSet collects the paths requested since the last ClearCache(), which spares those
 * files and then starts a new round.
 */
#include "client/resources/CDNFileManager.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "base/Text.h"
#include "client/common/Scheduler.h"
#include "client/net/HttpHelper.h"
#include "client/resources/FileRequest.h"
#include "client/resources/format/ResourceFile.h"
#include "client/resources/loader/CCommonPath.h"

namespace hc {

namespace fs = std::filesystem;

namespace {

// The strings are passed by value because the coroutine still needs them when the caller's own
// strings are gone.
Routine DownLoad(const char* who, std::string url, std::string file) {
    HttpHelper http;
    const auto answer = http.GetResponseBufferAsync(url);
    while (!answer->IsCompleted) co_await NextFrame();
    try {
        if (!answer->Error.empty()) throw Error(answer->Error);
        // A failed download skips this, so no file appears and a later DownLoadFile() tries again.
        ReplaceFile(file, answer->Buffer);
    } catch (const Error& error) {
        Debug::LogErrorFormat("{0} : {1} => {2}", who, url, error.what());
    }
}

Routine LoadFile(std::string file, CDNFileManager::OnTexture callBack) {
    FileRequest request("file:///" + file);
    co_await request.Send();
    // Must be noted before ReadTexture(), which sets `error` as well if the decoding fails.
    const bool isRead = request.error.empty();
    const Loaded<Texture> texture = request.ReadTexture();
    if (!texture) Debug::LogErrorFormat("{0}: {1}", file, request.error);
    // The file may be the login page of a Wi-Fi. Without it, DownLoadFile() downloads the picture again.
    if (std::error_code ignored; isRead && !texture) fs::remove(file, ignored);
    if (callBack) callBack(texture);
}

}  // namespace

const std::string& CDNFileManager::CDNFolder() {
    if (cdnFolder.empty()) {
        cdnFolder = ResPath::PersistentDataPath() + m_folder;
        std::error_code ignored;
        fs::create_directories(cdnFolder, ignored);
    }
    return cdnFolder;
}

// The address comes from a server. The file must be in the cache's folder, whatever the address contains.
std::string CDNFileManager::CDNFile(std::string_view url) {
    // Without "://" the whole text counts as the scheme, so "a.png" is refused.
    const std::string scheme = ToLower(url.substr(0, url.find("://")));
    if (scheme != "http" && scheme != "https") return {};
    const std::string_view name = FileNameOf(url.substr(0, url.find_first_of("?#")));
    // "." and ".." are folders, and the system would end the path at a zero byte.
    if (name.empty() || name == "." || name == ".." || name.find('\0') != name.npos) return {};
    return Format("{0}/{1}", CDNFolder(), name);
}

void CDNFileManager::DownLoadFile(const std::string& url) {
    const std::string file = CDNFile(url);
    if (file.empty()) {
        if (!url.empty()) Debug::LogErrorFormat("{0} : {1} => This is no address of a picture.", m_name, url);
        return;
    }
    filesSet.insert(file);
    if (!Loader::CCommonPath::Exists(file)) Scheduler::Instance().StartRoutine(DownLoad(m_name, url, file));
}

void CDNFileManager::ClearCache() {
    std::error_code ignored;
    // The folder is listed completely before the first deletion, because deleting during the
    // iteration could disturb it. If it can't be read, the list is empty.
    for (const fs::path& file : std::vector<fs::path>(fs::directory_iterator(CDNFolder(), ignored), {})) {
        if (!filesSet.contains(file.string())) fs::remove(file, ignored);
    }
    filesSet.clear();
}

void CDNFileManager::LoadTexture(const std::string& url, OnTexture callBack) {
    if (const std::string file = CDNFile(url); Loader::CCommonPath::Exists(file)) {
        Scheduler::Instance().StartRoutine(LoadFile(file, std::move(callBack)));
        return;
    }
    Debug::LogWarningFormat("Not File, CDN url : {0}", url);
    if (callBack) callBack(nullptr);
}

}  // namespace hc
