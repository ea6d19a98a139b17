// Loads and unloads assets by path for the client and its scripts. A path such as "Prefab/GUI/ButtonWifi" has no file
// extension, and is case-insensitive. This class holds no assets; loader/CLoaderHelper.h decides where an asset comes
// from. For a missing or damaged asset, these functions return nullptr or an empty Asset instead of throwing. `save`
// keeps the asset's bundle loaded. Like the tags, it has no effect on packaged resources.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Singleton.h"
#include "client/resources/Asset.h"
#include "client/resources/ResourceTag.h"

namespace hc {

class Component;
class Font;
class Routine;
class Sprite;

class ResourceLoadManager : public Singleton<ResourceLoadManager> {
public:
    using OnError = std::function<void(const std::string& message)>;

    // Returns the folder of the bundles that came with the program.
    static std::string streamingAssetsPath();

    // --- XML templates, which the caller copies
    // Returns nullptr if the template is missing. Logs an error for it only if the client uses bundles.
    SceneObject* LoadPrefab(std::string_view vName, bool save = true, ResourceTag tag = ResourceTag::etDefault);
    // One of the two callbacks runs before this function returns.
    void LoadCharacter(std::string_view vName, const std::function<void(SceneObject&)>& onLoaded,
                       const OnError& onLoadError, bool save, ResourceTag tag);
    // `callback` runs before this function returns if the asset is a packaged resource or its bundle is loaded,
    // otherwise some frames later.
    void LoadCharacter(std::string_view vName, std::function<void(const Asset&)> callback, ResourceTag tag);

    // --- images, fonts and sounds
    Loaded<Atlas> GetAtlas(std::string_view vPath, bool save = true, ResourceTag tag = ResourceTag::etUIAtlas);
    // Shows an atlas's sprite in its original size. Loads the atlas, unless the widget already uses one with that name.
    void SetSpriteName(Sprite* sprite, std::string_view atlasName, std::string_view spriteName);
    // Returns the font that is named like the last part of the path. All our fonts are outline fonts, not bitmaps.
    const Font* GetBitMapFont(std::string_view vPath);
    Loaded<Texture> LoadTextureDefault(std::string_view vName);
    // Loads an image file from the device, and calls `onFinish` a frame later. If the file can't be loaded, logs the
    // error and never calls `onFinish`.
    void LoadTextureByUrl(std::string_view path, Component& component, std::function<void(Loaded<Texture>)> onFinish);
    void LoadSound(std::string_view vName, const std::function<void(Loaded<AudioClip>)>& onLoaded,
                   const OnError& onLoadError, bool save, ResourceTag tag);

    // --- assets of any kind; a missing one is logged as an error
    Asset GetResources(std::string_view vPath, bool save = true, ResourceTag tag = ResourceTag::etDefault);
    // `type` has no effect.
    Asset GetResources(std::string_view vPath, AssetKind type, bool save, ResourceTag tag);

    // --- texts, found by the last part of the path
    Loaded<TextAsset> GetConfigResource(
        std::string_view vPath, const std::function<void(const std::string&, Loaded<TextAsset>)>& callback = {});
    Loaded<TextAsset> GetLuaResource(std::string_view vPath);

    // --- unloading bundles, and freeing unused assets: those without references, except XML templates
    void UnLoadResource(std::string_view vPath);
    // Unloads the bundles with that tag that have no references. If `isUnloadResources`, also frees unused assets,
    // always synchronously: `async` has no effect. Does nothing if no bundle is loaded.
    void UnLoadResource(ResourceTag tag, bool async, bool isUnloadResources);
    // Unloads the bundles with these tags that have no references, then frees unused assets. If `async`, it does the
    // latter in the next frame, and then calls `callback`. Otherwise `callback` is never called.
    void UnloadUnusedAssetsTagList(const std::vector<ResourceTag>& tags, bool async, std::function<void()> callback);
    void UnloadRefZeroResource();
    void UnloadUnusedAssetsImmediately();
    // These three functions have no effect. Scripts and other modules still call the first two.
    void UnloadUnusedAssets() {}
    void UnloadDependAB() {}
    Routine StartUnload();
};

}  // namespace hc
