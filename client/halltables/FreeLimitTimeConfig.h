// Limits for roles that are only lent to a player: in which leagues, and with which ranked scores, he may use them.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct FreeLimitTimeData {
    uint32_t id = 0;
    std::vector<uint32_t> leagueTypes;
    uint32_t minLimit = 0, maxLimit = 0;
};

class FreeLimitTimeConfig : public ConfigBase {
public:
    FreeLimitTimeConfig();

    const FreeLimitTimeData* GetCfg(uint32_t id) const;

    OrderedMap<uint32_t, FreeLimitTimeData> cfgDict;

private:
    void Read(std::string_view text);
};

}  // namespace hc
