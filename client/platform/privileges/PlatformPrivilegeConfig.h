// What a social platform's privileges are called and worth, and the addresses of its pages.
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
    std::vector<std::pair<uint32_t, uint32_t>> Additions;  // goods, and how much more of them a match gives
    std::vector<uint32_t> Matchs;                          // the match types in which it does, each once
    uint32_t Novice = 0, Renew = 0;                        // what a new member gets, and one who renews
    std::string Link;
};

struct PlatformLinkData {
    uint32_t ID = 0;
    std::string Link;
};

class PlatformPrivilegeConfig : public ConfigBase {
public:
    PlatformPrivilegeConfig();

    // None, and an error in the log, without a row.
    const PlatformPrivilegeData* GetPlatformPrivilegeDataByID(uint32_t id) const;
    const PlatformLinkData* GetPlatformLinkDataByID(uint32_t id) const;

    OrderedMap<uint32_t, PlatformPrivilegeData> privileges;
    OrderedMap<uint32_t, PlatformLinkData> links;

private:
    void ReadPrivileges(std::string_view text);
    void ReadLinks(std::string_view text);
};

}  // namespace hc
