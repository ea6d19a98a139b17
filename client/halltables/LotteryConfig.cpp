/*
 * Loads the permanent lottery and the treasure hunts, and picks the rows that apply to a player's
 * level or to the present moment. Lottery rows are grouped by type, and GetLottery() then chooses
 * one by level. Hunt rows are grouped by hunt id and then by type, and GetSnatchTreasureByType()
 * returns a whole group. Within a group the rows keep the order of the table, which matters
 * because both look-ups favour the first one.
 */
#include "client/halltables/LotteryConfig.h"

#include "base/DateTime.h"
#include "base/Errors.h"
#include "base/Find.h"
#include "base/Format.h"
#include "client/common/ServerTime.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

// Reads a date of a treasure hunt. Hunts begin at the same moment everywhere, so dates are in the servers' time zone,
// eight hours ahead of UTC.
CellReader<SnatchTreasureData> HuntDate(int64_t SnatchTreasureData::*member, bool isStrict) {
    constexpr int64_t kServerZone = 8 * 60 * 60;
    return [=](SnatchTreasureData& row, std::string_view cell) {
        // A cell of 05:00 on 1 March becomes 21:00 UTC on the last day of February. An empty cell
        // leaves the member at 0, and so does an unreadable one if isStrict is false; a strict
        // column throws for the latter.
        if (const auto date = ParseDateTime(cell)) {
            row.*member = *date - kServerZone;
        } else if (isStrict && !cell.empty()) {
            throw FormatError(Format("\"{0}\" is no date.", cell));
        }
    };
}

void ReadTimesRange(SnatchTreasureData& row, std::string_view cell) {
    std::string_view first, last;
    // The list gets either both numbers or, if the cell is no pair, none at all. Code that reads
    // times_range must check that it is not empty before it takes an element.
    if (SplitPair(cell, ',', first, last)) row.times_range = {ParseOr<uint32_t>(first), ParseOr<uint32_t>(last)};
}

}  // namespace

LotteryConfig::LotteryConfig() {
    RegisterFile("Lottery", [this](std::string_view text) { ReadDraws(text); });
    RegisterFile("SnatchTreasureStoreConfig", [this](std::string_view text) { ReadHunts(text); });
}

void LotteryConfig::ReadDraws(std::string_view text) {
    using Row = cfg::LotteryConfig;
    static const TableReader<Row> kColumns = {
        {"type", &Row::type},
        {"level_min", &Row::level_min},
        {"level_max", &Row::level_max},
        {"goods_id", &Row::goods_id},
        {"consume_id", &Row::consume_id},
        {"consume_num_single", &Row::consume_num_single},
        {"consume_num_multi", &Row::consume_num_multi},
        {"normal_award_pack", &Row::normal_award_pack},
        {"special_award_pack", &Row::special_award_pack},
    };
    if (HasRows(text)) kColumns.Read(text, [this](const Row& row) { configs.GetOrAdd(row.type).push_back(row); });
}

void LotteryConfig::ReadHunts(std::string_view text) {
    using Row = SnatchTreasureData;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"type", &Row::type},
        {"start_time", HuntDate(&Row::start_time, true)},
        {"end_time", HuntDate(&Row::end_time, true)},
        {"times_range", ReadTimesRange},
        {"awardpack", &Row::awardpack},
        {"consume_type", &Row::consume_type},
        {"consume_num_single", &Row::consume_num_single},
        {"discount_num_single", &Row::discount_num_single},
        {"multi_times", &Row::multi_times},
        {"consume_num_multi", &Row::consume_num_multi},
        {"discount_num_multi", &Row::discount_num_multi},
        {"start_discount", HuntDate(&Row::start_discount, false)},
        {"end_discount", HuntDate(&Row::end_discount, false)},
        {"rare_item_id", ValidList(&Row::rare_item_id, ',')},
    };
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const Row& row) { SnatchConfig.GetOrAdd(row.id).GetOrAdd(row.type).push_back(row); });
}

const cfg::LotteryConfig* LotteryConfig::GetLottery(uint32_t type, uint32_t level) const {
    CheckState();
    const auto* rows = configs.Find(type);
    if (!rows) return nullptr;
    // Both limits count: with rows for levels 1-10 and 11-20, level 11 gets the second row. If
    // ranges overlap, the earlier row in the table wins.
    return FindIf(*rows, [level](const auto& row) { return row.level_min <= level && level <= row.level_max; });
}

const std::vector<SnatchTreasureData>* LotteryConfig::GetSnatchTreasureByType(uint32_t type) const {
    const int64_t now = ServerTime::Instance().mTime();
    for (const auto& [id, types] : SnatchConfig) {
        const auto* rows = types.Find(type);
        // The first row's dates stand for the whole group, so the dates of later rows have no
        // effect here. front() needs a row to exist; ReadHunts() ensures this by adding a row
        // whenever it adds a type. A hunt without this type is passed over.
        if (rows && rows->front().start_time <= now && now <= rows->front().end_time) return rows;
    }
    return nullptr;
}

}  // namespace hc
