// Functions for lists of files and for digests, used by updates and related tools.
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

// These return the digest as hexadecimal digits in lower case. A stream is read from its current position, in blocks.
std::string GetMD5Str(std::istream& stream);
std::string GetMD5Str(std::string_view text);
// Returns the digest of each bundle from the list in `folder`. Reading stops at the first malformed line.
std::map<std::string, std::string> GetBundleMd5s(const std::string& folder);

// Returns the files that match patterns such as "*.ab|*.txt", each only once. Files that end in ".meta" are left out.
std::vector<std::string> GetAllFiles(const std::filesystem::path& folder, std::string_view patterns,
                                     SearchOption option);
void ClearFolder(const std::filesystem::path& folder, std::string_view pattern, SearchOption option);
// Deletes the folder with everything in it. Errors are ignored.
void EmptyDirectory(const std::filesystem::path& folder);
int64_t GetFileLength(const std::filesystem::path& path);
// Splits a text. Returns an empty list for an empty text.
std::vector<std::string> StringToStringArray(std::string_view text, char separator);

}  // namespace PackUtils

namespace SHA1 {
// Returns the digest as hexadecimal digits in lower case. Quotes in the path are ignored. Throws MissingError if the
// file can't be read.
std::string GetFileSHA1(std::string_view path);
}  // namespace SHA1

}  // namespace hc
