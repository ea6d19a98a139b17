// Loads bundles without blocking a frame. Paths wait in a queue. One load starts in each frame, at most five run at
// once, and all requests for the same path share one load. Each request's callback runs once, with an empty result if
// the load has failed.
#pragma once

#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Routine.h"
#include "client/resources/loader/CAssetCache.h"

namespace hc {
struct FileRequest;
}

namespace Loader {

using HandleOnAsyncResLoad = std::function<void(const Asset&)>;
using HandleOnAsyncResLoadAll = std::function<void(const std::vector<Asset>&)>;

// A request has one of the two callbacks. With the tag etBytesFile, the callback gets the file's bytes as a TextAsset.
struct CAsyncLoadRequest {
    HandleOnAsyncResLoad Callback;
    HandleOnAsyncResLoadAll CallbackAll;
    AssetKind kind = AssetKind::Any;
    ResourceTag resTag = ResourceTag::etDefault;

    void OnLoadFinish(CAssetCache* entry, const Asset& bytes) const;
};

struct AsyncLoadResInfo {
    std::string ResPath;
    ResourceTag Tag;  // tag of the first request for this path
};

class CAsyncLoader {
public:
    // These return false for an empty path. If the bundle is loaded already, the callback runs before they return.
    bool LoadAsset(AssetKind kind, std::string_view resPath, ResourceTag tag, HandleOnAsyncResLoad callback);
    bool LoadLoadAllAssets(AssetKind kind, std::string_view resPath, ResourceTag tag, HandleOnAsyncResLoadAll callback);

    void OnUpdate();
    // Drops all requests, whose callbacks then never run. Loads that have already started continue.
    void ClearEmpty();
    void OnClose() { ClearEmpty(); }

    void SetConcurrent(int limit);
    int working() const { return m_Working; }
    bool IsIdle() const { return m_TaskCount == m_FinishCount; }
    bool CheckLoadRequestListIsExists(std::string_view resPath) const;

private:
    bool Request(std::string_view resPath, CAsyncLoadRequest request);
    void CheckSameRequestList(std::string_view resPath, CAsyncLoadRequest request);
    Routine Download(AsyncLoadResInfo info);
    static CAssetCache* AddToCache(const AsyncLoadResInfo& info, const FileRequest& download);
    void Answer(const std::string& resPath, CAssetCache* entry, const Asset& bytes);

    std::map<std::string, std::vector<CAsyncLoadRequest>> m_RequestList;  // by path in lower case, as in CResource
    std::deque<AsyncLoadResInfo> m_LoadQueue;
    int m_Working = 0;
    int m_MaxConcurrent = 5;
    uint32_t m_TaskCount = 0;
    uint32_t m_FinishCount = 0;
};

}  // namespace Loader
