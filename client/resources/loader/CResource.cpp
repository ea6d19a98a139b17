/*
 * Keeps loaded bundles in m_CacheList by lower-case path and decides when they go. Loaders ask
 * through GetAssetCache(), which counts a use, and put newly read bundles in with Add(); the
 * class's own housekeeping uses Find(), which counts nothing. The unload functions choose paths
 * and pass them through UnloadUnusedAssets() to Clear(), which refuses entries that still have
 * references.
 */
#include "client/resources/loader/CResource.h"

#include <algorithm>

#include "base/Debug.h"
#include "client/common/Scheduler.h"
#include "client/resources/PackagedResources.h"
#include "client/resources/bundles/AssetBundle.h"
#include "client/resources/loader/CCommonPath.h"
#include "client/resources/loader/CLoaderHelper.h"
#include "client/resources/loader/CloaderManager.h"
#include "stage/objects/World.h"
#include "stage/render/Assets.h"

namespace Loader {

namespace {

// `callback` is taken by value because it must survive in the coroutine's frame until the next
// frame, after the caller has returned.
Routine SweepInBackground(std::function<void()> callback) {
    Debug::Log("Start unload unused assets...");
    co_await NextFrame();
    Assets::Instance().ForgetUnused();
    Debug::Log("done unload unused assets");
    if (callback) callback();
}

}  // namespace

CAssetCache* CResource::Find(std::string_view resPath) {
    const auto* const entry = m_CacheList.Find(ToLower(resPath));
    return entry ? entry->get() : nullptr;
}

CAssetCache& CResource::Add(std::string_view resPath, std::unique_ptr<AssetBundle> ab, ResourceTag tag,
                            bool isCacheAb) {
    // A path that is already present keeps its old entry, and the new `ab` is destroyed with the
    // parameter. The request still counts: a timed entry gets delayDelta more time, another gets
    // one more reference.
    if (CAssetCache* const known = Find(resPath)) {
        if (known->nextFrameAutoClear) {
            known->autoClearTime += CAssetCache::delayDelta;
        } else {
            ++known->ReferencedCount;
        }
        Debug::LogErrorFormat("逻辑有问题, 添加了重复的资源: {0}", resPath);
        return *known;
    }
    auto entry = std::make_unique<CAssetCache>(resPath, std::move(ab), tag);
    // The caller's own reference is counted here, so a kept bundle starts at 1, which Clear()
    // refuses. A bundle that isn't kept runs on the timer instead.
    if (isCacheAb) entry->ReferencedCount = 1;
    entry->nextFrameAutoClear = !isCacheAb;
    return *m_CacheList.InsertUnique(ToLower(resPath), std::move(entry));
}

CAssetCache* CResource::GetAssetCache(std::string_view resPath) {
    CAssetCache* const entry = Find(resPath);
    if (entry) entry->Use();
    return entry;
}

std::vector<std::string> CResource::HoldDependencies(std::string_view resPath, ResourceTag tag) {
    std::vector<std::string> held;
    const BundleManifest& manifest = CloaderManager::Instance().Manifes;
    for (const std::string& name : manifest.GetAllDependencies(CCommonPath::GetAbName(resPath))) {
        std::string path = CCommonPath::GetResPathFromAbPath(name);
        if (path.empty()) continue;
        // This look-up also adds the reference to a bundle that is already loaded. Find() would
        // give the same answer but leave the bundle unheld.
        if (!CheckBundleIsExists(path)) {
            const std::string file = CCommonPath::GetBundlePath(name);
            // A packaged resource without a bundle file needs no bundle, so it is neither an error
            // nor part of the returned list.
            if (!CCommonPath::Exists(file) && PackagedResources::Instance().Contains(path)) continue;
            auto bundle = AssetBundle::LoadFromFile(file);
            if (!bundle) {
                Debug::LogErrorFormat("加载资源失败: {0}", file);
                continue;
            }
            // Passing true gives the new entry its first reference, the one held for the caller.
            Add(path, std::move(bundle), tag, true);
        }
        held.push_back(std::move(path));
    }
    return held;
}

void CResource::Relase(std::string_view resPath) {
    if (CAssetCache* const entry = Find(resPath)) {
        entry->Release();
    } else {
        Debug::LogErrorFormat("Relase: can't res: {0}", resPath);
    }
}

void CResource::Clear(std::string_view resPath) {
    CAssetCache* const entry = Find(resPath);
    if (!entry) {
        Debug::LogErrorFormat("Clear: can't res: {0}", resPath);
        return;
    }
    if (entry->ReferencedCount >= 1) return;
    // A dependency may already be unloaded, if it was first loaded without `isCacheAb`.
    for (const std::string& path : entry->dependencies.value_or(std::vector<std::string>())) {
        // GetAssetCache() would count a new use just before the release. Relase() leaves the
        // dependency in the cache, and a later unload can remove it.
        if (Find(path)) Relase(path);
    }
    entry->Clear();
    m_CacheList.Erase(ToLower(resPath));
}

void CResource::UnloadUnusedAssets(std::string_view resPath) {
    if (Find(resPath) && !CLoaderHelper::Instance().CheckLoadRequestListIsExists(resPath)) Clear(resPath);
}

void CResource::UnloadUnusedAssets(const std::vector<std::string>& paths) {
    for (const std::string& path : paths) UnloadUnusedAssets(path);
}

// Copies the paths first, because Clear() erases from m_CacheList, which would disturb the loop
// and destroy the key it is working with.
void CResource::UnloadWhere(const std::function<bool(const CAssetCache&)>& isMeant) {
    std::vector<std::string> paths;
    for (const auto& [path, entry] : m_CacheList) {
        if (isMeant(*entry)) paths.push_back(path);
    }
    UnloadUnusedAssets(paths);
}

void CResource::UnloadUnusedAssets(ResourceTag tag, bool isUnloadResources, bool isAsync) {
    if (!m_CacheList.empty()) UnloadUnusedAssetsTagList({tag}, isUnloadResources, isAsync, {});
}

void CResource::UnloadUnusedAssetsTagList(const std::vector<ResourceTag>& tags, bool isUnloadResources, bool isAsync,
                                          std::function<void()> callback) {
    UnloadWhere([&](const CAssetCache& entry) { return std::ranges::find(tags, entry.Tag) != tags.end(); });
    ReleaseUnusedAssets(isUnloadResources, isAsync, std::move(callback));
}

void CResource::UnloadRefZeroResource() {
    UnloadWhere([](const CAssetCache& entry) { return entry.ReferencedCount == 0; });
}

void CResource::ReleaseUnusedAssets(bool isUnloadResources, bool isAsync, std::function<void()> callBack) {
    if (!isUnloadResources) return;
    if (isAsync) {
        Scheduler::Instance().StartRoutine(SweepInBackground(std::move(callBack)));
    } else {
        Assets::Instance().ForgetUnused();
    }
}

// With 0.05 s left and frames of 0.02 s, the third call reaches -0.01 and tries to unload the
// entry. If references or queued requests prevent that, the entry is tried again in the next
// frame, unless its time has been extended.
void CResource::ChceckClearAb() {
    const float seconds = World::Instance().time().seconds();
    for (auto& [path, entry] : m_CacheList) {
        if (entry->nextFrameAutoClear) entry->autoClearTime -= seconds;
    }
    UnloadWhere([](const CAssetCache& entry) { return entry.nextFrameAutoClear && entry.autoClearTime <= 0; });
}

}  // namespace Loader
