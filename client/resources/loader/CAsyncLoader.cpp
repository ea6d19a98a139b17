/*
 * Loads bundles and plain files in the background and answers the requests that wait for them.
 * Request() answers at once if the bundle is in CResource; otherwise the request joins the list
 * for its path, and the first one also queues a load. OnUpdate() must be called regularly, because
 * it alone takes loads from the queue and starts Download(), which ends by passing the result to
 * Answer().
 */
#include "client/resources/loader/CAsyncLoader.h"

#include "base/Debug.h"
#include "base/Text.h"
#include "client/resources/FileRequest.h"
#include "client/resources/bundles/AssetBundle.h"
#include "client/resources/loader/CCommonPath.h"
#include "client/resources/loader/CResource.h"
#include "client/resources/loader/CloaderManager.h"

namespace Loader {

void CAsyncLoadRequest::OnLoadFinish(CAssetCache* entry, const Asset& bytes) const {
    // After a failed load, `bytes` is empty and `entry` is null, so the callback still runs, with
    // an empty asset or list.
    const bool wantsBytes = resTag == ResourceTag::etBytesFile && bytes;
    if (Callback) Callback(wantsBytes ? bytes : entry ? entry->MainAsset() : Asset());
    if (!CallbackAll) return;
    std::vector<Asset> all = entry ? entry->AllAssets() : std::vector<Asset>();
    std::erase_if(all, [&](const Asset& asset) { return !asset.Is(kind); });
    CallbackAll(wantsBytes ? std::vector{bytes} : all);
}

bool CAsyncLoader::LoadAsset(AssetKind kind, std::string_view resPath, ResourceTag tag, HandleOnAsyncResLoad callback) {
    return Request(resPath, {std::move(callback), {}, kind, tag});
}

bool CAsyncLoader::LoadLoadAllAssets(AssetKind kind, std::string_view resPath, ResourceTag tag,
                                     HandleOnAsyncResLoadAll callback) {
    return Request(resPath, {{}, std::move(callback), kind, tag});
}

bool CAsyncLoader::Request(std::string_view resPath, CAsyncLoadRequest request) {
    if (resPath.empty()) return false;
    if (CAssetCache* const entry = CResource::Instance().GetAssetCache(resPath)) {
        request.OnLoadFinish(entry, {});
    } else {
        CheckSameRequestList(resPath, std::move(request));
    }
    return true;
}

void CAsyncLoader::CheckSameRequestList(std::string_view resPath, CAsyncLoadRequest request) {
    std::vector<CAsyncLoadRequest>& waiting = m_RequestList[ToLower(resPath)];
    // Only the first request for a path queues a load. If "Prefab/Tip" and then "prefab/tip" are
    // requested before the answer, one load serves both, with the first request's spelling and
    // tag.
    if (waiting.empty()) {
        m_LoadQueue.push_back({std::string(resPath), request.resTag});
        ++m_TaskCount;
    }
    waiting.push_back(std::move(request));
}

void CAsyncLoader::OnUpdate() {
    if (!m_LoadQueue.empty() && m_Working < m_MaxConcurrent) {
        AsyncLoadResInfo info = std::move(m_LoadQueue.front());
        m_LoadQueue.pop_front();
        CloaderManager::Instance().StartRoutine(Download(std::move(info)));
    }
    CResource::Instance().ChceckClearAb();
}

Routine CAsyncLoader::Download(AsyncLoadResInfo info) {
    ++m_Working;
    co_await NextFrame();
    FileRequest download(CCommonPath::GetResFullPathUrl(info.ResPath));
    co_await download.Send();
    // Counted before the callbacks run, so during them IsIdle() already regards this load as
    // finished, while working() still includes it.
    ++m_FinishCount;
    if (!download.error.empty()) {
        Debug::LogErrorFormat("WWW download:{0}  path :  {1}", download.error, download.url);
        Answer(info.ResPath, nullptr, {});
    } else {
        // With etBytesFile no bundle is created, and the content is only passed on as a text.
        // AddToCache() must run before the next line, which moves the bytes out of `download`.
        CAssetCache* const entry = info.Tag == ResourceTag::etBytesFile ? nullptr : AddToCache(info, download);
        Answer(info.ResPath, entry, ResourceFile(info.ResPath).AsText(std::move(download.bytes)));
    }
    --m_Working;
}

CAssetCache* CAsyncLoader::AddToCache(const AsyncLoadResInfo& info, const FileRequest& download) {
    CResource& cache = CResource::Instance();
    // The bundle may have been loaded synchronously in the meantime.
    if (CAssetCache* const known = cache.GetAssetCache(info.ResPath)) {
        Debug::LogErrorFormat("重复加载 缓冲中已经包含资源: {0}", info.ResPath);
        return known;
    }
    auto bundle = AssetBundle::LoadFromMemory(download.bytes, download.url);
    if (!bundle) {
        Debug::LogErrorFormat("加载资源失败: {0}", info.ResPath);
        return nullptr;
    }
    // Dependencies are held only once the bundle has proved readable, so a failed load leaves no
    // references behind without an entry to release them.
    std::vector<std::string> dependencies = cache.HoldDependencies(info.ResPath, info.Tag);
    CAssetCache& entry = cache.Add(info.ResPath, std::move(bundle), info.Tag, false);
    entry.dependencies = std::move(dependencies);
    return &entry;
}

// Runs the callbacks of all requests for a path. The path's key stays in m_RequestList until the last callback has run,
// so that no callback can unload the bundle before the others have run. If a callback requests the same path again
// after a failure, a new load starts.
void CAsyncLoader::Answer(const std::string& resPath, CAssetCache* entry, const Asset& bytes) {
    const std::string key = ToLower(resPath);
    // The list is taken out before the loop, so a callback that requests the same path again adds
    // to a new list and doesn't disturb this one. If ClearEmpty() has dropped the requests, the
    // list is empty and no callback runs.
    for (const CAsyncLoadRequest& request : std::exchange(m_RequestList[key], {})) {
        // A standard exception from one callback is logged here, so that the others still run and
        // Download() reaches the line that lowers m_Working.
        try {
            request.OnLoadFinish(entry, bytes);
        } catch (const std::exception& exception) {
            Debug::LogErrorFormat("CAsyncLoader exception msg:{0}\nstack trace:{1}", exception.what(), resPath);
        }
    }
    if (m_RequestList[key].empty()) m_RequestList.erase(key);
}

void CAsyncLoader::ClearEmpty() {
    m_RequestList.clear();
    m_LoadQueue.clear();
}

void CAsyncLoader::SetConcurrent(int limit) {
    // A limit outside 1 to 10 is replaced by 3, not moved to the nearest bound: 10 stays 10, but
    // 11 and 0 both give 3.
    m_MaxConcurrent = limit >= 1 && limit <= 10 ? limit : 3;
}

bool CAsyncLoader::CheckLoadRequestListIsExists(std::string_view resPath) const {
    return m_RequestList.contains(ToLower(resPath));
}

}  // namespace Loader
