// The response of the resource-list service. It says whether the application itself is too old, and lists the updates
// of its resources, oldest first.
//
//     {"Url": "https://store", "Ret": 1, "Version": [{"Ver": 6, "Url": "https://files", "Size": 812, "md5": "..."}]}
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace hc {

struct ResVersionInfo {
    int32_t ResVer = 0;
    std::string Url;      // address of the archive
    int64_t ZipSize = 0;  // in bytes; 0 if unknown
    std::string md5Str;   // digest of the archive; may be empty
};

// A version such as "1.4.2", split into its parts.
struct AppVersionFormat {
    explicit AppVersionFormat(std::string_view version);

    std::string Ver;
    std::string BigVer;  // "1.4"
    int32_t LastVer = 0;
    bool IsValide = false;
};

struct UpdateList {
    // All values are kept as texts, even if they are numbers in the list. A missing value is nullopt, or "" for `md5`.
    struct Entry {
        std::optional<std::string> Ver;
        std::optional<std::string> Url;
        std::optional<std::string> Size;
        std::string md5;
    };

    // Returns nullopt if the text isn't a JSON object.
    static std::optional<UpdateList> Read(std::string_view text);

    // Returns the first entry that is newer than `resVersion`, or nullopt. Throws FormatError if that entry, or one
    // before it, is malformed.
    std::optional<ResVersionInfo> NextAfter(int32_t resVersion, int32_t platId) const;

    bool isComplete = false;  // whether the list has all required keys
    std::string applicationUrl;
    bool wantsNewApplication = false;
    std::vector<Entry> entries;
};

// Whether the address uses https or is on this device. Updates contain scripts, so the list of updates must come from a
// server whose identity is verified.
bool IsTrustedAddress(const std::string& url);

}  // namespace hc
