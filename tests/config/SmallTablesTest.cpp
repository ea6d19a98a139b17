// Tests tables that have only a few columns.
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "matchcore/config/BGMConfig.h"
#include "matchcore/config/BadgeAttrConfig.h"
#include "matchcore/config/BodyInfoListConfig.h"
#include "matchcore/config/KeySettingConfig.h"
#include "matchcore/config/MassBallRefreshConfig.h"
#include "matchcore/config/MatchMsgConfig.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

using Errors = std::vector<std::string>;

TEST(BadgeAttrConfig, EachLevelHasItsOwnAttributes) {
    // The rows cover four cases: a cell with one unreadable part, empty cells, a repeated id and a
    // row behind the repeat. The repeated 4 ends the parsing, so Hawk keeps the key.
    FakeLoader files = {{"BadgeAttr",
                         "id\tname\tlevel_1\tlevel_2\tlevel_6\r\n"
                         "4\tHawk\t\t1:50&broken&3:20\t1:1\r\n"
                         "4\tTwin\t\t\t\r\n"
                         "5\tLate\t\t\t\r\n"}};
    const auto badges = files.Read<BadgeAttrConfig>();
    const BadgeAttrBaseConfig* hawk = badges->GetBaseConfig(4);
    ASSERT_NE(hawk, nullptr);
    // The part "broken" is reported and left out, while 1:50 and 3:20 stay, which gives the two
    // attributes of level 2 below. Taking the errors here also empties the list for the count at
    // the end.
    EXPECT_EQ(files.TakeErrors(), (Errors{"BadgeAttr配置错误：level_2---->1:50&broken&3:20",
                                          "BadgeAttr, line 3, column level_2: The key 4 occurs twice."}));
    const auto* attrs = hawk->GetAddAttrs(2);
    ASSERT_NE(attrs, nullptr);
    EXPECT_EQ(attrs->size(), 2u);
    EXPECT_EQ(*attrs->Find(3), 20u);

    // Level 1 has an empty cell. Level 6 gives null as well, although its cell holds 1:1, so a
    // column of that name alone doesn't make a level.
    EXPECT_EQ(hawk->GetAddAttrs(1), nullptr);
    EXPECT_EQ(hawk->GetAddAttrs(6), nullptr);
    EXPECT_EQ(badges->GetBaseConfig(5), nullptr);  // follows an invalid row, which ended the parsing
    // The three failed lookups above add one error each: two for levels and one for the badge.
    EXPECT_EQ(files.TakeErrors().size(), 3u);
}

TEST(BodyInfoListConfig, TheLastRowOfAnIdWins) {
    // The third row has the same id but is switched off by its #, so the second row is the last
    // that counts.
    FakeLoader files = {{"BodyInfoList", "body_id\ttype_id\tswitch\r\n1\tslim\t\r\n1\tbroad\t\r\n1\ttall\t#\r\n"}};
    const auto bodies = files.Read<BodyInfoListConfig>();
    EXPECT_EQ(bodies->GetConfig(1)->type_id, "broad");
    EXPECT_EQ(bodies->GetConfig(2), nullptr);
}

TEST(KeySettingConfig, SkipsWhatIsNoCommand) {
    // An unknown part costs only itself: "5&x" still gives a setting with the command 5, which is
    // Rebound. A row whose command cell is empty is kept for its filters.
    FakeLoader files = {{"KeySetting", "command\tfilter\r\n5&x\t\r\n\t1&2\r\n"}};
    const auto keys = files.Read<KeySettingConfig>();
    ASSERT_EQ(keys->KeySettings.size(), 2u);
    EXPECT_EQ(keys->KeySettings[0].cmds, std::vector{Command::Rebound});
    EXPECT_EQ(keys->KeySettings[1].filters, (std::vector{Command::Shoot, Command::Layup}));
    EXPECT_EQ(files.TakeErrors(), (Errors{"Unsupport command", "Unsupport command"}));  // the 2nd for the empty cell
}

TEST(MassBallRefreshConfig, KeepsEveryWaveInOrder) {
    FakeLoader files = {{"MassBallRefresh", "interval\tspecial_num\tnormal_num\r\n1.5\t1\t4\r\nsoon\t0\t2\r\n"}};
    const auto waves = files.Read<MassBallRefreshConfig>();
    ASSERT_EQ(waves->GetRefreshInfoCount(), 2);
    // Parts takes the whole number and the thousandths, so 1.5 is 1 and 500.
    EXPECT_EQ(waves->GetRefreshInfo(0).interval, IM::Number::Parts(1, 500));
    // "soon" is no number and leaves the interval at zero. The wave itself stays, so the waves
    // keep the indexes of their rows.
    EXPECT_EQ(waves->GetRefreshInfo(1).interval, IM::Number::zero);
    EXPECT_EQ(waves->GetRefreshInfo(1).normal, 2u);
    // With two waves the highest index is 1. An index equal to the count throws.
    EXPECT_THROW(waves->GetRefreshInfo(2), RangeError);
}

TEST(MatchMsgConfig, ReadsConditionsAndShowsTextsOfTheLanguage) {
    FakeLoader files = {{"MatchMsg",
                         "ID\tConditions\tMenuType\tDesc\tPopText\tRecvType\r\n"
                         "1\t3&x&5\t2\tMSG_PASS\tMSG_PASS_POP\tall\r\n"
                         "2\t\t1\tMSG_NICE\t\t2\r\n"}};
    const auto table = files.Read<MatchMsgConfig>();
    const auto& messages = table->matchMsgs;
    // The x between 3 and 5 is dropped without a gap in the list.
    EXPECT_EQ(messages[0].conds, (std::vector<uint32_t>{3, 5}));
    EXPECT_EQ(messages[0].recvType, MatchMsgRecvType::self);  // "all" isn't a number, so the default stays
    EXPECT_EQ(messages[1].recvType, MatchMsgRecvType::all);
    // This must come before languageText is set, because without that function the key itself is
    // the text.
    EXPECT_EQ(messages[0].desc(), "MSG_PASS");
    MatchMsg::languageText = [](const std::string& key) { return "<" + key + ">"; };
    EXPECT_EQ(messages[0].pop_text(), "<MSG_PASS_POP>");
    // languageText is shared by all messages and outlives this test, so it is put back for the
    // tests that run later in this process.
    MatchMsg::languageText = nullptr;
}

TEST(BGMConfig, GathersTheTracksOfAScreen) {
    FakeLoader files = {{"UIBgm",
                         "id\tname\tpath\tplay_position\tswitch\r\n"
                         "1\tDawn\ta/dawn\tHall\t\r\n2\tNoon\ta/noon\tMatch\t\r\n"
                         "3\tDusk\ta/dusk\tHall\t\r\n4\tNight\ta/night\tHall\t#\r\n"}};
    const auto music = files.Read<BGMConfig>();
    const auto* hall = music->GetBGMData("Hall");
    ASSERT_NE(hall, nullptr);
    // Hall has three rows, but Night is switched off, which leaves Dawn and Dusk in the order of
    // the file.
    ASSERT_EQ(hall->size(), 2u);
    // The comma before PlayPosition is a full-width one with no space after it, and the comparison
    // is exact.
    EXPECT_EQ((*hall)[1].ToString(), "Id: 3, Name: Dusk, Path: a/dusk，PlayPosition:Hall");
    EXPECT_EQ(music->GetBGMData("Shop"), nullptr);
    EXPECT_EQ(files.TakeErrors(), Errors{"Shop 界面没有配置背景音乐！"});
}

}  // namespace
}  // namespace hc
