// Checks the data from which matches are created: game modes, courts with the positions on them, and the schedules of
// the special modes.
#include <algorithm>
#include <set>

#include "base/ParseNumber.h"
#include "base/Text.h"
#include "matchcore/config/GameMatchConfig.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/config/MassBallRefreshConfig.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/config/SceneConfig.h"
#include "tools/datacheck/checks/Checks.h"
#include "tools/datacheck/checks/Content.h"

namespace hc::datacheck {

namespace {

// Looks the id up as text in both tables, so an opponent can be a computer player from NPC or a
// role from RoleBase. One match is enough. CheckOpponents() uses this for the position columns and
// for the groups alike.
bool IsPlayer(Content& content, std::string_view id) {
    return content.Source("NPC").Find("NPC_ID", id) || content.Source("RoleBase").Find("ID", id);
}

// Checks a column from which the block-storm mode reads several numbers, with & between them. The first is an
// IM::Number.
void CheckParts(Content& content, const SourceTable::Row& mode, const char* column, size_t count, const char* meaning) {
    // Three parts such as "0.2&2&3" satisfy a count of 3, while "0.2&2" is reported. Parts beyond
    // the count are allowed, but they must be numbers too.
    const auto parts = Split(mode.Cell(column), '&');
    // The size has to be tested first: with too few parts, && stops here, before parts[0] is read
    // or parts.begin() + 1 is formed.
    const bool isGood = parts.size() >= count && Content::IsDecimal(mode.At(column), parts[0]) &&
                        std::all_of(parts.begin() + 1, parts.end(),
                                    [](std::string_view part) { return ParseNumber<float>(part).has_value(); });
    if (!isGood) content.report.Add(mode.At(column), "Block storm needs {0} here, separated by &.", meaning);
}

// Checks the computer opponents in a game mode. A person's match has one opponent that depends on the position of his
// player, and one from each "unmapped" group.
void CheckOpponents(Content& content, const SourceTable::Row& row) {
    // An empty cell isn't a mistake here; only an id that is filled in must belong to a player.
    for (const char* column : {"npc_C", "npc_PF", "npc_PG", "npc_SF", "npc_SG"}) {
        if (!row.Cell(column).empty() && !IsPlayer(content, row.Cell(column))) {
            content.report.Add(row.At(column), "There is no player {0}.", row.Cell(column));
        }
    }
    // Counts the groups that are filled in, not the columns. If unmapped_npc1 is empty,
    // unmapped_npc2 is the first group and needs two different players, not three.
    size_t groups = 0;
    for (const char* column : {"unmapped_npc1", "unmapped_npc2", "unmapped_npc3"}) {
        if (row.Cell(column).empty()) continue;
        ++groups;
        // A set, because a repeated id gives the match no further choice: "11001&11001&11002"
        // counts as two players. That is enough for the first group, but the second needs three
        // and the third four.
        std::set<std::string_view> group;
        for (const std::string_view id : Split(row.Cell(column), '&')) {
            if (!IsPlayer(content, id)) content.report.Add(row.At(column), "There is no player {0}.", id);
            group.insert(id);
        }
        // A match picks nobody twice. Before it picks from this group, it has already picked up to `groups` opponents:
        // one for the position, and one from each earlier group. If the group contains only these, nobody is left, and
        // the match lacks an opponent.
        if (group.size() < groups + 1) {
            content.report.Add(
                row.At(column),
                "Too few different players to choose from: a match could lack an opponent. Name at least {0}.",
                groups + 1);
        }
    }
}

// Checks the texts for a mode: its name in the hall, and its rules in the match.
void CheckWords(Content& content, const SourceTable::Row& row, core::MatchType type) {
    if (type == core::MatchType::MT_GAMEGUIDE1ON1) return;  // needs no texts, because a character explains the rules
    for (const char* language : {"conststring_en", "conststring_cn"}) {
        for (const char* kind : {"MATCH_TYPE_NAME_", "MATCH_RULE_"}) {
            // The text's name is put together from the kind and the name of the match type, so a
            // new type needs four texts: two kinds in each of two languages. A missing one is
            // reported at Match_Type, since the mode has no column of its own for these names.
            const std::string text = kind + EnumText(type);
            if (content.Source(language).Find("name", text)) continue;
            content.report.Add(row.At("Match_Type"), "There is no text {0} in {1}.", text, language);
        }
    }
}

// Goes through the rows of the source, because reports need a cell to point to, and takes from the
// parsed tables what is easier to read there: the courts that exist and the type of the match.
void CheckGameModes(Content& content) {
    const auto& modes = Content::Table<GameModeConfig>();
    const auto& scenes = Content::Table<SceneConfig>();
    for (const auto& row : content.Source("GameMode").rows()) {
        // A cell that isn't a number leaves this empty and gets the same report as a number
        // without a court. The message therefore quotes the cell's text rather than a parsed
        // value.
        const auto scene = ParseNumber<uint32_t>(row.Cell("scene"));
        if (!scene || !scenes.configs.Contains(*scene)) {
            content.report.Add(row.At("scene"), "There is no court \"{0}\" in the scene table.", row.Cell("scene"));
        }
        if (ParseOr<uint32_t>(row.Cell("time")) == 0)
            content.report.Add(row.At("time"), "A match must last more than 0 seconds.");
        CheckOpponents(content, row);
        // The match type comes from the parsed mode. If the parsed table has no mode with this id,
        // the pointer is null, and the checks of the texts and of the block-storm columns are
        // skipped, while those above have already run.
        const GameMode* mode = modes.modes.Find(ParseOr<uint32_t>(row.Cell("id")));
        if (mode) CheckWords(content, row, mode->matchType);
        if (mode && mode->matchType == core::MatchType::MT_BLOCK_STORM) {
            CheckParts(content, row, "additional_info", 3,
                       "the share of special balls and the points for a ball and for a special one");
            // This column may stay empty. Once it contains something, it must have all four
            // numbers, the first of them a decimal for IM::Number.
            if (!row.Cell("extra_level_info").empty()) {
                CheckParts(content, row, "extra_level_info", 4,
                           "the seconds between attacks and the scores for one to three stars");
            }
        }
    }
}

// Compares each row with the previous one of the same type, so rows of different types may be
// mixed in the file. With the combos 2, 5, 5 for one type, the third row is reported, because
// equal values aren't ascending either.
void CheckComboSteps(Content& content) {
    std::map<std::string_view, uint32_t> last;
    for (const auto& row : content.Source("ComboBonus").rows()) {
        const auto combo = ParseOr<uint32_t>(row.Cell("combo"));
        // The map creates a missing entry with 0, so the first combo of a type must be at least 1.
        // This is a reference, so the assignment below updates the map itself.
        uint32_t& before = last[row.Cell("type")];
        if (combo <= before) content.report.Add(row.At("combo"), "The combos of a type must be in ascending order.");
        // Is also set after a mistake, so that one wrong row doesn't cause a report for each row
        // after it: in 2, 5, 3, 4 only the 3 is reported.
        before = combo;
    }
}

void CheckScenes(Content& content) {
    const auto& scenes = Content::Table<SceneConfig>().configs;
    if (scenes.empty()) content.report.Add(content.WholeFile("Scene"), "There is no court to play on.");
    for (const auto& [id, scene] : scenes) {
        // The parsed court doesn't say where it came from, so its place is found by searching for
        // its opening tag. The closing quote belongs to the search text: without it, the search
        // for court 1 could stop at court 10.
        const SourceLocation place = content.LineWith("Scene", Format("<Scene id=\"{0}\"", id));
        if (scene.openingShows.empty()) {
            content.report.Add(place, "Court {0} has no opening show, so no match can begin on it.", id);
        }
        if (scene.resourceId.empty()) {
            content.report.Add(place, "Court {0} has no ResId, so nothing would be shown.", id);
        }
    }
}

// Checks the three-point line, because modes choose positions inside it.
void CheckCourt(Content& content) {
    // Pairs each parsed length with the name of its XML element. The name serves twice: to find
    // the line in the file and to tell the author which value is meant.
    const GroundData& court = Content::Table<GameMatchConfig>().groundData;
    for (const auto& [element, length] :
         {std::pair("Pt3Radius", court.m3PointRadius), std::pair("Pt3BaseLine", court.m3PointBaseLine)}) {
        if (length > IM::Number::zero) continue;
        content.report.Add(content.LineWith("playground", Format("<{0}", element)),
                           "A court needs a three-point line: {0} must be more than 0.", element);
    }
}

void CheckPoints(Content& content) {
    // Compares the number of parsed positions with the least that a match needs. Having more is
    // fine. A report names the whole file, because a missing position has no line to point to.
    const auto& points = Content::Table<MatchPointsConfig>();
    // With two positions for the offence in TipOffPos, the report reads "There are only 2
    // positions for the offence, but a match needs 3." The parameter `what` must therefore be a
    // plural that fits after the number.
    const auto need = [&](const char* file, const char* what, size_t count, size_t least) {
        if (count < least) {
            content.report.Add(content.WholeFile(file), "There are only {0} {1}, but a match needs {2}.", count, what,
                               least);
        }
    };
    need("TipOffPos", "positions for the offence", points.TipOffPos.offenses_transform.size(), 3);
    need("TipOffPos", "positions for the defence", points.TipOffPos.defenses_transform.size(), 3);
    need("BeginPos", "positions for the offence", points.BeginPos.offenses_transform.size(), 3);
    need("BeginPos", "positions for the defence", points.BeginPos.defenses_transform.size(), 3);
    need("BlockStorm_Pos", "positions for the attacker", points.BlockStormPos.npc_transforms.size(), 3);
    need("ReboundStorm_Pos", "positions for the shooter", points.ReboundStormPos.shoots_transform.size(), 4);
    need("GrabZone_Pos", "balls", points.GrabZonePos.balls_transform.size(), 5);
    need("GrabZone_Pos", "zones", points.GrabZonePos.zones_transform.size(), 11);
}

// Starts from the enum rather than from the file, since a missing row can be noticed only by
// knowing which rows there should be. A new value in TriggerType therefore needs a row in
// TriggerCondition as well.
void CheckGoalShows(Content& content) {
    const auto& triggers = Content::Table<GoalShowConfig>().triggerDatas;
    for (const auto& [type, name] : EnumTable(TriggerType{})) {
        if (type == TriggerType::None || triggers.Contains(type)) continue;
        content.report.Add(content.WholeFile("TriggerCondition"), "Row {0} ({1}) is missing.",
                           static_cast<int32_t>(type), name);
    }
    const SourceTable& anims = content.Source("GoalShowAnim");
    for (const auto& row : content.Source("GoalShowAttr").rows()) {
        // The action of a show is the key of its clips in GoalShowAnim, compared as text, so the
        // two tables must write it in the same way.
        if (!anims.Find("goalShowId", row.Cell("action"))) {
            content.report.Add(row.At("action"), "GoalShowAnim has no clips \"{0}\".", row.Cell("action"));
        }
        for (const std::string_view league : Split(row.Cell("league_type"), '&')) {
            // An empty cell is allowed and names no league. The test looks at the whole cell, not
            // at the piece, so that an empty cell is never reported, whatever pieces Split() makes
            // of it.
            if (!row.Cell("league_type").empty() && !ParseNumber<int32_t>(league)) {
                content.report.Add(row.At("league_type"), "\"{0}\" isn't the number of a league.", league);
            }
        }
    }
}

void CheckButtons(Content& content) {
    const auto& rows = content.Source("KeySetting").rows();
    if (rows.size() < 5) {
        content.report.Add(content.WholeFile("KeySetting"), "The screen has five buttons, so five rows are needed.");
    }
    // One set for all rows, so a command is reported whether it is repeated in the same cell or in
    // another row. The report is placed at the later occurrence.
    std::set<std::string_view> known;
    for (const auto& row : rows) {
        for (const std::string_view command : Split(row.Cell("command"), '&')) {
            if (!known.insert(command).second) {
                content.report.Add(row.At("command"), "Command {0} already has a button.", command);
            }
        }
    }
}

}  // namespace

void CheckModes(Content& content) {
    CheckGameModes(content);
    CheckComboSteps(content);
    CheckScenes(content);
    CheckCourt(content);
    CheckPoints(content);
    CheckGoalShows(content);
    CheckButtons(content);
    // Here more is a mistake as well as less, unlike with the counts in CheckPoints(), so the
    // comparison is for equality.
    if (Content::Table<MassBallRefreshConfig>().GetRefreshInfoCount() != 3) {
        content.report.Add(content.WholeFile("MassBallRefresh"),
                           "There must be exactly three waves. Otherwise no balls appear after the third.");
    }
}

}  // namespace hc::datacheck
