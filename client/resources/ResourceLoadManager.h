// The one front through which the client and its scripts load by path ("Prefab/GUI/ButtonWifi": no ending, any case)
// and give back. It holds nothing itself: loader/CLoaderHelper.h decides where an asset comes from. What is missing or
// damaged is none, never an exception; `save` and the tags only count for bundles.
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

    // Where the bundles lie that came with the program.
    static std::string streamingAssetsPath();

    // --- templates; the caller makes the copy
    // A missing one is not logged.
    SceneObject* LoadPrefab(std::string_view vName, bool save = true, ResourceTag tag = ResourceTag::etDefault);
    // One of the two callbacks runs before this returns.
    void LoadCharacter(std::string_view vName, const std::function<void(SceneObject&)>& onLoaded,
                       const OnError& onLoadError, bool save, ResourceTag tag);
    // Answered at once from the packaged resources, some frames later from a bundle.
    void LoadCharacter(std::string_view vName, std::function<void(const Asset&)> callback, ResourceTag tag);

    // --- pictures and sounds
    Loaded<Atlas> GetAtlas(std::string_view vPath, bool save = true, ResourceTag tag = ResourceTag::etUIAtlas);
    // Gives the sprite that atlas, unless it has one of that name, then the picture, in its own size.
    void SetSpriteName(Sprite* sprite, std::string_view atlasName, std::string_view spriteName);
    // Our fonts are all drawn from outlines, and known by the last part of the path.
    const Font* GetBitMapFont(std::string_view vPath);
    Loaded<Texture> LoadTextureDefault(std::string_view vName);
    // From a picture file on the device, a frame later. A failure is logged, and nobody is called.
    void LoadTextureByUrl(std::string_view path, Component& component, std::function<void(Loaded<Texture>)> onFinish);
    void LoadSound(std::string_view vName, const std::function<void(Loaded<AudioClip>)>& onLoaded,
                   const OnError& onLoadError, bool save, ResourceTag tag);

    // --- whatever lies there; a missing one is an error in the log
    Asset GetResources(std::string_view vPath, bool save = true, ResourceTag tag = ResourceTag::etDefault);
    Asset GetResources(std::string_view vPath, AssetKind type, bool save, ResourceTag tag);

    // --- texts, by their bare name
    Loaded<TextAsset> GetConfigResource(
        std::string_view vPath, const std::function<void(const std::string&, Loaded<TextAsset>)>& callback = {});
    Loaded<TextAsset> GetLuaResource(std::string_view vPath);

    // --- giving back. A sweep lets go of every picture, mesh and sound that nobody holds.
    void UnLoadResource(std::string_view vPath);
    // The sweep runs at once, whatever `async` says.
    void UnLoadResource(ResourceTag tag, bool async, bool isUnloadResources);
    // Always sweeps. The callback runs only with `async`, after the sweep.
    void UnloadUnusedAssetsTagList(const std::vector<ResourceTag>& tags, bool async, std::function<void()> callback);
    void UnloadRefZeroResource();
    void UnloadUnusedAssetsImmediately();
    // Scripts and screens call these three; the bundle cache has made them needless.
    void UnloadUnusedAssets() {}
    void UnloadDependAB() {}
    Routine StartUnload();
};

}  // namespace hc
