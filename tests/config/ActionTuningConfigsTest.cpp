/*
 * Reads small tuning tables from texts in memory and checks what each does with repeated, invalid
 * and missing rows. The tables differ in this: for some the first row of a key counts, for others
 * the last, and one stops reading. Each test gives FakeLoader its files, reads one table and then
 * looks at both the values and the errors collected by the loader.
 */
#include "matchcore/config/ActionTuningConfigs.h"

#include <gtest/gtest.h>

#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

using core::PositionType;

TEST(ActionTuningTest, ATimingBarHasTheSectionsThatItsHeaderNames) {
    FakeLoader files = {{"ArticleStrength",
                         "value_2\tposition\tsubsection_1\tcolour_1\tvalue_1\ttipsIcon1\t"
                         "subsection_2\tcolour_2\ttipsIcon2\tvalue_4\tswitch\r\n"
                         "0.1\t3\t0.4\t1\t-0.2\tbad\t1\t2\tgood\t9\r\n"
                         "0.3\t3\t0.5\t1\t-0.2\tbad\t1\t2\tgood\t9\t#\r\n"}};
    const auto table = files.Read<ArticleStrengthConfig>();
    EXPECT_TRUE(files.errors().empty());
    const ArticleStrength* bar = table->GetConfig(PositionType::PT_C);
    ASSERT_TRUE(bar);
    // The sections come from the numbered headers, in whatever order these stand. value_4 has no
    // subsection_4 beside it and adds no section.
    ASSERT_EQ(bar->sections.size(), 2u);
    EXPECT_EQ(bar->sections[0].end_time, IM::Number::half)
        << "the later row of a position counts, and no row is switched off";
    EXPECT_EQ(bar->sections[1].tip_icon, "good");
    EXPECT_EQ(bar->sections[1].section, 2u);
    EXPECT_FALSE(table->GetConfig(PositionType::PT_PG));
}

TEST(ActionTuningTest, RepeatedStaminaStageStopsParsing) {
    FakeLoader files = {{"PhRegain",
                         "stage\tvalue_1\tvalue_2\tRegain\r\n"
                         "1\t0\t0.5\t\r\n"
                         "1\t0.5\t2\t8\r\n"
                         "2\t0.5\t2\t8\r\n"}};
    const auto table = files.Read<PhRegainConfig>();
    EXPECT_EQ(files.errors().size(), 1u);
    // Reading ends at the repeated stage 1, so the valid row for stage 2 is missing as well. The
    // empty Regain of the first row is read as 0.
    ASSERT_EQ(table->stages.size(), 1u);
    EXPECT_EQ(table->stages.At(0).second.regain, IM::Number::zero);
}

TEST(ActionTuningTest, InvalidPositionInReboundTableIsLoggedWithRowNumber) {
    FakeLoader files = {{"rebound", "position\theight_min\r\n3\t1.5\r\nC\t1.5\r\n"}};
    const auto table = files.Read<ReboundAttrConfig>();
    // Rows are counted from 1 without the header. Taking the errors here leaves only that of the
    // failed lookup for the last check.
    EXPECT_EQ(files.TakeErrors(), std::vector<std::string>{"rebound配置文件第2条属性position配置错误！"});
    // The row whose position can't be read isn't dropped but stored under PT_TOTAL.
    EXPECT_TRUE(table->GetReboundAttr(PositionType::PT_TOTAL));
    EXPECT_FALSE(table->GetReboundAttr(PositionType::PT_PG));
    EXPECT_EQ(files.TakeErrors(),
              std::vector<std::string>{"没有找到 position : PT_PG对应数据, from 配置文件[rebound]"});
}

TEST(ActionTuningTest, StealRatioIsZeroForStatesWithoutARow) {
    FakeLoader files = {{"StealStateRatio", "state\tratio\tswitch\r\n9\t0.5\t\r\n9\t1\t\r\n10\t1\t#\r\n"}};
    const auto table = files.Read<StealConfig>();
    // The first of the two rows for this state counts: 0.5, not 1.
    EXPECT_EQ(table->GetRatio(PlayerStateType::eHold), IM::Number::half);
    EXPECT_EQ(table->GetRatio(PlayerStateType::eRun), IM::Number::zero);
}

TEST(ActionTuningTest, PositionsAndRolesReplaceClips) {
    FakeLoader files = {{"PositionAction",
                         "position\toriginal_action\tspecial_action\r\n3\trun\told\r\n3\trun\trun_C\r\nx\trun\ta\r\n"},
                        {"RoleAction", "role_id\toriginal_action\tspecial_action\r\n1002\trun\trun_PG\r\n"}};
    const auto table = files.Read<SpecialActionConfig>();
    const auto* center = table->GetPositionActions(PositionType::PT_C);
    ASSERT_TRUE(center);
    // Here the later row replaces the earlier one for the same clip.
    EXPECT_EQ(center->Get(Name("run")), Name("run_C"));
    // The row with position "x" is left out, and unlike in the rebound table no error is logged.
    EXPECT_EQ(table->positionAction.size(), 1u);
    ASSERT_TRUE(table->GetRoleActions(1002));
    EXPECT_TRUE(files.errors().empty());
    EXPECT_FALSE(table->GetRoleActions(1)) << "roles need no row, and nothing is logged";
    EXPECT_TRUE(files.errors().empty());
}

TEST(ActionTuningTest, FirstRowForTwoClipsSetsTheirBlendTime) {
    FakeLoader files = {{"AnimationBlend",
                         "<Data><Line><from>run</from><to>stand</to><length>0.5</length></Line>"
                         "<Line><from>run</from><to>stand</to><length>1</length></Line></Data>"}};
    const auto table = files.Read<AnimationBlendConfig>();
    const Name run("run"), stand("stand");
    EXPECT_EQ(table->GetLength(run, stand), IM::Number::half);
    // The order of the two clips matters: a row for run to stand says nothing about the way back,
    // which gets the default length.
    EXPECT_EQ(table->GetLength(stand, run), CoreConst::CROSS_FADE_LENGTH);
    EXPECT_EQ(table->GetLength(Name(), stand), CoreConst::CROSS_FADE_LENGTH);
}

}  // namespace
}  // namespace hc
