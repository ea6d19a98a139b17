/*
 * The front door for loading and freeing resources: loads go to CLoaderHelper, and requests to
 * unload go to CResource. The loads that use LoadOrLog() turn an exception into an empty Asset,
 * which reaches the caller as nullptr or an empty result. The other loads let exceptions through.
 * `save` and `tag` are handed on to the loader, and UnLoadResource() can later name a group of
 * resources by the same tag.
 */
#include "client/resources/ResourceLoadManager.h"

#include "base/Debug.h"
#include "base/Text.h"
#include "client/resources/PackagedResources.h"
#include "client/resources/loader/CLoaderHelper.h"
#include "client/resources/loader/CResource.h"
#include "stage/text/Font.h"
#include "stage/widgets/Sprite.h"

namespace hc {

using Loader::CLoaderHelper;
using Loader::CResource;

namespace {

// Loads an asset. If LoadAsset() throws, for example because the bundle has an asset of another kind, logs the error
// and returns an empty Asset.
Asset LoadOrLog(AssetKind kind, std::string_view path, ResourceTag tag, bool save) {
    try {
        return CLoaderHelper::Instance().LoadAsset(kind, path, tag, save);
    } catch (const Error& error) {
        Debug::LogErrorFormat("{0} can't be loaded: {1}", path, error.what());
        return {};
    }
}

}  // namespace

std::string ResourceLoadManager::streamingAssetsPath() {
    return PackagedResources::Instance().streamingFolder().string();
}

SceneObject* ResourceLoadManager::LoadPrefab(std::string_view vName, bool save, ResourceTag tag) {
    return LoadOrLog(AssetKind::Template, vName, tag, save).As<SceneObject>();
}

void ResourceLoadManager::LoadCharacter(std::string_view vName, const std::function<void(SceneObject&)>& onLoaded,
                                        const OnError& onLoadError, bool save, ResourceTag tag) {
    // The load is complete when LoadPrefab() returns, so exactly one of the two callbacks applies,
    // and it runs before this method returns. A callback that wasn't given is skipped.
    SceneObject* const original = LoadPrefab(vName, save, tag);
    if (original && onLoaded) onLoaded(*original);
    if (!original && onLoadError) onLoadError(Format("load error character res is null  desc:{0}", vName));
}

void ResourceLoadManager::LoadCharacter(std::string_view vName, std::function<void(const Asset&)> callback,
                                        ResourceTag tag) {
    // This overload accepts an asset of any kind and hands the callback to the loader. It doesn't
    // use LoadOrLog(), so an exception from this call reaches the caller.
    CLoaderHelper::Instance().LoadAsset(AssetKind::Any, vName, tag, std::move(callback));
}

Loaded<Atlas> ResourceLoadManager::GetAtlas(std::string_view vPath, bool save, ResourceTag tag) {
    // An empty path counts as "no atlas" and gives nullptr without the warning below.
    if (vPath.empty()) return nullptr;
    auto atlas = LoadOrLog(AssetKind::Atlas, vPath, tag, save).As<Atlas>();
    if (!atlas) Debug::LogWarningFormat("GetAtlas is null =>{0}", vPath);
    return atlas;
}

void ResourceLoadManager::SetSpriteName(Sprite* sprite, std::string_view atlasName, std::string_view spriteName) {
    if (!sprite || atlasName.empty() || spriteName.empty()) return;
    // Only the last part of the path counts, in lower case. If the sprite's atlas is named "shop"
    // and `atlasName` is "Atlas/UI/Shop", the atlas stays and nothing is loaded. This makes
    // repeated calls with the same atlas cheap.
    if (!sprite->atlas() || ToLower(FileNameOf(sprite->atlas()->name)) != ToLower(FileNameOf(atlasName))) {
        sprite->set_atlas(GetAtlas(atlasName, false, ResourceTag::etUIShortSave));
    }
    // If the load failed, the sprite has just lost its previous atlas. Its name and size are left
    // alone, because there is no atlas to take a picture from.
    if (!sprite->atlas()) return;
    sprite->set_spriteName(std::string(spriteName));
    sprite->MakePixelPerfect();
}

const Font* ResourceLoadManager::GetBitMapFont(std::string_view vPath) {
    try {
        // Fonts are found by the last part of the path, so its folders don't matter. The pointer
        // refers to the font in Fonts, and the caller must not delete it. Errors other than
        // MissingError pass through.
        return &Fonts::Instance().Find(FileNameOf(vPath));
    } catch (const MissingError&) {
        Debug::LogErrorFormat("GetFont is null =>{0}", vPath);
        return nullptr;
    }
}

Loaded<Texture> ResourceLoadManager::LoadTextureDefault(std::string_view vName) {
    // Takes no `save` or `tag` from the caller: a texture loaded this way isn't saved and has the
    // default tag.
    return LoadOrLog(AssetKind::Texture, vName, ResourceTag::etDefault, false).As<Texture>();
}

void ResourceLoadManager::LoadTextureByUrl(std::string_view path, Component& component,
                                           std::function<void(Loaded<Texture>)> onFinish) {
    CLoaderHelper::Instance().LoadTextureByUrl(path, component, std::move(onFinish));
}

void ResourceLoadManager::LoadSound(std::string_view vName, const std::function<void(Loaded<AudioClip>)>& onLoaded,
                                    const OnError& onLoadError, bool save, ResourceTag tag) {
    // Works like LoadCharacter(): a missing sound and a failed load both give nullptr here, and so
    // both lead to `onLoadError`.
    const auto clip = LoadOrLog(AssetKind::AudioClip, vName, tag, save).As<AudioClip>();
    if (clip && onLoaded) onLoaded(clip);
    if (!clip && onLoadError) onLoadError(Format("load error sound res is null  desc:{0}", vName));
}

Asset ResourceLoadManager::GetResources(std::string_view vPath, bool save, ResourceTag tag) {
    // After an exception, the log has two entries: the cause from LoadOrLog(), and then the path
    // from here.
    Asset asset = LoadOrLog(AssetKind::Any, vPath, tag, save);
    if (!asset) Debug::LogErrorFormat("GetResources: {0} can't load", vPath);
    return asset;
}

Asset ResourceLoadManager::GetResources(std::string_view vPath, AssetKind type, bool save, ResourceTag tag) {
    // Unlike the overload above, this one doesn't catch the loader's exceptions. Only an empty
    // result is logged and returned.
    Asset asset = CLoaderHelper::Instance().LoadAsset(AssetKind::Any, vPath, tag, save);
    if (!asset) Debug::LogErrorFormat("{0} not find", vPath);
    return asset;
}

Loaded<TextAsset> ResourceLoadManager::GetConfigResource(
    std::string_view vPath, const std::function<void(const std::string&, Loaded<TextAsset>)>& callback) {
    auto text = CLoaderHelper::Instance().GetConfigByName(vPath, ResourceTag::etConfigRes);
    // The callback runs before the method returns, and also if the table wasn't found. It must
    // therefore expect nullptr, just as the caller must.
    if (callback) callback(std::string(vPath), text);
    return text;
}

Loaded<TextAsset> ResourceLoadManager::GetLuaResource(std::string_view vPath) {
    // Scripts and protocol files share one tag, so a request to unload by that tag concerns both.
    return CLoaderHelper::Instance().GetLuaOrProtoByName(vPath, ResourceTag::etLuaRes);
}

void ResourceLoadManager::UnLoadResource(std::string_view vPath) {
    CResource::Instance().UnloadUnusedAssets(vPath);
}

void ResourceLoadManager::UnLoadResource(ResourceTag tag, bool async, bool isUnloadResources) {
    CResource::Instance().UnloadUnusedAssets(tag, isUnloadResources, false);
}

void ResourceLoadManager::UnloadUnusedAssetsTagList(const std::vector<ResourceTag>& tags, bool async,
                                                    std::function<void()> callback) {
    // The callback is handed over to CResource, which decides when it runs. Nothing is called from
    // here.
    CResource::Instance().UnloadUnusedAssetsTagList(tags, true, async, std::move(callback));
}

void ResourceLoadManager::UnloadRefZeroResource() {
    CResource::Instance().UnloadRefZeroResource();
}

void ResourceLoadManager::UnloadUnusedAssetsImmediately() {
    // Both arguments are fixed, so a caller who needs a choice of tags has to use
    // UnloadUnusedAssetsTagList().
    CResource::Instance().ReleaseUnusedAssets(true, false);
}

Routine ResourceLoadManager::StartUnload() {
    co_await NextFrame();
}

}  // namespace hc
