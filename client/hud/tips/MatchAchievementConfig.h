// From which number on a player's points, rebounds and the like are worth a card on the screen. A statistic has up to
// three levels; the table lists the highest first.
#pragma once

#include <string>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/terms/PlayerTypes.h"

namespace hc {

struct MatchAchievement {
    StatisticsType type = StatisticsType::Score;
    uint32_t level = 0;  // 1 to 3
    uint32_t value = 0;  // to be reached
    std::string title;
    std::string intro;  // {0} is the player's number
};

class MatchAchievementConfig : public ConfigBase {
public:
    MatchAchievementConfig();

    // The first row of that statistic which the value reaches, or none.
    const MatchAchievement* GetMatchAchievement(StatisticsType type, uint32_t value) const;

    OrderedMap<StatisticsType, OrderedMap<uint32_t, MatchAchievement>> achievements;  // then by level

private:
    void Read(std::string_view text);
};

}  // namespace hc
