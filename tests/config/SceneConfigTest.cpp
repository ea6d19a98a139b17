/*
 * Checks two tables about courts. SceneConfig reads nested XML with sounds, spectators and opening
 * shows, and SceneInfoConfig reads tab-separated rows. Both tests mix good entries with broken
 * ones, to tell apart what is skipped quietly, what is logged, and what ends the reading.
 */
#include "matchcore/config/SceneConfig.h"

#include <gtest/gtest.h>

#include "matchcore/config/SceneInfoConfig.h"
#include "tests/config/FakeLoader.h"

namespace hc {
namespace {

TEST(SceneConfig, ReadsSoundsSpectatorsAndOpeningShows) {
    FakeLoader files = {{"Scene", R"(<!-- courts --><Scenes>
        <Scene id="1">
            <ResId>Harbour</ResId>
            <BgSound interval="30"><Track>waves</Track><Track>gulls</Track></BgSound>
            <Audiences>
                <Audience><Id>4</Id><Point>2</Point></Audience>
                <Audience><Id>5</Id><Point>front</Point></Audience>
            </Audiences>
            <AllOpeningShow>
                <OpeningShow><Anim>lost</Anim><duration>1</duration></OpeningShow>
                <OpeningShow><Id>walk</Id><Anim>a&amp;b&amp;c</Anim><duration>3000</duration></OpeningShow>
            </AllOpeningShow>
        </Scene>
        <Scene id="2"><AllOpeningShow><OpeningShow><Id>x</Id><Anim>y</Anim></OpeningShow></AllOpeningShow></Scene>
        <Scene id="3"/></Scenes>)"}};
    const auto scenes = files.Read<SceneConfig>();
    const core::Scene* harbour = scenes->GetConfig(1);
    ASSERT_NE(harbour, nullptr);
    EXPECT_EQ(harbour->resourceId, "Harbour");
    ASSERT_TRUE(harbour->bgSound.has_value());
    EXPECT_EQ(harbour->bgSound->interval, 30u);
    EXPECT_EQ(harbour->bgSound->trackSrc, (std::vector<std::string>{"waves", "gulls"}));
    // The second spectator's point "front" is not a number, so the entry is dropped without a
    // message.
    ASSERT_EQ(harbour->audiences.size(), 1u);
    EXPECT_EQ(harbour->audiences[0].pointId, 2u);
    // The show without an Id is logged and skipped, and reading goes on with the next one.
    ASSERT_EQ(harbour->openingShows.size(), 1u);
    EXPECT_EQ(harbour->openingShows[0].Anims, (std::vector<std::string>{"a", "b", "c"}));
    EXPECT_EQ(harbour->openingShows[0].duration, 3000u);

    // If an opening show has no duration, the rest of the file is skipped. The scene is kept, but without the show.
    ASSERT_NE(scenes->GetConfig(2), nullptr);
    EXPECT_FALSE(scenes->GetConfig(2)->bgSound.has_value());
    EXPECT_TRUE(scenes->GetConfig(2)->openingShows.empty());
    // This scene comes after the error in scene 2, so it is not reached.
    EXPECT_EQ(scenes->GetConfig(3), nullptr);
    EXPECT_EQ(files.TakeErrors(), (std::vector<std::string>{"开场秀配置有错！请查看配置",
                                                            "Scene, line 14, column duration: Not a number: \"\""}));
}

TEST(SceneInfoConfig, ShadowDirectionNeedsFourNumbers) {
    FakeLoader files = {
        {"SceneInfo", "id\tname\tshadowDir\r\n1\tHarbour\t0.5,-1,2,0\r\n2\tRoof\t1,2,3\r\n1\tOther\t\r\n"}};
    const auto scenes = files.Read<SceneInfoConfig>();
    // The second row with id 1 doesn't replace the first. Its shadowDir cell is parsed all the
    // same, which is why the errors below include an empty value.
    EXPECT_EQ(scenes->GetSceneByID(1)->name, "Harbour");
    EXPECT_EQ(scenes->GetSceneByID(1)->shadowDir, (std::array<float, 4>{0.5f, -1, 2, 0}));
    // Three numbers are not enough. None of them is used, and the direction stays all zero.
    EXPECT_EQ(scenes->GetSceneByID(2)->shadowDir, (std::array<float, 4>{}));
    EXPECT_EQ(files.TakeErrors(),
              (std::vector<std::string>{"配置参数出错: [shadowDir] 1,2,3", "配置参数出错: [shadowDir] "}));
    EXPECT_EQ(scenes->GetSceneByID(3), nullptr);
}

}  // namespace
}  // namespace hc
