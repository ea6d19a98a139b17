/*
 * Wraps one loaded bundle and keeps the count and the timer that tell when it may be unloaded.
 * Use(), Keep() and Release() only change these values; nothing here counts the time down or
 * unloads the bundle.
 */
#include "client/resources/loader/CAssetCache.h"

#include <algorithm>

#include "base/Errors.h"
#include "base/Format.h"
#include "client/resources/bundles/AssetBundle.h"
#include "stage/objects/SceneObject.h"

namespace Loader {

CAssetCache::CAssetCache(std::string_view resPath, std::unique_ptr<AssetBundle> ab, ResourceTag tag)
    : Tag(tag), resName(FileNameOf(resPath)), m_Ab(std::move(ab)) {}

// Defined here because unique_ptr can delete an AssetBundle only where that class is complete, and
// the header merely declares it.
CAssetCache::~CAssetCache() = default;

Asset CAssetCache::MainAsset(AssetKind kind) const {
    const Asset asset = m_Ab->LoadAsset(resName, kind);
    // The second lookup, without a kind, tells a missing asset, which gives an empty result, from
    // one of the wrong kind, which throws.
    if (!asset && m_Ab->LoadAsset(resName)) throw ArgumentError(Format("{0} is no {1}.", resName, EnumName(kind)));
    if (SceneObject* const original = asset.As<SceneObject>()) m_template = original;
    return asset;
}

std::vector<Asset> CAssetCache::AllAssets() const {
    return m_Ab->LoadAllAssets();
}

Asset CAssetCache::GetAsset(std::string_view name, AssetKind kind) const {
    return m_Ab->LoadNamed(name, kind);
}

void CAssetCache::Use() {
    if (!nextFrameAutoClear) {
        ++ReferencedCount;
    } else if (ReferencedCount != 0) {
        // The count is -1 here, for a bundle without references: each use adds 0.15 s. A count of
        // 0 means that the last reference was released, so the branch below cancels the 30 s wait
        // and counts from 1 again.
        autoClearTime += delayDelta;
    } else {
        nextFrameAutoClear = false;
        ReferencedCount = 1;
        autoClearTime = delayDelta;
    }
}

void CAssetCache::Keep() {
    // Raises a count of -1 or 0 to 1, but leaves 3 at 3: no reference is added to those that
    // exist.
    nextFrameAutoClear = false;
    ReferencedCount = std::max(ReferencedCount, 1);
}

bool CAssetCache::Release() {
    if (--ReferencedCount > 0) return false;
    autoClearTime = kSecondsAfterRelease;
    nextFrameAutoClear = true;
    return true;
}

void CAssetCache::Clear() {
    if (m_template) m_template->DestroyNow();
}

void CAssetCache::Destroy() {
    for (const Asset& asset : AllAssets()) {
        if (SceneObject* const original = asset.As<SceneObject>()) original->DestroyNow();
    }
}

}  // namespace Loader
