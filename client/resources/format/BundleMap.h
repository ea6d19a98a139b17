// The index "bundlemap.map.txt" that comes with an update. It lists the assets in each bundle, and the other bundles on
// which that bundle depends.
//
//     BundleCount:1
//     prefab/gui/tip.ab
//     Asset:1
//      assets/resources/prefab/gui/tip.xml
//     Dep:1
//      atlas/ui.ab
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace Loader {

struct DynamicBundleItem {
    std::vector<std::string> allAssets;
    std::vector<std::string> allDep;
    std::string bundleName;
};

namespace BundleMap {

inline constexpr const char* kFileName = "bundlemap.map.txt";
inline constexpr std::string_view kAssetPrefix = "assets/resources/";

// Calls `take` for each bundle in the map. Throws FormatError at the first one that is malformed.
void Read(std::string_view text, const std::function<void(DynamicBundleItem)>& take);
std::string Write(const std::vector<DynamicBundleItem>& items);
// Returns an asset's resource path, such as "prefab/gui/tip". Throws FormatError if `assetPath` has no file extension.
std::string KeyOf(std::string_view assetPath);

}  // namespace BundleMap

}  // namespace Loader
