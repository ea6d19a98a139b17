// One loaded bundle with its reference count. A bundle that is loaded with `isCacheAb` stays loaded until its last
// reference is released, and for 30 s after that. Any other bundle has the reference count -1, and is unloaded shortly
// after its last use.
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
    // Seconds that a bundle without a reference count stays loaded. Each further use adds as many seconds.
    static constexpr float delayDelta = 0.15f;
    // Seconds that a bundle with a reference count stays loaded after its last reference is released.
    static constexpr float kSecondsAfterRelease = 30;

    CAssetCache(std::string_view resPath, std::unique_ptr<AssetBundle> ab, ResourceTag tag);
    ~CAssetCache();

    // Returns the asset that is named like the bundle. Throws ArgumentError if that asset is of another kind.
    Asset MainAsset(AssetKind kind = AssetKind::Any) const;
    std::vector<Asset> AllAssets() const;
    // Returns the first asset with exactly that name. Used for bundles with several assets, such as a folder of clips.
    Asset GetAsset(std::string_view name, AssetKind kind) const;
    AssetBundle& Ab() const { return *m_Ab; }

    void Use();
    // Keeps the bundle loaded until it is released, even if it was loaded without `isCacheAb`.
    void Keep();
    // Releases one reference. Returns true if it was the last.
    bool Release();
    // Destroys the XML template that MainAsset() has returned, if any.
    void Clear();
    // Destroys all XML templates in the bundle.
    void Destroy();

    int ReferencedCount = -1;
    ResourceTag Tag;
    float autoClearTime = delayDelta;
    bool nextFrameAutoClear = false;
    // Paths of the bundles on which this bundle depends. Unloading this bundle releases one reference to each of them.
    // nullopt if this bundle was only loaded because another one depends on it.
    std::optional<std::vector<std::string>> dependencies;

private:
    std::string resName;
    std::unique_ptr<AssetBundle> m_Ab;
    mutable Ref<SceneObject> m_template;  // the last template that MainAsset() has returned
};

}  // namespace Loader
