/*
 * Splits one table of sign-in awards into two maps, according to the type of each row. Type 1 rows
 * go to configData with their award and price as numbers, and type 2 rows go to totalConfigData
 * with their awards as text. The getters search the map that fits their question through
 * FindDay(), which logs a warning if the day is missing.
 */
#include "client/halltables/NewComerSignConfig.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "client/halltables/TableCells.h"

namespace hc {

namespace {

constexpr uint32_t kOneDay = 1, kTotal = 2;

// The cells of a row as text. Their meaning depends on `type`.
struct SignRow {
    uint32_t type = 0;
    std::string day, awards, append_consume, desc;
};

void ReadPair(std::string_view cell, uint32_t& goods, uint32_t& count) {
    const auto parts = Split(cell, ':');
    // "1001:5" gives goods 1001 and count 5. Parts after the second are ignored.
    if (parts.size() < 2) throw FormatError(Format("\"{0}\" is not \"goods:count\".", cell));
    goods = ParseStrict<uint32_t>(parts[0]);
    count = ParseStrict<uint32_t>(parts[1]);
}

template <class T>
const T* FindDay(const OrderedMap<uint32_t, T>& days, uint32_t day) {
    return OrWarn(days.Find(day), "【配置问题】没有找到day ：{0}对应数据, 配置文件[NewComerSign]", day);
}

}  // namespace

NewComerSignConfig::NewComerSignConfig() {
    RegisterFile("NewComerSign", [this](std::string_view text) { Read(text); });
}

void NewComerSignConfig::Read(std::string_view text) {
    static const TableReader<SignRow> kColumns = {
        {"day", &SignRow::day},       {"type", &SignRow::type},
        {"awards", &SignRow::awards}, {"append_consume", &SignRow::append_consume},
        {"desc", &SignRow::desc},
    };
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const SignRow& row) {
        // The same number may occur once under each type, because day 3 and a total of 3 sign-ins
        // are in separate maps. Rows of other types are skipped before their day is parsed.
        if (row.type == kOneDay) {
            NewComerSignData day{.descript = row.desc};
            ReadPair(row.awards, day.awardType, day.awardNum);
            ReadPair(row.append_consume, day.consumeType, day.consumeNum);
            configData.InsertUnique(ParseStrict<uint32_t>(row.day), day);
        } else if (row.type == kTotal) {
            // "1001:5&1002:1" becomes the two entries "1001:5" and "1002:1", which are not checked
            // or split further here.
            const auto awards = Split(row.awards, '&');
            totalConfigData.InsertUnique(ParseStrict<uint32_t>(row.day), {{awards.begin(), awards.end()}, row.desc});
        }
    });
}

uint32_t NewComerSignConfig::DayValue(uint32_t day, uint32_t NewComerSignData::*member) const {
    CheckState();
    // A missing day gives 0, so callers can't tell it from a row that holds 0.
    return ValueOr(FindDay(configData, day), member);
}

const std::vector<std::string>* NewComerSignConfig::GetTotalAward(uint32_t day) const {
    CheckState();
    return MemberOf(FindDay(totalConfigData, day), &NewComerTotalData::totalAwards);
}

const std::string* NewComerSignConfig::GetDayDesc(uint32_t type, uint32_t day) const {
    CheckState();
    if (type == kOneDay) return MemberOf(FindDay(configData, day), &NewComerSignData::descript);
    if (type == kTotal) return MemberOf(FindDay(totalConfigData, day), &NewComerTotalData::descript);
    Debug::LogWarningFormat("传入的type : {0} 有误", type);
    return nullptr;
}

}  // namespace hc
