/*
 * Serves a request in two stages: LoadBundle() finds or reads the bundle and settles its
 * references, then the asset functions pick from the cache entry by kind or name. LoadBundle()
 * asks CResource first and reads the file if the path isn't cached. The returned entries belong to
 * CResource, so a pointer is good until the bundle is cleared.
 */
#include "client/resources/loader/CSyncLoader.h"

#include "base/Debug.h"
#include "client/resources/bundles/AssetBundle.h"
#include "client/resources/loader/CCommonPath.h"
#include "client/resources/loader/CResource.h"

namespace Loader::CSyncLoader {

namespace {

CAssetCache* LoadOrComplain(const char* who, AssetKind kind, std::string_view resPath, ResourceTag tag,
                            bool isCacheAb) {
    CAssetCache* const entry = LoadBundle(resPath, tag, isCacheAb);
    if (!entry) {
        Debug::LogErrorFormat("CSyncLoader::{0} not found ab!!! ab path is {1} type is {2}", who, resPath,
                              EnumName(kind));
    }
    return entry;
}

void ComplainOfName(const char* who, AssetKind kind, std::string_view resPath, std::string_view name) {
    Debug::LogErrorFormat("CSyncLoader::{0} not found res!!! ab path is {1}  resName is {2} type is {3}", who, resPath,
                          name, EnumName(kind));
}

}  // namespace

// Dependencies are held once per entry, not once per request, and CResource::Clear() gives them
// back when the entry goes. If `dependencies` is unset, as opposed to empty, this hasn't happened
// yet.
CAssetCache* LoadBundle(std::string_view resPath, ResourceTag tag, bool isCacheAb) {
    CResource& cache = CResource::Instance();
    if (CAssetCache* const known = cache.GetAssetCache(resPath)) {
        known->Tag = tag;
        if (isCacheAb) known->Keep();
        // An entry that came in as another bundle's dependency has no list of its own, so the list
        // is made at the first direct request. HoldDependencies() may add entries meanwhile;
        // `known` stays valid because the map holds them by unique_ptr.
        if (!known->dependencies) known->dependencies = cache.HoldDependencies(resPath, ResourceTag::etDependencie);
        return known;
    }
    std::vector<std::string> dependencies = cache.HoldDependencies(resPath, ResourceTag::etDependencie);
    const std::string file = CCommonPath::GetAbFullPath(resPath);
    auto bundle = AssetBundle::LoadFromFile(file);
    if (!bundle) {
        Debug::LogErrorFormat("加载资源失败: {0}", file);
        // No entry will exist to give these references back later, so they are released at once.
        for (const std::string& path : dependencies) cache.Relase(path);
        return nullptr;
    }
    CAssetCache& entry = cache.Add(resPath, std::move(bundle), tag, isCacheAb);
    entry.dependencies = std::move(dependencies);
    return &entry;
}

Asset LoadAsset(AssetKind kind, std::string_view resPath, ResourceTag tag, bool isCacheAb) {
    const CAssetCache* const entry = LoadOrComplain("LoadAssets", kind, resPath, tag, isCacheAb);
    return entry ? entry->MainAsset(kind) : Asset();
}

Asset LoadAsset(AssetKind kind, std::string_view resPath, std::string_view objName, ResourceTag tag, bool isCacheAb) {
    if (objName.empty()) return {};
    const std::vector<Asset> found = LoadAssets(kind, resPath, {std::string(objName)}, tag, isCacheAb);
    if (found.size() == 1) return found.front();
    ComplainOfName("LoadAsset", kind, resPath, objName);
    return {};
}

std::vector<Asset> LoadAssets(AssetKind kind, std::string_view resPath, const std::vector<std::string>& objNames,
                              ResourceTag tag, bool isCacheAb) {
    // An empty list of names returns before the bundle is looked up, so it neither loads anything
    // nor counts a use.
    CAssetCache* const entry = objNames.empty() ? nullptr : LoadOrComplain("LoadAssets", kind, resPath, tag, isCacheAb);
    if (!entry) return {};
    std::vector<Asset> found;
    for (const std::string& name : objNames) {
        if (Asset asset = entry->GetAsset(name, kind)) {
            found.push_back(std::move(asset));
        } else {
            ComplainOfName("LoadAssets", kind, resPath, name);
        }
    }
    if (found.empty()) Debug::LogFormat("dont have resource: {0}", resPath);
    return found;
}

std::vector<Asset> LoadAllAssets(AssetKind kind, std::string_view resPath, ResourceTag tag, bool isCacheAb) {
    CAssetCache* const entry = LoadOrComplain("LoadAllAssets", kind, resPath, tag, isCacheAb);
    if (!entry) return {};
    std::vector<Asset> found = entry->AllAssets();
    // Filters the local vector, so the cache entry keeps its assets of other kinds.
    std::erase_if(found, [&](const Asset& asset) { return !asset.Is(kind); });
    return found;
}

}  // namespace Loader::CSyncLoader
