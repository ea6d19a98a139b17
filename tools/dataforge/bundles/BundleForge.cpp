/*
 * Groups a package's files into named bundles and packs each group as a zip archive. The functions
 * that make bundles first fill a Contents map, which Zipped turns into bytes. The files of the big
 * packages go through MakeStartPackages, and MakeEncryptedPackages encrypts its result. The others
 * go through MakeAssetBundles, which also searches their contents for references, to write a
 * manifest and a map of dependencies. Bundle names are in lower case everywhere, so they must be
 * built with BundleName to match.
 */
#include "tools/dataforge/bundles/BundleForge.h"

#include <algorithm>
#include <pugixml.hpp>
#include <set>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/Text.h"
#include "base/zip/Zip.h"
#include "client/resources/format/BundleManifest.h"
#include "client/resources/format/BundleMap.h"
#include "client/resources/format/CryptographyHelper.h"
#include "client/resources/format/ResourceFile.h"

namespace hc {

namespace fs = std::filesystem;

namespace {

using Contents = std::map<std::string, std::vector<ZipEntry>>;  // files by the name of their bundle
using Names = std::set<std::string>;

constexpr const char* kBigPackages[] = {"lua", "proto", "config"};

std::string BundleName(std::string_view resourcePath) {
    return ToLower(resourcePath) + ".ab";
}

// Throws rather than returning an empty text, so that an unreadable file can't end up as an empty
// entry in a bundle.
std::string ContentOf(const PackagedFile& file) {
    std::optional<std::string> content = ReadFile(file.location);
    if (!content) throw MissingError(Format("{0} can't be read.", file.location.string()));
    return std::move(*content);
}

// Returns each bundle as a zip archive. It isn't compressed, because it loads faster that way. An update's archive
// compresses the bundles that it contains.
Bundles Zipped(const Contents& contents) {
    Bundles bundles;
    for (const auto& [name, entries] : contents) bundles[name] = MakeZip(entries, Packing::Stored);
    return bundles;
}

// The result points into `file.path`, so it is valid only as long as `file`.
std::string_view TopFolder(const ResourceFile& file) {
    return Split(file.path, '/').front();
}

bool IsOfBigPackage(const ResourceFile& file) {
    return std::ranges::find(kBigPackages, TopFolder(file)) != std::end(kBigPackages);
}

// Returns the name by which the client's script host asks for a script or a schema file. Other files keep their names.
std::string NameInPackage(const ResourceFile& file) {
    const std::string_view folder = TopFolder(file);
    // The folder's name is cut off and the rest is in lower case: "lua/Main.lua" becomes
    // "assets/tmpcopy/lua_txt/main.lua.bytes".
    if (folder == "lua") return Format("assets/tmpcopy/lua_txt{0}.bytes", ToLower(file.fileName.substr(folder.size())));
    return folder == "proto" && !file.fileName.ends_with(".txt") ? file.fileName + ".txt" : file.fileName;
}

// Returns the bundles to which a template, material, clip or animator plan refers. Its attributes name other assets:
// alone, in lists, or after an "@".
Names BundlesNamedIn(const ZipEntry& entry, const Contents& all) {
    Names names;
    pugi::xml_document document;
    // Content that isn't XML, such as an image, refers to nothing.
    if (!Trim(entry.content).starts_with('<') || !document.load_string(entry.content.c_str())) return names;
    for (const pugi::xpath_node& found : document.select_nodes("//@*[name() != 'name']")) {
        for (std::string_view word : Split(found.attribute().value(), ';')) {
            word = Trim(word);
            if (word.starts_with('@')) word.remove_prefix(1);
            // Only names of existing bundles count, so numbers and other plain values drop out.
            // From "@ui/Coin; 12", this keeps "ui/coin.ab" if there is such a bundle.
            if (all.contains(BundleName(word))) names.insert(BundleName(word));
        }
    }
    return names;
}

void CollectDependencies(const std::string& bundle, const std::map<std::string, Names>& direct, Names& needed) {
    for (const std::string& name : direct.at(bundle)) {
        // Goes on only from names that are new in `needed`. Otherwise, two bundles that refer to
        // each other would recurse without end.
        if (needed.insert(name).second) CollectDependencies(name, direct, needed);
    }
}

BundleManifest ManifestOf(const Contents& contents) {
    std::map<std::string, Names> direct;
    for (const auto& [name, entries] : contents) {
        // Each bundle needs its own key in `direct`, even without references, since
        // CollectDependencies uses at(). The key is created per entry, so a bundle in `contents`
        // must have at least one.
        for (const ZipEntry& entry : entries) direct[name].merge(BundlesNamedIn(entry, contents));
    }
    BundleManifest manifest;
    for (const auto& [name, entries] : contents) {
        Names needed;
        CollectDependencies(name, direct, needed);
        // A bundle gets into its own set if it names itself or is part of a circle, such as a to b
        // to a.
        needed.erase(name);
        manifest.dependencies[name].assign(needed.begin(), needed.end());
    }
    return manifest;
}

std::string MapOf(const Contents& contents, const BundleManifest& manifest) {
    std::vector<Loader::DynamicBundleItem> items;
    for (const auto& [name, entries] : contents) {
        // The reference is valid only until the next emplace_back, so the item must be completed
        // within this round.
        Loader::DynamicBundleItem& item = items.emplace_back();
        item.bundleName = name;
        item.allDep = manifest.GetAllDependencies(name);
        for (const ZipEntry& entry : entries) {
            item.allAssets.push_back(std::string(Loader::BundleMap::kAssetPrefix) + ToLower(entry.name));
        }
    }
    return Loader::BundleMap::Write(items);
}

// Adds a bundle for each folder of clips, since a figure loads all its clips by their folder.
void AddFoldersOfClips(const std::vector<PackagedFile>& files, Contents& contents) {
    // Groups files by their direct parent folder, so clips in a subfolder don't count for the
    // folder above. The pointers refer to `files`, which mustn't change meanwhile.
    std::map<std::string, std::vector<const PackagedFile*>> folders;
    for (const PackagedFile& file : files)
        folders[BundleName(fs::path(file.path).parent_path().string())].push_back(&file);
    for (const auto& [name, members] : folders) {
        const auto isClip = [](const PackagedFile* file) { return file->kind == AssetKind::Clip; };
        // One file of another kind is enough to leave out the folder's bundle.
        if (!std::ranges::all_of(members, isClip)) continue;
        for (const PackagedFile* file : members) contents[name].push_back({file->fileName, ContentOf(*file)});
    }
}

}  // namespace

Bundles MakeStartPackages(const fs::path& package) {
    Contents contents;
    // Creates all three bundles even if the package has no files for them. MakeEncryptedPackages
    // relies on that when it calls at().
    for (const char* const name : kBigPackages) contents[BundleName(name)];
    for (const PackagedFile& file : ListPackage(package)) {
        if (IsOfBigPackage(file))
            contents[BundleName(TopFolder(file))].push_back({NameInPackage(file), ContentOf(file)});
        // Not an alternative to the case above: a file "config/conststring_..." goes into "config"
        // and also into a bundle of its own.
        if (file.path == "url/serverconfig" || file.path.starts_with("config/conststring_")) {
            contents[BundleName(file.name())].push_back({file.fileName, ContentOf(file)});
        }
    }
    return Zipped(contents);
}

Bundles MakeEncryptedPackages(const fs::path& package) {
    const Bundles plain = MakeStartPackages(package);
    Bundles encrypted;
    for (const char* const name : kBigPackages) {
        // Encrypts the finished archive as a whole, not its single entries.
        std::optional<std::string> bytes = CryptographyHelper::DES::Instance().DESEncrypt(plain.at(BundleName(name)));
        if (!bytes)
            throw Error(
                Format("Set {0} to KEY:VECTOR, with 16 and 32 hexadecimal digits.", CryptographyHelper::DES::kSetting));
        encrypted[BundleName(name)] = std::move(*bytes);
    }
    return encrypted;
}

Bundles MakeAssetBundles(const fs::path& package) {
    std::vector<PackagedFile> files = ListPackage(package);
    std::erase_if(files, IsOfBigPackage);
    Contents contents;
    // Paths that differ only in upper and lower case share one bundle, because BundleName ignores
    // case.
    for (const PackagedFile& file : files) contents[BundleName(file.path)].push_back({file.fileName, ContentOf(file)});
    // Must come before ManifestOf, so that the folders' bundles get into the manifest and the map,
    // with their dependencies.
    AddFoldersOfClips(files, contents);

    const BundleManifest manifest = ManifestOf(contents);
    Bundles bundles = Zipped(contents);
    // The manifest and the map are added after both were computed from `contents`, so neither
    // lists itself. The map is stored as it is, without a zip archive around it.
    bundles["Android"] = MakeZip({{BundleManifest::kAssetName, manifest.ToText()}});
    bundles[Loader::BundleMap::kFileName] = MapOf(contents, manifest);
    return bundles;
}

void WriteBundles(const Bundles& bundles, const fs::path& streamingFolder) {
    for (const auto& [name, bytes] : bundles) {
        const fs::path file = streamingFolder / "Android" / name;
        // A missing file reads as nullopt, which differs from any content, so it is written. Files
        // on the disk that aren't in `bundles` stay there.
        if (ReadFile(file) != bytes) WriteFile(file, bytes);
    }
}

}  // namespace hc
