// The badges that are recommended for each role, at five stages of the role's progress.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct BadgeRecommendBaseConfig {
    uint32_t playerId = 0;
    std::string level1, level2, level3, level4, level5;
};

class BadgeRecommendConfig : public ConfigBase {
public:
    BadgeRecommendConfig();

    const BadgeRecommendBaseConfig* GetConfig(uint32_t player_id) const { return GetAllConfigs().Find(player_id); }
    const OrderedMap<uint32_t, BadgeRecommendBaseConfig>& GetAllConfigs() const;

    OrderedMap<uint32_t, BadgeRecommendBaseConfig> configs;

private:
    void Read(std::string_view text);
};

}  // namespace hc
