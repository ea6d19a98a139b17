/*
 * Reads the court, match and animation XML files through GameMatchConfig, and checks what is kept
 * when elements are repeated, unknown or out of place. The tests supply just the files they need,
 * and the table leaves the data of the others at its defaults. One match setting goes to the
 * global CoreConst instead of the table, so that test has to restore it.
 */
#include "matchcore/config/GameMatchConfig.h"

#include <gtest/gtest.h>

#include "matchcore/config/CoreConst.h"
#include "matchcore/config/GameMatchData.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

// The second Pt3Radius replaces the first, the unknown Sky is ignored, and a coordinate that isn't
// given, such as y of HalfSize, is zero.
TEST(GameMatchConfigTest, ReadsCourtDimensions) {
    FakeLoader files = {{"playground",
                         "<Court><HalfSize x=\"8.5\"/><!-- half a court --><Basket x=\"0\" z=\"12.5\"/>"
                         "<Pt3Radius x=\"7\"/><Pt3Radius x=\"7.25\"/><Sky x=\"1\"/></Court>"}};
    const auto table = files.Read<GameMatchConfig>();
    EXPECT_TRUE(files.errors().empty());
    EXPECT_EQ(table->groundData.mHalfSize, (IM::Vector2{IM::Number::Parts(8, 500), {}}));
    EXPECT_EQ(table->groundData.m3PointRadius, IM::Number::Parts(7, 250));
    EXPECT_EQ(table->groundData.mBasketPos.z, IM::Number::Parts(12, 500));
    EXPECT_EQ(table->groundData.mBoardSize, IM::Vector3::zero);
}

// The type attribute 9 has no effect on the results: the common match has MT_NONE, and the others
// share the key MT_NORMAL, so match_multiply replaces match_single.
TEST(GameMatchConfigTest, KeepsCommonMatchAndOnlyLastOfTheOthers) {
    FakeLoader files = {
        {"match_common",
         "<Match type=\"9\"><Scene>3</Scene><OutlineWitdh x=\"0.5\"/><Team><Home><NPC id=\"1\"/><Dog/><NPC "
         "id=\"2\"/></Home>"
         "<Away><RemotePlayer id=\"3\"/><MainRole id=\"4\"/><MainRole id=\"5\"/></Away></Team></Match>"},
        {"match_single", "<Match type=\"9\"/>"},
        {"match_multiply", "<Match><Time x=\"120\"/><OutlineWitdh x=\"9\"/></Match>"}};
    // Parsing match_common changes this global. It is restored before the first ASSERT, which
    // could leave the test early, so that later tests don't see 0.5.
    const float outline = CoreConst::OUTLINE_WIDTH;
    const auto table = files.Read<GameMatchConfig>();
    EXPECT_EQ(CoreConst::OUTLINE_WIDTH, 0.5f);
    CoreConst::OUTLINE_WIDTH = outline;
    EXPECT_TRUE(files.errors().empty());

    ASSERT_TRUE(table->gameMatchData);
    const GameMatchData& common = *table->gameMatchData;
    EXPECT_EQ(common.type, core::MatchType::MT_NONE);
    EXPECT_EQ(common.sceneId, 3u);
    // Dog ends the home side, so NPC 2 is not read, but the away side still is.
    ASSERT_EQ(common.npcList.size(), 1u) << "an unknown member ends its side";
    ASSERT_EQ(common.remoteList.size(), 1u);
    EXPECT_EQ(common.remoteList[0].team, TeamSide::eAway);
    // Of two MainRole elements, the last one counts.
    EXPECT_EQ(common.mainRole->id, "5");

    ASSERT_EQ(table->gameMatchDatas.size(), 1u);
    EXPECT_EQ(table->gameMatchDatas.At(0).first, core::MatchType::MT_NORMAL);
    EXPECT_EQ(table->gameMatchDatas.At(0).second->matchTime, IM::Number::FromInt(120));
}

constexpr std::string_view kAnimInfo = R"(<AnimInfo>
<RunSpeed><WithoutBall>4.5</WithoutBall><WithBall>4</WithBall></RunSpeed>
<TurningSpeed x="10"/>
<AnimAttribute>
  <Shoot>
    <Clip name="shot"><KeyEvent id="OnShoot" x="20"/><KeyEvent id="blockable" x="12"><Param x="8"/></KeyEvent></Clip>
  </Shoot>
  <Pass>
    <Clip name="chest"/>
    <Clip name="chest"/>
  </Pass>
</AnimAttribute>
<PassBallSpeed x="10"/>
</AnimInfo>)";

// The repeated clip ends parsing inside Pass. Shoot was complete and is kept, Pass is not added,
// and PassBallSpeed after it stays zero.
TEST(GameMatchConfigTest, RepeatedClipStopsParsingButKeepsEarlierFamilies) {
    FakeLoader files = {{"AnimInfo2", std::string(kAnimInfo)}};
    const auto table = files.Read<GameMatchConfig>();
    ASSERT_EQ(files.errors().size(), 2u);
    EXPECT_EQ(files.errors()[0], "AnimInfo same key: chest");
    EXPECT_NE(files.errors()[1].find("AnimInfo2, line 10"), std::string::npos) << files.errors()[1];

    // AnimInfo2 fills the entry with index 1, so the entry with index 0 stays empty.
    const PlayerAttributes& fat = table->playerAttributes[1];
    EXPECT_EQ(fat.initWithRunSpeed, IM::Number::FromInt(4));
    EXPECT_EQ(fat.speedPassBall, IM::Number::zero);
    ASSERT_EQ(fat.animItemAttrs.size(), 1u);
    const auto* shot = fat.animItemAttrs.Find(Name("Shoot"))->Find(Name("shot"));
    ASSERT_TRUE(shot);
    ASSERT_TRUE((*shot)->Get<KeyFrame_Blockable>());
    // The frame comes from the 8 of Param, not from the 12 of the KeyEvent.
    EXPECT_EQ((*shot)->Get<KeyFrame_Blockable>()->blockFrame, 8);
    EXPECT_TRUE(table->playerAttributes[0].animItemAttrs.empty());
}

}  // namespace
}  // namespace hc
