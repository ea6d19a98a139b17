// What the name of a file says: for which resource path it stands, and what kind of asset it holds. The same rule
// holds in the package's folders, in bundles, and for the tools that make and check both.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "client/resources/Asset.h"

namespace hc {

struct ResourceFile {
    // An ending that means nothing to us stays part of the path, as that of "Shop.lua" does.
    explicit ResourceFile(std::string_view nameWithEnding);

    std::string fileName;  // "Court/floor.png"
    std::string path;      // "Court/floor"
    AssetKind kind = AssetKind::TextAsset;

    std::string name() const;  // "floor"
    Asset AsText(std::string content) const;
};

struct PackagedFile : ResourceFile {
    std::filesystem::path location;
};

// All resources of a package (PackagedResources.h), by path in lower case, and of one path by kind.
std::vector<PackagedFile> ListPackage(const std::filesystem::path& package);

// "Tip.xml" of "Prefab/GUI/Tip.xml", with separators of either kind.
std::string_view FileNameOf(std::string_view path);

}  // namespace hc
