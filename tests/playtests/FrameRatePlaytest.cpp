// On a computer that draws few frames a second, the match, its views and its loading keep their pace.
#include <gtest/gtest.h>

#include "client/hud/loading/UIMatchLoading.h"
#include "client/practice/match/PractiseBehaviour.h"
#include "client/session/Client.h"
#include "client/session/match/TurnController.h"
#include "client/session/match/TurnManager.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneView.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "stage/objects/World.h"
#include "standin/Options.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Login.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Pupil.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

TEST(framerate, NoTurnWaitsAndTheViewsKeepTheMatchsPace) {
    for (const double rate : {60, 20, 15, 10, 8, 5}) {
        SCOPED_TRACE(rate);
        TestClient client;
        StartOfflineMatch(client, {.seconds = 60});
        RunUntilPlaying(client);
        client.setup.framesPerSecond = rate;
        client.Run(2);
        const StageTime before = World::Instance().time();
        const TurnManager& turns = *TurnController::Instance().turnManager();
        int32_t mostWaiting = 0;
        for (int frame = 0; frame < 10 * rate; ++frame) {
            client.Frame();
            mostWaiting = std::max(mostWaiting, turns.curServerTurnID() - turns.curExecTurnID());
        }
        EXPECT_LE(mostWaiting, 1);
        const StageTime& now = World::Instance().time();
        EXPECT_NEAR((now.now - before.now) / (now.realNow - before.realNow), 1, 0.06);
    }
}

// In the first frame in which nobody holds the ball, it is at the rim, and the dunker's hand is at the ball.
TEST(framerate, HandBallAndRimMeetInADunk) {
    for (const double rate : {30, 15, 10, 8}) {
        SCOPED_TRACE(rate);
        TestClient client;
        Pupil pupil(client);
        LogIn(client);
        OpenFromHall(client, "Solo/Tour", "UIPracticeCourt");
        client.RunUntilGone(In("UISwitchLoading"));
        client.Tap("Drills/Drill20002/Widget");
        client.RunUntil(Pupil::Lesson, 30, "the lesson");
        client.setup.framesPerSecond = rate;
        client.Tap(In("UIGuide", "Button"));

        const MatchView& view = *MatchView::Current();
        const Player& dunker = *view.mainRole();
        const GameScene& court = *view.match()->mCurScene;
        const auto letsGo = [&] {
            return dunker.m_StateMachine->IsIn(PlayerStateType::eDunk) && !court.mBall()->m_owner();
        };
        pupil.LearnUntil(letsGo, 60, "the dunk");
        client.Picture(Format("dunk_{0}", rate));
        const Vector3 ball = view.sceneView()->GetBallViewOwner()->sceneObject()->transform.position();
        const auto toHand = [&](const char* hand) {
            return Distance(ball, view.GetPlayerView(dunker.index)->model->GetBone(hand)->transform.position());
        };
        EXPECT_LT(std::min(toHand("L Hand"), toHand("R Hand")), 0.25f);
        EXPECT_LT(Distance(ball, ToStage(court.mBasket->m_rim.center)), 0.25f);
    }
}

// Lessons pause the match in the middle of a frame, while more turns are waiting.
TEST(framerate, PauseStopsRemainingTurnsOfFrame) {
    TestClient client;
    GameMatch& match = StartOfflineMatch(client, {.isSeen = false});
    client.setup.framesPerSecond = 5;
    client.Run(1);
    int32_t held = 0;
    match.RunAfter(IM::Number::zero, [&] {
        held = match.curTurnID;
        Client::Current()->set_pause(true);
    });
    client.Run(1);
    EXPECT_GT(held, 0);
    EXPECT_EQ(match.curTurnID, held);
}

// If each part of a long frame played sixty turns, the screen would freeze until all turns are played.
TEST(framerate, CatchingUpPlaysAtMostSixtyTurnsPerFrame) {
    TestClient client;
    LogIn(client);
    const GameMatch& match = AskForRankedMatch(client);
    RunUntilPlaying(client);
    client.setup.framesPerSecond = 5;
    MemoryNetwork& network = client.servers().network();
    network.set_reach(standin::kRelayPort, MemoryNetwork::Reach::silent);
    client.Run(4.5);
    network.set_reach(standin::kRelayPort, MemoryNetwork::Reach::open);
    int32_t most = 0;
    for (int frame = 0; frame < 10; ++frame) {
        const int32_t before = match.curTurnID;
        client.Frame();
        most = std::max(most, match.curTurnID - before);
    }
    EXPECT_EQ(most, 60);
}

// A match loads one part a frame. Where drawing is slow, most of these frames aren't drawn, and take next to no time.
TEST(framerate, MatchLoadsFastAtLowFrameRate) {
    for (const double rate : {30, 8, 5}) {
        SCOPED_TRACE(rate);
        TestClient client;
        AnnounceOfflineMatch(client);
        const World& world = World::Instance();
        const UIMatchLoading& screen = *world.FindComponent<UIMatchLoading>();
        const double begin = Clock::Seconds();
        int undrawn = 0;
        while (screen.step() < LoadingStep::eLoadedUI) {
            client.setup.framesPerSecond = world.isUncapped ? 1000 : rate;
            undrawn += world.isUncapped;
            client.Frame();
        }
        EXPECT_LT(Clock::Seconds() - begin, 4);
        EXPECT_EQ(undrawn > 0, rate < 30);
    }
}

}  // namespace
}  // namespace hc
