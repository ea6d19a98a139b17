/*
 * Runs CheckPackage on small game folders and compares the whole report, with its texts and their
 * order. A test describes its folder as a map from paths to contents. One ProblemsOf adds a
 * minimal valid package to it, writes everything to a temporary folder and passes that to the
 * other ProblemsOf, which joins the problems to one text. The last test calls CheckPackage itself,
 * because it needs a report that already has an entry.
 */
#include "tools/datacheck/package/CheckPackage.h"

#include <gtest/gtest.h>

#include <map>
#include <numeric>

#include "base/Files.h"
#include "stage/draw/Picture.h"
#include "tests/base/TemporaryFolder.h"

namespace hc::datacheck {
namespace {

// A picture of one pixel is enough wherever a test needs a file that loads.
const std::string kDot = Picture{1, 1, {0, 0, 0, 0}}.ToPng();

// Each problem ends with a line feed, so a folder without problems gives an empty string, and an
// expected text must end with a line feed too.
std::string ProblemsOf(const std::filesystem::path& folder) {
    Report report;
    CheckPackage(folder, report);
    std::string text;
    for (const Problem& problem : report.problems) text += problem.ToString() + '\n';
    return text;
}

std::string ProblemsOf(std::map<std::string, std::string> files) {
    // insert leaves keys alone that are already in the map, so a file given by the test replaces
    // the default of the same name. The defaults provide the sprite ace in one atlas, and the text
    // SAY_YES in two languages.
    files.insert({{"art/Atlas/icon/role.png", kDot},
                  {"art/Atlas/icon/role.atlas", "ace\t0 0 1 1\n"},
                  {"conststring_en.txt", "name\tinfo\r\nSAY_YES\tYes\r\n"},
                  {"conststring_cn.txt", "name\tinfo\r\nSAY_YES\t是\r\n"}});
    // The folder has to exist until the report is complete, so the check runs before this function
    // returns.
    const TemporaryFolder folder;
    for (const auto& [name, content] : files) WriteFile(folder / name, content);
    return ProblemsOf(folder.path());
}

using Files = std::map<std::string, std::string>;

TEST(CheckPackage, GamePackageHasNoMissingReferences) {
    EXPECT_EQ(ProblemsOf(std::filesystem::path(GAME_DATA)), "");
}

TEST(CheckPackage, ReportsTableCellWithMissingReference) {
    // Most tables mix references that exist with one that doesn't, to show that just the latter is
    // reported. SAY_NO is in the English file only, which gives two messages: one for the language
    // file and one for the cell that uses it. The clip sulk is looked up for both kinds of players
    // and is reported twice, while roar exists for both. role/king has an atlas without that
    // sprite, and cards/ace lacks the atlas itself.
    const Files files = {
        {"conststring_en.txt", "name\tinfo\r\nSAY_YES\tYes\r\nSAY_NO\tNo\r\n"},
        {"MatchMsg.txt", "Desc\tPopText\r\nPass\t\r\nSAY_YES\tSAY_NO\r\n"},
        {"Scene.xml", "<Scenes><Scene>\n<ResId>Moon</ResId></Scene></Scenes>"},
        {"UIBgm.txt", "path\r\nthere\r\nsilence\r\n"},
        {"MatchSound.txt", "sounds\r\nstep:0&creak:0.1\r\n"},
        {"Audio/Misc/step.wav", ""},
        {"RoleBase.txt",
         "icon\tmvp_action\r\nrole/ace\tanimation&roar\r\nrole/king\tanimation&sulk:animation&roar\r\ncards/ace\r\n"},
        {"art/Object/Player/tongyong-nan/animation/roar.motion", ""},
        {"art/Object/Player/tongyong-nv/animation/roar.motion", ""},
        {"SkillEffects.txt", "Effects_Skeleton\r\n1:root&tail\r\n2:3\r\n"},
        {"art/Object/Player/body/body_slim.xml", R"(<object name="body_slim"><object name="root"/></object>)"},
        {"Audio/there.wav", ""},
        {"Common.txt", "description\tvalue\r\nsceneLoadingBg\tday:3&night:2\r\n"},
        {"art/Texture/bg/day.png", kDot},
    };
    // The order is that of the checks and not of the alphabet: Common.txt comes last, and the
    // clips follow the icons of the same table.
    EXPECT_EQ(ProblemsOf(files),
              R"(conststring_en.txt, line 3, column name: There is no text "SAY_NO" in conststring_cn.txt.
MatchMsg.txt, line 3, column PopText: There is no text "SAY_NO" in conststring_cn.txt.
MatchSound.txt, line 2, column sounds: There is no sound "Audio/Misc/creak".
RoleBase.txt, line 3, column icon: There is no sprite "king" in "Atlas/icon/role".
RoleBase.txt, line 4, column icon: There is no atlas "Atlas/icon/cards".
RoleBase.txt, line 3, column mvp_action: There is no clip "Object/Player/tongyong-nv/animation/sulk".
RoleBase.txt, line 3, column mvp_action: There is no clip "Object/Player/tongyong-nan/animation/sulk".
Scene.xml, line 2: There is no template "Moon".
SkillEffects.txt, line 2, column Effects_Skeleton: Players have no bone "tail".
UIBgm.txt, line 3, column path: There is no sound "Audio/silence".
Common.txt, line 2, column value: There is no picture "Texture/bg/night".
)");
}

TEST(CheckPackage, ReportsInvalidTutorialAndGuideSteps) {
    const Files files = {
        {"art/Prefab/DynObject/PracticeMarkers.xml", R"(<object name="Markers"><object name="Ring"/></object>)"},
        {"art/Prefab/GUI/Home.xml",
         R"(<object name="Home"><object name="Door"/><object name="List"><Grid/></object></object>)"},
        {"PracticeStep.txt",
         "ID\tnext\tobjective\torientation\tscene_effect\tend_cond\taction\ttime_scale\r\n"
         "1\t3\tS,1,SAY_YES\t0:Ring\t\tInDist:0,true,1,2,true\r\n"
         "2\t4\tS,2,SAY_NO\t0:Ring\\n1:Moon\tRing:Star\tInDist:0,false,Sun,2,true\r\n"
         "3\t5\r\n"
         "5\t6\t\t\t\tWait:9\nButtonPress:Shoot\tMove&Shoot\t0\r\n"
         "6\t7\t\t\t\tButtonPress:Block\tMove&Shoot\t0\r\n"
         "7\t2\t\t\t\tGoal\tShoot\t0\r\n"},
        {"Practice.txt", "id\ttips\r\n10009\tSAY_YES&SAY_YES\r\n7\t\r\n"},
        {"GuideModule.txt", "id\tui_name\tfirst_step\r\n1\tHome\t10\r\n2\tAway\t12\r\n"},
        {"GuideStep.txt",
         "id\tnext_step\thighlight_control\tspecial_entry_point\thighlight_button\tcomplete_condition\r\n"
         "10\t11\tLight&Home(Clone)/Door&Home(Clone)/List/Row1\tShowSkillBox\r\n"
         "11\t13\tHome(Clone)/Window\tShowOff\r\n"
         "13\t14\t\t\tHome(Clone)/Door\t1\r\n"
         "14\t0\t\t\t\t1\r\n"},
    };
    EXPECT_EQ(ProblemsOf(files), R"(PracticeStep.txt, line 3, column next: There is no row 4 in PracticeStep.txt.
PracticeStep.txt, line 3, column orientation: There is no marker "Moon" in Prefab/DynObject/PracticeMarkers.
PracticeStep.txt, line 3, column end_cond: There is no marker "Sun" in Prefab/DynObject/PracticeMarkers.
PracticeStep.txt, line 3, column scene_effect: There is no template "Prefab/Indicator/Star".
PracticeStep.txt, line 3, column objective: There is no text "SAY_NO" in conststring_cn.txt.
PracticeStep.txt, line 3, column objective: There is no text "SAY_NO" in conststring_en.txt.
PracticeStep.txt, line 4, column end_cond: Nothing ends this step.
PracticeStep.txt, line 6, column action: This step waits for ButtonPress:Block, but that button is disabled.
PracticeStep.txt, line 7, column time_scale: Time stands still, but no button ends this step.
Practice.txt, line 2, column tips: The practice "Block" needs 3 tips.
Practice.txt, line 3, column id: The game has no practice with this id.
GuideModule.txt, line 3, column first_step: There is no row 12 in GuideStep.txt.
GuideModule.txt, line 3, column ui_name: There is no widget "Away" in the path Away.
GuideStep.txt, line 3, column highlight_control: There is no widget "Window" in the path Home(Clone)/Window.
GuideStep.txt, line 3, column special_entry_point: Guides have no function ShowOff.
GuideStep.txt, line 5, column complete_condition: The player can't end this step.
)");
}

TEST(CheckPackage, ReportsLoopsAndUnreachableSteps) {
    // Practice step 4 repeats itself and names step 5 for a failure, but without a fail_cond it
    // never fails. It is thus a loop, and steps 5 and 6 are unreachable. The loop of the rule
    // steps is reported at step 3, which closes it. Guide steps 22 and 23 also lead to themselves,
    // but what they call takes the player out. Step 12 counts as reached through restart_step, and
    // step 13 has nothing that leads to it.
    const Files files = {
        {"PracticeStep.txt",
         "ID\tnext\tfail_next\tend_cond\tfail_cond\tswitch\r\n"
         "1\t2\t\tGoal\r\n"
         "2\t2\t3\tGoal\tHitGround\r\n"  // right: repeats itself until the player fails
         "3\t4\t\tGoal\r\n"
         "4\t4\t5\tGoal\r\n"  // can't fail
         "5\t0\t\tGoal\r\n"
         "6\t0\t\tGoal\r\n"
         "7\t7\t\tGoal\t\t#\r\n"},
        {"PracticeRuleStep.txt",
         "ID\tnext\tfail_next\tend_cond\tfail_cond\r\n"
         "1\t2\t\tGoal\r\n"
         "2\t3\t1\tGoal\tHitGround\r\n"
         "3\t1\t\tGoal\r\n"},
        {"GuideModule.txt",
         "id\tfirst_step\tend_step\trestart_step\tskip_module_step\tswitch\r\n"
         "1\t10\t\t12\t\r\n"
         "2\t20\t21\t\t22&23\r\n"
         "3\t30\t\t\t\t#\r\n"},
        {"GuideStep.txt",
         "id\tnext_step\tcomplete_condition\tspecial_entry_point\r\n"
         "10\t11\t3\r\n"
         "11\t10\t3\r\n"
         "12\t0\t3\r\n"
         "13\t0\t3\r\n"
         "20\t21\t3\r\n"
         "21\t20\t3\r\n"  // right: the guide ends here
         "22\t22\t\tShowLearnRuleDlg\r\n"
         "23\t23\t5\tHall.EndGuide()\r\n"
         "30\t0\t3\r\n"},  // right: the guide is switched off
    };
    // Builds a complete line of the report with its line feed, so that the expected lines can
    // simply be joined. The caller says whether the loop closes at the same row or at an earlier
    // one.
    const auto stuck = [](const char* row, const char* to) {
        return Format("Row {0} leads back to {1}, so players would never get out of this loop.\n", row, to);
    };
    constexpr const char* kStepColumns = "next or fail_next of another row, unless its row is the first";
    // The column argument also carries the rest of the sentence, because tutorials and guides can
    // be entered in different ways.
    const auto unreached = [](const char* row, const char* column) {
        return Format("Nothing leads to row {0}, so players never get there. Its id must be in the column {1}.\n", row,
                      column);
    };
    const std::string expected[] = {
        "PracticeStep.txt, line 5, column next: " + stuck("4", "itself"),
        "PracticeStep.txt, line 6, column ID: " + unreached("5", kStepColumns),
        "PracticeStep.txt, line 7, column ID: " + unreached("6", kStepColumns),
        "PracticeRuleStep.txt, line 4, column next: " + stuck("3", "row 1"),
        "GuideStep.txt, line 3, column next_step: " + stuck("11", "row 10"),
        "GuideStep.txt, line 5, column id: " +
            unreached("13", "next_step of another row, or first_step of its guide in GuideModule"),
    };
    // The start value is an empty std::string, which makes accumulate join strings.
    EXPECT_EQ(ProblemsOf(files), std::accumulate(std::begin(expected), std::end(expected), std::string()));
}

TEST(CheckPackage, ReportsStepsThatEndTheLessonWhenThePlayerFails) {
    // An empty fail_next and a 0 are different: with 0 the author states that the lesson ends, and
    // an empty cell means that no step was named. The empty cell is reported only where a later
    // step would have followed. Rule step 2 is exempt, because steps 2 and 3 form a loop that a
    // failure is meant to end.
    const Files files = {
        {"PracticeStep.txt",
         "ID\tnext\tfail_next\tend_cond\tfail_cond\r\n"
         "1\t2\t\tGoal\tHitGround\r\n"
         "2\t3\t0\tGoal\tHitGround\r\n"   // right: this ends the lesson on purpose
         "3\t0\t\tGoal\tHitGround\r\n"},  // right: the last step
        {"PracticeRuleStep.txt",
         "ID\tnext\tfail_next\tend_cond\tfail_cond\r\n"
         "1\t2\t\tGoal\tHitGround\r\n"
         "2\t3\t\tGoal\tHitGround\r\n"  // right: repeats itself until the player fails
         "3\t2\t\tWait:1\r\n"},
    };
    EXPECT_EQ(ProblemsOf(files),
              "PracticeStep.txt, line 2, column fail_next: No step follows if the player fails here.\n"
              "PracticeRuleStep.txt, line 2, column fail_next: No step follows if the player fails here.\n");
}

TEST(CheckPackage, ChecksLongLessonsWithoutComparingAllTheirSteps) {
    // Comparing each pair of 2000 steps would take four million comparisons. Nothing here measures
    // the time, so a slow check shows only in how long this test runs.
    constexpr int kSteps = 2000;
    std::string steps = "ID\tnext\tfail_next\tend_cond\tfail_cond\r\n";
    for (int id = 1; id <= kSteps; ++id)
        steps += Format("{0}\t{1}\t1\tGoal\tHitGround\r\n", id, id < kSteps ? id + 1 : 99999);
    EXPECT_EQ(ProblemsOf(Files{{"PracticeStep.txt", steps}}),
              "PracticeStep.txt, line 2001, column next: There is no row 99999 in PracticeStep.txt.\n");
}

TEST(CheckPackage, ReportsTutorialTextsWithoutTheirSpeakerInAnyLanguage) {
    // GOOD is right in both languages. COLON has a second colon in Chinese. The second line of
    // NAME lacks its "Ring:" in Chinese, which has three effects: the whole line is taken for a
    // marker name, it has no colon, and the languages no longer begin alike.
    const Files files = {
        {"conststring_en.txt", "name\tinfo\r\nGOOD\t1:Hello!\r\nCOLON\t1:Hello!\r\nNAME\tRing:Here!\\nRing:There!\r\n"},
        {"conststring_cn.txt",
         "name\tinfo\r\nGOOD\t1:你好！\r\nCOLON\t1:听着:你好！\r\nNAME\tRing:这里！\\n那里！\r\n"},
        {"art/Prefab/DynObject/PracticeMarkers.xml", R"(<object name="Markers"><object name="Ring"/></object>)"},
        {"PracticeStep.txt",
         "ID\tnext\tdialog\tscene_hint\tend_cond\r\n"
         "1\t2\tGOOD\t\tGoal\r\n"
         "2\t3\tCOLON\t\tGoal\r\n"
         "3\t0\t\tNAME\tGoal\r\n"},
    };
    EXPECT_EQ(ProblemsOf(files),
              R"(PracticeStep.txt, line 3, column dialog: The text COLON needs exactly one colon in "1:听着:你好！".
PracticeStep.txt, line 4, column scene_hint: There is no marker "那里！" in Prefab/DynObject/PracticeMarkers.
PracticeStep.txt, line 4, column scene_hint: The text NAME needs exactly one colon in "那里！".
PracticeStep.txt, line 4, column scene_hint: The text NAME doesn't begin alike in all languages.
)");
}

TEST(CheckPackage, ReportsTranslationWithoutPlaceholderOrButton) {
    const auto language = [](std::initializer_list<const char*> texts) {
        std::string table = "name\tinfo\r\nSAY_YES\t\r\n";
        int number = 0;
        for (const char* text : texts) table += Format("TEXT_{0}\t{1}\r\n", ++number, text);
        return table;
    };
    // The Chinese texts show what a translation may do: change the order of {0} and {1}, add a
    // format as in {0:F1}, leave out %self%, or swap two buttons. The German ones break one rule
    // each where they are reported: "% s%" has a space inside and is no placeholder, and "Werfen"
    // stands where the button name Shoot must stay. TEXT_8 and TEXT_9 are used as hints by the two
    // step tables. The backup lacks {0} and would be reported if it were read as a language.
    const Files files = {
        {"conststring_en.txt", language({"Next: {0}", "Win by %s%", "{0} of {1}", "Well done, %self%!", "{0} m",
                                         "%s %s, %d %%", "%s%pts", "Shoot,Tap now&Pass", "Move,90&Shoot,Tap now"})},
        {"conststring_cn.txt", language({"下一场：{0}", "领先%s%分", "{1}个中的{0}个", "干得好！", "{0:F1}米",
                                         "%s%s，%d%%", "%s%分", "Shoot,现在点&Pass", "Shoot,现在点& Move"})},
        {"conststring_de.txt", language({"Weiter: {1}", "Gewinne mit % s%", "{0} von 2", "Gut, %selbst%!", "{0} m",
                                         "%s %s, %d %%", "%s% P.", "Werfen,Jetzt tippen&Pass", "Move&Shoot&Pass"})},
        {"conststring_en.txt~", "name\tinfo\r\nTEXT_1\tNext\r\n"},  // an editor's backup
        {"PracticeStep.txt", "ID\tnext\thint\tend_cond\r\n1\t2\tTEXT_8\tGoal\r\n2\t0\t\tGoal\r\n"},
        {"PracticeRuleStep.txt", "ID\tnext\thint\tend_cond\r\n1\t0\tTEXT_9\tGoal\r\n"},
    };
    EXPECT_EQ(ProblemsOf(files),
              R"(conststring_de.txt, line 3: The text TEXT_1 must contain "{0}", as in conststring_en.txt.
conststring_de.txt, line 4: The text TEXT_2 must contain "%s%", as in conststring_en.txt.
conststring_de.txt, line 5: The text TEXT_3 must contain "{1}", as in conststring_en.txt.
conststring_de.txt, line 6: The text TEXT_4 contains "%selbst%", but not in conststring_en.txt.
conststring_de.txt, line 10: The text TEXT_8 must contain "Shoot", as in conststring_en.txt.
conststring_de.txt, line 11: The text TEXT_9 contains "Pass", but not in conststring_en.txt.
)");
}

TEST(CheckPackage, ReportsErrorInTemplateNotWhereTemplateIsUsed) {
    // The template Part has the unknown sprite king. A and B both use it, but the error appears
    // once, at the template. B sets the sprite to queen, and that error belongs to Door. The
    // object D and Door itself are inactive, and are checked nevertheless. Cut.png lacks its last
    // 20 bytes, so it begins like a picture but ends too early.
    const Files files = {
        {"art/Kit/Part.xml", R"(<object name="Part">
            <Sprite atlas="Atlas/icon/role" spriteName="king"/>
            <object name="Back"><TextureWidget texture="Texture/fog"/></object>
            <object name="Fine"><Sprite atlas="Atlas/icon/role" spriteName="ace"/><TextKey key="SAY_YES"/></object>
        </object>)"},
        {"art/Door.xml", R"(<object name="Door" active="false">
            <object name="A" template="Kit/Part"><ButtonSound clip="UI/Creak"/></object>
            <object name="B" template="Kit/Part"><Sprite spriteName="queen"/></object>
            <object name="C" template="Kit/Gone"/>
            <object name="D" active="false"><TextKey key="MAYBE"/><LuaComponent scriptFile="Hall/Dor"/></object>
        </object>)"},
        {"art/Cut.png", kDot.substr(0, kDot.size() - 20)},
        {"art/Wood.material", R"(<material _MainTex="Oak"/>)"},
    };
    EXPECT_EQ(ProblemsOf(files),
              R"(art/Cut.png: Cut.png can't be loaded: The picture is damaged: read beyond end of data
art/Kit/Part.xml, line 3: Part/Back: There is no texture "Texture/fog".
art/Door.xml: There is no template Kit/Gone.
art/Door.xml, line 4: Door: The child C is left out.
art/Door.xml, line 2: There is no sound "Audio/UI/Creak".
art/Door.xml, line 3: There is no sprite "queen" in "Atlas/icon/role".
art/Door.xml, line 5: There is no text "MAYBE" in conststring_cn.txt.
art/Door.xml, line 5: There is no text "MAYBE" in conststring_en.txt.
art/Door.xml, line 5: There is no script "Custom/Hall/Dor.lua".
art/Kit/Part.xml, line 2: There is no sprite "king" in "Atlas/icon/role".
art/Wood.material: Wood.material can't be loaded: There is no texture "Oak".
)");
}

TEST(CheckPackage, ReportsWronglySavedLanguageOnlyOnce) {
    // Three ways to save the file wrongly: spaces for tabs, line ends without CR, and a byte order
    // mark. In each case no text can be read, and one message covers them, without a further one
    // for SAY_YES.
    for (const char* text : {"name    info\r\nSAY_YES    Oui\r\n", "name\tinfo\nSAY_YES\tOui\n",
                             "\xEF\xBB\xBFname\tinfo\r\nSAY_YES\tOui\r\n"}) {
        EXPECT_EQ(
            ProblemsOf(Files{{"conststring_fr.txt", text}}),
            "conststring_fr.txt, line 1: This file has no texts. Save it as UTF-8 without a byte order mark, with "
            "CR LF line ends, and with tabs between the columns.\n");
    }
    EXPECT_EQ(ProblemsOf(Files{{"conststring_fr.txt", "name\tinfo\r\nSAY_YES\tBien\nsûr\r\n"}}), "");  // two lines
    // Here the part after the line feed has a tab and so looks like a row of its own, unlike the
    // second line of a text in the check above.
    EXPECT_EQ(ProblemsOf(Files{{"conststring_fr.txt", "name\tinfo\r\nSAY_YES\tOui\nSAY_NO\tNon\r\n"}}),
              "conststring_fr.txt, line 2: This line ends with LF only, so the rows after it are lost. Save the file "
              "with CR LF line ends.\n");
}

TEST(CheckPackage, ReportsSyntaxErrorInScript) {
    // The folder is lua, but the report calls it scripts. Main.lua would raise an error if it were
    // run, so the single message also proves that scripts are only parsed.
    const Files files = {
        {"lua/Custom/Hall/UIShop.lua", "local Shop = Screen()\nfunction Shop:Awake( end\nreturn Shop"},
        {"lua/System/Main.lua", "error('Only its syntax is checked.')"},
    };
    EXPECT_EQ(ProblemsOf(files), "scripts/Custom/Hall/UIShop.lua, line 2: <name> or '...' expected near 'end'\n");
}

TEST(CheckPackage, TabsAreNotBlamedForAKnownFault) {
    const TemporaryFolder folder;
    WriteFile(folder / "conststring_cn.txt", "name\tinfo\nSAY_YES\t是\n");
    Report report;
    // The entry must be in the report before the check starts. Without it, this file would get the
    // message about a language without texts, as it has no CR LF.
    report.Add({"conststring_cn.txt", 1, {}}, "This line ends with LF only.");
    CheckPackage(folder.path(), report);
    // The count is still 1, so the check saw the entry and added nothing for the same file.
    EXPECT_EQ(report.CountIn("conststring_cn.txt"), 1u);
}

}  // namespace
}  // namespace hc::datacheck
