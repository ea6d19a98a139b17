// The bundles that are loaded, by resource path in any case. Every look-up counts as a use (CAssetCache.h). Unloading
// only ends what nobody holds, and an entry that ends gives back the bundles that it depends on.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Singleton.h"
#include "client/resources/loader/CAssetCache.h"

namespace Loader {

class CResource : public Singleton<CResource> {
public:
    using Entries = OrderedMap<std::string, std::unique_ptr<CAssetCache>>;  // by path in lower case

    const Entries& CacheList() const { return m_CacheList; }

    // --- holding
    CAssetCache& Add(std::string_view resPath, std::unique_ptr<AssetBundle> ab, ResourceTag tag, bool isCacheAb);
    CAssetCache* GetAssetCache(std::string_view resPath);
    bool CheckBundleIsExists(std::string_view resPath) { return GetAssetCache(resPath) != nullptr; }
    // Uses, or loads with that tag and keeps, what the manifest names for the path. Returns the paths that are held.
    std::vector<std::string> HoldDependencies(std::string_view resPath, ResourceTag tag);

    // --- giving back
    void Relase(std::string_view resPath);
    void Clear(std::string_view resPath);
    // Leaves a path alone for which queued requests wait.
    void UnloadUnusedAssets(std::string_view resPath);
    void UnloadUnusedAssets(const std::vector<std::string>& paths);
    void UnloadUnusedAssets(ResourceTag tag, bool isUnloadResources, bool isAsync);
    void UnloadUnusedAssetsTagList(const std::vector<ResourceTag>& tags, bool isUnloadResources, bool isAsync,
                                   std::function<void()> callback);
    void UnloadRefZeroResource();
    // The sweep alone. The callback only follows one in the background.
    void ReleaseUnusedAssets(bool isUnloadResources, bool isAsync, std::function<void()> callBack = {});

    // Each frame: runs the timers, and unloads what is due.
    void ChceckClearAb();

private:
    CAssetCache* Find(std::string_view resPath);
    void UnloadWhere(const std::function<bool(const CAssetCache&)>& isMeant);

    Entries m_CacheList;
};

}  // namespace Loader
