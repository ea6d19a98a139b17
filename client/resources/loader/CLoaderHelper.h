// Decides for each request where the asset comes from. At first CCommonPath's IS_DEV is set, and all assets are
// packaged resources. Once it is cleared, an asset comes from the bundle of its path, or from the packaged resources if
// there is no such bundle. This class also caches the texts of tables and scripts by file name.
//
//     const auto clip = CLoaderHelper::Instance().LoadAsset<AudioClip>("Audio/UI/Hall", ResourceTag::etSoundBg, true);
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "base/Singleton.h"
#include "client/resources/Asset.h"
#include "client/resources/ResourceTag.h"

namespace hc {
class Component;
}

namespace Loader {

using namespace hc;

class CAsyncLoader;

class CLoaderHelper : public Singleton<CLoaderHelper> {
public:
    using Names = std::vector<std::string>;

    CLoaderHelper();
    ~CLoaderHelper();

    // Returns whether there is an asset at this path. If the client uses bundles, the functions below log an error for
    // a missing one.
    bool HasAsset(std::string_view resPath) const;

    // --- synchronous loading. With `isCacheAb`, a bundle stays loaded until it is released.
    template <class T>
    Loaded<T> LoadAsset(std::string_view resPath, ResourceTag tag, bool isCacheAb) {
        return LoadAsset(KindOfAsset<T>(), resPath, tag, isCacheAb).template As<T>();
    }
    // These load one, some or all of the assets in the folder `resPath`. A missing name is logged and left out.
    template <class T>
    Loaded<T> LoadAsset(std::string_view resPath, std::string_view objName, ResourceTag tag, bool isCacheAb) {
        return LoadAsset(KindOfAsset<T>(), resPath, objName, tag, isCacheAb).template As<T>();
    }
    template <class T>
    std::vector<Loaded<T>> LoadAssets(std::string_view resPath, const Names& objNames, ResourceTag tag,
                                      bool isCacheAb) {
        return AllAs<T>(LoadAssets(KindOfAsset<T>(), resPath, objNames, tag, isCacheAb));
    }
    template <class T>
    std::vector<Loaded<T>> LoadAllAssets(std::string_view resPath, ResourceTag tag, bool isCacheAb) {
        return AllAs<T>(LoadAllAssets(KindOfAsset<T>(), resPath, tag, isCacheAb));
    }
    SceneObject* LoadGameObject(std::string_view resPath, ResourceTag tag, bool isCacheAb);
    Loaded<Material> LoadPlayerBodyMaterial(std::string_view materialName, ResourceTag tag);

    // These load an asset whose kind is only known at run time.
    Asset LoadAsset(AssetKind kind, std::string_view resPath, ResourceTag tag, bool isCacheAb);
    Asset LoadAsset(AssetKind kind, std::string_view resPath, std::string_view objName, ResourceTag tag,
                    bool isCacheAb);
    std::vector<Asset> LoadAssets(AssetKind kind, std::string_view resPath, const Names& objNames, ResourceTag tag,
                                  bool isCacheAb);
    std::vector<Asset> LoadAllAssets(AssetKind kind, std::string_view resPath, ResourceTag tag, bool isCacheAb);

    // --- asynchronous loading. For packaged resources, the callback runs before the function returns.
    bool LoadAsset(AssetKind kind, std::string_view resPath, ResourceTag tag,
                   std::function<void(const Asset&)> callback);
    bool LoadAllAssets(AssetKind kind, std::string_view resPath, ResourceTag tag,
                       std::function<void(const std::vector<Asset>&)> callback);
    bool CheckLoadRequestListIsExists(std::string_view resPath) const;
    CAsyncLoader& AsyncLoader() { return *m_asyncLoader; }

    // --- texts, found by the last part of `name`, which is case-insensitive. A missing text is logged as an error.
    Loaded<TextAsset> GetConfigByName(std::string_view name, ResourceTag tag);
    Loaded<TextAsset> GetLuaOrProtoByName(std::string_view name, ResourceTag tag);
    void ClearConfigCache(bool isUseResourceUnloadAssets, bool isAsync);
    void ClearLuaAndProtoCache(bool isUseResourceUnloadAssets, bool isAsync);

    // --- files on the device
    void LoadTextureByUrl(std::string_view path, Component& component, std::function<void(Loaded<Texture>)> onFinish);
    std::string GetFilePath(std::string_view file) const;
    bool IsHaveFile(std::string_view path) const;

    // --- called in each frame, and when the program ends. Nothing calls OnLevelWasLoaded().
    void OnUpdate();
    void OnApplicationQuit();
    void OnLevelWasLoaded();

private:
    using Texts = OrderedMap<std::string, Loaded<TextAsset>>;

    template <class T>
    static std::vector<Loaded<T>> AllAs(const std::vector<Asset>& assets) {
        std::vector<Loaded<T>> all;
        for (const Asset& asset : assets) all.push_back(asset.As<T>());
        return all;
    }
    void Fill(Texts& texts, std::string_view folder, ResourceTag tag);

    std::unique_ptr<CAsyncLoader> m_asyncLoader;
    Texts m_ConfigTextAsset;
    Texts m_LuaAndProtoTextAsset;
};

}  // namespace Loader
