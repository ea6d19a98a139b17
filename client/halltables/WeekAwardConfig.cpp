/*
 * Loads the three tables of the weekly awards, each into its own map: the ways to earn points by
 * id, the levels by level number, and the boxes by section. The three readers work alike and share
 * no state, so the tables can be read in any order.
 */
#include "client/halltables/WeekAwardConfig.h"

#include "matchcore/config/TableReader.h"

namespace hc {

WeekAwardConfig::WeekAwardConfig() {
    RegisterFile("WeekAwardDetail", [this](std::string_view text) { ReadDetails(text); });
    RegisterFile("WeekAwardLevel", [this](std::string_view text) { ReadLevels(text); });
    RegisterFile("WeekAwardTime", [this](std::string_view text) { ReadBoxes(text); });
}

void WeekAwardConfig::ReadDetails(std::string_view text) {
    using Row = WeekAwardDetail;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},       {"type", &Row::type},       {"addition", &Row::addition},
        {"grade", &Row::grade}, {"get_num", &Row::get_num}, {"desc", &Row::desc},
    };
    // Emptying the map first matters because InsertIfAbsent keeps existing entries: without it, a
    // second reading would leave the old rows in place.
    WeekAwardDetailConfig.Clear();
    kColumns.Read(text, [this](const Row& row) { WeekAwardDetailConfig.InsertIfAbsent(row.id, row); });
}

void WeekAwardConfig::ReadLevels(std::string_view text) {
    using Row = WeekAwardLevel;
    static const TableReader<Row> kColumns = {
        {"level", &Row::level},
        {"need_num", &Row::need_num},
        {"award", &Row::award},
        {"background", &Row::background},
    };
    WeekAwardLevelConfig.Clear();
    // If a level occurs twice, the first row stays and later ones are ignored.
    kColumns.Read(text, [this](const Row& row) { WeekAwardLevelConfig.InsertIfAbsent(row.level, row); });
}

void WeekAwardConfig::ReadBoxes(std::string_view text) {
    using Row = WeekAwardTime;
    static const TableReader<Row> kColumns = {
        {"section", &Row::section},
        {"award_box", &Row::award_box},
        {"award_index", &Row::award_index},
        {"award_show", &Row::award_show},
    };
    WeekAwardTimeConfig.Clear();
    // The section is the key, so a section can have only one row of boxes.
    kColumns.Read(text, [this](const Row& row) { WeekAwardTimeConfig.InsertIfAbsent(row.section, row); });
}

const WeekAwardLevel* WeekAwardConfig::GetWeekAwardLevelByID(uint32_t level) const {
    CheckState();
    return WeekAwardLevelConfig.Find(level);
}

}  // namespace hc
