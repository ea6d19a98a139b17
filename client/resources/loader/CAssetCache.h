// One loaded bundle with its reference count. If the bundle was loaded without being kept, the count is -1, and the
// bundle is unloaded soon after its last use. After the last release the count is 0, and the bundle is unloaded after
// 30 s, unless it is used again.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/resources/Asset.h"
#include "client/resources/ResourceTag.h"

namespace hc {
class AssetBundle;
}

namespace Loader {

using namespace hc;

class CAssetCache {
public:
    static constexpr float delayDelta = 0.15f;  // seconds that an unkept bundle outlives each use
    static constexpr float kSecondsAfterRelease = 30;

    CAssetCache(std::string_view resPath, std::unique_ptr<AssetBundle> ab, ResourceTag tag);
    ~CAssetCache();

    // Returns the asset that is named like the bundle. Throws ArgumentError if that asset is of another kind.
    Asset MainAsset(AssetKind kind = AssetKind::Any) const;
    std::vector<Asset> AllAssets() const;
    // Returns the first asset with exactly that name. For example, a folder of clips is one bundle, of which a figure
    // needs only a few.
    Asset GetAsset(std::string_view name, AssetKind kind) const;
    AssetBundle& Ab() const { return *m_Ab; }

    void Use();
    // Keeps the bundle loaded until it is released, even if it was loaded without being kept.
    void Keep();
    // Returns true if no reference is left.
    bool Release();
    // Destroys the template that is named like the bundle, if MainAsset() has returned it.
    void Clear();
    // Destroys all templates in the bundle.
    void Destroy();

    int ReferencedCount = -1;
    ResourceTag Tag;
    float autoClearTime = delayDelta;
    bool nextFrameAutoClear = false;
    // Paths of the bundles on which this one depends, and which it holds. nullopt if it was itself only loaded as a
    // dependency.
    std::optional<std::vector<std::string>> dependencies;

private:
    std::string resName;
    std::unique_ptr<AssetBundle> m_Ab;
    mutable Ref<SceneObject> m_template;  // the last template that MainAsset() has returned
};

}  // namespace Loader
