// The two folders in which the game core keeps and finds files of its own, such as the archive tables: one that came
// with the program, and one on the device. Both end in "/".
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

    // Delete files, and never a folder; one without files of its own is not looked into. Links are not followed.
    static void ClearCachePath(std::string_view dir);
    static void ClearFolder(const std::filesystem::path& dir);
};

}  // namespace GameCore
