// The two folders for the game core's own files, such as archive tables. StreamingPath has files that came with the
// program. CachePath is the game's data folder on the device. Both end in "/".
#pragma once

#include <filesystem>
#include <string>
#include <string_view>

#include "base/Singleton.h"

namespace GameCore {

class CGamePath : public hc::Singleton<CGamePath> {
public:
    CGamePath();

    std::string StreamingPath;
    std::string CachePath;

    static std::string MakeCachePath(std::string_view filename);
    static std::string MakeStreamingPath(std::string_view filename);
    static std::string MakeFullPath(std::string_view filename) { return MakeCachePath(filename); }
    static std::string MakeFullStreamingUrl(std::string_view filename) { return MakeStreamingPath(filename); }
    static std::string MakeFullCachePath(std::string_view filename) { return "file://" + MakeCachePath(filename); }
    static std::string ResPath() { return MakeCachePath("res/"); }

    static std::string AppendDirectoryChar(std::string_view dir);
    static std::string Standardize(std::string_view path);

    // These delete the files in a folder and its subfolders, but keep the folders. A subfolder that contains only
    // folders is skipped, with everything below it. A link is deleted, not followed.
    static void ClearCachePath(std::string_view dir);
    static void ClearFolder(const std::filesystem::path& dir);
};

}  // namespace GameCore
