/*
 * Finds an asset in two steps: `dynamicAssetMap` gives the bundle for a resource path, and
 * `allBundleInfoMap` gives that bundle's contents and dependencies. Init() reads the map and
 * subscribes to scene changes. SyncGetAsset() then opens the bundle and its dependencies through
 * Touch(), and caches what it loads. Assets and bundles expire separately: a new scene empties the
 * asset cache, while OnUpdate() closes bundles by time.
 */
#include "client/resources/bundles/CDynamicLoader.h"

#include "base/Clock.h"
#include "base/Debug.h"
#include "base/Files.h"
#include "client/resources/bundles/AssetBundle.h"
#include "client/resources/loader/CCommonPath.h"
#include "stage/play/Scenes.h"
#include "stage/render/Assets.h"

namespace Loader {

namespace {

std::string Downloaded(std::string_view file) {
    return CCommonPath::AB_ROOT_DIR().append(file);
}

}  // namespace

CDynamicLoader::CDynamicLoader() = default;
CDynamicLoader::~CDynamicLoader() = default;

void CDynamicLoader::Init() {
    m_sceneLoaded = Scenes::Instance().loaded.Add([this](const std::string&, SceneMode) { OnLeaveScene(); });
    GetBundleMap();
}

void CDynamicLoader::GetBundleMap() {
    if (const auto text = ReadFile(Downloaded(BundleMap::kFileName))) ParseBundleMap(*text);
}

void CDynamicLoader::ParseBundleMap(std::string_view text) {
    dynamicAssetMap.clear();
    allBundleInfoMap.clear();
    try {
        BundleMap::Read(text, [this](DynamicBundleItem item) { AddToMap(std::move(item)); });
    } catch (const FormatError& error) {
        Debug::LogErrorFormat("{0}: {1}", BundleMap::kFileName, error.what());
    }
}

void CDynamicLoader::AddToMap(DynamicBundleItem item) {
    // Copied because the item is moved from below, while the name is still needed for the error
    // message.
    const std::string name = item.bundleName;
    // KeyOf() keeps the case, but lookups use lower case, so the map must list its paths in lower
    // case. If two bundles list the same asset, the first one keeps it.
    for (const std::string& asset : item.allAssets) dynamicAssetMap.emplace(BundleMap::KeyOf(asset), name);
    if (!allBundleInfoMap.emplace(name, std::move(item)).second) throw FormatError(name + " occurs twice.");
}

bool CDynamicLoader::IsDynamicRes(std::string_view name) const {
    const auto mapped = dynamicAssetMap.find(ToLower(name));
    return mapped != dynamicAssetMap.end() && CCommonPath::Exists(Downloaded(mapped->second));
}

Asset CDynamicLoader::SyncGetAsset(std::string_view name) {
    const std::string key = ToLower(name);
    const auto mapped = dynamicAssetMap.find(key);
    if (mapped == dynamicAssetMap.end() || mapped->second.empty()) return {};
    // This doesn't touch the bundle, which may therefore be closed while its asset is still
    // cached.
    if (const auto held = cachedAssetDic.find(key); held != cachedAssetDic.end()) return held->second;

    const AssetBundle* const bundle = Touch(mapped->second, false);
    EnsureBundleDepency(mapped->second);
    // The key "prefab/gui/tip" is shortened to "tip", because LoadAsset() matches a name with
    // folders only if it also has the extension.
    const Asset asset = bundle ? bundle->LoadAsset(FileNameOf(key)) : Asset();
    CacheAsset(key, asset);
    return asset;
}

void CDynamicLoader::CacheAsset(std::string name, Asset obj) {
    // An empty asset isn't kept, so a failed load is tried again at the next request.
    if (obj) cachedAssetDic.emplace(std::move(name), std::move(obj));
}

AssetBundle* CDynamicLoader::Touch(const std::string& bName, bool isDependency) {
    auto open = cachedBundleDic.find(bName);
    if (open == cachedBundleDic.end()) {
        auto bundle = AssetBundle::LoadFromFile(Downloaded(bName));
        if (!bundle) return nullptr;
        // `isDependency` is fixed when the bundle is opened. A later Touch() renews only the time.
        open = cachedBundleDic.emplace(bName, BundleAccessInfo{0, std::move(bundle), isDependency}).first;
    }
    open->second.touchTime = Clock::Seconds();
    return open->second.bundle.get();
}

// Opens all bundles on which this one depends before it reads any of them, since they may depend on each other.
void CDynamicLoader::EnsureBundleDepency(const std::string& bName) {
    const auto item = allBundleInfoMap.find(bName);
    if (item == allBundleInfoMap.end()) return;
    std::vector<std::pair<const AssetBundle*, const DynamicBundleItem*>> opened;
    // Only this bundle's own list is followed, so a dependency of a dependency is opened only if
    // it is listed here too.
    for (const std::string& name : item->second.allDep) {
        const auto needed = allBundleInfoMap.find(name);
        if (IsOpen(name) || needed == allBundleInfoMap.end()) continue;
        if (const AssetBundle* const bundle = Touch(name, true)) opened.emplace_back(bundle, &needed->second);
    }
    for (const auto& [bundle, needed] : opened) {
        for (const std::string& asset : needed->allAssets) CacheAsset(asset, bundle->LoadAsset(asset));
    }
}

void CDynamicLoader::FixUnloadBundle() {
    std::erase_if(cachedBundleDic, [](const auto& open) {
        // A bundle last touched at 100 s is closed by the first update after 115 s.
        return !open.second.isDependency && Clock::Seconds() - open.second.touchTime > ReleaseInterval;
    });
}

void CDynamicLoader::ClearCache() {
    // The cache gives up its own references first, so that they don't keep assets in use when the
    // stage forgets the unused ones.
    cachedAssetDic.clear();
    Assets::Instance().ForgetUnused();
}

}  // namespace Loader
