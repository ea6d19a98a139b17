/*
 * Turns file names into resource paths and kinds, and lists a package by the same rule. The
 * constructor matches the end of the lower-case name against a table of extensions. ListPackage()
 * passes it each file's folder prefix and relative path. Lower case serves only for comparing and
 * sorting, so the stored paths keep their spelling.
 */
#include "client/resources/format/ResourceFile.h"

#include <algorithm>
#include <map>

#include "base/Text.h"

namespace hc {

namespace fs = std::filesystem;

namespace {

struct FileExtension {
    std::string_view text;
    AssetKind kind;
};
constexpr FileExtension kExtensions[] = {
    {".xml", AssetKind::Template},        {".atlas", AssetKind::Atlas},       {".png", AssetKind::Texture},
    {".jpg", AssetKind::Texture},         {".material", AssetKind::Material}, {".obj", AssetKind::Mesh},
    {".mesh", AssetKind::Mesh},           {".wav", AssetKind::AudioClip},     {".motion", AssetKind::Clip},
    {".states", AssetKind::AnimatorPlan}, {".txt", AssetKind::TextAsset},     {".bytes", AssetKind::TextAsset},
    {".csv", AssetKind::TextAsset},       {".json", AssetKind::TextAsset},
};

// ListPackage() puts this prefix before files that lie directly in the package folder, and the
// constructor recognises tables by it.
constexpr std::string_view kTables = "config/";

// The folders of a package that contain resources, each with the prefix of its files' resource paths.
constexpr std::pair<const char*, const char*> kFolders[] = {
    {"art", ""}, {"Audio", "Audio/"}, {"lua", "lua/"}, {"proto", "proto/"}, {"url", "url/"}};

}  // namespace

// "Court/Floor.PNG" gives the path "Court/Floor" and the kind Texture. "config/items.xml" gives
// "config/items" but stays a TextAsset. With an unknown extension, the path remains the whole name
// and the kind TextAsset.
ResourceFile::ResourceFile(std::string_view nameWithExtension) : fileName(nameWithExtension), path(nameWithExtension) {
    const std::string lower = ToLower(fileName);
    const auto extension =
        std::ranges::find_if(kExtensions, [&](const FileExtension& one) { return lower.ends_with(one.text); });
    if (extension == std::end(kExtensions)) return;
    path.resize(path.size() - extension->text.size());
    // A table is always a text, even if it is an XML file.
    if (!lower.starts_with(kTables)) kind = extension->kind;
}

std::string ResourceFile::name() const {
    return std::string(FileNameOf(path));
}

Asset ResourceFile::AsText(std::string content) const {
    // Some editors write a byte order mark at the start of a file. It must not become part of the text.
    constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
    if (content.starts_with(kByteOrderMark)) content.erase(0, kByteOrderMark.size());
    return {name(), std::make_shared<const TextAsset>(TextAsset{name(), std::move(content)})};
}

std::vector<PackagedFile> ListPackage(const fs::path& package) {
    using Order = std::pair<std::string, AssetKind>;
    // A multimap keeps files whose keys are equal: "a.txt" and "a.json" both give the path "a" and
    // the kind TextAsset, and both stay in the list in the order in which they were found.
    std::multimap<Order, PackagedFile> sorted;
    const auto add = [&](const fs::directory_entry& found, const fs::path& folder, std::string_view prefix) {
        if (!found.is_regular_file()) return;
        const ResourceFile file(std::string(prefix) + found.path().lexically_relative(folder).generic_string());
        sorted.emplace(Order(ToLower(file.path), file.kind), PackagedFile{file, found.path()});
    };
    // With an error code, a folder that can't be opened gives an empty range instead of an
    // exception, so a package may lack some of these folders. The code itself is not read.
    std::error_code missing;
    for (const auto& found : fs::directory_iterator(package, missing)) add(found, package, kTables);
    for (const auto& [name, prefix] : kFolders) {
        const fs::path folder = package / name;
        for (const auto& found : fs::recursive_directory_iterator(folder, missing)) add(found, folder, prefix);
    }
    std::vector<PackagedFile> files;
    for (auto& [order, file] : sorted) files.push_back(std::move(file));
    return files;
}

std::string_view FileNameOf(std::string_view path) {
    // Without a separator, find_last_of() returns npos, and adding 1 wraps to 0, so the whole path
    // is returned. The result points into the argument's characters and must not outlive them.
    return path.substr(path.find_last_of("/\\") + 1);
}

}  // namespace hc
