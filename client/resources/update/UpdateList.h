// What the resource-list service answers: whether the application itself is too old, and the updates of its resources,
// oldest first.
//
//     {"Url": "https://store/app", "Ret": 1, "Version": [{"Ver": 6, "Url": "https://files", "Size": 812, "md5": "..."}]}
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace hc {

struct ResVersionInfo {
    int32_t ResVer = 0;
    std::string Url;      // of the archive
    int64_t ZipSize = 0;  // 0 while nobody knows it
    std::string md5Str;   // may be empty
};

// "1.4.2" in its parts.
struct AppVersionFormat {
    explicit AppVersionFormat(std::string_view version);

    std::string Ver;
    std::string BigVer;  // "1.4"
    int32_t LastVer = 0;
    bool IsValide = false;
};

struct UpdateList {
    // Numbers may come as texts; what is missing is none.
    struct Entry {
        std::optional<std::string> Ver;
        std::optional<std::string> Url;
        std::optional<std::string> Size;
        std::string md5;
    };

    // None for a text that is no JSON object.
    static std::optional<UpdateList> Read(std::string_view text);

    // The first entry that is newer; none when there is none. Throws FormatError for a malformed one on the way to it.
    std::optional<ResVersionInfo> NextAfter(int32_t resVersion, int32_t platId) const;

    bool isComplete = false;  // has all its keys
    std::string applicationUrl;
    bool wantsNewApplication = false;
    std::vector<Entry> entries;
};

// Updates hold scripts: so what decides on them must come from a server that has proved its name, or from this device.
bool IsTrustedAddress(const std::string& url);

}  // namespace hc
