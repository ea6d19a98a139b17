// Makes updates from one data package to the next. A folder contains all updates so far: their archives, as
// VERSION/Android.zip, and "list.json", in which clients look for the next one.
#pragma once

#include <cstdint>
#include <filesystem>
#include <set>
#include <string>

#include "tools/dataforge/bundles/BundleForge.h"

namespace hc {

// Writes an update after which all players have the content of the data package `after`, whatever they have installed
// before. Returns warnings for the author, one per line. If the version isn't higher than all others, throws Error, and
// writes nothing. Only the last update may be made again, until it is published.
std::string MakeUpdate(const std::filesystem::path& before, const std::filesystem::path& after, int32_t resVersion,
                       const std::filesystem::path& updates);

// Returns a zip archive with all new and changed bundles, the map of all assets, and a list of deleted bundles. The
// bundles in `outdated` count as changed. If it names "dell_list.txt", the archive has this list even if it is empty.
std::string MakeUpdateArchive(const Bundles& before, const Bundles& after, std::set<std::string> outdated = {});
// Writes the archive to `updates` as VERSION/Android.zip, and adds it to "list.json" there, which is sorted by version.
// The server that sends this list to clients must add a "Url" to each entry.
void PublishUpdate(const std::string& archive, int32_t resVersion, const std::filesystem::path& updates);

}  // namespace hc
