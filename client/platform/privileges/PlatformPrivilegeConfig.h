// Two tables for a social platform: its privileges, with their names and awards, and the addresses of its web pages.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct PlatformPrivilegeData {
    uint32_t ID = 0;
    std::string Name, Icon, Image;
    std::vector<std::pair<uint32_t, uint32_t>> Additions;  // a match's extra awards: id of the goods, and amount
    std::vector<uint32_t> Matchs;                          // types of the matches that award Additions
    uint32_t Novice = 0, Renew = 0;                        // the awards for a new membership and for renewing it
    std::string Link;
};

struct PlatformLinkData {
    uint32_t ID = 0;
    std::string Link;
};

class PlatformPrivilegeConfig : public ConfigBase {
public:
    PlatformPrivilegeConfig();

    // Both return nullptr, and log an error, if there is no row with this id.
    const PlatformPrivilegeData* GetPlatformPrivilegeDataByID(uint32_t id) const;
    const PlatformLinkData* GetPlatformLinkDataByID(uint32_t id) const;

    OrderedMap<uint32_t, PlatformPrivilegeData> privileges;
    OrderedMap<uint32_t, PlatformLinkData> links;

private:
    void ReadPrivileges(std::string_view text);
    void ReadLinks(std::string_view text);
};

}  // namespace hc
