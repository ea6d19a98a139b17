// The resources that came with the program, as single files. A file's place in the package determines its resource
// path:
//
//     art/Court/floor.png      "Court/floor"
//     lua/Hall/Shop.lua        "lua/Hall/Shop.lua": the folders "lua", "Audio", "proto" and "url" stay in the path
//     Common.txt               "config/Common": files outside any folder are tables
//
// The folder "streaming" contains bundles instead (loader/CCommonPath.h).
//
// Opening a package also registers its templates and assets with the stage, so that they can refer to each other.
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
    // Opens a package. Call this once, before anything is loaded. Otherwise the first use opens the folder in the
    // environment variable HC_DATA, or "data" beside the program's folder.
    void Open(const std::filesystem::path& package);
    // Adds the files of another package to those of the package that is already open.
    void Add(const std::filesystem::path& package);
    const std::filesystem::path& folder();
    // Returns the folder of the bundles that came with the program: "streaming" in the package, unless another is set.
    std::filesystem::path streamingFolder();
    void set_streamingFolder(std::filesystem::path bundles) { m_streamingFolder = std::move(bundles); }

    // Whether `path` is the resource path of a file or folder.
    bool Contains(std::string_view path);
    // Returns an empty Asset if the file is missing or damaged. Damage is also logged.
    Asset Load(std::string_view path, AssetKind kind = AssetKind::Any);
    // Loads all files in the folder `path` and its subfolders, sorted by path.
    std::vector<Asset> LoadAll(std::string_view path, AssetKind kind);

private:
    void OpenDefaultPackage();
    const PackagedFile* Find(std::string_view path, AssetKind kind);
    std::vector<const PackagedFile*> FilesBelow(std::string_view folder);

    std::filesystem::path m_folder;
    std::filesystem::path m_streamingFolder;
    std::multimap<std::string, PackagedFile> m_files;  // by resource path in lower case
};

// Loads a file through the stage. Returns an empty Asset for a text, which the stage doesn't load, and for a damaged
// file, which is also logged.
Asset LoadFromStage(const ResourceFile& file);

}  // namespace hc
