// Tests datacheck. The game's own content has no faults, and each fault that an author makes is reported with its
// location and a description.
#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>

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
    DataCheckTest() { fs::copy(GAME_DATA, folder.path()); }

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
        ASSERT_NE(text.find(what), std::string::npos) << file << " has no " << what;
        WriteFile(folder / file, ReplaceAll(text, what, with));
    }

    // Writes a cell in the row with that key. Returns the cell's location as the report names it; empty if no row has
    // the key.
    std::string SpoilCell(const std::string& file, std::string_view keyColumn, std::string_view key,
                          std::string_view column, std::string_view value) const {
        const std::string text = ReadFile(folder / file).value();
        const auto lines = Split(text, "\r\n");
        const auto names = Split(lines[0], '\t');
        const auto place = [&](std::string_view name) {
            return static_cast<size_t>(std::find(names.begin(), names.end(), name) - names.begin());
        };
        std::string spoilt, spoiltPlace;
        for (size_t i = 0; i < lines.size(); ++i) {
            auto cells = Split(lines[i], '\t');
            if (i > 0 && spoiltPlace.empty() && place(keyColumn) < cells.size() && cells[place(keyColumn)] == key) {
                cells.resize(std::max(cells.size(), place(column) + 1));
                cells[place(column)] = value;
                spoiltPlace = Format("{0}, line {1}, column {2}: ", file, i + 1, column);
            }
            for (size_t c = 0; c < cells.size(); ++c) spoilt.append(c > 0 ? "\t" : "").append(cells[c]);
            if (i + 1 < lines.size()) spoilt += "\r\n";
        }
        WriteFile(folder / file, spoilt);
        return spoiltPlace;
    }

    const TemporaryFolder folder;
};

bool Tells(const std::vector<std::string>& problems, const std::string& place, std::string_view words) {
    return std::any_of(problems.begin(), problems.end(), [&](const std::string& problem) {
        return problem.starts_with(place) && problem.find(words) != std::string::npos;
    });
}

TEST_F(DataCheckTest, GameDataIsValid) {
    EXPECT_EQ(Problems(), std::vector<std::string>{});
}

TEST_F(DataCheckTest, TellsWhichCellIsWrong) {
    struct Case {
        const char *file, *keyColumn, *key, *column, *value, *words;
    };
    const Case cases[] = {
        {"Common.txt", "description", "gChallengePVPOpenTime2", "value", "noon", "two hours"},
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
    std::vector<std::string> places;
    for (const Case& test : cases) {
        places.push_back(SpoilCell(test.file, test.keyColumn, test.key, test.column, test.value));
        ASSERT_FALSE(places.back().empty()) << test.file << " has no row " << test.key;
    }
    const auto problems = Problems();
    for (size_t i = 0; i < std::size(cases); ++i) {
        EXPECT_TRUE(Tells(problems, places[i], cases[i].words)) << places[i] << cases[i].words << "\nwas not among\n"
                                                                << testing::PrintToString(problems);
    }
}

TEST_F(DataCheckTest, TellsWhatIsWrongWithAWholeFile) {
    fs::remove(folder / "Scene.xml");
    fs::remove(folder / "AnimationSampleB2.bytes");
    Spoil("PhRegain.txt", "\r\n", "\n");
    Spoil("SkillLevel.txt", "\tweight", "\twieght");
    WriteFile(folder / "Trial.txt", "id    day\r\n1    2\r\n");
    Spoil("PlayerIcon.txt", "\trole/", "    role/");
    Spoil("Hedging.xml", "<Steal ", "<Stael ");
    Spoil("playground.xml", "<Pt3BaseLine x=\"6.6\"/>", "<Pt3BaseLine x=\"0\"/>");
    WriteFile(folder / "LadderLevel.txt", "level\tname\r\n");
    fs::path flights;
    for (const auto& file : fs::directory_iterator(folder.path())) {
        if (file.path().stem() == "shoot_7") flights = file.path();
    }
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

TEST_F(DataCheckTest, ReportsAWronglySavedFileOnce) {
    const std::string language = ReadFile(folder / "conststring_cn.txt").value();
    fs::remove(folder / "Trial.txt");
    WriteFile(folder / "Push.txt", "");
    WriteFile(folder / "PlayerIcon.txt", ReplaceAll(ReadFile(folder / "PlayerIcon.txt").value(), "\r\n", "\n"));
    WriteFile(folder / "conststring_cn.txt", "\xEF\xBB\xBF" + language);
    WriteFile(folder / "AIName.txt", "name\r\nJoe  Blake\r\nAnn\r\n");  // right: its only column needs no tabs
    const auto problems = Problems();
    EXPECT_EQ(problems.size(), 4u) << testing::PrintToString(problems);
    EXPECT_TRUE(Tells(problems, "Trial: ", "missing"));
    EXPECT_TRUE(Tells(problems, "Push.txt: ", "no rows"));
    EXPECT_TRUE(Tells(problems, "PlayerIcon.txt, line 1: ", "CR LF"));
    EXPECT_TRUE(Tells(problems, "conststring_cn.txt: ", "byte order mark"));
}

TEST_F(DataCheckTest, ARowThatIsSwitchedOffMayHaveTheSameIdAsAnother) {
    for (const char* table :
         {"RoleBase", "RoleShape", "BodyInfoList", "Fashion", "Goods", "Chapter", "Section", "GameMode"}) {
        const fs::path file = folder / Format("{0}.txt", table);
        const std::string text = ReadFile(file).value();
        const auto lines = Split(text, "\r\n");
        std::string changed = Format("switch\t{0}\r\n#\t{1}", lines[0], lines[1]);
        for (size_t i = 1; i < lines.size(); ++i) changed.append(lines[i].empty() ? "\r\n" : "\r\n\t").append(lines[i]);
        WriteFile(file, changed);
    }
    EXPECT_EQ(Problems(), std::vector<std::string>{});
}

}  // namespace
}  // namespace hc::datacheck
