// The daily sign-in: an award for each sign-in of a month, and a larger one for every fifth.
#pragma once

#include <cstdint>
#include <string_view>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct DaySignData {
    uint32_t sign_award = 0, award_count = 0;
    uint32_t vip_level = 0, vip_award = 0;
};

struct MonthSignData {
    uint32_t sign_times = 0;
    uint32_t sign_award1 = 0, award_count1 = 0;
    uint32_t sign_award2 = 0, award_count2 = 0;
    uint32_t sign_award3 = 0, award_count3 = 0;
};

class SignConfig : public ConfigBase {
public:
    SignConfig();

    // Returns the number of the month, from 1 to 12, by the server's clock in the device's time zone.
    static uint32_t GetCurrentMonth();
    // These use the rows of January, which apply to every month.
    const DaySignData* GetDaySignData(uint32_t _signtimes) const;
    uint32_t GetSignDays() const;
    // Returns the next large award for a player who has taken `_gettimes` of them.
    const MonthSignData* GetMonthSignData(uint32_t _gettimes) const;

    OrderedMap<uint32_t, OrderedMap<uint32_t, DaySignData>> allDaySignData;  // by month, then by number of sign-ins
    OrderedMap<uint32_t, MonthSignData> msigndataLists;

private:
    void ReadDays(std::string_view text);
    void ReadMonths(std::string_view text);
};

}  // namespace hc
