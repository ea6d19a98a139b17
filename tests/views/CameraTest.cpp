/*
 * Plays offline matches and checks what their cameras do: following the ball, zooming, slow
 * motion, the skill camera, the picture of the last frame and the tracks shown after a goal. The
 * first two tests build a single camera by hand. The others share a fixture that starts a match
 * with a view and runs it until play is on. Time passes either through the client, which moves
 * everything, or through Advance and Update calls on one object.
 */
#include <gtest/gtest.h>

#include <functional>
#include <set>

#include "client/session/Client.h"
#include "client/views/MatchView.h"
#include "client/views/cameras/ShowMarkers.h"
#include "client/views/cameras/TrackPlayer.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "client/views/cameras/UCamCtrl_SkillAction.h"
#include "client/views/cameras/UCamSlowMotion.h"
#include "client/views/cameras/UCamZoomMgr.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/World.h"
#include "stage/widgets/Widget.h"
#include "tests/rig/GoalShows.h"
#include "tests/rig/GreyBackend.h"
#include "tests/rig/Matches.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

TEST(FollowCamera, RisesWhenFreeBallIsHigh) {
    TestClient client;
    GameMatch& match = StartOfflineMatch(client, {.isSeen = false});
    auto& camera = SceneObject::Create("Camera").AddComponent<UCamCtrl_MatchNew>();
    camera.m_curMatch = &match;
    camera.m_trLook = SceneObject::Create("Target");
    camera.m_trLook->transform.set_position({8.4f, 0, 3.5f});
    UBasketball& ball = *match.mCurScene->mBall();
    // The ball must be free, since this test is about the lift that a high free ball gives the
    // camera.
    if (Player* const owner = ball.m_owner()) owner->DropBall();

    // Heights are in thousandths, so 4100 becomes 4.1. The lift is 0 at a height of 1, 2 at 4.1
    // and 8 at 5.3.
    for (const auto& [height, lift] : {std::pair(1000, 0.0f), {4100, 2.0f}, {5300, 8.0f}}) {
        ball.set_position({{}, IM::Number::Parts(height / 1000, height % 1000), {}});
        camera.Positioning(true);
        // The camera stands 7.5 from the point it looks at, pitched down by 32.5 degrees. Without
        // lift, that gives y = 1 + 4.03 = 5.03 and z = 3.5 - 6.33 = -2.83. Its x is 7.5 although
        // the target is at 8.4, because the sideways movement is limited.
        const Vector3 expected = {7.5f, 1 + lift + 7.5f * std::sin(32.5f * kDegToRad),
                                  3.5f - 7.5f * std::cos(32.5f * kDegToRad)};
        EXPECT_LT(Distance(camera.transform().position(), expected), 0.02f) << height;
        EXPECT_NEAR(camera.transform().eulerAngles().x, 32.5f, 0.01f);
    }
    // The camera stays in the client's world, so it must let go of the match before both are torn
    // down.
    camera.m_curMatch = nullptr;
}

TEST(Zoom, MovesToTargetStaysAndEndsWithDefaultSettings) {
    TestClient client;
    auto& zoom = SceneObject::Create("Camera").AddComponent<UCamZoomMgr>();
    // The default zoom ends 3 away from the target at an angle of 30 degrees, hence y = 3 * sin 30
    // = 1.5. The camera starts 6 to the right of that point.
    const Vector3 end = {0, 1.5f, -3 * std::cos(30 * kDegToRad)};
    zoom.transform().set_position(end + Vector3::right * 6);
    const auto run = [&](int hundredths) {
        for (int i = 0; i < hundredths; ++i) zoom.Advance(0.01f);
    };
    zoom.SetZoom({}, ZoomType::eGoal);
    // After about one second, half of the way is done. At 3.41 seconds the camera has arrived and
    // the zoom still holds, and by 3.61 seconds it is over.
    run(101);
    EXPECT_NEAR(zoom.transform().position().x, 3, 0.05f);
    run(240);
    EXPECT_LT(Distance(zoom.transform().position(), end), 1e-4f);
    EXPECT_LT(Angle(zoom.transform().forward(), -end), 0.1f);
    EXPECT_TRUE(zoom.m_bZoomState());
    run(20);
    EXPECT_FALSE(zoom.m_bZoomState());
}

struct SeenMatch : testing::Test {
    SeenMatch() { RunUntilPlaying(client); }

    // Returns a letter for each player, the home team first: 'p' for posing, 'h' for hidden, '.' for neither.
    std::string PlayerLetters() const {
        std::string cast;
        for (const Team* team : {match.m_homeTeam.get(), match.m_awayTeam.get()}) {
            for (const Player* player : *team) {
                // Posing is tested first, so 'h' and '.' are only given to players without a pose.
                const PlayerView& one = *view.GetPlayerView(player->index);
                cast += one.isPosing() ? 'p' : one.sceneObject()->activeSelf() ? '.' : 'h';
            }
        }
        return cast;
    }

    // The order of these members matters: the match needs the client, and the current view is
    // fetched once the match has started. The constructor's body runs after all three.
    TestClient client;
    GameMatch& match = StartOfflineMatch(client, {.change = GiveGoalShows});
    MatchView& view = *MatchView::Current();
};

TEST_F(SeenMatch, SlowMotionUsesRealTimeAndEndsGradually) {
    AddTemplate("Test/hit", R"(<object name="hit"><UCamSlowMotion fDurationSec="1" fSlowRate="0.2"
        bSmoothFade="true"/></object>)");
    Instantiate("Test/hit");
    client.Run(0.1);
    // The rate climbs by 0.16 every 0.2 seconds, so the way from 0.2 to 1 takes the full second of
    // fDurationSec. If the effect counted slowed time, it would last longer than that.
    for (const double rate : {0.2, 0.36, 0.52, 0.68, 0.84, 1.0}) {
        EXPECT_NEAR(World::Instance().timeScale, rate, 0.03);
        client.Run(0.2);
    }
}

TEST_F(SeenMatch, SkillCameraRestoresCameraAndTimeScaleEachTime) {
    AddTemplate("Prefab/Camera/close", R"(<object name="close"><UCamCtrl_SkillAction/></object>)");
    for (int time = 0; time < 2; ++time) {
        UCamCtrl_SkillAction::Play(*view.mainRole(), "close", *view.m_cam);
        UCamCtrl_SkillAction& close = *World::Instance().FindComponent<UCamCtrl_SkillAction>();
        close.PlaySpeed(0.5f);
        EXPECT_FALSE(view.m_cam->isOn());
        EXPECT_EQ(Client::Current()->timeScale, 0.5f);
        // Each round ends the skill camera in another way, first by a rebound and then by a block.
        // Both must restore the camera and the speed at once, without a frame in between.
        if (time == 0) {
            match.mCurScene->mBall()->onRebound(match.mCurScene->mBall());
        } else {
            view.mainRole()->eventHandler->NotifyAllListeners(AnimEvent::eBlock);
        }
        EXPECT_TRUE(view.m_cam->isOn());
        EXPECT_EQ(Client::Current()->timeScale, 1);
    }
}

TEST_F(SeenMatch, LastFrameOfShowFillsScreenThenFliesAwayRandomly) {
    GreyBackend screen;
    World& world = World::Instance();

    std::set<int> ways;
    // Repeats until all three directions have occurred. The limit of 60 keeps the test from
    // running forever if one never does.
    for (int time = 0; ways.size() < 3; ++time) {
        ASSERT_LT(time, 60);
        world.drawBackend = &screen;
        view.ShowScreenShotAmination(view.m_cam->camera());
        // The backend is a local object, so the world must not keep its address. It is only needed
        // while the picture is taken.
        world.drawBackend = nullptr;
        const Ref<SceneObject> node = world.Find("screenNode");
        ASSERT_TRUE(node);
        EXPECT_NEAR(node->GetComponent<Widget>()->width(), 1920, 2);

        client.Run(0.6);
        const float x = node->transform.localPosition().x;
        // Gives 1 for right, -1 for left and 0 for a picture that stays near the middle.
        ways.insert((x > 1) - (x < -1));
        EXPECT_LT(node->transform.localScale().x, 0.5f);
        client.RunUntil([&] { return !node; }, 1);
    }
    EXPECT_EQ(ways, (std::set{-1, 0, 1}));
}

TEST_F(SeenMatch, LastFrameOfPhaseShowsPlayersInTheirOldPositions) {
    const auto places = [&] {
        std::vector<Vector3> all;
        for (const Player* player : *match.playerMgr)
            all.push_back(view.GetPlayerView(player->index)->transform()->position());
        return all;
    };
    struct Eye : GreyBackend {
        Picture Read(const Texture* target) override {
            // Notes the players' positions at the moment when the screen is read, which are the
            // ones that the picture shows.
            seen = look();
            return GreyBackend::Read(target);
        }
        std::function<std::vector<Vector3>()> look;
        std::vector<Vector3> seen;
    } eye;
    eye.look = places;
    for (const MatchStateType phase : {MatchStateType::eGoal, MatchStateType::eFoul}) {
        match.m_stateMachine->SetState(phase);
        World::Instance().drawBackend = &eye;
        std::vector<Vector3> last;
        const auto isOver = [&] {
            // Overwritten at each check while the phase lasts, so it ends up with the positions of
            // the phase's last frame.
            if (match.curState() == phase) last = places();
            return match.curState() == MatchStateType::eBegin;
        };
        client.RunUntil(isOver, 10, "the next attack");
        World::Instance().drawBackend = nullptr;
        EXPECT_EQ(eye.seen, last) << EnumName(phase);
        // The players have been moved for the next attack by now. A picture taken this late would
        // show them in their new places.
        EXPECT_NE(places(), last);
        RunUntilPlaying(client);
    }
}

TEST_F(SeenMatch, APoseMayHaveABallOfItsOwn) {
    PlayerView& player = *view.GetPlayerView(0);
    UResultPose& pose = SceneObject::Create("pose").AddComponent<UResultPose>();
    pose.withBall = true;
    pose.pose = "Winpos1";
    const size_t before = player.model->ball()->childCount();
    // Playing the same pose again without stopping it must not add a second ball.
    for (int time = 0; time < 2; ++time) player.PlayPose(pose);
    EXPECT_EQ(player.model->ball()->childCount(), before + 1);
    player.StopPose();
    EXPECT_EQ(player.model->ball()->childCount(), before);
}

TEST_F(SeenMatch, TracksPlayInSequenceAndEmptyShowEndsAtOnce) {
    TrackPlayer tracks(view);
    tracks.Play();
    // Without a loaded track there is nothing to wait for, so the show is over before any update.
    EXPECT_FALSE(tracks.m_play());

    tracks.LoadTrack(Instantiate("Prefab/Camera/OverTime"));
    // Play() runs both tracks, and each long update ends only one of them. Play(0) runs just the
    // first, so a single update is enough.
    for (const bool isAll : {true, false}) {
        isAll ? tracks.Play() : tracks.Play(0);
        tracks.Update(60);
        EXPECT_EQ(tracks.m_play(), isAll);
        tracks.Update(60);
        EXPECT_FALSE(tracks.m_play());
    }
}

TEST_F(SeenMatch, GoalShowHidesUninvolvedPlayersAndSkipsMissingPoses) {
    const std::vector<Player*>& home = match.m_homeTeam->members();
    const std::vector<Player*>& away = match.m_awayTeam->members();
    // The last case, withRival, thus also covers a scorer who has no defense target.
    home[0]->m_defenseTarget = nullptr;
    // The letters list three home players, then three away players. In "p..hhh", the team mates
    // take part and stay visible, but "sky" has no poses for them. With "crowd" they pose too,
    // which gives "ppphhh".
    const std::tuple<const char*, GoalTrackType, const char*> cases[] = {
        {"sky", GoalTrackType::single, "phhhhh"},
        {"crowd", GoalTrackType::withTeamMate, "ppphhh"},
        {"sky", GoalTrackType::withTeamMate, "p..hhh"},
        {"crowd", GoalTrackType::withRival, "ppp..."},
    };
    for (const auto& [name, type, cast] : cases) {
        TrackPlayer2 show(view);
        show.LoadTrack(Instantiate(std::string("Prefab/Camera/") + name));
        show.PlayGoalShow(view.GetPlayerView(home[0]->index), type, {home[1], home[2]}, {away[1], away[2]});
        EXPECT_EQ(PlayerLetters(), cast) << name;

        // Stop is called from inside Update here, so the show must allow being stopped by its own
        // callback.
        show.onFinish = [&show] { show.Stop(); };
        show.Update(60);
        // Brings back the players whom the show has hidden. The dots below also prove that no pose
        // outlives the show.
        view.ShowPlayers(true);
        EXPECT_EQ(PlayerLetters(), "......");
    }
}

}  // namespace
}  // namespace hc
