#include "client/resources/loader/CAssetCache.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "client/resources/bundles/AssetBundle.h"
#include "stage/objects/SceneObject.h"

namespace Loader {

CAssetCache::CAssetCache(std::string_view resPath, std::unique_ptr<AssetBundle> ab, ResourceTag tag)
    : Tag(tag), resName(FileNameOf(resPath)), m_Ab(std::move(ab)) {}

CAssetCache::~CAssetCache() = default;

Asset CAssetCache::MainAsset(AssetKind kind) const {
    if (!m_Asset) m_Asset = m_Ab->LoadAsset(resName);
    if (!m_Asset || m_Asset.Is(kind)) return m_Asset;
    // A picture and its material, say, share their path.
    if (Asset other = m_Ab->LoadAsset(resName, kind)) return other;
    throw ArgumentError(Format("{0} is no {1}.", resName, EnumName(kind)));
}

const std::vector<Asset>& CAssetCache::AllAssets() {
    if (!m_AllAssets) m_AllAssets = m_Ab->LoadAllAssets();
    return *m_AllAssets;
}

Asset CAssetCache::GetAsset(std::string_view name, AssetKind kind) {
    for (const Asset& asset : AllAssets()) {
        if (asset.name() == name && asset.Is(kind)) return asset;
    }
    return {};
}

void CAssetCache::Use() {
    if (!nextFrameAutoClear) {
        ++ReferencedCount;
    } else if (ReferencedCount != 0) {
        autoClearTime += delayDelta;
    } else {
        nextFrameAutoClear = false;
        ReferencedCount = 1;
        autoClearTime = delayDelta;
    }
}

bool CAssetCache::Release() {
    if (--ReferencedCount > 0) return false;
    autoClearTime = kSecondsAfterRelease;
    nextFrameAutoClear = true;
    return true;
}

void CAssetCache::Clear() {
    if (SceneObject* const original = m_Asset.As<SceneObject>()) original->DestroyNow();
    m_Asset = {};
    m_AllAssets.reset();
}

void CAssetCache::Destroy() {
    Clear();
    m_Ab->DestroyTemplates();
}

}  // namespace Loader
