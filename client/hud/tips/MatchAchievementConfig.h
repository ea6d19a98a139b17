// The table of achievements, such as ten rebounds, for which a match shows a card. Each statistic has up to three
// levels; the table lists the highest first.
#pragma once

#include <string>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/terms/PlayerTypes.h"

namespace hc {

struct MatchAchievement {
    StatisticsType type = StatisticsType::Score;
    uint32_t level = 0;  // 1 to 3
    uint32_t value = 0;  // number that the player must reach
    std::string title;
    std::string intro;  // {0} is the number that he has reached
};

class MatchAchievementConfig : public ConfigBase {
public:
    MatchAchievementConfig();

    // Returns the highest level that `value` reaches in a statistic, or nullptr if it reaches none.
    const MatchAchievement* GetMatchAchievement(StatisticsType type, uint32_t value) const;

    OrderedMap<StatisticsType, OrderedMap<uint32_t, MatchAchievement>> achievements;  // by statistic, then by level

private:
    void Read(std::string_view text);
};

}  // namespace hc
