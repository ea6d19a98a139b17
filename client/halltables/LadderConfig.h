// The ladder: levels, each with a range of scores, and seasons, each from one calendar day to another.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "client/halltables/Amounts.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct LadderLevel {
    uint32_t level = 0;
    std::string name;
    uint32_t score_start = 0, score_end = 0;  // the first and the last score of the level
    std::string icon, iconSmall;
};

struct LadderSeason {
    uint32_t season = 0;
    uint32_t startYear = 0, startMonth = 0, startDay = 0;
    uint32_t endYear = 0, endMonth = 0, endDay = 0;
};

struct LadderReward {
    uint32_t win_times = 0;
    Amounts rewards;
    uint32_t extra_score = 0;
};

class LadderConfig : public ConfigBase {
public:
    LadderConfig();

    // These return nullptr, and log a warning, if there is no such row.
    const LadderLevel* GetLevelByScore(uint32_t score) const;
    const LadderSeason* GetSeason(uint32_t season) const;
    const LadderReward* GetReward(uint32_t winTimes) const;

    OrderedMap<uint32_t, LadderLevel> levels;
    OrderedMap<uint32_t, LadderSeason> seasons;
    OrderedMap<uint32_t, LadderReward> rewards;  // no table file fills it

private:
    void ReadLevels(std::string_view text);
    void ReadSeasons(std::string_view text);
};

}  // namespace hc
