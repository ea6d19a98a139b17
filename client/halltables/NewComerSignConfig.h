// The sign-in of a new account's first days: an award for each, the price of making up for a missed one, and the
// awards for having come on so many days in all.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct NewComerSignData {
    uint32_t awardType = 0, awardNum = 0;
    uint32_t consumeType = 0, consumeNum = 0;
    std::string descript;
};

struct NewComerTotalData {
    std::vector<std::string> totalAwards;  // "goods:count"
    std::string descript;
};

class NewComerSignConfig : public ConfigBase {
public:
    NewComerSignConfig();

    // 0 or none, with a line in the log, for a day without a row.
    uint32_t GetDayAwardType(uint32_t day) const { return DayValue(day, &NewComerSignData::awardType); }
    uint32_t GetDayAwardNum(uint32_t day) const { return DayValue(day, &NewComerSignData::awardNum); }
    uint32_t GetConsumeType(uint32_t day) const { return DayValue(day, &NewComerSignData::consumeType); }
    uint32_t GetConsumeNum(uint32_t day) const { return DayValue(day, &NewComerSignData::consumeNum); }
    const std::vector<std::string>* GetTotalAward(uint32_t day) const;
    const std::string* GetDayDesc(uint32_t type, uint32_t day) const;  // type 1: the day's own, 2: the total

    OrderedMap<uint32_t, NewComerSignData> configData;
    OrderedMap<uint32_t, NewComerTotalData> totalConfigData;

private:
    void Read(std::string_view text);
    uint32_t DayValue(uint32_t day, uint32_t NewComerSignData::*member) const;
};

}  // namespace hc
