// The weekly awards: how players earn points, how many points each level needs, and the award boxes for each ranked
// section.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct WeekAwardDetail {
    uint32_t id = 0, type = 0, addition = 0, grade = 0, get_num = 0;
    std::string desc;
};

struct WeekAwardLevel {
    uint32_t level = 0, need_num = 0, award = 0;
    std::string background;
};

struct WeekAwardTime {
    uint32_t section = 0;
    std::string award_box, award_index, award_show;
};

class WeekAwardConfig : public ConfigBase {
public:
    WeekAwardConfig();

    const WeekAwardLevel* GetWeekAwardLevelByID(uint32_t level) const;
    const OrderedMap<uint32_t, WeekAwardLevel>& getWeekAwardLevelCfg() const { return WeekAwardLevelConfig; }

    OrderedMap<uint32_t, WeekAwardDetail> WeekAwardDetailConfig;
    OrderedMap<uint32_t, WeekAwardLevel> WeekAwardLevelConfig;
    OrderedMap<uint32_t, WeekAwardTime> WeekAwardTimeConfig;

private:
    void ReadDetails(std::string_view text);
    void ReadLevels(std::string_view text);
    void ReadBoxes(std::string_view text);
};

}  // namespace hc
