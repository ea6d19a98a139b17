// The resources that came with the program, as single files. The package's folders give the paths:
//
//     art/Court/floor.png      "Court/floor"
//     Common.txt               "config/Common": what lies at the top is a table
//     lua/Hall/Shop.lua        "lua/Hall/Shop.lua"; and so for "Audio", "proto" and "url"
//     streaming/               no resources, but bundles (loader/CCommonPath.h)
//
// Opening it also tells the stage where templates and assets are, so that they find each other.
#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/Singleton.h"
#include "client/resources/Asset.h"
#include "client/resources/format/ResourceFile.h"

namespace hc {

class PackagedResources : public Singleton<PackagedResources> {
public:
    // Once, before anything is loaded. Unless it is called, the package is the one beside the program.
    void Open(const std::filesystem::path& package);
    // More files beside those of the open package.
    void Add(const std::filesystem::path& package);
    const std::filesystem::path& folder();
    // Of the bundles; below the package, unless it is set.
    std::filesystem::path streamingFolder();
    void set_streamingFolder(std::filesystem::path bundles) { m_streamingFolder = std::move(bundles); }

    // A file, or a folder.
    bool Contains(std::string_view path);
    // None when there is no such thing; a damaged one is also logged.
    Asset Load(std::string_view path, AssetKind kind = AssetKind::Any);
    // All in that folder and below it, in the order of their paths.
    std::vector<Asset> LoadAll(std::string_view path, AssetKind kind);

private:
    void OpenUsualOne();
    const PackagedFile* Find(std::string_view path, AssetKind kind);
    std::vector<const PackagedFile*> FilesBelow(std::string_view folder);

    std::filesystem::path m_folder;
    std::filesystem::path m_streamingFolder;
    std::multimap<std::string, PackagedFile> m_files;  // by resource path in lower case
};

// What the stage makes of a file that it knows, other than a text. None, and logged, when it is damaged.
Asset LoadFromStage(const ResourceFile& file);

}  // namespace hc
