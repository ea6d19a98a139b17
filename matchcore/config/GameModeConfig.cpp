/*
 * Fills the game modes and the combo bonuses from two tables and answers lookups in them. The
 * constructor ties each table name to its read method; that method runs the text through a static
 * column list, which builds one row at a time and hands it to a lambda that stores it. GameMode
 * rows go to a map by id, ComboBonus rows to a map by match type and then by combo length. The
 * lookups call CheckState() before they touch these maps.
 */
#include "matchcore/config/GameModeConfig.h"

#include <algorithm>

#include "base/Errors.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

// Binds a reader to one position, so that five columns can fill the same map. A cell that yields
// no number leaves its position out of the map, and GetMappedNPC() then returns 0 for it.
CellReader<GameMode> MappedNPC(core::PositionType position) {
    return [position](GameMode& mode, std::string_view cell) {
        if (const auto npc = ParseNumber<uint32_t>(cell)) mode.mappedNPC.InsertOrAssign(position, *npc);
    };
}

// `group` counts from 1, the array from 0: the cell "11&12" for group 2 becomes unmappedNPC[1] =
// {11, 12}. An empty cell leaves the group at nullopt. Any other cell creates the group before its
// pieces are parsed, so it counts in GetNpcNum() even if no piece is a number.
void ReadUnmappedNPC(GameMode& mode, int group, std::string_view cell) {
    if (cell.empty()) return;
    auto& npcs = mode.unmappedNPC[static_cast<size_t>(group - 1)].emplace();
    for (const std::string_view piece : Split(cell, '&')) {
        if (const auto npc = ParseNumber<uint32_t>(piece)) npcs.push_back(*npc);
    }
}

// Reads skills with their probabilities: "3001:0.5&3002:0.25".
void ReadSkillProbs(GameMode& mode, std::string_view cell) {
    for (const std::string_view piece : Split(cell, '&')) {
        // An empty cell or a trailing "&" adds nothing, whereas a piece that can't be split at ":"
        // throws.
        if (piece.empty()) continue;
        std::string_view skill, probability;
        if (!SplitPair(piece, ':', skill, probability)) {
            throw FormatError(Format("\"{0}\" is no skill with its probability.", piece));
        }
        mode.skillProbs.InsertUnique(ParseStrict<uint32_t>(skill), ParseStrict<float>(probability));
    }
}

struct ComboBonusRow {
    // Optional, so that a row without a type can be told from one whose type has the number 0.
    std::optional<core::MatchType> type;
    uint32_t combo = 0;
    float ratio = 0;
};

}  // namespace

uint32_t GameMode::GetMappedNPC(core::PositionType position) const {
    const uint32_t* npc = mappedNPC.Find(position);
    return npc ? *npc : 0;
}

// Counts the groups, not the ids in them: {11, 12}, nullopt, {13} gives 2, which fits one opponent
// drawn per group.
uint32_t GameMode::GetNpcNum() const {
    return static_cast<uint32_t>(
        std::count_if(unmappedNPC.begin(), unmappedNPC.end(), [](const auto& group) { return group.has_value(); }));
}

GameModeConfig::GameModeConfig() {
    RegisterFile("GameMode", [this](std::string_view text) { ReadModes(text); });
    RegisterFile("ComboBonus", [this](std::string_view text) { ReadComboBonus(text); });
}

void GameModeConfig::ReadModes(std::string_view text) {
    using enum core::PositionType;
    static const TableReader<GameMode> kColumns =
        TableReader<GameMode>{
            {"id", &GameMode::ID},
            {"level", Strict(&GameMode::level)},
            {"Match_Type", Strict(&GameMode::matchType)},
            {"League_Type", Strict(&GameMode::leagueType)},
            {"time", &GameMode::time},
            {"scene", &GameMode::scene},
            {"npc_C", MappedNPC(PT_C)},
            {"npc_PF", MappedNPC(PT_PF)},
            {"npc_PG", MappedNPC(PT_PG)},
            {"npc_SF", MappedNPC(PT_SF)},
            {"npc_SG", MappedNPC(PT_SG)},
            {"additional_info", &GameMode::additionalInfo},
            {"extra_level_info", &GameMode::extraLevelInfo},
            {"AI_delay", &GameMode::AIDelay},
            {"rush_stamina", &GameMode::rushStamina},
            {"reposition_dist", &GameMode::repositionDist},
            {"skill_prob", ReadSkillProbs},
        }
            .Numbered("unmapped_npc", 3, ReadUnmappedNPC);
    modes.Clear();
    // If an id occurs twice, the first row stays.
    kColumns.Read(text, [this](const GameMode& mode) { modes.InsertIfAbsent(mode.ID, mode); });
}

void GameModeConfig::ReadComboBonus(std::string_view text) {
    static const TableReader<ComboBonusRow> kColumns = {
        {"type", [](ComboBonusRow& row,
                    std::string_view cell) { row.type = static_cast<core::MatchType>(ParseStrict<int32_t>(cell)); }},
        {"combo", &ComboBonusRow::combo},
        {"bonus_ratio", &ComboBonusRow::ratio},
    };
    kColumns.Read(text, [this](const ComboBonusRow& row) {
        if (!row.type) throw FormatError("The row has no match type.");
        comboBonus.GetOrAdd(*row.type).InsertIfAbsent(row.combo, row.ratio);
    });
}

const GameMode* GameModeConfig::GetGameMode(uint32_t id) const {
    CheckState();
    return modes.Find(id);
}

// Walks up the steps and keeps the last ratio whose combo length has been reached. With the steps
// 2: 0.1 and 5: 0.3, a combo of 1 gives 0, 4 gives 0.1 and 7 gives 0.3. The early break relies on
// the ascending order of the keys. A type without steps gives 0.
float GameModeConfig::GetComboBonus(core::MatchType type, uint32_t combo) const {
    CheckState();
    float ratio = 0;
    if (const auto* steps = comboBonus.Find(type)) {
        for (const auto& [from, bonus] : *steps) {
            if (from > combo) break;
            ratio = bonus;
        }
    }
    return ratio;
}

}  // namespace hc
