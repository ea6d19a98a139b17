/*
 * Checks how GoalShowConfig joins its tables. A show's action in GoalShowAttr names a row of
 * GoalShowAnim, so a look-up by show id takes two steps, and either one can fail with its own
 * error.
 */
#include "matchcore/config/GoalShowConfig.h"

#include <gtest/gtest.h>

#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

// The first row of show 5 wins, so "Again" with its league 1 leaves no trace and logs nothing.
TEST(GoalShowConfig, FindsAShowsClipsAndLeagues) {
    FakeLoader files = {{"GoalShowAttr",
                         "show_id\tshow_name\tleague_type\taction\tbelong_role\r\n"
                         "5\tBow\t3&5&9\tbow\t0\r\n"
                         "5\tAgain\t1\tbow\t0\r\n"
                         "6\tLost\t\tnowhere\t0\r\n"},
                        {"GoalShowExperienceCard", "show_card_id\tshow_card_name\tshow_id\r\n900\tTry the bow\t5\r\n"},
                        {"GoalShowAnim", "goalShowId\tAnim\tduration\ttype\r\nbow\tbowLeft&bowRight\t2.5\t2\r\n"},
                        {"TriggerCondition", "id\tvalue\tisOpen\r\n1\t0\t1\r\n2\t15\t2\r\n"}};
    const auto shows = files.Read<GoalShowConfig>();
    const GShowAnimData* anims = shows->GetAnimDataByID(5);
    ASSERT_NE(anims, nullptr);
    EXPECT_EQ(anims->anims, (std::vector<std::string>{"bowLeft", "bowRight"}));
    EXPECT_EQ(anims->duration, IM::Number::Parts(2, 500));
    EXPECT_EQ(anims->type, GoalTrackType::withTeamMate);
    using enum core::LeagueType;
    EXPECT_EQ(shows->GetLeagueTypeList(5), (std::vector{LT_REGULAR, LT_QUALIFYING, LT_WEEKMATCH}));
    // An empty league cell gives an empty list, not an error.
    EXPECT_TRUE(shows->GetLeagueTypeList(6).empty());
    EXPECT_EQ(shows->goalShowExCards.Find(900)->show_id, 5u);
    EXPECT_TRUE(shows->GetTriggerCondition().Find(TriggerType::FirstGoal)->isOpen);
    EXPECT_FALSE(shows->GetTriggerCondition().Find(TriggerType::Leading)->isOpen);  // only 1 means true
    EXPECT_TRUE(files.errors().empty());

    // Show 6 exists, but its action "nowhere" has no animation, so the message names the action.
    // Show 7 doesn't exist, so the message names the show id.
    EXPECT_EQ(shows->GetAnimDataByID(6), nullptr);
    EXPECT_EQ(shows->GetAnimDataByID(7), nullptr);
    EXPECT_EQ(files.TakeErrors(),
              (std::vector<std::string>{"没有对应的进球秀动画id:nowhere", "没有对应的进球秀配置id:7"}));
}

}  // namespace
}  // namespace hc
