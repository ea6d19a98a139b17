// The cache of loaded bundles, by resource path. Paths are case-insensitive. Each look-up counts as a use
// (CAssetCache.h). Only bundles without references are unloaded. An unloaded bundle releases the bundles on which it
// depends.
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

    // --- adding and finding bundles
    CAssetCache& Add(std::string_view resPath, std::unique_ptr<AssetBundle> ab, ResourceTag tag, bool isCacheAb);
    CAssetCache* GetAssetCache(std::string_view resPath);
    bool CheckBundleIsExists(std::string_view resPath) { return GetAssetCache(resPath) != nullptr; }
    // Adds a reference to each bundle on which the bundle of `resPath` depends. But a bundle that was loaded without
    // `isCacheAb` has no reference count, and only stays loaded a little longer. Loads the missing bundles, with `tag`.
    // Returns the paths of all these bundles.
    std::vector<std::string> HoldDependencies(std::string_view resPath, ResourceTag tag);

    // --- releasing and unloading bundles
    void Relase(std::string_view resPath);
    void Clear(std::string_view resPath);
    // These unload bundles. A bundle stays loaded if it has references, or if queued requests wait for it.
    // `isUnloadResources` and the parameters after it are passed to ReleaseUnusedAssets(). The function with a single
    // tag does nothing if no bundle is loaded.
    void UnloadUnusedAssets(std::string_view resPath);
    void UnloadUnusedAssets(const std::vector<std::string>& paths);
    void UnloadUnusedAssets(ResourceTag tag, bool isUnloadResources, bool isAsync);
    void UnloadUnusedAssetsTagList(const std::vector<ResourceTag>& tags, bool isUnloadResources, bool isAsync,
                                   std::function<void()> callback);
    void UnloadRefZeroResource();
    // Frees all unused assets except XML templates, but no bundles. Does nothing unless `isUnloadResources` is set.
    // `callBack` is only called if `isAsync` is set, too.
    void ReleaseUnusedAssets(bool isUnloadResources, bool isAsync, std::function<void()> callBack = {});

    // Advances the timers, and unloads the bundles whose time is up. Called in each frame.
    void ChceckClearAb();

private:
    CAssetCache* Find(std::string_view resPath);
    void UnloadWhere(const std::function<bool(const CAssetCache&)>& isMeant);

    Entries m_CacheList;
};

}  // namespace Loader
