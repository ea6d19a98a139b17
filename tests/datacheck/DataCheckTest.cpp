// Tests datacheck. The game's own content has no faults, and each fault that an author makes is reported with its
// location and a description.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <map>

#include "base/Files.h"
#include "base/Text.h"
#include "tests/base/TemporaryFolder.h"
#include "tools/datacheck/checks/Checks.h"
#include "tools/datacheck/checks/Content.h"

namespace hc::datacheck {
namespace {

namespace fs = std::filesystem;

// Tests run on a copy of the game's content, which they may damage.
class DataCheckTest : public testing::Test {
protected:
    // The fixture is built anew for each test, so damage never reaches the next one. Without the
    // recursive option, fs::copy takes just the files directly in the folder and not those in
    // subfolders.
    DataCheckTest() { fs::copy(GAME_DATA, folder.path()); }

    // Loads everything afresh from the folder, so a test may change files and call this again. The
    // texts keep the order of the report, on which the tests that compare whole lists depend.
    std::vector<std::string> Problems() const {
        Content content(folder.path());
        content.Load();
        CheckEverything(content);
        std::vector<std::string> texts;
        for (const Problem& problem : content.report.problems) texts.push_back(problem.ToString());
        return texts;
    }

    // Replaces a text in a file.
    void Spoil(const std::string& file, std::string_view what, std::string_view with) const {
        const std::string text = ReadFile(folder / file).value();
        // Without this check, a text that is no longer in the file would leave the content
        // undamaged, and the test would fail later for no visible reason. A failed ASSERT leaves
        // this function but not the test that called it.
        ASSERT_NE(text.find(what), std::string::npos) << file << " has no " << what;
        // All occurrences are replaced, so a short text such as a line end changes the whole file.
        WriteFile(folder / file, ReplaceAll(text, what, with));
    }

    // Writes a cell in the row with that key. Returns the cell's location as the report names it; empty if no row has
    // the key.
    std::string SpoilCell(const std::string& file, std::string_view keyColumn, std::string_view key,
                          std::string_view column, std::string_view value) const {
        const std::string text = ReadFile(folder / file).value();
        const auto lines = Split(text, "\r\n");
        const auto names = Split(lines[0], '\t');
        // Gives the index of a column by its name in the header, or the number of columns if the
        // header doesn't have it.
        const auto place = [&](std::string_view name) {
            return static_cast<size_t>(std::find(names.begin(), names.end(), name) - names.begin());
        };
        std::string spoilt, spoiltPlace;
        for (size_t i = 0; i < lines.size(); ++i) {
            auto cells = Split(lines[i], '\t');
            // Skips the header and stops looking after the first match, so one row changes even if
            // several have the key. The size is compared first because a row may be too short to
            // reach the key column.
            if (i > 0 && spoiltPlace.empty() && place(keyColumn) < cells.size() && cells[place(keyColumn)] == key) {
                // Rows may leave out cells at their end. If a row has 3 cells and the column has
                // index 5, it grows to 6, with empty cells between.
                cells.resize(std::max(cells.size(), place(column) + 1));
                cells[place(column)] = value;
                spoiltPlace = Format("{0}, line {1}, column {2}: ", file, i + 1, column);
            }
            for (size_t c = 0; c < cells.size(); ++c) spoilt.append(c > 0 ? "\t" : "").append(cells[c]);
            // Line ends go between the pieces only. The piece after the last line end is empty, so
            // the file ends as it did before.
            if (i + 1 < lines.size()) spoilt += "\r\n";
        }
        // The file is written even if no row matched, but then with its old content.
        WriteFile(folder / file, spoilt);
        return spoiltPlace;
    }

    // Appends a copy of a row to its file, and changes these cells in it.
    void CopyRow(const std::string& file, std::string_view keyColumn, std::string_view key,
                 std::map<std::string_view, std::string_view> changes) const {
        const std::string text = ReadFile(folder / file).value();
        const SourceTable table(file, text);
        const auto* row = table.Find(keyColumn, key);
        // An unknown key fails the test here, but the caller goes on, because ASSERT returns from
        // this function alone.
        ASSERT_TRUE(row) << file << " has no row " << key;
        std::string copy;
        for (const std::string_view column : table.columns()) {
            copy.append(copy.empty() ? "" : "\t")
                .append(changes.contains(column) ? changes[column] : row->Cell(column));
        }
        // The copy goes to the end of the file, which must already end with a line end, or the
        // copy would be joined to the last row. Its line number is therefore one more than the
        // number of lines before, which the expected messages rely on.
        WriteFile(folder / file, Format("{0}{1}\r\n", text, copy));
    }

    // Members are initialized before the body of the constructor, which already copies files into
    // this folder. That it is const doesn't keep the tests from changing the files inside.
    const TemporaryFolder folder;
};

// One matching problem is enough, and others are ignored. Tests that must rule out further
// problems also compare the count or the whole list.
bool Tells(const std::vector<std::string>& problems, const std::string& place, std::string_view words) {
    return std::any_of(problems.begin(), problems.end(), [&](const std::string& problem) {
        return problem.starts_with(place) && problem.find(words) != std::string::npos;
    });
}

// The other tests rest on this one: as the untouched content gives no problems, whatever they find
// comes from the damage they did.
TEST_F(DataCheckTest, GameDataIsValid) {
    EXPECT_EQ(Problems(), std::vector<std::string>{});
}

TEST_F(DataCheckTest, TellsWhichCellIsWrong) {
    struct Case {
        const char *file, *keyColumn, *key, *column, *value, *words;
    };
    // All cases are applied to the same copy, and rows are found by their key. A case that changes
    // a key, such as Fashion 90012 to 90011, must therefore come after any other case for that
    // row. The values with twelve decimals are expected to count as a half more than written:
    // 0.333333333333 as 0.83. The id "3OOO" has three letters O in place of zeros. "300&900" are
    // two prices beside three durations, hence "3, not 2".
    const Case cases[] = {
        {"Common.txt", "description", "gChallengePVPOpenTime2", "value", "noon", "two hours"},
        {"Common.txt", "description", "gSprint", "value", "22.333333333333", "counts as 22.83"},
        {"GameMode.txt", "id", "13", "additional_info", "0.333333333333&10&20", "counts as 0.83"},
        {"MassBallRefresh.txt", "interval", "8", "interval", "8.333333333333", "counts as 8.83"},
        {"GameMode.txt", "id", "1", "scene", "9", "no court \"9\""},
        {"GameMode.txt", "id", "14", "Match_Type", "5", "no text MATCH_RULE_MT_ULTIMATE21 in conststring_cn"},
        {"GoalShowAttr.txt", "show_id", "4701", "action", "nowhere", "no clips \"nowhere\""},
        {"TriggerCondition.txt", "id", "3", "isOpen", "perhaps", "Not a number: \"perhaps\""},
        {"RoleBase.txt", "ID", "1005", "somatotype", "3", "must be 1 or 2"},
        {"RoleBase.txt", "ID", "1006", "attrs", "1:3000", "not be more than 2047"},
        {"RoleBase.txt", "ID", "1007", "training_skill", "3209:1", "a player must learn it"},
        {"NPC.txt", "NPC_ID", "10004", "AIID", "77", "no profile 77"},
        {"AttrName.txt", "symbol", "ePass_dist_max", "symbol", "ePass_far", "special parameter \"ePass_far\""},
        {"Common.txt", "description", "gQualityPrices", "value", "2:500|4999:1", "no item 4999"},
        {"AwardPack.txt", "id", "12", "award_id3", "4999", "no item 4999"},
        {"RoleLevel.txt", "Level", "3", "formula", "2:300&4999:1", "no item 4999"},
        {"TaskDaily.txt", "id", "2001", "award_id", "999", "no pack 999"},
        {"Chapter.txt", "id", "2", "name", "CHAPTER_TWO", "no text CHAPTER_TWO in conststring_cn"},
        {"Section.txt", "id", "102", "next_section_id", "199", "no section 199"},
        {"Section.txt", "id", "103", "game_mode_id", "1", "belong to the career's league"},
        {"Fashion.txt", "id", "90012", "id", "90011", "already has the id 90011"},
        {"GuideStep.txt", "id", "13104", "id", "13103", "already has the id 13103"},
        {"GuideModule.txt", "id", "1003", "id", "1002", "already has the id 1002"},
        {"FashionShop.txt", "id", "5001", "cost_num", "300&900", "column time_dur: 3, not 2."},
        {"FashionShop.txt", "id", "5002", "cost_type", "2&2&2&2", "column time_dur: 3, not 4."},
        {"FashionShop.txt", "id", "5003", "renew_cost_type", "11", "column renew_time_dur: 3, not 1."},
        {"FashionShop.txt", "id", "5011", "renew_cost_num", "400&1200", "column renew_time_dur: 3, not 2."},
        {"FashionShop.txt", "id", "5022", "discount_cost", "480&1440", "column time_dur: 3, not 2."},
        {"QualifyingNewer.txt", "score", "40", "star", "0", "must be 1"},
        {"QualifyingNewer.txt", "score", "200", "score", "205", "ten points apart"},
        {"SkillAttr.txt", "id", "7200", "actions", "99999", "no action 99999"},
        {"SkillAttr.txt", "id", "7001", "use_area", "", "areas from which"},
        {"SkillAttr.txt", "id", "8000", "actiontype", "64", "no command 64"},
        {"SkillLevel.txt", "id", "7300", "special_parameter", "12:0", "without the parameter 13 (ePass_dist_max)"},
        {"SkillLevel.txt", "id", "3000", "id", "3OOO", "\"3OOO\" isn't a number"},
        {"SkillLevel.txt", "id", "7220", "special_parameter", "7:0&8:0.5&9:0&10:3", "always scores with Baseline Dunk"},
        {"SkillLevel.txt", "id", "8010", "parameter_names", "eSteal_dist", "\"eSteal_rate&eSteal_dist&"},
        {"SkillAction.txt", "id", "71000", "action_id", "layupp", "no clip \"layupp\""},
        {"SkillAction.txt", "id", "72000", "action_id", "disturb", "key frame \"OnDunk\""},
    };
    // First all cells are spoilt, then the content is loaded and checked once for all cases.
    // places[i] belongs to cases[i].
    std::vector<std::string> places;
    for (const Case& test : cases) {
        places.push_back(SpoilCell(test.file, test.keyColumn, test.key, test.column, test.value));
        // An empty place must not get through, because every problem starts with an empty string,
        // and the case could then match the message of another one.
        ASSERT_FALSE(places.back().empty()) << test.file << " has no row " << test.key;
    }
    const auto problems = Problems();
    for (size_t i = 0; i < std::size(cases); ++i) {
        // EXPECT goes on to the next case after a failure, so one run shows all cases that fail.
        EXPECT_TRUE(Tells(problems, places[i], cases[i].words)) << places[i] << cases[i].words << "\nwas not among\n"
                                                                << testing::PrintToString(problems);
    }
}

TEST_F(DataCheckTest, NumbersMayHaveTheSpacesOfSpreadsheetsAroundThem) {
    // The three cells have a no-break space in front, an ideographic space before the & of a list,
    // and a no-break space at the end.
    SpoilCell("Common.txt", "description", "gSprint", "value", "\u00A022.5");
    SpoilCell("GameMode.txt", "id", "13", "additional_info", "0.2\u3000&10&20");
    SpoilCell("MassBallRefresh.txt", "interval", "8", "interval", "8.5\u00A0");
    EXPECT_EQ(Problems(), std::vector<std::string>{});
}

TEST_F(DataCheckTest, TellsWhatIsWrongWithAWholeFile) {
    // A file that is missing is reported under its name without the extension, as the checks below
    // expect.
    fs::remove(folder / "Scene.xml");
    fs::remove(folder / "AnimationSampleB2.bytes");
    Spoil("PhRegain.txt", "\r\n", "\n");
    // Renames the column in the header. The report names the column as it is written and suggests
    // the known name nearest to it.
    Spoil("SkillLevel.txt", "\tweight", "\twieght");
    WriteFile(folder / "Trial.txt", "id    day\r\n1    2\r\n");
    Spoil("PlayerIcon.txt", "\trole/", "    role/");
    Spoil("Hedging.xml", "<Steal ", "<Stael ");
    Spoil("playground.xml", "<Pt3BaseLine x=\"6.6\"/>", "<Pt3BaseLine x=\"0\"/>");
    // A header alone is a table without rows.
    WriteFile(folder / "LadderLevel.txt", "level\tname\r\n");
    // The file is found by its stem, whatever its extension is. The full name is needed again for
    // the message at the end.
    fs::path flights;
    for (const auto& file : fs::directory_iterator(folder.path())) {
        if (file.path().stem() == "shoot_7") flights = file.path();
    }
    // This is well-formed XML without any content, so the report is about the shots that are
    // absent and not about the syntax.
    WriteFile(flights, "<root/>");

    const auto problems = Problems();
    EXPECT_TRUE(Tells(problems, "Scene: ", "missing"));
    EXPECT_TRUE(Tells(problems, "AnimationSampleB2: ", "missing"));
    EXPECT_TRUE(Tells(problems, "PhRegain.txt, line 1: ", "CR LF"));
    EXPECT_TRUE(Tells(problems, "SkillLevel.txt, line 1, column wieght: ", "Did you mean \"weight\"?"));
    EXPECT_TRUE(Tells(problems, "Trial.txt, line 1: ", "turn tabs into spaces"));
    EXPECT_TRUE(Tells(problems, "PlayerIcon.txt, line 2: ", "turn tabs into spaces"));
    EXPECT_TRUE(Tells(problems, "LadderLevel.txt: ", "no rows"));
    EXPECT_TRUE(Tells(problems, "Hedging.xml", "Steal"));
    EXPECT_TRUE(Tells(problems, "playground.xml, line ", "three-point line"));
    EXPECT_TRUE(Tells(problems, flights.filename().string(), "goes in clean"));
}

TEST_F(DataCheckTest, AMalformedNumberInHedgingDoesNotEndTheCheck) {
    Spoil("Hedging.xml", "multiply=\"0,0008\"", "multiply=\"0.0008\"");  // a point instead of a comma
    // The second fault is in another file. That it is reported too proves that the check went on
    // after the first.
    const std::string later = SpoilCell("Section.txt", "id", "103", "game_mode_id", "1");
    const auto problems = Problems();
    // The count matters as much as the texts: the bad number must not cause further messages about
    // Hedging.xml.
    EXPECT_EQ(problems.size(), 2u) << testing::PrintToString(problems);
    EXPECT_TRUE(Tells(problems, "Hedging.xml: ", "Not a number: \"0.0008\""));
    EXPECT_TRUE(Tells(problems, later, "belong to the career's league"));
}

TEST_F(DataCheckTest, ReportsAWronglySavedFileOnce) {
    // The text is read before anything is written, so that a byte order mark can be put in front
    // of the unchanged content.
    const std::string language = ReadFile(folder / "conststring_cn.txt").value();
    fs::remove(folder / "Trial.txt");
    WriteFile(folder / "Push.txt", "");
    WriteFile(folder / "PlayerIcon.txt", ReplaceAll(ReadFile(folder / "PlayerIcon.txt").value(), "\r\n", "\n"));
    WriteFile(folder / "conststring_cn.txt", "\xEF\xBB\xBF" + language);
    // The two spaces in "Joe  Blake" look like a tab that was turned into spaces, which is why
    // this name is used.
    WriteFile(folder / "AIName.txt", "name\r\nJoe  Blake\r\nAnn\r\n");  // right: its only column needs no tabs
    // Replaces the two characters backslash and n with a real line feed. These are then line feeds
    // within cells, while the rows still end with CR LF.
    for (const char* file : {"PracticeStep.txt", "conststring_en.txt"})
        Spoil(file, "\\n", "\n");         // right: their cells may have several lines
    Spoil("maskWord.txt", "\r\n", "\n");  // right, too
    const auto problems = Problems();
    // Four of the files are at fault, with one problem each. Any follow-up message, such as one
    // for a text missing from the unreadable language file, would raise the count.
    EXPECT_EQ(problems.size(), 4u) << testing::PrintToString(problems);
    EXPECT_TRUE(Tells(problems, "Trial: ", "missing"));
    EXPECT_TRUE(Tells(problems, "Push.txt: ", "no rows"));
    EXPECT_TRUE(Tells(problems, "PlayerIcon.txt, line 1: ", "CR LF"));
    EXPECT_TRUE(Tells(problems, "conststring_cn.txt: ", "byte order mark"));
}

TEST_F(DataCheckTest, ReportsLoopsAndUnreachableRowsInTheCareer) {
    struct Case {
        const char *file, *column;
        const char* links;  // ids of rows, and where they lead
        std::vector<std::string> problems;
    };
    const Case cases[] = {
        {"Section.txt",
         "next_section_id",
         "104:105 105:105",
         {"Section.txt, line 14, column next_section_id: Row 105 leads back to itself, so players would never get out "
          "of this loop."}},
        {"Section.txt",
         "next_section_id",
         "104:105 105:103",
         {"Section.txt, line 14, column next_section_id: Row 105 leads back to row 103, so players would never get out "
          "of this loop."}},
        {"Section.txt",
         "next_section_id",
         "105:0",
         {"Section.txt, line 14, column id: Nothing leads to row 105, so players never get there. Its id must be in "
          "the column next_section_id of another row, or first_section_id of its chapter."}},
        {"Chapter.txt",
         "next_chapter_id",
         "4:0",
         {"Chapter.txt, line 5, column id: Nothing leads to row 4, so players never get there. Its id must be in the "
          "column next_chapter_id of another row."}},
        {"Section.txt", "next_section_id", "101:102&103 102:104 103:104 104:", {}},  // two ways that meet again
        {"Section.txt", "next_section_id", "102:101&103", {}},  // a way back beside one that goes on
        {"Chapter.txt",
         "next_chapter_id",
         "4:1",
         {"Chapter.txt, line 5, column id: Nothing leads to row 4, so players never get there. Its id must be in the "
          "column next_chapter_id of another row."}},
        {"Chapter.txt", "next_chapter_id", "3:4 4:", {}},
    };
    for (const Case& test : cases) {
        for (const std::string_view link : Split(test.links, ' ')) {
            // Splits a link at its colon. "104:" gives the id 104 and an empty next, since a
            // substr that begins at the very end is allowed.
            const std::string_view id = link.substr(0, link.find(':')), next = link.substr(id.size() + 1);
            // An empty result means that there is no row with this id yet. The new row is then a
            // copy of the first section or the first chapter, with its own id and link, so its
            // other cells are valid.
            if (SpoilCell(test.file, "id", id, test.column, next).empty())
                CopyRow(test.file, "id", test.file[0] == 'S' ? "101" : "1", {{"id", id}, {test.column, next}});
        }
        // A failure must not end the test here, because the file still has to be restored for the
        // next case.
        EXPECT_EQ(Problems(), test.problems) << test.links;
        // Undoes the changes, so that the cases don't add up. Without overwrite_existing the copy
        // would fail, as the file is already there.
        fs::copy_file(fs::path(GAME_DATA) / test.file, folder / test.file, fs::copy_options::overwrite_existing);
    }
}

TEST_F(DataCheckTest, TheFirstChapterMayBeAnywhereInItsTable) {
    const std::string text = ReadFile(folder / "Chapter.txt").value();
    auto lines = Split(text, "\r\n");
    // The text ends with a line end, so the last piece is empty and moves to the place right after
    // the header. The loop below leaves it out, or the file would have an empty line there.
    std::reverse(lines.begin() + 1, lines.end());
    std::string reversed;
    for (const std::string_view line : lines) reversed.append(line).append(line.empty() ? "" : "\r\n");
    WriteFile(folder / "Chapter.txt", reversed);
    // A row with the id 0 isn't expected to be reached from anywhere.
    CopyRow("Chapter.txt", "id", "1", {{"id", "0"}});  // a heading for other authors
    EXPECT_EQ(Problems(), std::vector<std::string>{});

    // Brings back the original order for the second half of the test, without the heading.
    WriteFile(folder / "Chapter.txt", text);
    SpoilCell("Chapter.txt", "id", "1", "id", "4");  // a copy above the original
    CopyRow("Chapter.txt", "id", "4", {{"id", "1"}});
    const auto problems = Problems();
    EXPECT_EQ(problems.size(), 1u) << testing::PrintToString(problems);
    EXPECT_TRUE(Tells(problems, "Chapter.txt, line 2, column id: ", "Nothing leads to row 4"));
}

TEST_F(DataCheckTest, TellsWhichClothesDontFitTheBody) {
    CopyRow("Fashion.txt", "id", "90012", {{"id", ""}, {"shape_id1", ""}});  // a heading for other authors
    // The new shape keeps the clothes 90011 to 90013 of shape 1001 but has another body, for which
    // they have no models. The wrist item 5002 brings no message.
    CopyRow("RoleShape.txt", "role_shape_id", "1001", {{"role_shape_id", "1201"}, {"Body", "4"}, {"Wrist", "5002"}});
    std::vector<std::string> problems;
    // The list is compared as a whole, so the columns must be in the order of the report.
    for (const auto& [column, clothing] :
         {std::pair("Upper", 90011), std::pair("Lower", 90012), std::pair("Shoes", 90013)}) {
        problems.push_back(
            Format("RoleShape.txt, line 22, column {0}: The clothing {1} has no model for the body type "
                   "body_strong in Fashion, so the player doesn't wear it.",
                   column, clothing));
    }
    EXPECT_EQ(Problems(), problems);
}

TEST_F(DataCheckTest, ClothesMayHaveFewerRenewalsAndPricesThatDontCount) {
    // The three renewal columns are shortened together, because their lists must have equal
    // lengths. They may still be shorter than time_dur, which keeps its three entries.
    SpoilCell("FashionShop.txt", "id", "5001", "renew_time_dur", "10080&43200");
    SpoilCell("FashionShop.txt", "id", "5001", "renew_cost_type", "2&2");
    SpoilCell("FashionShop.txt", "id", "5001", "renew_cost_num", "240&720");
    // A single 0 is accepted here although time_dur has three entries, whereas a real list of
    // discounts must match in length.
    SpoilCell("FashionShop.txt", "id", "5001", "discount_cost", "0");  // not discounted
    for (const char* column : {"renew_time_dur", "renew_cost_type", "renew_cost_num"})
        SpoilCell("FashionShop.txt", "id", "5002", column, "");
    for (const char* column : {"cost_type", "cost_num"})  // the workshop has its own prices
        SpoilCell("FashionShop.txt", "note", "kitbag, from the tailor", column, "");
    // The kit bag is found by its note, and may go without a price.
    EXPECT_EQ(Problems(), std::vector<std::string>{});
}

TEST_F(DataCheckTest, RowsThatAreSwitchedOffAreNotChecked) {
    for (const char* file : {"Chapter.txt", "Section.txt", "RoleShape.txt", "FashionShop.txt"}) {
        std::string text = ReadFile(folder / file).value();
        // Adds the column name at the end of the header only. The rows have no such cell yet and
        // count as switched on.
        WriteFile(folder / file, text.insert(text.find("\r\n"), "\tswitch"));
    }
    // If this row were on, it would be reported as a loop, because it leads to itself.
    CopyRow("Section.txt", "id", "104",
            {{"id", "105"}, {"next_section_id", "105"}, {"game_mode_id", "999"}, {"switch", "#"}});
    CopyRow("Chapter.txt", "id", "3", {{"id", "4"}, {"first_section_id", "401"}, {"switch", "#"}});
    // Section 401 is switched on, but the one chapter that names it is off. It must not be called
    // unreachable, since it becomes reachable as soon as the chapter is switched on.
    CopyRow("Section.txt", "id", "304", {{"id", "401"}});  // only that chapter leads to it
    CopyRow("RoleShape.txt", "role_shape_id", "1001", {{"role_shape_id", "1201"}, {"Body", "4"}, {"switch", "#"}});
    // This row repeats the id 5001 and has two prices for three durations. Both would matter if it
    // were on.
    CopyRow("FashionShop.txt", "id", "5001", {{"cost_num", "300&900"}, {"switch", "#"}});
    EXPECT_EQ(Problems(), std::vector<std::string>{});

    SpoilCell("Section.txt", "id", "304", "switch", "#");  // but section 303 leads to it
    EXPECT_EQ(Problems(), std::vector<std::string>{"Section.txt, line 12, column next_section_id: Section 304 is "
                                                   "switched off, so the chapter ends here."});
}

TEST_F(DataCheckTest, RowsAfterAMistakeAreNotCalledSwitchedOff) {
    SpoilCell("Section.txt", "id", "102", "type", "1,");  // the game stops reading here
    const auto problems = Problems();
    // Section 102 and the rows after it aren't loaded, so links to them find nothing. This must
    // not add messages about missing, unreachable or switched-off rows to the one that names the
    // cause.
    EXPECT_EQ(problems.size(), 1u) << testing::PrintToString(problems);
    EXPECT_TRUE(Tells(problems, "Section.txt, line 3, column type: ", "Not a number: \"1,\""));
}

TEST_F(DataCheckTest, ARowThatIsSwitchedOffMayHaveTheSameIdAsAnother) {
    for (const char* table :
         {"RoleBase", "RoleShape", "BodyInfoList", "Fashion", "Goods", "Chapter", "Section", "GameMode"}) {
        const fs::path file = folder / Format("{0}.txt", table);
        const std::string text = ReadFile(file).value();
        const auto lines = Split(text, "\r\n");
        // Puts the switch in front as the first column, then a copy of the first row that is off.
        // The copy comes before the original, so a check that took the first row of an id would
        // find the wrong one.
        std::string changed = Format("switch\t{0}\r\n#\t{1}", lines[0], lines[1]);
        // Begins at 1 again, so the first row follows a second time, now switched on. A row gets a
        // tab in front, which is its empty switch cell. The empty piece at the end gets none, or
        // the file would end with a line that holds a lone tab.
        for (size_t i = 1; i < lines.size(); ++i) changed.append(lines[i].empty() ? "\r\n" : "\r\n\t").append(lines[i]);
        WriteFile(file, changed);
    }
    EXPECT_EQ(Problems(), std::vector<std::string>{});
}

}  // namespace
}  // namespace hc::datacheck
