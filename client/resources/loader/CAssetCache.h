// One loaded bundle with its reference count: -1 if it was loaded without being kept, 0 after the last release. In both
// cases a timer unloads it, which each use restarts.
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

    // The one that is named like the bundle. Throws ArgumentError when it is there, but of another kind.
    Asset MainAsset(AssetKind kind = AssetKind::Any) const;
    std::vector<Asset> AllAssets() const;
    // The first of exactly that name. A folder of clips is one bundle, of which a figure wants a few.
    Asset GetAsset(std::string_view name, AssetKind kind) const;
    AssetBundle& Ab() const { return *m_Ab; }

    void Use();
    // For one that may have been loaded without: from now on it stays until it is released.
    void Keep();
    // True when nobody holds it any more.
    bool Release();
    // What comes before the entry's end: the template that it is named after ends with it, or all of its templates.
    void Clear();
    void Destroy();

    int ReferencedCount = -1;
    ResourceTag Tag;
    float autoClearTime = delayDelta;
    bool nextFrameAutoClear = false;
    // The paths of the bundles that it holds; none while it is itself only there for the sake of others.
    std::optional<std::vector<std::string>> dependencies;

private:
    std::string resName;
    std::unique_ptr<AssetBundle> m_Ab;
    mutable Ref<SceneObject> m_template;  // once the main asset was asked for
};

}  // namespace Loader
