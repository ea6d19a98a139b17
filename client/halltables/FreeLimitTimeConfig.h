// The leagues, and the range of ranked scores, in which a player may use roles that are only lent to him.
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
