// Derives a resource's path and kind from the name of its file. The same rule applies in the package's folders, in
// bundles, and in the tools that create and check them.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "client/resources/Asset.h"

namespace hc {

struct ResourceFile {
    // Derives the resource path and the kind from the file's name. The path omits a known file extension, such as
    // ".png", but keeps an unknown one, such as ".lua".
    explicit ResourceFile(std::string_view nameWithExtension);

    std::string fileName;  // "Court/floor.png"
    std::string path;      // "Court/floor"
    AssetKind kind = AssetKind::TextAsset;

    std::string name() const;  // "floor"
    Asset AsText(std::string content) const;
};

struct PackagedFile : ResourceFile {
    std::filesystem::path location;
};

// Returns all resources of a package (PackagedResources.h), sorted by path in lower case, then by kind.
std::vector<PackagedFile> ListPackage(const std::filesystem::path& package);

// Returns the last part of a path: "Tip.xml" for "Prefab/GUI/Tip.xml". Accepts slashes and backslashes.
std::string_view FileNameOf(std::string_view path);

}  // namespace hc
