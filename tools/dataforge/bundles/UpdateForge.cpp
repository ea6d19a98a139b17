#include "tools/dataforge/bundles/UpdateForge.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "base/Errors.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "base/digest/Md5.h"
#include "base/zip/Zip.h"
#include "client/resources/format/BundleMap.h"

namespace hc {

namespace fs = std::filesystem;

namespace {

using nlohmann::json;

constexpr std::string_view kFolder = "Android/";  // contains all files of an archive
constexpr const char* kObsoleteList = "dell_list.txt";

Bundles AllBundlesOf(const fs::path& package) {
    if (!fs::is_directory(package / "lua")) throw MissingError(Format("{0} isn't a data package.", package.string()));
    Bundles all = MakeStartPackages(package);
    all.merge(MakeAssetBundles(package));
    return all;
}

fs::path ArchiveOf(int32_t resVersion, const fs::path& updates) {
    return updates / std::to_string(resVersion) / "Android.zip";
}

struct ListFile {
    json root;
    std::map<int32_t, json> entries;  // by version
};

ListFile ReadList(const fs::path& updates) {
    const fs::path file = updates / "list.json";
    try {
        ListFile list{json::parse(ReadFile(file).value_or(R"({"Url": "", "Ret": 1, "Version": []})")), {}};
        for (const json& entry : list.root.at("Version")) {
            const json& version = entry.at("Ver");  // a number, or a text with one
            const bool isText = version.is_string();
            list.entries[isText ? ParseStrict<int32_t>(version.get<std::string>()) : version.get<int32_t>()] = entry;
        }
        return list;
    } catch (const std::exception& error) {
        throw FormatError(Format("{0}: {1}", file.string(), error.what()));
    }
}

// Returns the versions of all archives. A folder without one is no update, even if its name is a number: it may be left
// over from a failed attempt, or belong to an app store.
std::set<int32_t> ArchivesIn(const fs::path& updates) {
    std::set<int32_t> versions;
    std::error_code missing;
    for (const fs::path& folder : fs::directory_iterator(updates, missing)) {
        const auto version = ParseNumber<int32_t>(folder.filename().string());
        if (version && fs::exists(ArchiveOf(*version, updates))) versions.insert(*version);
    }
    return versions;
}

// Returns the versions of all updates, also of those that have only an archive or only an entry in the list.
std::set<int32_t> AllVersions(const fs::path& updates) {
    std::set<int32_t> versions = ArchivesIn(updates);
    for (const auto& [version, entry] : ReadList(updates).entries) versions.insert(version);
    return versions;
}

// Throws Error unless the version is higher than all others. The last update may be made again until it is published.
void CheckVersion(int32_t resVersion, const fs::path& updates) {
    const std::map<int32_t, json> entries = ReadList(updates).entries;
    const std::set<int32_t> versions = AllVersions(updates);
    if (versions.empty() || resVersion > *versions.rbegin()) return;
    const auto same = entries.find(resVersion);
    if (resVersion == *versions.rbegin() && same != entries.end() && !same->second.contains("Url")) return;
    throw Error(
        Format("There is already update {0}. Choose a higher version, and use the package of update {0} as OLD. Or, if "
               "you haven't published update {0} yet, delete its folder and its entry in list.json.",
               *versions.rbegin()));
}

using FilesOfUpdate = std::map<std::string, std::optional<std::string>>;

// Reads an archive. The files that it deletes are nullopt, and so is the list of them.
FilesOfUpdate ReadArchive(const fs::path& archive) {
    FilesOfUpdate files;
    try {
        const ZipReader zip = ZipReader::OfFile(archive);
        for (size_t i = 0; i < zip.count(); ++i) {
            const std::string name = zip.name(i);
            if (name.starts_with(kFolder) && !name.ends_with('/')) files[name.substr(kFolder.size())] = zip.Read(i);
        }
    } catch (const FormatError& error) {
        throw FormatError(Format("{0}: {1}", archive.string(), error.what()));
    }
    if (const auto list = files.find(kObsoleteList); list != files.end()) {
        const std::string names = *std::exchange(list->second, std::nullopt);
        for (const std::string_view line : Split(names, '\n')) {
            if (!Trim(line).empty()) files[std::string(Trim(line))] = std::nullopt;
        }
    }
    return files;
}

// Returns whether both bundles contain the same files. Another version of this tool may have packed them differently.
bool HaveSameFiles(const std::string& one, const std::string& other) {
    if (one == other) return true;
    try {
        const ZipReader a = ZipReader::OfBytes(one), b = ZipReader::OfBytes(other);
        bool isSame = a.count() == b.count();
        for (size_t i = 0; isSame && i < a.count(); ++i) isSame = a.name(i) == b.name(i) && a.Read(i) == b.Read(i);
        return isSame;
    } catch (const FormatError&) {
        return false;  // the bundle map is a text
    }
}

// Returns whether the package contains the file with this content or, if that is nullopt, doesn't contain it.
bool IsCurrent(const std::string& name, const std::optional<std::string>& content, const Bundles& package) {
    const auto current = package.find(name);
    return current == package.end() ? !content : content && HaveSameFiles(*content, current->second);
}

// Returns whether the package already has all changes of the update. False if the update has none.
bool Contains(const Bundles& package, int32_t resVersion, const fs::path& updates) {
    if (!fs::exists(ArchiveOf(resVersion, updates))) return false;
    FilesOfUpdate files = ReadArchive(ArchiveOf(resVersion, updates));
    files.erase(Loader::BundleMap::kFileName);
    const auto isInPackage = [&](const auto& file) { return IsCurrent(file.first, file.second, package); };
    return !files.empty() && std::ranges::all_of(files, isInPackage);
}

// Returns the files that some players may not have as they are in `newest`, judging by all updates before this one. An
// update in the list has replaced its files for everybody. One that was taken back has done so only for some players.
std::set<std::string> OutdatedFiles(const Bundles& newest, int32_t resVersion, const fs::path& updates) {
    const std::map<int32_t, json> entries = ReadList(updates).entries;
    std::set<std::string> outdated;
    std::set<std::string> deleted;  // all names in the lists of deleted files that players may have
    for (const int32_t version : ArchivesIn(updates)) {
        if (version == resVersion) continue;
        const bool isListed = entries.contains(version);
        const FilesOfUpdate files = ReadArchive(ArchiveOf(version, updates));
        if (isListed && files.contains(kObsoleteList)) deleted.clear();
        for (const auto& [name, content] : files) {
            if (isListed && IsCurrent(name, content, newest)) {
                outdated.erase(name);
            } else {
                outdated.insert(name);
            }
            if (!content) deleted.insert(name);
        }
        // Some clients repeat the last deletions after an update without a list of them.
        for (const std::string& name : deleted) {
            if (newest.contains(name)) outdated.insert({name, kObsoleteList});
        }
    }
    return outdated;
}

}  // namespace

std::string MakeUpdate(const fs::path& before, const fs::path& after, int32_t resVersion, const fs::path& updates) {
    const auto oldVersion = ParseOr<int32_t>(Trim(ReadFile(before / "streaming/Android/version.txt").value_or("")));
    if (resVersion <= oldVersion) {
        throw ArgumentError(
            Format("Players of the old package wouldn't install the update: its version must be higher than {0}.",
                   oldVersion));
    }
    CheckVersion(resVersion, updates);
    const Bundles old = AllBundlesOf(before);
    if (Contains(old, resVersion, updates)) {
        throw Error(
            Format("OLD already contains update {0}. Choose a higher version. Or, if you haven't published update {0} "
                   "yet, use the package before it as OLD.",
                   resVersion));
    }
    const Bundles newest = AllBundlesOf(after);
    std::string warnings;
    if (old == newest) {
        warnings +=
            "Warning: both packages are the same. That is right only if you undo an update. Otherwise you have copied "
            "OLD too late, or haven't built your changes, and players don't get them.\n";
    }
    if (fs::exists(ArchiveOf(resVersion, updates))) {
        warnings +=
            Format("This replaces update {0}. Whoever has installed that won't install this one.\n", resVersion);
    }
    if (!fs::exists(updates / "list.json") && resVersion > oldVersion + 1) {
        warnings += Format(
            "Warning: there is no list.json in {0}, so the new one names only version {1}. If you have published "
            "earlier updates, write this one to their folder. Otherwise new players never get them.\n",
            updates.string(), resVersion);
    }
    std::set<int32_t> others = AllVersions(updates);
    others.erase(resVersion);
    if (!others.empty() && *others.rbegin() < oldVersion) {
        warnings += Format(
            "Warning: build {0} hasn't been published as an update, so players with an older build get only a part of "
            "it. See \"A new build of the game\" in client/resources/README.md.\n",
            oldVersion);
    }
    PublishUpdate(MakeUpdateArchive(old, newest, OutdatedFiles(newest, resVersion, updates)), resVersion, updates);
    return warnings;
}

std::string MakeUpdateArchive(const Bundles& before, const Bundles& after, std::set<std::string> outdated) {
    const bool replacesList = outdated.erase(kObsoleteList) > 0;
    std::vector<ZipEntry> entries;
    for (const auto& [name, bytes] : after) {
        const auto old = before.find(name);
        const bool isNew = old == before.end() || old->second != bytes || outdated.contains(name);
        // The map is always included, because its existence tells the client that the device has downloaded bundles.
        if (isNew || name == Loader::BundleMap::kFileName) entries.push_back({std::string(kFolder) + name, bytes});
    }
    for (const auto& [name, bytes] : before) outdated.insert(name);
    std::string obsolete;
    for (const std::string& name : outdated) {
        if (!after.contains(name)) obsolete += name + '\n';
    }
    if (!obsolete.empty() || replacesList) entries.push_back({std::string(kFolder) + kObsoleteList, obsolete});
    return MakeZip(entries);
}

void PublishUpdate(const std::string& archive, int32_t resVersion, const fs::path& updates) {
    ReplaceFile(ArchiveOf(resVersion, updates), archive);
    ListFile list = ReadList(updates);
    list.entries[resVersion] = {{"Ver", resVersion}, {"Size", archive.size()}, {"md5", Md5Text(archive)}};
    list.root["Version"] = json::array();
    for (const auto& [version, entry] : list.entries) list.root["Version"].push_back(entry);
    ReplaceFile(updates / "list.json", list.root.dump(2));
}

}  // namespace hc
