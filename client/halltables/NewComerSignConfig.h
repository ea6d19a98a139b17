// The sign-in awards for a new account's first days: one for each day, and further ones for the total number of
// sign-ins. Each day also has the price of making up for a missed sign-in.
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

    // These return 0 or nullptr, and log a warning, for a day without a row.
    uint32_t GetDayAwardType(uint32_t day) const { return DayValue(day, &NewComerSignData::awardType); }
    uint32_t GetDayAwardNum(uint32_t day) const { return DayValue(day, &NewComerSignData::awardNum); }
    uint32_t GetConsumeType(uint32_t day) const { return DayValue(day, &NewComerSignData::consumeType); }
    uint32_t GetConsumeNum(uint32_t day) const { return DayValue(day, &NewComerSignData::consumeNum); }
    const std::vector<std::string>* GetTotalAward(uint32_t day) const;
    // Returns the description of an award. `type` 1: for the sign-in on that day; 2: for that number of sign-ins.
    const std::string* GetDayDesc(uint32_t type, uint32_t day) const;

    OrderedMap<uint32_t, NewComerSignData> configData;
    OrderedMap<uint32_t, NewComerTotalData> totalConfigData;

private:
    void Read(std::string_view text);
    uint32_t DayValue(uint32_t day, uint32_t NewComerSignData::*member) const;
};

}  // namespace hc
