/*
 * Loads what each team level grants, such as limits, awards and unlocked features, into a map by
 * level. Read fills a wider row first, because the level is the key and the description needs a
 * second step, and then stores just the TeamLevelData part. The look-ups differ in how they treat
 * a missing level: Value returns the caller's default silently, while Find and GetAddHp log a
 * warning.
 */
#include "client/halltables/TeamLevelConfig.h"

#include "client/halltables/TableCells.h"

namespace hc {

namespace {

struct TeamLevelRow : TeamLevelData {
    uint32_t level = 0;
    std::string describe;
};

// Reads links such as "3:12&5": page 12 of screen 3, and screen 5.
void ReadLinks(TeamLevelRow& row, std::string_view cell) {
    // An empty cell means no links, so it must not reach the strict number parser in ReadLink.
    if (cell.empty()) return;
    for (const std::string_view piece : Split(cell, '&')) {
        std::vector<uint32_t> link;
        ReadLink(link, piece);
        row.link.push_back(link[0]);
        // Adds 0 for a missing page to keep both lists the same length: "3:12&5" gives `link` 3, 5
        // and `subId` 12, 0. The same index belongs to the same link.
        row.subId.push_back(link.size() > 1 ? link[1] : 0);
    }
}

}  // namespace

TeamLevelConfig::TeamLevelConfig() {
    RegisterFile("TeamLevel", [this](std::string_view text) { Read(text); });
}

void TeamLevelConfig::Read(std::string_view text) {
    // "unlock_describe" goes into the temporary `describe`, as the cell has the key of a text and
    // not the list itself.
    static const TableReader<TeamLevelRow> kColumns = {
        {"Level", &TeamLevelRow::level},
        {"Exp", &TeamLevelRow::exp},
        {"max_hp", &TeamLevelRow::max_hp},
        {"add_hp", &TeamLevelRow::add_hp},
        {"role_qua_limit", &TeamLevelRow::max_role_quality},
        {"tattoo_limit", &TeamLevelRow::max_tattoo},
        {"train_limit", &TeamLevelRow::max_train},
        {"passive_skill_limit", &TeamLevelRow::max_passive_skill},
        {"award_id", &TeamLevelRow::award_id},
        {"flag", &TeamLevelRow::flag},
        {"unlock_icon", SkipEmpty(List(&TeamLevelRow::unlock_icon, '&'))},
        {"unlock_describe", SkipEmpty(LocalisedText(&TeamLevelRow::describe))},
        {"link", ReadLinks},
    };
    TeamLevelDatas.Clear();
    kColumns.Read(text, [this](TeamLevelRow& row) {
        // The separators are in the localised text, so the split has to wait until the key has
        // been replaced. If there is no such text, `describe` is still empty and the list stays
        // empty too.
        SkipEmpty(List(&TeamLevelRow::unlock_describe, '&'))(row, row.describe);
        // The first row of a repeated level wins.
        TeamLevelDatas.InsertIfAbsent(row.level, row);
    });
}

uint32_t TeamLevelConfig::Value(uint32_t level, uint32_t TeamLevelData::*member, uint32_t withoutRow) const {
    return ValueOr(TeamLevelDatas.Find(level), member, withoutRow);
}

uint32_t TeamLevelConfig::GetAddHp(uint32_t level) const {
    const auto* row =
        OrWarn(TeamLevelDatas.Find(level), "没有找到level：{0}对应的数据, from 配置文件[TeamLevel]", level);
    return ValueOr(row, &TeamLevelData::add_hp);
}

uint32_t TeamLevelConfig::GetQualityLimitLevel(uint32_t quality) const {
    for (const auto& [level, row] : TeamLevelDatas) {
        // Needs an exact match and returns the first one in the map's order. If levels 1, 2 and 3
        // have limits 2, 2 and 4, quality 4 gives 3, but quality 3 gives 0.
        if (row.max_role_quality == quality) return level;
    }
    return 0;
}

const TeamLevelData* TeamLevelConfig::Find(uint32_t level) const {
    return OrWarn(TeamLevelDatas.Find(level), "【配置问题】没有找到level：{0}对应的数据, 配置文件[TeamLevel]", level);
}

const TeamLevelData* TeamLevelConfig::GetUnLockdata(uint32_t level) const {
    const TeamLevelData* row = Find(level);
    // A level counts as unlocking something if it has an icon; descriptions or links alone aren't
    // enough. Such a level gives nullptr without a warning, a missing one logs it in Find.
    return row && !row->unlock_icon.empty() ? row : nullptr;
}

const TeamLevelData* TeamLevelConfig::GetTeamLevelDataWithReward(uint32_t level) const {
    const TeamLevelData* row = Find(level);
    // An `award_id` of 0 means no reward.
    return row && row->award_id != 0 ? row : nullptr;
}

}  // namespace hc
