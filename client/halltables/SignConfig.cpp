/*
 * Loads two tables of sign-in awards and answers look-ups in them. The constructor ties each file
 * to its reader: ReadDays groups rows by month and then by number of sign-ins, ReadMonths keys
 * rows by number of sign-ins alone. The look-ups of daily awards use the group of month 1, so the
 * result of GetCurrentMonth plays no part in them.
 */
#include "client/halltables/SignConfig.h"

#include <algorithm>

#include "client/halltables/ServerDate.h"
#include "client/halltables/TableCells.h"

namespace hc {

namespace {

constexpr uint32_t kEveryMonth = 1;
constexpr uint32_t kSignsPerLargeAward = 5;

}  // namespace

SignConfig::SignConfig() {
    RegisterFile("DaySign", [this](std::string_view text) { ReadDays(text); });
    RegisterFile("MonthSign", [this](std::string_view text) { ReadMonths(text); });
}

void SignConfig::ReadDays(std::string_view text) {
    // Adds the two map keys to the stored data. Inserting a Row keeps just its DaySignData part.
    struct Row : DaySignData {
        uint32_t month = 0, sign_times = 0;
    };
    static const TableReader<Row> kColumns = {
        {"current_month", &Row::month},     {"sign_times", &Row::sign_times}, {"sign_award", &Row::sign_award},
        {"award_count", &Row::award_count}, {"vip_level", &Row::vip_level},   {"vip_award", &Row::vip_award},
    };
    if (!HasRows(text)) return;
    // If a month repeats a number of sign-ins, the first row stays.
    kColumns.Read(text,
                  [this](const Row& row) { allDaySignData.GetOrAdd(row.month).InsertIfAbsent(row.sign_times, row); });
}

void SignConfig::ReadMonths(std::string_view text) {
    using Row = MonthSignData;
    static const TableReader<Row> kColumns = {
        {"sign_times", &Row::sign_times},     {"sign_award1", &Row::sign_award1},
        {"award_count1", &Row::award_count1}, {"sign_award2", &Row::sign_award2},
        {"award_count2", &Row::award_count2}, {"sign_award3", &Row::sign_award3},
        {"award_count3", &Row::award_count3},
    };
    // Here a later row with the same `sign_times` replaces the earlier one.
    if (HasRows(text))
        kColumns.Read(text, [this](const Row& row) { msigndataLists.InsertOrAssign(row.sign_times, row); });
}

uint32_t SignConfig::GetCurrentMonth() {
    return unsigned(ServerDate().month());
}

const DaySignData* SignConfig::GetDaySignData(uint32_t _signtimes) const {
    CheckState();
    const auto* days = allDaySignData.Find(kEveryMonth);
    return days ? days->Find(_signtimes) : nullptr;
}

uint32_t SignConfig::GetSignDays() const {
    CheckState();
    uint32_t last = 0;
    if (const auto* days = allDaySignData.Find(kEveryMonth)) {
        // Takes the largest key, not the number of rows: keys 1, 2 and 30 give 30. Without rows
        // the result is 0.
        for (const auto& [count, day] : *days) last = std::max(last, count);
    }
    return last;
}

const MonthSignData* SignConfig::GetMonthSignData(uint32_t _gettimes) const {
    CheckState();
    // A player with 0 large awards gets the row for 5 sign-ins, one with 2 gets the row for 5 * 3
    // = 15.
    return OrWarn(msigndataLists.Find(kSignsPerLargeAward * (_gettimes + 1)),
                  "【配置问题】未找到对应条件数据, 配置文件[MonthSign]");
}

}  // namespace hc
