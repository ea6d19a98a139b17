/*
 * Computes digests, reads a list of them, and finds or deletes files by name pattern. Streams and
 * files are hashed by Digest(), texts in memory by Md5Text(). ClearFolder() deletes just what
 * GetAllFiles() returns, so the same rules for patterns and subfolders apply to both.
 */
#include "client/resources/update/PackUtils.h"

#include <fnmatch.h>
#include <openssl/evp.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <memory>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Text.h"
#include "base/digest/Md5.h"

namespace hc {

namespace fs = std::filesystem;

namespace {

std::string Digest(const EVP_MD* kind, std::istream& stream) {
    const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> state(EVP_MD_CTX_new(), EVP_MD_CTX_free);
    if (EVP_DigestInit(state.get(), kind) != 1) throw Error("The digest is not available.");
    std::array<char, 16384> block;
    // The last block is usually short: read() then fails, but gcount() still tells how much
    // arrived. A stream of 20000 bytes gives 16384, then 3616, then 0, which ends the loop.
    while (stream.read(block.data(), block.size()).gcount() > 0) {
        EVP_DigestUpdate(state.get(), block.data(), static_cast<size_t>(stream.gcount()));
    }
    // The kind sets the size: 16 bytes for MD5 and 20 for SHA-1, thus 32 or 40 digits.
    std::vector<uint8_t> digest(EVP_MD_get_size(kind));
    EVP_DigestFinal(state.get(), digest.data(), nullptr);
    std::string text;
    for (const uint8_t byte : digest) FormatTo(text, "{0:x2}", byte);
    return text;
}

}  // namespace

std::string PackUtils::GetMD5Str(std::istream& stream) {
    return Digest(EVP_md5(), stream);
}

std::string PackUtils::GetMD5Str(std::string_view text) {
    return Md5Text(text);
}

std::map<std::string, std::string> PackUtils::GetBundleMd5s(const std::string& folder) {
    std::ifstream file(folder + std::string(SBundle_MD5_FILE));
    // After this warning the loop reads nothing, and the result is an empty map.
    if (!file) Debug::LogWarning("Read Md5File Error; File not Exist");
    std::map<std::string, std::string> digests;
    for (std::string line; std::getline(file, line);) {
        std::vector<std::string> pieces = StringToStringArray(Trim(line), '\t');
        // Several tabs in a row thus count as one separator. A blank line leaves no pieces and
        // ends the reading, but earlier entries are kept.
        std::erase(pieces, "");
        if (pieces.size() != 2) {
            Debug::LogError("Read Md5File Error;");
            break;
        }
        digests[pieces[0]] = pieces[1];
    }
    return digests;
}

std::vector<std::string> PackUtils::GetAllFiles(const fs::path& folder, std::string_view patterns,
                                                SearchOption option) {
    std::vector<std::string> files;
    for (const std::string& pattern : StringToStringArray(patterns, '|')) {
        for (fs::recursive_directory_iterator at(folder), end; at != end; ++at) {
            // This only holds for the current entry, so it is repeated for each one before the
            // iterator advances.
            if (option == SearchOption::TopDirectoryOnly) at.disable_recursion_pending();
            const fs::path& path = at->path();
            if (!at->is_regular_file() || path.extension() == ".meta") continue;
            if (fnmatch(pattern.c_str(), path.filename().c_str(), 0) != 0) continue;
            // With "*.txt|a*", the file "a.txt" matches twice but is listed once.
            if (std::ranges::find(files, path.string()) == files.end()) files.push_back(path.string());
        }
    }
    return files;
}

void PackUtils::ClearFolder(const fs::path& folder, std::string_view pattern, SearchOption option) {
    // The list is complete before the first deletion, so no iterator walks through a changing
    // folder.
    for (const std::string& file : GetAllFiles(folder, pattern, option)) fs::remove(file);
}

void PackUtils::EmptyDirectory(const fs::path& folder) {
    std::error_code ignored;
    fs::remove_all(folder, ignored);
}

int64_t PackUtils::GetFileLength(const fs::path& path) {
    return static_cast<int64_t>(fs::file_size(path));
}

std::vector<std::string> PackUtils::StringToStringArray(std::string_view text, char separator) {
    if (text.empty()) return {};
    const auto pieces = Split(text, separator);
    return {pieces.begin(), pieces.end()};
}

std::string SHA1::GetFileSHA1(std::string_view path) {
    std::ifstream file(ReplaceAll(path, "\"", ""), std::ios::binary);
    if (!file) throw MissingError(Format("{0} can't be read.", path));
    return Digest(EVP_sha1(), file);
}

}  // namespace hc
