// Loads a bundle synchronously, with all bundles on which it depends, and returns assets from it. If the bundle is
// missing, logs an error and returns an empty result. A missing asset is only logged if it was requested by name.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "client/resources/loader/CAssetCache.h"

namespace Loader::CSyncLoader {

CAssetCache* LoadBundle(std::string_view resPath, ResourceTag tag, bool isCacheAb);

Asset LoadAsset(AssetKind kind, std::string_view resPath, ResourceTag tag, bool isCacheAb);
Asset LoadAsset(AssetKind kind, std::string_view resPath, std::string_view objName, ResourceTag tag, bool isCacheAb);
std::vector<Asset> LoadAssets(AssetKind kind, std::string_view resPath, const std::vector<std::string>& objNames,
                              ResourceTag tag, bool isCacheAb);
std::vector<Asset> LoadAllAssets(AssetKind kind, std::string_view resPath, ResourceTag tag, bool isCacheAb);

}  // namespace Loader::CSyncLoader
