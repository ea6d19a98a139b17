/*
 * Joins file names to the two root folders that the constructor sets, and empties folders on
 * request. ClearCachePath() hands a folder under CachePath to ClearFolder(), which works downwards
 * by recursion and ignores errors, so a file that can't be deleted stays.
 */
#include "client/resources/paths/CGamePath.h"

#include <algorithm>
#include <vector>

#include "base/Text.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/loader/CCommonPath.h"

namespace GameCore {

namespace fs = std::filesystem;

namespace {

// Appending "" and taking the parent turns both "a/b" and "a/b/" into "a/b". With a trailing
// slash, the system could follow a link, which would then pass for a folder.
bool IsRealFolder(const fs::path& path) {
    std::error_code missing;
    return fs::is_directory(fs::symlink_status((path / "").parent_path(), missing));
}

// Lists the whole folder first, so that deleting entries can't disturb the iteration. An
// unreadable folder gives an empty list.
std::vector<fs::path> EntriesOf(const fs::path& folder) {
    std::error_code unreadable;
    return {fs::directory_iterator(folder, unreadable), fs::directory_iterator()};
}

}  // namespace

CGamePath::CGamePath()
    : StreamingPath(hc::ResourceLoadManager::streamingAssetsPath() + "/"), CachePath(hc::ResPath::RLOCALPATH() + "/") {}

std::string CGamePath::MakeCachePath(std::string_view filename) {
    return Instance().CachePath + std::string(filename);
}

std::string CGamePath::MakeStreamingPath(std::string_view filename) {
    return Instance().StreamingPath + std::string(filename);
}

std::string CGamePath::AppendDirectoryChar(std::string_view dir) {
    return std::string(dir) + (dir.empty() || dir.ends_with('\\') ? "" : "\\");
}

std::string CGamePath::Standardize(std::string_view path) {
    return hc::ReplaceAll(path, "\\", "/");
}

// Does nothing if there is no cache folder, because the path would then begin at the root of the file system.
void CGamePath::ClearCachePath(std::string_view dir) {
    // The constructor appends "/", so a missing cache folder leaves a length of 1, not 0.
    if (Instance().CachePath.size() > 1) ClearFolder(MakeCachePath(dir));
}

void CGamePath::ClearFolder(const fs::path& dir) {
    if (!IsRealFolder(dir)) return;
    for (const fs::path& entry : EntriesOf(dir)) {
        std::error_code ignored;
        if (!IsRealFolder(entry)) {
            fs::remove(entry, ignored);
        } else if (!std::ranges::all_of(EntriesOf(entry), IsRealFolder)) {
            ClearFolder(entry);
        }
    }
}

}  // namespace GameCore
