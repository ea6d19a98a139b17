// Loads assets by resource path from the bundles of an update, as listed in the update's bundle map. This class is
// independent of the reference-counted cache in loader/. It keeps assets until the next scene. It closes a bundle that
// hasn't been used for a while, unless the bundle was opened because another one depends on it.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "base/Event.h"
#include "base/Singleton.h"
#include "client/resources/Asset.h"
#include "client/resources/format/BundleMap.h"

namespace hc {
class AssetBundle;
}

namespace Loader {

using namespace hc;

class CDynamicLoader : public Singleton<CDynamicLoader> {
public:
    static constexpr double ReleaseInterval = 15;  // real seconds until an unused bundle is closed

    CDynamicLoader();
    ~CDynamicLoader();

    void Init();
    // Reads the update's bundle map. If the file is missing, the current map stays.
    void GetBundleMap();
    // Replaces the map. If the text is malformed, that is logged, and the entries before the fault are used.
    void ParseBundleMap(std::string_view text);

    bool IsDynamicRes(std::string_view name) const;
    template <class T>
    Loaded<T> SyncGetAsset(std::string_view name) {
        return SyncGetAsset(name).As<T>();
    }
    Asset SyncGetAsset(std::string_view name);
    // Does nothing if an asset with that name is cached already.
    void CacheAsset(std::string name, Asset obj);
    void EnsureBundleDepency(const std::string& bName);
    bool IsOpen(const std::string& bName) const { return cachedBundleDic.contains(bName); }

    void OnUpdate() { FixUnloadBundle(); }
    void OnLeaveScene() { ClearCache(); }
    void ClearCache();

private:
    struct BundleAccessInfo {
        double touchTime = 0;
        std::unique_ptr<AssetBundle> bundle;
        bool isDependency = false;
    };

    void AddToMap(DynamicBundleItem item);
    AssetBundle* Touch(const std::string& bName, bool isDependency);
    void FixUnloadBundle();

    std::map<std::string, std::string> dynamicAssetMap;  // name of the bundle for each resource path
    std::map<std::string, DynamicBundleItem> allBundleInfoMap;
    std::map<std::string, Asset> cachedAssetDic;
    std::map<std::string, BundleAccessInfo> cachedBundleDic;
    Subscription m_sceneLoaded;
};

}  // namespace Loader
