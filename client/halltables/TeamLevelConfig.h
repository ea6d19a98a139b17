// The levels of an account: the experience that the next level costs, and the limits, features and awards of each
// level.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct TeamLevelData {
    uint32_t exp = 0;
    uint32_t max_hp = 0, add_hp = 0;
    uint32_t max_role_quality = 0, max_tattoo = 0, max_train = 0, max_passive_skill = 0;
    uint32_t award_id = 0;
    int16_t flag = 0;
    // The features that the level unlocks: their icons and descriptions, and the numbers of their screens and pages.
    std::vector<std::string> unlock_icon, unlock_describe;
    std::vector<uint32_t> link, subId;
};

class TeamLevelConfig : public ConfigBase {
public:
    TeamLevelConfig();

    uint32_t GetMaxExp(uint32_t level) const { return Value(level, &TeamLevelData::exp, INT16_MAX); }
    uint32_t GetMaxHP(uint32_t level) const { return Value(level, &TeamLevelData::max_hp, 0); }
    uint32_t GetMaxRoleQuality(uint32_t level) const { return Value(level, &TeamLevelData::max_role_quality, 0); }
    uint32_t GetMaxTattoo(uint32_t level) const { return Value(level, &TeamLevelData::max_tattoo, 1); }
    uint32_t GetMaxTrain(uint32_t level) const { return Value(level, &TeamLevelData::max_train, 1); }
    uint32_t GetMaxPassiveSkill(uint32_t level) const { return Value(level, &TeamLevelData::max_passive_skill, 1); }
    uint32_t GetAddHp(uint32_t level) const;
    uint32_t GetQualityLimitLevel(uint32_t quality) const;  // first level with this quality limit; 0 if there is none
    // Returns the level's row, or nullptr if the level doesn't unlock a feature.
    const TeamLevelData* GetUnLockdata(uint32_t level) const;
    // Returns the level's row, or nullptr if the level has no award.
    const TeamLevelData* GetTeamLevelDataWithReward(uint32_t level) const;

    OrderedMap<uint32_t, TeamLevelData> TeamLevelDatas;

private:
    void Read(std::string_view text);
    const TeamLevelData* Find(uint32_t level) const;
    uint32_t Value(uint32_t level, uint32_t TeamLevelData::*member, uint32_t withoutRow) const;
};

}  // namespace hc
