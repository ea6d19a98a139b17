/*
 * Finds and loads the single files of a package by resource path. Open() and Add() register the
 * files with the stage and enter them in m_files under their path in lower case. Find() looks for
 * one file there and FilesBelow() for a folder's files, and both first open the default package if
 * none is open. LoadFile() then reads a text directly and leaves all other kinds to the stage.
 */
#include "client/resources/PackagedResources.h"

#include <cstdlib>

#include "base/Debug.h"
#include "base/Files.h"
#include "client/resources/bundles/AssetBundle.h"
#include "stage/objects/FileOverrides.h"
#include "stage/objects/Templates.h"
#include "stage/play/AnimatorPlan.h"
#include "stage/play/Clip.h"
#include "stage/render/Assets.h"

namespace hc {

namespace fs = std::filesystem;

namespace {

Asset ReadFromStage(const ResourceFile& file) {
    Assets& assets = Assets::Instance();
    switch (file.kind) {
        case AssetKind::Template: {
            // Find() gives nullptr for an unknown template, which becomes an empty Asset here
            // without a log entry.
            const SceneObject* const original = Templates::Instance().Find(file.path);
            return original ? Asset(file.name(), *original) : Asset();
        }
        case AssetKind::Atlas:
            return {file.name(), assets.atlas(file.path)};
        case AssetKind::Texture:
            return {file.name(), assets.texture(file.path)};
        case AssetKind::Material:
            return {file.name(), assets.material(file.path)};
        case AssetKind::Mesh:
            return {file.name(), assets.mesh(file.path)};
        case AssetKind::AudioClip:
            return {file.name(), assets.sound(file.path)};
        case AssetKind::Clip:
            return {file.name(), assets.file<Clip>(file.path)};
        case AssetKind::AnimatorPlan:
            return {file.name(), assets.file<AnimatorPlan>(file.path)};
        // The stage has no loader for these two, so they end in the empty Asset below.
        case AssetKind::Any:
        case AssetKind::TextAsset:
            break;
    }
    return {};
}

bool IsOfKind(const ResourceFile& file, AssetKind kind) {
    return kind == AssetKind::Any || file.kind == kind;
}

Asset LoadFile(const PackagedFile& file) {
    if (file.kind != AssetKind::TextAsset) return LoadFromStage(file);
    std::optional<std::string> content = ReadFile(file.location);
    return content ? file.AsText(std::move(*content)) : Asset();
}

}  // namespace

Asset LoadFromStage(const ResourceFile& file) {
    try {
        return ReadFromStage(file);
    } catch (const Error& error) {
        Debug::LogErrorFormat("{0} can't be loaded: {1}", file.fileName, error.what());
        return {};
    }
}

void PackagedResources::Open(const fs::path& package) {
    // A folder that isn't empty marks the package as open. Add() doesn't set it, so after Add()
    // alone, the first search still opens the default package.
    m_folder = package;
    Add(package);
    FileOverrides::Instance().read = ReadBundledFile;
}

void PackagedResources::Add(const fs::path& package) {
    Templates::Instance().AddFolder(package / "art");
    for (PackagedFile& file : ListPackage(package)) {
        Assets::Instance().AddFile(file.fileName, file.location);
        // The name, location and path are used before the next line moves the file away.
        std::string key = ToLower(file.path);
        // Several files can have the same path if they differ in kind, so this is a multimap.
        // Equal keys keep their order of insertion, so for the same path and kind, Find() prefers
        // the package that was added first.
        m_files.emplace(std::move(key), std::move(file));
    }
}

void PackagedResources::OpenDefaultPackage() {
    if (!m_folder.empty()) return;
    const char* const named = std::getenv("HC_DATA");
    Open(named ? fs::path(named) : ProgramFolder().parent_path() / "data");
}

const fs::path& PackagedResources::folder() {
    OpenDefaultPackage();
    return m_folder;
}

fs::path PackagedResources::streamingFolder() {
    return m_streamingFolder.empty() ? folder() / "streaming" : m_streamingFolder;
}

const PackagedFile* PackagedResources::Find(std::string_view path, AssetKind kind) {
    OpenDefaultPackage();
    for (auto [at, end] = m_files.equal_range(ToLower(path)); at != end; ++at) {
        if (IsOfKind(at->second, kind)) return &at->second;
    }
    return nullptr;
}

std::vector<const PackagedFile*> PackagedResources::FilesBelow(std::string_view folder) {
    OpenDefaultPackage();
    // The slash at the end keeps "Court" from matching "courtyard/floor": only keys that start
    // with "court/" count.
    const std::string prefix = ToLower(folder) + (folder.ends_with('/') ? "" : "/");
    std::vector<const PackagedFile*> files;
    // In the sorted map, all keys with the prefix are neighbours. The loop starts at the first of
    // them and stops at the first key without it.
    for (auto at = m_files.lower_bound(prefix); at != m_files.end() && at->first.starts_with(prefix); ++at) {
        files.push_back(&at->second);
    }
    return files;
}

bool PackagedResources::Contains(std::string_view path) {
    // A folder has no entry of its own. It exists only if some file lies below it.
    return Find(path, AssetKind::Any) || !FilesBelow(path).empty();
}

Asset PackagedResources::Load(std::string_view path, AssetKind kind) {
    const PackagedFile* const file = Find(path, kind);
    return file ? LoadFile(*file) : Asset();
}

std::vector<Asset> PackagedResources::LoadAll(std::string_view path, AssetKind kind) {
    std::vector<Asset> assets;
    for (const PackagedFile* const file : FilesBelow(path)) {
        if (!IsOfKind(*file, kind)) continue;
        // A file that can't be loaded is left out, so the result can be shorter than the folder's
        // list.
        if (Asset asset = LoadFile(*file)) assets.push_back(std::move(asset));
    }
    return assets;
}

}  // namespace hc
