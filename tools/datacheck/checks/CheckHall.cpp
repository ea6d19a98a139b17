// Checks the hall's tables: everything that a row names must exist, and the ranked grades must be without gaps. Also
// checks that ids are unique.
#include <algorithm>
#include <map>
#include <set>
#include <utility>

#include "base/ParseNumber.h"
#include "base/Text.h"
#include "tools/datacheck/checks/CheckSequence.h"
#include "tools/datacheck/checks/Checks.h"
#include "tools/datacheck/checks/Content.h"

namespace hc::datacheck {

namespace {

// Columns that hold the keys of another table. A "#" in a column's name stands for each number from 1 on.
struct ForeignKeys {
    const char* table;
    std::vector<const char*> columns;
};

// A setting lists goods if its name ends in one of these.
constexpr std::string_view kGoodsSettings[] = {"Goods", "GoodsID", "Prices", "GoalShows"};

// Where keys are defined: the table and column in which to look them up, and the word for such a
// key in reports, such as "item".
struct Keys {
    const char *what, *table, *column;
};

// Checks each key in one cell. Cutting "2:100&4011:3" at "&" gives "2:100" and "4011:3", and
// cutting these at ":" or "," leaves the keys 2 and 4011. What follows a key isn't checked.
void CheckCell(Content& content, const SourceTable::Row& row, const std::string& column, const Keys& keys) {
    // A cell may look like "2:100&4011:3", "2,100&4011,3" or "2:100|2:200".
    const std::string pieces = ReplaceAll(row.Cell(column), "|", "&");
    // The pieces are views into the string above, so that string needs a name to live as long as
    // the loop.
    for (const std::string_view piece : Split(pieces, '&')) {
        // Without ":" or ",", find_first_of() returns npos, and substr() then keeps the whole
        // piece, so plain ids work too.
        const std::string_view key = piece.substr(0, piece.find_first_of(":,"));
        // An empty key or "0" is taken as no reference. Find() also knows rows that are switched
        // off, which rows() leaves out, so a key of such a row counts as existing here.
        if (key.empty() || key == "0" || content.Source(keys.table).Find(keys.column, key)) continue;
        content.report.Add(row.At(column), "There is no {0} {1} in {2}.", keys.what, key, keys.table);
    }
}

// Checks the listed columns of other tables against one set of keys. A column "award_id#" becomes
// award_id1 to award_id12; one without "#" is checked once under its own name.
void Check(Content& content, const Keys& keys, const std::vector<ForeignKeys>& foreignKeys) {
    // The highest number tried for a "#". Columns with a greater number aren't checked, so raise
    // this if a table gets more.
    constexpr int kMostNumbered = 12;
    for (const auto& [table, columns] : foreignKeys) {
        for (const std::string_view column : columns) {
            const int count = column.ends_with('#') ? kMostNumbered : 1;
            for (int number = 1; number <= count; ++number) {
                const std::string name = ReplaceAll(column, "#", std::to_string(number));
                for (const auto& row : content.Source(table).rows()) CheckCell(content, row, name, keys);
            }
        }
    }
}

// Of several rows with the same id, the game uses only one. Authors copy rows, and may overlook that a new id is taken.
void CheckIdsAreUnique(Content& content) {
    constexpr std::pair<const char*, const char*> kIds[] = {{"RoleBase", "ID"},
                                                            {"RoleShape", "role_shape_id"},
                                                            {"BodyInfoList", "body_id"},
                                                            {"Fashion", "id"},
                                                            {"Goods", "id"},
                                                            {"Chapter", "id"},
                                                            {"Section", "id"},
                                                            {"GameMode", "id"},
                                                            {"GuideStep", "id"},
                                                            {"GuideModule", "id"}};
    for (const auto& [table, column] : kIds) {
        std::set<std::string_view> ids;
        for (const auto& row : content.Source(table).rows()) {
            const std::string_view id = row.Cell(column);
            // insert() gives false if the id is already in the set, so the first row passes and
            // each later one is reported: ids 5, 5, 5 give two reports. Empty cells don't count as
            // ids.
            if (!id.empty() && !ids.insert(id).second)
                content.report.Add(row.At(column), "Another row already has the id {0}.", id);
        }
    }
}

// Checks where items are named: first in the settings of Common, then in the listed columns of
// other tables. In Common the values share one column, so only a setting's name tells whether its
// value lists items.
void CheckGoods(Content& content) {
    const Keys items = {"item", "Goods", "id"};
    for (const auto& setting : content.Source("Common").rows()) {
        const std::string_view name = setting.Cell("description");
        const auto endsWith = [name](std::string_view end) { return name.ends_with(end); };
        if (std::ranges::any_of(kGoodsSettings, endsWith)) CheckCell(content, setting, "value", items);
    }
    // Some of these columns are checked again against a second table: FashionShop's id must be an
    // item and also clothing, and SkillUp's id an item and also a skill.
    Check(content, items,
          {
              {"Goods", {"sell_id"}},
              {"GoodsUse", {"id", "new_id#"}},
              {"GoodsCompose", {"dest", "src", "costing"}},
              {"AwardPack", {"award_id#"}},
              {"StoreGoods", {"goods_id", "consume_type"}},
              {"StoreRefreshConsume", {"consume_type"}},
              {"FashionShop", {"id", "cost_type", "renew_cost_type"}},
              {"FashionMaker", {"id", "make_stuff", "make_consume", "decompose_consume"}},
              {"Lottery", {"goods_id", "consume_id"}},
              {"SnatchTreasureStoreConfig", {"consume_type", "rare_item_id"}},
              {"Section", {"awards_id"}},
              {"SectionResetTimes", {"consume_type"}},
              {"RoleLevel", {"formula"}},
              {"RoleShop", {"recruit_consume", "recruit_output", "discount_price"}},
              {"SkillUp", {"id", "consume"}},
              {"FreeLimit", {"experienceCardID", "moneyType"}},
              {"BadgeAttr", {"id"}},
              {"BadgeSlot", {"unlockCostGoodsID", "level_#"}},
              {"BadgeRecommend", {"Level#"}},
              {"BuffOutFightAttr", {"buff_goods_id"}},
              {"Pass_award", {"pass_award", "super_award"}},
              {"FirstBoxWin", {"preview_goods_id"}},
              {"EffectLevel", {"goodsid"}},
              {"DaySign", {"sign_award"}},
              {"MonthSign", {"sign_award#"}},
              {"NewComerSign", {"awards", "append_consume"}},
              {"CorpsGrade", {"two_awards_percent", "task_awards", "sign_awards"}},
              {"HeadIcon", {"GoodsID"}},
              {"GoalShowAttr", {"show_id"}},
              {"GoalShowExperienceCard", {"show_card_id", "show_id"}},
              {"Practice", {"award_id#"}},
              {"PlatformPrivilege", {"additions"}},
          });
    // Together with GoodsUse's id in the list above, this checks the link in both directions: a
    // use must belong to an item, and the use that an item names must exist.
    Check(content, {"use", "GoodsUse", "id"}, {{"Goods", {"use_result_id"}}});
    Check(content, {"clothing", "Fashion", "id"},
          {{"FashionShop", {"id"}},
           {"RoleShape", {"Hair", "Upper", "Lower", "Shoes", "Glasses", "Necklace", "Gloves", "Wrist"}}});
}

// Checks that a piece of clothing has a currency and a price for each duration for which players can buy or renew it.
// Only checks the shop, because the workshop has its prices in another table.
void CheckPricesOfClothes(Content& content) {
    constexpr std::string_view kShop = "3";
    for (const auto& row : content.Source("FashionShop").rows()) {
        if (row.Cell("store_id") != kShop) continue;
        // Counts only the parts that are numbers, so an empty cell gives 0 and a stray "&" adds
        // nothing.
        const auto count = [&](const char* column) {
            return std::ranges::count_if(Split(row.Cell(column), '&'),
                                         [](std::string_view part) { return ParseNumber<uint32_t>(part).has_value(); });
        };
        // Compares how many numbers two columns have, not their values. With time_dur "7&30" and
        // cost_num "100", count() gives 2 and 1, and the report says "2, not 1". Two empty columns
        // agree, so clothing without durations for renewal passes.
        const auto compare = [&](const char* column, const char* durations) {
            if (count(column) == count(durations)) return;
            content.report.Add(row.At(column), "This needs a number for each duration in the column {0}: {1}, not {2}.",
                               durations, count(durations), count(column));
        };
        compare("cost_type", "time_dur");
        compare("cost_num", "time_dur");
        // A discount price is needed only while the discount is on; otherwise the column isn't
        // looked at.
        if (row.Cell("is_discount") == "1") compare("discount_cost", "time_dur");
        compare("renew_cost_type", "renew_time_dur");
        compare("renew_cost_num", "renew_time_dur");
    }
}

// Checks references to packs. The items inside a pack are checked by CheckGoods(), through
// AwardPack's numbered award_id columns.
void CheckPacks(Content& content) {
    Check(content, {"pack", "AwardPack", "id"},
          {
              {"Lottery", {"normal_award_pack", "special_award_pack"}},
              {"SnatchTreasureStoreConfig", {"awardpack"}},
              {"FashionMaker", {"decompose_awards"}},
              {"Chapter", {"bronze_award", "silver_award", "gold_award"}},
              {"CareerAwardLib", {"award_pack#"}},
              {"TeamLevel", {"award_id"}},
              {"RoleGrade", {"awardpack_id"}},
              {"QualifyingNewer", {"award_id", "awardpack_id"}},
              {"TourNew", {"award_id"}},
              {"Pass", {"final_award"}},
              {"WeekAwardLevel", {"award"}},
              {"WeekAwardTime", {"award_box"}},
              {"FirstBoxWin", {"award_pack_id"}},
              {"TaskMain", {"award_id"}},
              {"TaskDaily", {"award_id"}},
              {"TaskSeason", {"award_id"}},
              {"Trial", {"award_id"}},
              {"Activity", {"awards"}},
              {"VipPrivilege", {"gift", "weeklyAward"}},
              {"Adconfig", {"awardpack"}},
              {"PracticePve", {"awardpack"}},
              {"ShareActivity", {"award_pack#"}},
          });
}

// Checks references to roles, screens, skills and the like. Keys names just one table, so each
// table that defines keys needs its own call of Check().
void CheckOtherIds(Content& content) {
    Check(content, {"role", "RoleBase", "ID"},
          {
              {"RoleShop", {"ID"}},
              {"RoleGrade", {"id"}},
              {"RoleTask", {"role_id"}},
              {"RoleAddAttri", {"ID"}},
              {"FreeLimit", {"roleID"}},
              {"BadgeRecommend", {"Player_id"}},
              {"Fashion", {"belong_role"}},
              {"Section", {"assistant_id", "role_gift"}},
              {"Practice", {"self", "npc"}},
          });
    Check(content, {"screen", "TaskLink", "ID"},
          {{"TaskMain", {"link"}},
           {"TaskDaily", {"link"}},
           {"TaskSeason", {"link"}},
           {"Trial", {"link"}},
           {"TeamLevel", {"link"}}});
    Check(content, {"skill", "SkillAttr", "id"}, {{"SkillUp", {"id"}}});
    Check(content, {"privilege", "VipExclusive", "priv_id"}, {{"VipPrivilege", {"unlock"}}});
    Check(content, {"season", "QualifyingNewerSeason", "season"}, {{"Pass", {"QualifyingNewerSeason"}}});
    Check(content, {"level", "Pass_level", "pass_level"}, {{"Pass_award", {"pass_level"}}});
    Check(content, {"sub-section", "QualifyingNewerSubGrade", "grade"}, {{"QualifyingNewer", {"sub_section"}}});
    Check(content, {"profile", "AI", "AIID"},
          {{"QualifyingNewer", {"team_ai", "enemy_ai"}}, {"TourNew", {"opponentAI"}}});
}

// The cells of these columns hold names of texts, not the texts themselves. They go through
// CheckCell(), so a name must not contain "&", "|", ":" or ",", which would cut it.
void CheckTexts(Content& content) {
    const std::vector<ForeignKeys> texts = {
        {"Goods", {"name", "purpose", "intro"}},
        {"Chapter", {"name"}},
        {"Section", {"name", "plot_intro"}},
        {"Plot", {"content"}},
        {"StarCondition", {"condition"}},
        {"TeamLevel", {"unlock_describe"}},
        {"RoleGrade", {"name"}},
        {"RoleTask", {"name"}},
        {"FreeLimit", {"experienceCardName"}},
        {"BadgeSlot", {"name"}},
        {"QualifyingNewer", {"title"}},
        {"TourNew", {"title"}},
        {"LadderLevel", {"name"}},
        {"Rank", {"points_name", "des"}},
        {"WeekAwardDetail", {"desc"}},
        {"FirstBoxWin", {"preview_text"}},
        {"TaskMain", {"title", "desc"}},
        {"TaskDaily", {"title", "desc"}},
        {"TaskSeason", {"title", "desc"}},
        {"Trial", {"title", "activity"}},
        {"NewComerSign", {"desc"}},
        {"VipExclusive", {"desc"}},
        {"Recharge", {"name", "des", "first_intro", "intro"}},
        {"Push", {"content"}},
    };
    // Each language is checked by itself, so a name that neither table has is reported twice.
    for (const char* language : {"conststring_en", "conststring_cn"}) Check(content, {"text", language, "name"}, texts);
}

// Returns the id of the career's first chapter, which is the lowest. Its row may be anywhere.
std::set<std::string_view> FirstChapter(const SourceTable& chapters) {
    // Sorted by number, so that 9 comes before 10, which it wouldn't as text. The values are views
    // of the table's cells, so the result must not outlive the table.
    std::map<uint32_t, std::string_view> ids;
    for (const auto& row : chapters.rows()) ids.emplace(ParseOr<uint32_t>(row.Cell("id")), row.Cell("id"));
    ids.erase(0);  // a row without an id, such as a heading
    if (ids.empty()) return {};
    return {ids.begin()->second};
}

// Checks first that the ids which chapters and sections name exist, then how these lead to one
// another and whether their modes fit. A missing id doesn't end the function, so the later steps
// must cope with ids that lead nowhere.
void CheckCareer(Content& content) {
    Check(content, {"chapter", "Chapter", "id"}, {{"Chapter", {"next_chapter_id"}}});
    Check(content, {"section", "Section", "id"}, {{"Chapter", {"first_section_id"}}, {"Section", {"next_section_id"}}});
    Check(content, {"mode", "GameMode", "id"}, {{"Section", {"game_mode_id"}}, {"PracticePve", {"gamemode"}}});
    Check(content, {"opponent", "NPC", "NPC_ID"}, {{"Section", {"npc_id#"}}});
    Check(content, {"library", "CareerAwardLib", "id"}, {{"Section", {"award_id"}}});
    Check(content, {"goal", "StarCondition", "condition_id"},
          {{"Section", {"condition_id", "one_star_id", "two_star_id", "three_star_id"}}});
    Check(content, {"talk", "Plot", "id"}, {{"Section", {"plot_begin_id", "plot_end_id"}}});
    Check(content, {"line", "Plot", "dialog_id"}, {{"Plot", {"next_dialog_id"}}});

    const SourceTable& chapters = content.Source("Chapter");
    const SourceTable& sections = content.Source("Section");
    // A section is reached from its chapter's first_section_id or from another section. One
    // section may lead to several, joined by "&", so its cell is split; a chapter's cell is passed
    // on as a single id.
    CheckSequence(content.report, sections,
                  {"id", "next_section_id", "next_section_id of another row, or first_section_id of its chapter",
                   IdsIn(chapters, {"first_section_id"}),
                   [](const auto& section) { return Split(section.Cell("next_section_id"), '&'); }});
    // Servers open a chapter only after the one that leads to it.
    CheckSequence(content.report, chapters,
                  {"id", "next_chapter_id", "next_chapter_id of another row", FirstChapter(chapters),
                   [](const auto& chapter) { return std::vector{chapter.Cell("next_chapter_id")}; }});

    // The hall lists a chapter's sections only up to one that is switched off.
    const auto isOn = [&](std::string_view id) {
        // Searches rows() instead of calling Find(), because rows() leaves out the sections that
        // are switched off.
        return std::ranges::any_of(sections.rows(), [id](const auto& row) { return row.Cell("id") == id; });
    };
    for (const auto& [table, column] :
         {std::pair(&chapters, "first_section_id"), std::pair(&sections, "next_section_id")}) {
        for (const auto& row : table->rows()) {
            const std::string_view id = row.Cell(column);
            // Passes over ids that Find() doesn't know, which are a matter for Check() above, and
            // sections that are on. What is left is a section that Find() knows but rows() leaves
            // out: one that is switched off.
            if (!sections.Find("id", id) || isOn(id)) continue;
            content.report.Add(row.At(column), "Section {0} is switched off, so the chapter ends here.", id);
        }
    }

    // A match takes its league from its mode, so a section's mode must belong to the career's league.
    constexpr std::string_view kCareerLeague = "2";
    for (const auto& section : content.Source("Section").rows()) {
        const auto* mode = content.Source("GameMode").Find("id", section.Cell("game_mode_id"));
        // Check() above has already dealt with a mode that doesn't exist, so only an existing one
        // of another league is reported here.
        if (!mode || mode->Cell("League_Type") == kCareerLeague) continue;
        content.report.Add(section.At("game_mode_id"),
                           "This mode doesn't belong to the career's league, so it gives no stars.");
    }
}

// Checks the points, stars and icons of the ranked grades. They must fit the result screen of a ranked match, which
// shows a star for every ten points, and has eight icons.
void CheckGrades(Content& content) {
    constexpr uint32_t kPointsOfAStar = 10, kFirstIcon = 10, kLastIcon = 17;
    // The order of the rows matters: a row's position gives its score, and its neighbours decide
    // its stars.
    const auto& rows = content.Source("QualifyingNewer").rows();
    const auto number = [&](size_t i, const char* column) { return ParseOr<uint32_t>(rows[i].Cell(column)); };
    const auto differs = [&](size_t a, size_t b, const char* column) { return number(a, column) != number(b, column); };
    const auto expect = [&](size_t i, const char* column, size_t wanted, const char* why) {
        if (number(i, column) != wanted) content.report.Add(rows[i].At(column), "This must be {0}: {1}.", wanted, why);
    };
    // The number of stars in each section's first sub-section, against which the later ones are
    // measured.
    std::map<uint32_t, uint32_t> starsOfSection;
    for (size_t i = 0; i < rows.size(); ++i) {
        expect(i, "score", i * kPointsOfAStar, "grades begin at 0 and are ten points apart");
        // Rows with the sub-sections 1, 1, 1, 2, 2 need the stars 0, 1, 2, 1, 2: a new sub-section
        // starts again at 1, and other rows add 1 to what the row before holds. The first row is
        // handled apart because there is none before it.
        const uint32_t star = i == 0 ? 0 : differs(i, i - 1, "sub_section") ? 1 : number(i - 1, "star") + 1;
        expect(i, "star", star, "stars count from 0 in the first sub-section and from 1 in all others");
        // True for the last row of a sub-section. The test for the end comes first, so that
        // differs() doesn't read past the last row.
        if (i + 1 == rows.size() || differs(i, i + 1, "sub_section")) {
            // emplace() keeps an existing entry, so the section's first sub-section sets the
            // number and later ones get it back. If the first ends with 2 stars and the next with
            // 3, the report for the next says that it must be 2.
            const uint32_t most = starsOfSection.emplace(number(i, "section"), star).first->second;
            expect(i, "star", most, "the sub-sections of a section have equally many stars");
        }
        if (number(i, "icon") < kFirstIcon || number(i, "icon") > kLastIcon) {
            content.report.Add(rows[i].At("icon"), "A grade's icon must be a number from {0} to {1}.", kFirstIcon,
                               kLastIcon);
        }
    }
}

}  // namespace

// The checks don't use one another's results, so their order only decides the order of the
// reports.
void CheckHall(Content& content) {
    CheckIdsAreUnique(content);
    CheckGoods(content);
    CheckPricesOfClothes(content);
    CheckPacks(content);
    CheckOtherIds(content);
    CheckTexts(content);
    CheckCareer(content);
    CheckGrades(content);
}

}  // namespace hc::datacheck
