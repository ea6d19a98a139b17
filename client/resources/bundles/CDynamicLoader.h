// Serves assets by their resource path from the bundles that an update has brought, as its bundle map lists them. It
// has nothing to do with the counting cache in loader/: what it has read is held until the next scene, and a bundle is
// closed when nobody has asked for it for a while, unless it was opened for the sake of another.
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
    static constexpr double ReleaseInterval = 15;  // real seconds

    CDynamicLoader();
    ~CDynamicLoader();

    void Init();
    // Without the file, the map stays as it was.
    void GetBundleMap();
    // A malformed map is logged; what stands before the fault counts.
    void ParseBundleMap(std::string_view text);

    bool IsDynamicRes(std::string_view name) const;
    template <class T>
    Loaded<T> SyncGetAsset(std::string_view name) {
        return SyncGetAsset(name).As<T>();
    }
    Asset SyncGetAsset(std::string_view name);
    // The first of a name stays.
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

    std::map<std::string, std::string> dynamicAssetMap;  // the bundle of each resource path
    std::map<std::string, DynamicBundleItem> allBundleInfoMap;
    std::map<std::string, Asset> cachedAssetDic;
    std::map<std::string, BundleAccessInfo> cachedBundleDic;
    Subscription m_sceneLoaded;
};

}  // namespace Loader
