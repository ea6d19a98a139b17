#include <gtest/gtest.h>

#include "client/hud/IMatchUI.h"
#include "client/hud/tips/MatchAchievementItem.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneDynamicAD.h"
#include "client/views/court/SceneView.h"
#include "client/views/effects/UEffectSelfDestroy.h"
#include "client/views/readouts/AssistTipView.h"
#include "client/views/readouts/GameTimeView.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "stage/effects/Gizmos.h"
#include "stage/objects/World.h"
#include "stage/render/MeshRenderer.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

struct Readouts : testing::Test {
    Readouts() { RunUntilPlaying(client); }

    TestClient client;
    GameMatch& match = StartOfflineMatch(client);
    MatchView& view = *MatchView::Current();
};

TEST_F(Readouts, TheClocksAreHeardOnceInTheirLastSeconds) {
    using enum MatchSoundEvent;
    struct Case {
        float matchTime, shotClock, count;
        bool isShotClockStopped;
        std::vector<MatchSoundEvent> heard;
    };
    const Case cases[] = {
        {60, 10, 99, false, {}},
        {60, 2.5f, 99, false, {Foul3Sec}},
        {60, 0, 99, false, {Foul}},
        {9, 2.5f, 99, false, {Last3Sec}},
        {2.5f, 2, 99, false, {Last3Sec, TimeCount3}},
        {2.5f, 2, 99, true, {Last3Sec}},
        {2.5f, 0, 99, false, {Foul}},
        {0, 0, 99, false, {Last0Sec}},
        {60, 10, 1.5f, false, {GameBegin3Sec}},
        {60, 10, 3, false, {}},
        {60, 10, 4, false, {ReadyGo}},
    };
    std::vector<MatchSoundEvent> heard;
    const Subscription ear =
        MatchSoundPlayer::Instance().onEvent.Add([&](int32_t sound) { heard.push_back(MatchSoundEvent{sound}); });
    match.m_gameTime->m_gameMatchCountStop = false;
    for (const Case& one : cases) {
        match.m_gameTime->m_count24TimeStop = one.isShotClockStopped;
        GameTimeView clock(*match.m_gameTime, view);
        clock.PlayTimeSound(one.matchTime, one.shotClock, one.count);
        clock.PlayTimeSound(one.matchTime, one.shotClock, one.count);
        EXPECT_EQ(std::exchange(heard, {}), one.heard) << one.matchTime << " " << one.shotClock << " " << one.count;
    }
}

TEST_F(Readouts, AHintStaysASecondAndIsNotRepeatedSoon) {
    const auto isShown = [&] { return client.IsShown("GuideTip_6(Clone)"); };
    AssistTipView& hints = *view.assistTipView();
    hints.ShowTip(Command::Pass, SkillFailReason::TooLate);
    EXPECT_FALSE(isShown());
    hints.ShowTip(Command::Block, SkillFailReason::TooLate);
    EXPECT_TRUE(isShown());
    client.Run(1.2);
    hints.ShowTip(Command::Block, SkillFailReason::TooLate);
    EXPECT_FALSE(isShown());
    hints.ShowTip(Command::Block, SkillFailReason::TooEarly);
    EXPECT_TRUE(isShown());
}

TEST_F(Readouts, APromptSaysHowTheMatchStandsAndWhetherTimeIsShort) {
    // The match of this test is played at home.
    struct Case {
        int32_t ours, theirs, secondsLeft;
        std::string prompt;
    };
    const Case cases[] = {
        {0, 5, 100, "We trail by 5"},
        {4, 5, 100, "Only just behind"},
        {6, 7, 20, "Time is short: score now!"},
    };
    for (const Case& one : cases) {
        match.m_gameTime->remainingTime = IM::Number::FromInt(one.secondsLeft);
        match.set_m_awayScore(one.theirs);
        match.set_m_homeScore(one.ours);
        client.Run(0.3);
        EXPECT_EQ(client.TextOf("Top/Prompt"), one.prompt);
    }
}

TEST_F(Readouts, EachFeatIsToldOnce) {
    const auto cards = [] { return World::Instance().FindComponents<MatchAchievementItem>().size(); };
    PlayerStatistics& box = *view.mainRole()->mStatistics;
    box.set_success_rebound_times(3);
    client.Run(0.2);
    EXPECT_EQ(cards(), 1u);
    box.set_success_rebound_times(4);
    client.Run(0.2);
    EXPECT_EQ(cards(), 1u);
}

TEST_F(Readouts, ANoticeWaitsForTheHintInItsPlace) {
    const auto height = [&] {
        return client.PlaceOf(client.RunUntilShown("Msg_CheckBall(Clone)/Sprite/Notice", 0.1)).y;
    };
    view.m_uiMatch->ShowMsg(IMatchUI::MSGType::eCheckBall, true);
    client.Run(0.7);
    EXPECT_GT(height(), 0);
    view.assistTipView()->ShowTip(Command::Block, SkillFailReason::TooLate);
    client.Run(0.5);
    EXPECT_LT(height(), 0);
    client.Run(1.2);
    EXPECT_GT(height(), 0);
}

TEST_F(Readouts, AMessageOfNobodyOrOfNoKnownKindIsRefused) {
    client.log().ExpectError("Unable to find msg.");
    client.log().ExpectError("player 4000000000");
    view.OnBroadcast(987654, 0);
    view.OnBroadcast(1, 4000000000);
}

TEST_F(Readouts, ADrawInPracticeIsLostAtHome) {
    EXPECT_EQ(view.GetLoseTeam(), view.mainRole()->m_team);
    match.config().matchData.isPvP = 1;
    EXPECT_EQ(view.GetWinTeam(), view.mainRole()->m_team);
    match.config().matchData.isPvP = 0;
}

TEST_F(Readouts, AnEndlessEffectEndsAfterTwoSecondsUnlessItIsABuffs) {
    const Ref<UEffectSelfDestroy> ofSkill = UEffectSelfDestroy::Show("prefab/effect/Tailwind", {});
    const Ref<UEffectSelfDestroy> ofBuff = UEffectSelfDestroy::Show("prefab/effect/Tailwind", {}, true);
    const SceneObject& effect = ofSkill->object();
    client.Run(1.9);
    EXPECT_TRUE(ofSkill);
    client.RunUntil([&] { return !ofSkill; }, 1.5);
    EXPECT_FALSE(effect.activeSelf());
    EXPECT_TRUE(ofBuff);
}

TEST_F(Readouts, ATrailGoesOnForTwoSecondsAfterItsBallHasComeLoose) {
    const BallView& ball = *view.sceneView()->GetBallViewOwner();
    client.RunUntil([&] { return ball.ball()->m_owner() != nullptr; }, 30, "a holder");
    const Ref<UEffectSelfDestroy> trail = UEffectSelfDestroy::Show("prefab/effect/Tailwind", {});
    const Ref<UEffectSelfDestroy> other = UEffectSelfDestroy::Show("prefab/effect/Tailwind", {});
    trail->WatchBall(ball);
    client.Run(1.5);
    ball.ball()->Reset();
    client.RunUntil([&] { return !other; }, 3);
    client.Run(0.8);
    EXPECT_TRUE(trail);
    client.RunUntil([&] { return !trail; }, 3);
}

// A view that waited for the next frame would lag by a whole one.
TEST_F(Readouts, ALooseBallIsSeenWhereItIsByNow) {
    const BallView& seen = *view.sceneView()->GetBallViewOwner();
    UBasketball& ball = *seen.ball();
    const IM::Number speed = IM::Number::FromInt(3);
    ball.Reset();
    ball.OnInterception({IM::Number::zero, speed, IM::Number::zero}, {speed, speed, IM::Number::zero});
    constexpr int kFrames = 15;
    double secondsLate = 0;
    for (int frame = 0; frame < kFrames; ++frame) {
        client.Frame();
        secondsLate += (ToStage(ball.position()).x - seen.sceneObject()->transform.position().x) / ToFloat(speed);
    }
    EXPECT_LT(secondsLate / kFrames, 0.5 / client.setup.framesPerSecond);
}

TEST_F(Readouts, TheTableChoosesTheBoardsOfACourt) {
    const std::string& court = view.sceneView()->mSceneInfo->resourceId;
    ConfigManager::GetConfig<SceneDynamicADConfig>()->ReadConfigTxt(
        "sceneName\tadInfos\r\n" + court + "\tLeft:chowder:1|Right:ferry:no|Middle:ferry|Nowhere:ferry:1\r\n");
    SceneDynamicADLoadManager::Instance().LoadAD(court);
    const SceneObject& boards = *SceneDynamicADLoadManager::Instance().GetADRoot();
    EXPECT_EQ(boards.Find("Left")->GetComponent<Renderer>()->material->texture(Name("_MainTex"))->name, "ad/chowder");
    EXPECT_FALSE(boards.Find("Right")->activeSelf());
}

TEST_F(Readouts, TheSectorsAreDrawnOnlyForWhoAsks) {
    EXPECT_FALSE(World::Instance().Find("Gizmos"));
    Gizmos::Instance().isWanted = true;
    client.Frame();
    EXPECT_TRUE(World::Instance().Find("Gizmos"));
}

}  // namespace
}  // namespace hc
