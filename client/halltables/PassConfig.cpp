/*
 * Loads the season passes, the experience for each level and the awards for each level, and
 * answers look-ups by season, level or group. To get a season's awards, a caller passes the result
 * of GetGroupBySeason() to GetPassAwardListByGroup(). That result is 0 if the season has no pass.
 */
#include "client/halltables/PassConfig.h"

#include "client/halltables/TableCells.h"

namespace hc {

PassConfig::PassConfig() {
    RegisterFile("Pass", [this](std::string_view text) { ReadPasses(text); });
    RegisterFile("Pass_level", [this](std::string_view text) { ReadLevels(text); });
    RegisterFile("Pass_award", [this](std::string_view text) { ReadAwards(text); });
}

void PassConfig::ReadPasses(std::string_view text) {
    using Row = PassData;
    static const TableReader<Row> kColumns = {
        {"pass_id", &Row::pass_id},
        {"QualifyingNewerSeason", &Row::QualifyingNewerSeason},
        {"pass_awardgroup", &Row::pass_awardgroup},
        {"show_image", &Row::show_image},
        {"final_award", &Row::final_award},
    };
    // The first row with a given pass_id is kept and later ones are ignored. The other two tables
    // treat repeated levels in the same way.
    if (HasRows(text)) kColumns.Read(text, [this](const Row& row) { passLists.InsertIfAbsent(row.pass_id, row); });
}

void PassConfig::ReadLevels(std::string_view text) {
    using Row = PassLevelData;
    static const TableReader<Row> kColumns = {{"pass_level", &Row::pass_level}, {"pass_exp", &Row::pass_exp}};
    if (HasRows(text))
        kColumns.Read(text, [this](const Row& row) { passLevelLists.InsertIfAbsent(row.pass_level, row); });
}

void PassConfig::ReadAwards(std::string_view text) {
    using Row = PassAwardData;
    static const TableReader<Row> kColumns = {
        {"pass_level", &Row::pass_level},   {"pass_awardgroup", &Row::pass_awardgroup},
        {"pass_award", &Row::pass_award},   {"super_award", &Row::super_award},
        {"is_keyaward", &Row::is_keyaward},
    };
    if (HasRows(text))
        kColumns.Read(text, [this](const Row& row) { passAwardLists.InsertIfAbsent(row.pass_level, row); });
}

OrderedMap<uint32_t, PassAwardData> PassConfig::GetPassAwardListByGroup(int32_t group) const {
    OrderedMap<uint32_t, PassAwardData> found;
    for (const auto& [level, award] : passAwardLists) {
        // Both sides are compared as 64-bit signed numbers, so a group of -1 can't match
        // 4294967295. The matching rows are copied, so changes to the result don't reach the
        // table.
        if (award.pass_awardgroup == int64_t{group}) found.InsertIfAbsent(level, award);
    }
    return found;
}

uint32_t PassConfig::GetPassLevelExp(int32_t level) const {
    // Negative levels are turned away before the cast, which would make 4294967295 of -1.
    return level < 0 ? 0 : ValueOr(passLevelLists.Find(static_cast<uint32_t>(level)), &PassLevelData::pass_exp);
}

uint32_t PassConfig::GetGroupBySeason(int32_t season) const {
    // The map is keyed by pass_id, so a season needs a search through the passes; the first match
    // wins.
    for (const auto& [id, pass] : passLists) {
        if (pass.QualifyingNewerSeason == int64_t{season}) return pass.pass_awardgroup;
    }
    return 0;
}

}  // namespace hc
