// Loads bundles without holding up a frame: paths wait in a queue, one load starts each frame, five run at most, and
// all requests for one path share a load. Every request is answered once, with nothing when the load has failed.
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

// Has one of the two callbacks. With the tag etBytesFile its asset is a text: the bytes of the file.
struct CAsyncLoadRequest {
    HandleOnAsyncResLoad Callback;
    HandleOnAsyncResLoadAll CallbackAll;
    AssetKind kind = AssetKind::Any;
    ResourceTag resTag = ResourceTag::etDefault;

    void OnLoadFinish(CAssetCache* entry, const Asset& bytes) const;
};

struct AsyncLoadResInfo {
    std::string ResPath;
    ResourceTag Tag;  // that of the first request
};

class CAsyncLoader {
public:
    // False for an empty path. A bundle that is loaded already answers before these return.
    bool LoadAsset(AssetKind kind, std::string_view resPath, ResourceTag tag, HandleOnAsyncResLoad callback);
    bool LoadLoadAllAssets(AssetKind kind, std::string_view resPath, ResourceTag tag, HandleOnAsyncResLoadAll callback);

    void OnUpdate();
    // Forgets all that waits; what runs goes on.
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

    std::map<std::string, std::vector<CAsyncLoadRequest>> m_RequestList;  // by path in lower case, as the cache
    std::deque<AsyncLoadResInfo> m_LoadQueue;
    int m_Working = 0;
    int m_MaxConcurrent = 5;
    uint32_t m_TaskCount = 0;
    uint32_t m_FinishCount = 0;
};

}  // namespace Loader
