/*
 * Turns two text tables into maps of levels and seasons, and answers look-ups in them. The
 * constructor registers one reader for each table, and the readers fill the maps that the getters
 * search. A level is found by the range that holds a score, while seasons and rewards need their
 * exact key. The getters return pointers into the maps, not copies.
 */
#include "client/halltables/LadderConfig.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "client/halltables/TableCells.h"

namespace hc {

namespace {

using Number = uint32_t LadderSeason::*;

// Reads the year, the month and the day of a date such as "2031-03-01 05:00", and ignores the time.
CellReader<LadderSeason> Day(Number year, Number month, Number day) {
    // The reader runs after Day() has returned, so it captures the member pointers by value. For
    // "2031-03-01 05:00", the text before the space splits into 2031, 03 and 01. Without a space,
    // find() returns npos and substr() keeps the whole cell.
    return [=](LadderSeason& season, std::string_view cell) {
        const auto parts = Split(cell.substr(0, cell.find(' ')), '-');
        if (parts.size() < 3) throw FormatError(Format("\"{0}\" is no date.", cell));
        ReadLenient(parts[0], season.*year);
        ReadLenient(parts[1], season.*month);
        ReadLenient(parts[2], season.*day);
    };
}

}  // namespace

LadderConfig::LadderConfig() {
    RegisterFile("LadderLevel", [this](std::string_view text) { ReadLevels(text); });
    RegisterFile("LadderSeason", [this](std::string_view text) { ReadSeasons(text); });
}

void LadderConfig::ReadLevels(std::string_view text) {
    using Row = LadderLevel;
    static const TableReader<Row> kColumns = {
        {"level", &Row::level},         {"name", &Row::name}, {"score_start", &Row::score_start},
        {"score_end", &Row::score_end}, {"icon", &Row::icon}, {"icon_small", &Row::iconSmall},
    };
    if (HasRows(text)) kColumns.Read(text, [this](const Row& row) { levels.InsertOrAssign(row.level, row); });
}

void LadderConfig::ReadSeasons(std::string_view text) {
    using Row = LadderSeason;
    static const TableReader<Row> kColumns = {
        {"season", &Row::season},
        {"start_time", Day(&Row::startYear, &Row::startMonth, &Row::startDay)},
        {"end_time", Day(&Row::endYear, &Row::endMonth, &Row::endDay)},
    };
    if (HasRows(text)) kColumns.Read(text, [this](const Row& row) { seasons.InsertOrAssign(row.season, row); });
}

const LadderLevel* LadderConfig::GetLevelByScore(uint32_t score) const {
    CheckState();
    for (const auto& [number, level] : levels) {
        // Both ends count: with the ranges 0-99 and 100-199, a score of 100 is in the second. A
        // score in a gap between ranges ends at the warning below.
        if (level.score_start <= score && score <= level.score_end) return &level;
    }
    Debug::LogWarning("【配置问题】在配置文件[LadderLevel]中没有找到对应条件数据");
    return nullptr;
}

const LadderSeason* LadderConfig::GetSeason(uint32_t season) const {
    CheckState();
    return OrWarn(seasons.Find(season), "【配置问题】没有找到 season={0}, 配置文件[LadderSeason]", season);
}

const LadderReward* LadderConfig::GetReward(uint32_t winTimes) const {
    CheckState();
    return OrWarn(rewards.Find(winTimes), "【配置问题】没有找到 winTimes={0}, from 配置文件[LadderReward]", winTimes);
}

}  // namespace hc
