/*
 * Loads the career mode's chapters, sections, award libraries, story lines, star conditions and
 * reset prices into maps, and looks them up by id. A section's row is spread over several maps:
 * its plain fields, its assistants and its awards. Awards for wins take two steps: PackOf chooses
 * a pack id from a library by the number of the win, then GetGoodsList or GetAwardList turns that
 * id into a list of goods.
 */
#include "client/halltables/CareerConfig.h"

#include "base/Format.h"
#include "client/common/Texts.h"
#include "client/halltables/AwardPackDataConfig.h"
#include "client/halltables/TableCells.h"
#include "matchcore/config/ConfigManager.h"

namespace hc {

namespace {

// Holds the lists of one row until ReadSections moves them to maps of their own. Only the base
// part is stored in `sectionConfig`.
struct SectionRow : cfg::SectionConfig {
    std::vector<uint32_t> assistants, awards;
};

// Makes a reader that adds one number to a list for each cell it gets. Empty and zero cells add
// nothing, so the list has no gaps: the cells 12, 0 and 15 give {12, 15}. A position in the list
// is therefore not always the position of the column.
template <class Row, class Record>
CellReader<Row> AppendUnlessZero(std::vector<uint32_t> Record::*list) {
    return [list](Row& row, std::string_view cell) {
        if (uint32_t value = 0; ReadLenient(cell, value) && value != 0) (row.*list).push_back(value);
    };
}

void ReadAssistants(SectionRow& row, std::string_view cell) {
    // An empty cell must not wipe the text that another matching column has set.
    if (cell.empty()) return;
    row.assistant_id = cell;
    StrictList(&SectionRow::assistants, '&')(row, cell);
}

void ReadAssistantLevel(SectionRow& row, std::string_view cell) {
    // A cell that is empty, 0 or not a number keeps the level that the row already has.
    if (const auto level = ParseOr<uint32_t>(cell)) row.assistant_level = level;
}

void AppendTo(OrderedMap<uint32_t, std::vector<uint32_t>>& lists, uint32_t id, const std::vector<uint32_t>& values) {
    // GetOrAdd runs only when there is a value, so an id with an empty list gets no entry.
    // GetSectionAllGoodsList then returns nullptr for it, not an empty list.
    for (const uint32_t value : values) lists.GetOrAdd(id).push_back(value);
}

// Logs an error that names the table if the id is missing, and passes the nullptr on.
template <class T>
const T* FindRow(const OrderedMap<uint32_t, T>& rows, std::string_view table, uint32_t id) {
    return OrError(rows.Find(id), "【配置错误】{0} 没有找到 config_id={1}", table, id);
}

}  // namespace

CareerConfig::CareerConfig() {
    // The readers capture `this`, so the object must stay at the same address as long as they can
    // be called.
    RegisterFile("Chapter", [this](std::string_view text) { ReadChapters(text); });
    RegisterFile("Section", [this](std::string_view text) { ReadSections(text); });
    RegisterFile("CareerAwardLib", [this](std::string_view text) { ReadLibraries(text); });
    RegisterFile("Plot", [this](std::string_view text) { ReadPlots(text); });
    RegisterFile("StarCondition", [this](std::string_view text) { ReadStarConditions(text); });
    RegisterFile("SectionResetTimes", [this](std::string_view text) { ReadResets(text); });
}

void CareerConfig::ReadChapters(std::string_view text) {
    using Row = cfg::ChapterConfig;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"name", &Row::name},
        {"next_chapter_id", &Row::next_chapter_id},
        {"first_section_id", &Row::first_section_id},
        {"area", &Row::area},
        {"unlock_level", &Row::unlock_level},
        {"bronze_value", &Row::bronze_value},
        {"bronze_award", &Row::bronze_award},
        {"silver_value", &Row::silver_value},
        {"silver_award", &Row::silver_award},
        {"gold_value", &Row::gold_value},
        {"gold_award", &Row::gold_award},
    };
    chapterConfig.Clear();
    kColumns.Read(text, [this](const Row& chapter) { chapterConfig.InsertOrAssign(chapter.id, chapter); });
}

void CareerConfig::ReadSections(std::string_view text) {
    using Row = SectionRow;
    // Built anew for each read, not static, because the columns added below depend on the headings
    // in `text`. SkipEmpty keeps a field's default if its cell is empty.
    TableReader<Row> columns = {
        {"id", &Row::id},
        {"name", &Row::name},
        {"next_section_id", &Row::next_section_id},
        {"type", SkipEmpty(Strict(&Row::type))},
        // The section's icon on the map
        {"icon", &Row::icon},
        {"icon_level", &Row::icon_level},
        {"frame", &Row::frame},
        {"recommend", &Row::recommend},
        {"coord_x", &Row::coord_x},
        {"coord_y", &Row::coord_y},
        // Requirements and costs
        {"costing", &Row::costing},
        {"sweep_card", &Row::sweep_card},
        {"daily_times", &Row::daily_times},
        {"buy_consume", &Row::buy_consume},
        {"member_need", &Row::member_need},
        {"space_need", &Row::space_need},
        // The match
        {"game_mode_id", &Row::game_mode_id},
        {"scene", &Row::scene},
        {"music", &Row::music},
        {"loading", &Row::loading},
        {"time", &Row::time},
        {"team_side", &Row::team_side},
        {"home_score", &Row::home_score},
        {"guest_score", &Row::guest_score},
        // Conditions of a win and of its stars, and the awards
        {"condition_id", &Row::condition_id},
        {"condition_value", &Row::condition_value},
        {"one_star_id", &Row::one_star_id},
        {"one_star_value", &Row::one_star_value},
        {"two_star_id", &Row::two_star_id},
        {"two_star_value", &Row::two_star_value},
        {"three_star_id", &Row::three_star_id},
        {"three_star_value", &Row::three_star_value},
        {"award_id", &Row::award_id},
        {"role_gift", SkipEmpty(Strict(&Row::role_gift))},
        // The story
        {"plot_begin_id", &Row::plot_begin_id},
        {"plot_end_id", &Row::plot_end_id},
        {"plot_intro", LocalisedText(&Row::plot_intro)},
    };
    // These match headings that contain the given name, so several columns can feed one list.
    columns.Containing(text, "npc_id", AppendUnlessZero<Row>(&Row::npc_id))
        .Containing(text, "assistant_id", &ReadAssistants)
        .Containing(text, "assistant_level", &ReadAssistantLevel)
        .Containing(text, "awards_id", SkipEmpty(StrictList(&Row::awards, '&')));
    sectionConfig.Clear();
    columns.Read(text, [this](const Row& row) {
        sectionConfig.InsertOrAssign(row.id, row);
        AppendTo(assistConfig, row.id, row.assistants);
        AppendTo(sectionAwardsConfig, row.id, row.awards);
    });
}

void CareerConfig::ReadLibraries(std::string_view text) {
    using Row = cfg::CareerAwardLibConfig;
    TableReader<Row> columns = {
        {"id", &Row::id},
        {"loop_times", &Row::loop_times},
        {"multiple_type", &Row::multiple_type},
        {"multiple_value", &Row::multiple_value},
    };
    careerAwardLibConfig.Clear();
    // The order in which the packs are added matters: PackOf takes the first for win 1, the second
    // for win 2, and so on.
    columns.Containing(text, "award_pack", AppendUnlessZero<Row>(&Row::award_pack))
        .Read(text, [this](const Row& library) { careerAwardLibConfig.InsertOrAssign(library.id, library); });
}

void CareerConfig::ReadPlots(std::string_view text) {
    using Row = cfg::PlotConfig;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},     {"dialog_id", &Row::dialog_id}, {"next_dialog_id", &Row::next_dialog_id},
        {"icon", &Row::icon}, {"content", &Row::content},
    };
    plotConfig.Clear();
    dialogConfig.Clear();
    kColumns.Read(text, [this](const Row& line) {
        // A plot has one row per line of dialogue, so its rows are collected in table order. The
        // second map finds a line's text by the dialogue's id alone, and there the last row with
        // an id wins.
        plotConfig.GetOrAdd(line.id).push_back(line);
        dialogConfig.InsertOrAssign(line.dialog_id, line.content);
    });
}

void CareerConfig::ReadStarConditions(std::string_view text) {
    struct Row {
        uint32_t id = 0;
        std::string condition;
    };
    static const TableReader<Row> kColumns = {{"condition_id", &Row::id}, {"condition", &Row::condition}};
    starConditionConfig.Clear();
    kColumns.Read(text, [this](const Row& row) { starConditionConfig.InsertOrAssign(row.id, row.condition); });
}

// The number of resets is only the key, so it is not part of the stored record.
void CareerConfig::ReadResets(std::string_view text) {
    struct Row : cfg::BuyGameTimesConfig {
        uint32_t reset_times = 0;
    };
    static const TableReader<Row> kColumns = {
        {"reset_times", &Row::reset_times},
        {"consume_type", &Row::consume_type},
        {"consume", &Row::consume},
    };
    sectionResetConfig.Clear();
    // Here the first row for a number of resets wins, while the maps filled with InsertOrAssign
    // keep the last.
    kColumns.Read(text, [this](const Row& row) { sectionResetConfig.InsertIfAbsent(row.reset_times, row); });
}

const cfg::ChapterConfig* CareerConfig::GetChapterData(uint32_t chapterID) const {
    CheckState();
    // For an unknown id, FindRow logs an error and OrWarn adds a warning that names the file. The
    // result is nullptr.
    return OrWarn(FindRow(chapterConfig, "Chapter", chapterID),
                  "【配置问题】没有找到chapterID : {0}对应的信息, 配置文件[Chapter]", chapterID);
}

const cfg::SectionConfig* CareerConfig::GetSectionData(uint32_t sectionID) const {
    CheckState();
    return OrWarn(FindRow(sectionConfig, "Section", sectionID),
                  "【配置问题】没有找到sectionID ： {0}对应的信息， 配置文件[Section]", sectionID);
}

const cfg::AwardPackConfig* CareerConfig::GetAwardPackConfig(uint32_t packID) const {
    CheckState();
    // Searches only this object's own packs, without the step to the AwardPack table that
    // GetGoodsList takes.
    return FindRow(awardPackConfig, "awardPackConfig", packID);
}

const std::vector<uint32_t>* CareerConfig::GetSectionAllGoodsList(uint32_t section_id) const {
    CheckState();
    // Returns nullptr both for an unknown section and for one without awards, with the same
    // warning.
    return OrWarn(sectionAwardsConfig.Find(section_id),
                  "【配置问题】没有找到对应section_id的数据: {0}, 配置文件[Section]", section_id);
}

// Returns the text of a star's condition, with `value` filled in. The table contains the text itself, or the key of a
// text in the player's language.
std::optional<std::string> CareerConfig::GetStarConditionString(uint32_t id, uint32_t value) const {
    CheckState();
    const std::string* condition = OrWarn(FindRow(starConditionConfig, "StarCondition", id),
                                          "【配置问题】没有找到id: {0}对应的信息, 配置文件[StarCondition]", id);
    if (!condition) return std::nullopt;
    // The text is looked up first, because the placeholder is in the translated text. With the
    // value 3, "Score %s% goals" becomes "Score 3 goals".
    return ReplaceAll(CommonFunction::GetConstString(*condition), "%s%", std::to_string(value));
}

// Chooses the pack for a win, where `times` counts from 1. An unknown library gives no value and
// no message, while a library without packs or a count below 1 is also reported.
std::optional<uint32_t> CareerConfig::PackOf(uint32_t libID, int32_t times) const {
    CheckState();
    const cfg::CareerAwardLibConfig* library = careerAwardLibConfig.Find(libID);
    if (!library) return std::nullopt;
    // Without this check, an empty list would mean a division by 0 below, and a count of 0 would
    // turn into a huge index.
    if (library->award_pack.empty() || times < 1) {
        m_noPack.Complain(Format("The career's award library {0} has no pack for win number {1}.", libID, times));
        return std::nullopt;
    }
    // The packs repeat in a cycle. With 3 packs, wins 1, 2, 3 and 4 use the indexes 0, 1, 2 and 0.
    return library->award_pack[static_cast<size_t>(times - 1) % library->award_pack.size()];
}

const std::vector<cfg::AwardConfig>* CareerConfig::GetGoodsList(uint32_t libID, int32_t times) const {
    // PackOf also calls CheckState, so it has to run before the maps are searched here.
    const auto id = PackOf(libID, times);
    if (!id) return nullptr;
    const cfg::AwardPackConfig* pack = awardPackConfig.Find(*id);
    // This object's own packs come first. The shared table is asked only if the id isn't among
    // them, and it logs an error if it doesn't have the pack either.
    if (!pack) pack = ConfigManager::GetConfig<AwardPackDataConfig>()->GetAwardPackByID(*id);
    return MemberOf(pack, &cfg::AwardPackConfig::awards);
}

const std::vector<cfg::AwardConfig>* CareerConfig::GetAwardList(uint32_t libID) const {
    // Shows the awards of the first win, whatever the player has won so far. Unlike GetGoodsList,
    // it takes the pack straight from the shared table.
    const auto id = PackOf(libID, 1);
    if (!id) return nullptr;
    return MemberOf(ConfigManager::GetConfig<AwardPackDataConfig>()->GetAwardPackByID(*id),
                    &cfg::AwardPackConfig::awards);
}

}  // namespace hc
