// The levels of a role. Each level has the experience and the goods that the next level costs, the limits for passive
// skills, and a factor for the hall's scripts.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct RoleLevelItem {
    uint32_t goodId = 0, count = 0;
};

struct RoleLevel {
    uint32_t level = 0, exp = 0;
    float factor = 0;
    std::vector<uint32_t> skill_limit;
    std::vector<RoleLevelItem> listItem;
    uint32_t role_quality_limit = 0;  // no table file sets it
};

class RoleLevelConfig : public ConfigBase {
public:
    RoleLevelConfig();

    // For a level without a row, these log a warning and return a default value: 1, 32767 and nullptr.
    float GetFactor(uint32_t level) const;
    uint32_t GetMaxExp(uint32_t level) const;
    const std::vector<RoleLevelItem>* GetItem(uint32_t level) const;

    OrderedMap<uint32_t, RoleLevel> configs;

private:
    void Read(std::string_view text);
    const RoleLevel* Find(uint32_t level) const;
};

}  // namespace hc
