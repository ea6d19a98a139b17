/*
 * Gives the game one entrance for loading assets and sends each request to the packaged resources
 * or to the bundle loaders. IsPackaged() makes that choice anew for each call. Calls that return
 * assets use CSyncLoader, and calls with a callback use the queue of m_asyncLoader, which advances
 * only through OnUpdate(). Texts for configuration, Lua and protocols are loaded by whole folders
 * on first use and then served from two tables until these are cleared.
 */
#include "client/resources/loader/CLoaderHelper.h"

#include "base/Debug.h"
#include "base/Text.h"
#include "client/resources/FileRequest.h"
#include "client/resources/PackagedResources.h"
#include "client/resources/loader/CAsyncLoader.h"
#include "client/resources/loader/CCommonPath.h"
#include "client/resources/loader/CResource.h"
#include "client/resources/loader/CSyncLoader.h"
#include "client/resources/loader/CloaderManager.h"

namespace Loader {

namespace {

// Each of these is a folder of the packaged resources and also the resource path of a single
// bundle: "config" leads to "config.ab".
constexpr const char* ConfigPath = "config";
constexpr const char* LuaPath = "lua";
constexpr const char* ProtoPath = "proto";

bool HasBundle(std::string_view resPath) {
    // While IS_DEV is set, the result is false even if the bundle's file exists.
    return !CCommonPath::Instance().IS_DEV() && CCommonPath::Exists(CCommonPath::GetAbFullPath(resPath));
}

// Returns whether to load the asset from the packaged resources. Unless IS_DEV is set, the asset's bundle takes
// precedence.
bool IsPackaged(std::string_view resPath) {
    if (CCommonPath::Instance().IS_DEV()) return true;
    // If there is neither a bundle nor a packaged resource, this returns false, and the bundle
    // loader has to deal with the missing file.
    return !HasBundle(resPath) && PackagedResources::Instance().Contains(resPath);
}

// Creates the CloaderManager if there is none, because the CloaderManager updates the queue in each frame.
CAsyncLoader& Driven(CAsyncLoader& queue) {
    CloaderManager::Instance();
    return queue;
}

Loaded<TextAsset> FindText(const OrderedMap<std::string, Loaded<TextAsset>>& texts, std::string_view name,
                           const char* whenEmpty, const char* whenMissing) {
    // Only the last part of the name counts, in lower case, as in the keys that Fill() creates:
    // "Tables/Items" looks for "items". An extension in the name is not removed and must match
    // too.
    const std::string key = ToLower(FileNameOf(name));
    const auto* const text = texts.Find(key);
    if (!text) Debug::LogErrorFormat(texts.empty() ? whenEmpty : whenMissing, key);
    return text ? *text : nullptr;
}

// The parameters are taken by value because the routine continues after its caller has returned,
// when references to the caller's objects could have become invalid.
Routine UrlLoadTexture(std::string url, std::function<void(Loaded<Texture>)> onFinish) {
    FileRequest download(std::move(url));
    co_await download.Send();
    // `onFinish` runs only with a texture. After a failure there is just the log entry, so a
    // caller must not wait for the callback.
    if (const auto texture = download.ReadTexture(); texture && onFinish) {
        onFinish(texture);
    } else {
        Debug::LogErrorFormat("加载截图出错！ {0} {1}", download.url, download.error);
    }
}

}  // namespace

CLoaderHelper::CLoaderHelper() : m_asyncLoader(std::make_unique<CAsyncLoader>()) {}

CLoaderHelper::~CLoaderHelper() = default;

bool CLoaderHelper::HasAsset(std::string_view resPath) const {
    return HasBundle(resPath) || PackagedResources::Instance().Contains(resPath);
}

Asset CLoaderHelper::LoadAsset(AssetKind kind, std::string_view resPath, ResourceTag tag, bool isCacheAb) {
    // The tag and `isCacheAb` matter only for bundles. A packaged resource is loaded without them.
    if (IsPackaged(resPath)) return PackagedResources::Instance().Load(resPath, kind);
    return CSyncLoader::LoadAsset(kind, resPath, tag, isCacheAb);
}

Asset CLoaderHelper::LoadAsset(AssetKind kind, std::string_view resPath, std::string_view objName, ResourceTag tag,
                               bool isCacheAb) {
    if (objName.empty()) return {};
    const std::vector<Asset> found = LoadAssets(kind, resPath, {std::string(objName)}, tag, isCacheAb);
    // A name that isn't found leaves the list empty, and the caller gets an empty asset.
    return found.size() == 1 ? found.front() : Asset();
}

std::vector<Asset> CLoaderHelper::LoadAssets(AssetKind kind, std::string_view resPath, const Names& objNames,
                                             ResourceTag tag, bool isCacheAb) {
    if (!IsPackaged(resPath)) return CSyncLoader::LoadAssets(kind, resPath, objNames, tag, isCacheAb);
    std::vector<Asset> found;
    for (const std::string& name : objNames) {
        // In the packaged resources, `resPath` is a folder and each name a file in it: "Anim" and
        // "Run" give "Anim/Run". A missing asset is logged and skipped, so the result can be
        // shorter than `objNames`, and its positions need not match the names.
        const std::string path = Format("{0}/{1}", resPath, name);
        if (Asset asset = PackagedResources::Instance().Load(path, kind)) {
            found.push_back(std::move(asset));
        } else {
            Debug::LogErrorFormat("CLoaderHelper::LoadAssets not found res!!! ab path is {0} type is {1}", path,
                                  EnumName(kind));
        }
    }
    return found;
}

std::vector<Asset> CLoaderHelper::LoadAllAssets(AssetKind kind, std::string_view resPath, ResourceTag tag,
                                                bool isCacheAb) {
    if (IsPackaged(resPath)) return PackagedResources::Instance().LoadAll(resPath, kind);
    return CSyncLoader::LoadAllAssets(kind, resPath, tag, isCacheAb);
}

SceneObject* CLoaderHelper::LoadGameObject(std::string_view resPath, ResourceTag tag, bool isCacheAb) {
    return LoadAsset<SceneObject>(resPath, tag, isCacheAb);
}

Loaded<Material> CLoaderHelper::LoadPlayerBodyMaterial(std::string_view materialName, ResourceTag tag) {
    // `isCacheAb` is true here, so a material that comes from a bundle keeps that bundle loaded
    // until its reference is released.
    return LoadAsset<Material>(Format("Object/Player/body/Materials/{0}", materialName), tag, true);
}

bool CLoaderHelper::LoadAsset(AssetKind kind, std::string_view resPath, ResourceTag tag,
                              std::function<void(const Asset&)> callback) {
    if (!IsPackaged(resPath)) return Driven(*m_asyncLoader).LoadAsset(kind, resPath, tag, std::move(callback));
    // A packaged asset is delivered before this method returns, so a caller must have everything
    // ready that its callback uses. The result is true even if the asset was not found and the
    // callback got an empty one.
    if (callback) callback(PackagedResources::Instance().Load(resPath, kind));
    return true;
}

bool CLoaderHelper::LoadAllAssets(AssetKind kind, std::string_view resPath, ResourceTag tag,
                                  std::function<void(const std::vector<Asset>&)> callback) {
    // As with a single asset, the callback runs later only if a bundle must first be loaded.
    if (!IsPackaged(resPath)) return Driven(*m_asyncLoader).LoadLoadAllAssets(kind, resPath, tag, std::move(callback));
    if (callback) callback(PackagedResources::Instance().LoadAll(resPath, kind));
    return true;
}

bool CLoaderHelper::CheckLoadRequestListIsExists(std::string_view resPath) const {
    return m_asyncLoader->CheckLoadRequestListIsExists(resPath);
}

// The key is the bare name, so texts with the same name in different subfolders share one key, and
// the first one loaded stays.
void CLoaderHelper::Fill(Texts& texts, std::string_view folder, ResourceTag tag) {
    for (const auto& text : LoadAllAssets<TextAsset>(folder, tag, false))
        texts.InsertIfAbsent(ToLower(text->name), text);
    // The table now holds the texts itself, so the folder's bundle need not stay loaded for them.
    // For the same reason, `isCacheAb` is false above.
    CResource::Instance().UnloadUnusedAssets(folder);
}

Loaded<TextAsset> CLoaderHelper::GetConfigByName(std::string_view name, ResourceTag tag) {
    if (name.empty()) return nullptr;
    // The whole folder is loaded when the table is empty, so `tag` has an effect only then. If the
    // folder yields no text, the table stays empty and the next call tries again.
    if (m_ConfigTextAsset.empty()) Fill(m_ConfigTextAsset, ConfigPath, tag);
    return FindText(m_ConfigTextAsset, name, "CloaderHelper::GetConfigByName Config is null",
                    "CloaderHelper::GetConfigByName Config name 【{0}】is not find");
}

Loaded<TextAsset> CLoaderHelper::GetLuaOrProtoByName(std::string_view name, ResourceTag tag) {
    if (name.empty()) return nullptr;
    if (m_LuaAndProtoTextAsset.empty()) {
        // Lua comes first, so if a Lua text and a protocol text have the same name, the Lua text
        // is found.
        for (const char* const folder : {LuaPath, ProtoPath}) Fill(m_LuaAndProtoTextAsset, folder, tag);
    }
    return FindText(m_LuaAndProtoTextAsset, name, "CloaderHelper::GetLuaOrProtoByName LuaAndProto is null",
                    "CloaderHelper::GetLuaOrProtoByName LuaAndProto path 【{0}】is not find");
}

void CLoaderHelper::ClearConfigCache(bool isUseResourceUnloadAssets, bool isAsync) {
    // The table gives up its texts before unused assets are released. The next GetConfigByName()
    // finds it empty and loads the folder again.
    m_ConfigTextAsset.Clear();
    CResource::Instance().ReleaseUnusedAssets(isUseResourceUnloadAssets, isAsync);
}

void CLoaderHelper::ClearLuaAndProtoCache(bool isUseResourceUnloadAssets, bool isAsync) {
    // Cleared first for the same reason as the configuration table; the next lookup loads both
    // folders again.
    m_LuaAndProtoTextAsset.Clear();
    CResource::Instance().ReleaseUnusedAssets(isUseResourceUnloadAssets, isAsync);
}

void CLoaderHelper::LoadTextureByUrl(std::string_view path, Component& component,
                                     std::function<void(Loaded<Texture>)> onFinish) {
    component.StartRoutine(UrlLoadTexture(Format("file:///{0}", path), std::move(onFinish)));
}

std::string CLoaderHelper::GetFilePath(std::string_view file) const {
    // Backslashes are replaced in the whole result, including the data folder's own path, and not
    // only in `file`.
    return ReplaceAll(ResPath::PersistentDataPath().append(file), "\\", "/");
}

bool CLoaderHelper::IsHaveFile(std::string_view path) const {
    // Unless IS_DEV is set, this looks only where an update installs bundles, so it returns false
    // for a bundle that exists only among those that came with the program. While IS_DEV is set,
    // `path` itself is checked as a file.
    return !path.empty() && CCommonPath::Exists(CCommonPath::GetResFullPath(path));
}

void CLoaderHelper::OnUpdate() {
    // While IS_DEV is set, IsPackaged() keeps new requests away from the queue, so the queue is
    // not updated.
    if (!CCommonPath::Instance().IS_DEV()) m_asyncLoader->OnUpdate();
}

void CLoaderHelper::OnApplicationQuit() {
    if (!CCommonPath::Instance().IS_DEV()) m_asyncLoader->OnClose();
}

void CLoaderHelper::OnLevelWasLoaded() {
    // The returned object is not used; the call only ensures that the CResource exists.
    CResource::Instance();
}

}  // namespace Loader
