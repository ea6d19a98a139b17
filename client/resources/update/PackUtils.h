// Lists and digests of files, for updates and the tools around them.
#pragma once

#include <cstdint>
#include <filesystem>
#include <istream>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace hc {

namespace PackUtils {

inline constexpr std::string_view BUNDLEMAP_FILE = "bundlemap.map.txt";
inline constexpr std::string_view m_streamingAssets = "/bin/res/";
inline constexpr std::string_view SBundle_MD5_FILE = "/bundlemapmd5.txt";
inline constexpr std::string_view SBundle_DEL_FILE = "/bundlemapdel.txt";

enum class SearchOption { TopDirectoryOnly, AllDirectories };

// In lower case. A stream is read piece by piece, from where it stands.
std::string GetMD5Str(std::istream& stream);
std::string GetMD5Str(std::string_view text);
// The digest of each bundle, as the folder's list has them; it is read up to its first bad line.
std::map<std::string, std::string> GetBundleMd5s(const std::string& folder);

// Patterns such as "*.ab|*.txt". Each file comes once, and none that ends in ".meta".
std::vector<std::string> GetAllFiles(const std::filesystem::path& folder, std::string_view patterns,
                                     SearchOption option);
void ClearFolder(const std::filesystem::path& folder, std::string_view pattern, SearchOption option);
// With the folder itself, as far as it can be done.
void EmptyDirectory(const std::filesystem::path& folder);
int64_t GetFileLength(const std::filesystem::path& path);
// No pieces for an empty text.
std::vector<std::string> StringToStringArray(std::string_view text, char separator);

}  // namespace PackUtils

namespace SHA1 {
// In lower case. Quotes in the path are left out. Throws MissingError when the file can't be read.
std::string GetFileSHA1(std::string_view path);
}  // namespace SHA1

}  // namespace hc
