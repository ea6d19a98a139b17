/*
 * Reads the list of updates from JSON and picks the next archive to install. Read() accepts gaps
 * and keeps values as texts, while NextAfter() parses the numbers only as its search reaches an
 * entry. So a malformed entry behind the chosen one does no harm. IsTrustedAddress() works on its
 * own and judges an address by its scheme and host.
 */
#include "client/resources/update/UpdateList.h"

#include <arpa/inet.h>
#include <curl/curl.h>

#include <algorithm>
#include <memory>
#include <nlohmann/json.hpp>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"

namespace hc {

namespace {

using nlohmann::json;

// A number is turned into its text, so 6 and "6" are equal to the callers. Null, arrays and
// objects count as missing.
std::optional<std::string> TextOf(const json& object, const char* key) {
    const auto value = object.find(key);
    if (value == object.end() || !value->is_primitive() || value->is_null()) return std::nullopt;
    return value->is_string() ? value->get<std::string>() : value->dump();
}

std::string PartOf(CURLU* address, CURLUPart part) {
    char* text = nullptr;
    // Curl allocates the text, so curl_free must release it. If the part is missing, the pointer
    // stays null and the result is "".
    curl_url_get(address, part, &text, 0);
    const std::unique_ptr<char, decltype(&curl_free)> owner(text, curl_free);
    return ToLower(text ? text : "");
}

bool IsLocalhost(const std::string& host) {
    in_addr number;
    // The shift leaves the first of the four numbers, so the whole range 127.x.x.x counts as this
    // device.
    const bool isLoopBack = inet_pton(AF_INET, host.c_str(), &number) == 1 && ntohl(number.s_addr) >> 24 == 127;
    return isLoopBack || host == "localhost" || host == "[::1]";
}

}  // namespace

AppVersionFormat::AppVersionFormat(std::string_view version) : Ver(version) {
    // "1.4.2" gives "1.4" and 2. With other than three parts, only `Ver` is set.
    const auto parts = Split(version, '.');
    IsValide = parts.size() == 3;
    if (!IsValide) return;
    BigVer = version.substr(0, version.rfind('.'));
    LastVer = ParseOr<int32_t>(parts[2]);
}

std::optional<UpdateList> UpdateList::Read(std::string_view text) {
    // With `false`, a syntax error gives a discarded value instead of an exception, and the next
    // test rejects it.
    const json root = json::parse(text, nullptr, false);
    if (!root.is_object()) return std::nullopt;
    const auto url = TextOf(root, "Url");
    const auto verdict = TextOf(root, "Ret");
    const auto versions = root.find("Version");
    const bool hasVersions = versions != root.end() && versions->is_array();

    UpdateList list;
    // Of several addresses separated by '|', the first is used. Without a '|', find() returns npos
    // and the whole text is kept.
    list.applicationUrl = url ? url->substr(0, url->find('|')) : "";
    list.wantsNewApplication = verdict == "0";
    // The versions may be missing if a new application is wanted anyway.
    list.isComplete = url && verdict && (hasVersions || list.wantsNewApplication);
    if (!hasVersions) return list;
    for (const json& entry : *versions) {
        list.entries.push_back(
            {TextOf(entry, "Ver"), TextOf(entry, "Url"), TextOf(entry, "Size"), TextOf(entry, "md5").value_or("")});
    }
    return list;
}

std::optional<ResVersionInfo> UpdateList::NextAfter(int32_t resVersion, int32_t platId) const {
    for (const Entry& entry : entries) {
        const auto version = ParseStrict<int32_t>(entry.Ver.value_or(""));
        // Relies on the order of the entries: with version 5 installed and 4, 5, 6, 8 listed, this
        // stops at 6. A further call with 6 then finds 8.
        if (version <= resVersion) continue;
        if (!entry.Url) throw FormatError(Format("Update {0} has no address.", version));
        // For platform 3 and version 6, the address ends in "/3/6/Android.zip". A negative size
        // becomes 0, which means unknown.
        return ResVersionInfo{version, Format("{0}/{1}/{2}/Android.zip", *entry.Url, platId, version),
                              std::max<int64_t>(ParseStrict<int64_t>(entry.Size.value_or("")), 0), entry.md5};
    }
    return std::nullopt;
}

// Parses the address with curl, because curl also downloads from it. Another parser might find a different host in an
// address such as "http://127.0.0.1@elsewhere".
bool IsTrustedAddress(const std::string& url) {
    const std::unique_ptr<CURLU, decltype(&curl_url_cleanup)> address(curl_url(), curl_url_cleanup);
    // An address without a scheme fails here, because no flag lets curl guess one.
    if (curl_url_set(address.get(), CURLUPART_URL, url.c_str(), 0) != CURLUE_OK) return false;
    const std::string scheme = PartOf(address.get(), CURLUPART_SCHEME);
    return scheme == "https" || (scheme == "http" && IsLocalhost(PartOf(address.get(), CURLUPART_HOST)));
}

}  // namespace hc
