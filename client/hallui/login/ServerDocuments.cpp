/*
 * Turns the web server's two JSON texts into the structures that the login screen works with. Both
 * readers go through the same small helpers, which fetch members as text, so flags are compared
 * with "1" and ids are parsed from text. Optional members become empty strings. PreselectedArea()
 * then works on the finished regions and does no parsing.
 */
#include "client/hallui/login/ServerDocuments.h"

#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/account/ServerManager.h"
#include "client/platform/JsonText.h"

namespace hc {

namespace {

using nlohmann::json;

// Returns a member as text; empty if it is missing or null.
std::string TextOrNone(const json& object, const char* member) {
    const auto found = object.find(member);
    return found == object.end() || found->is_null() ? std::string() : JsonText(object, member);
}

// A flag that is missing or null counts as not set, and so does any text other than exactly "1".
bool IsSet(const json& object, const char* member) {
    return TextOrNone(object, member) == "1";
}

std::shared_ptr<AreaInfo> ReadArea(const json& entry) {
    auto area = std::make_shared<AreaInfo>();
    area->AreaID = ParseStrict<uint32_t>(JsonText(entry, "AreaID"));
    area->Name = JsonText(entry, "Name");
    area->IsOpen = IsSet(entry, "Open");
    area->IsDefaultArea = IsSet(entry, "DefaultArea");
    area->Recommend = IsSet(entry, "Recommend");
    area->serverDns = TextOrNone(entry, "DnsAddress");
    return area;
}

}  // namespace

Regions ReadServerList(const std::string& document) {
    const json list = json::parse(document);
    if (!list.is_array() || list.empty()) throw FormatError("The server list names no region.");
    Regions regions;
    for (const json& entry : list) {
        // The reference is to the region itself, not to the vector's element, so it stays valid
        // when the vector grows.
        BigAreaInfo& region = *regions.emplace_back(std::make_shared<BigAreaInfo>());
        region.BigAreaID = ParseStrict<uint32_t>(JsonText(entry, "BigAreaID"));
        region.DnsAddress = TextOrNone(entry, "DnsAddress");
        for (const json& area : entry.at("BigAreaList")) region.AreaInfoList.push_back(ReadArea(area));
    }
    return regions;
}

std::shared_ptr<AreaInfo> PreselectedArea(const Regions& regions, int rememberedId) {
    std::shared_ptr<AreaInfo> usual, remembered;
    for (const auto& region : regions) {
        for (const auto& area : region->AreaInfoList) {
            // With areas 1, 2 (default) and 3 (default), `usual` becomes 1, then 2, then 3.
            // Without a default it stays 1.
            if (!usual || area->IsDefaultArea) usual = area;
            // The ids differ in signedness. cmp_equal() keeps a remembered -1 from matching area
            // 4294967295.
            if (std::cmp_equal(area->AreaID, rememberedId)) remembered = area;
        }
    }
    return remembered ? remembered : usual;
}

bool ServerState::hasNoticePage() const {
    const std::string_view text = Trim(notice);
    // A blank or line break inside the text means that a sentence follows the address, so it is
    // shown as text.
    return (text.starts_with("http://") || text.starts_with("https://")) && text.find_first_of(" \n") == text.npos;
}

std::optional<ServerState> ReadServerState(const std::string& document) {
    const json state = json::parse(document);
    if (state.empty()) return std::nullopt;
    return ServerState{IsSet(state, "Open"), JsonText(state, "State") == "1", TextOrNone(state, "Word"),
                       TextOrNone(state, "Notice")};
}

}  // namespace hc
