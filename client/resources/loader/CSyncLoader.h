// Loads a bundle at once, with all that it depends on, and takes assets from it. What fails is logged, and none.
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
