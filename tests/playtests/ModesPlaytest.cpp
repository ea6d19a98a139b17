// Plays half a minute of each special mode with all its views. There may be no error, and afterwards every pooled
// object must be back in its pool.
#include <gtest/gtest.h>

#include <map>

#include "client/common/Texts.h"
#include "client/resources/pools/ObjectPoolManager.h"
#include "client/session/Client.h"
#include "client/session/match/GameMsgSender.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneView.h"
#include "client/views/modes/ConveyorBall.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/engine/modes/GameMatch_GrabPoint.h"
#include "matchcore/engine/modes/GameMatch_GrabZone.h"
#include "matchcore/players/Player.h"
#include "stage/objects/World.h"
#include "stage/render/MeshRenderer.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// Checks that nobody is seen to leap: a player who is placed elsewhere must fade out first.
class Steps {
public:
    // The place is compared with the one of the previous call. So this must run in each frame of
    // play, and its memory must be cleared wherever play pauses, since players may be placed anew
    // meanwhile.
    void Look(const GameMatch& match) {
        for (const Player* player : *match.playerMgr) {
            const SceneObject& body = *MatchView::Current()->GetPlayerView(player->index)->sceneObject();
            const Renderer& skin = *body.Find("Skin")->GetComponent<Renderer>();
            const Vector3 place = body.transform.position();
            // A skin that is more than half faded counts as unseen, even though its renderer is
            // still on.
            const bool isSeen = skin.isOn() && skin.material->value(Name("_Faded")).x < 0.5f;
            // For a player met for the first time, `m_before[player]` creates an entry whose flag
            // is false. His distance then counts as 0, so the first look can't fail.
            const auto [placeBefore, wasSeen] = std::exchange(m_before[player], {place, isSeen});
            // What counts is whether he was seen before the step. Someone who had faded out may be
            // seen again at a far place in the next frame.
            EXPECT_LT(wasSeen ? Distance(placeBefore, place) : 0, 1) << match.curTurnID;
        }
    }

private:
    std::map<const Player*, std::pair<Vector3, bool>> m_before;
};

// Plays half a minute of a mode, and calls `check` in each frame of play.
void Play(msg::MatchType type, const std::string& picture, const std::function<void(GameMatch&)>& check) {
    // 900 frames are half a minute at 30 a second, and the picture is taken after 240, which is 8
    // seconds.
    constexpr int kFrames = 900, kPhotographed = 240;
    TestClient client;
    AnnounceOfflineMatch(client, {.type = type});
    client.RunUntilShown(In("UIChallengeLoading_1"));
    client.Run(0.3);
    client.Picture("loading_" + picture);
    EXPECT_EQ(client.TextOf("NarrowBase/Tip"), CommonFunction::GetConstString("MATCH_RULE_" + EnumText(type)));
    GameMatch& match = RunUntilBegun(client);
    int frames = 0;
    Steps steps;
    const auto play = [&] {
        if (match.curState() == MatchStateType::eFreeThrowStart) {
            // Shoot must be pressed and released, so it changes with the turn: none in turns 0 to
            // 29, Shoot in 30 to 59, none again from 60.
            GameMsgSender::SendInput(InputDirection::None, match.curTurnID / 30 % 2 ? Command::Shoot : Command::None);
        }
        if (match.curState() != MatchStateType::ePlaying) {
            // Players may be placed anew between two phases of play, so the places seen so far are
            // dropped. These frames don't count towards the 900 either.
            steps = {};
            return match.over;
        }
        LetComputerSteer(match);
        check(match);
        steps.Look(match);
        if (++frames == kPhotographed) client.Picture("mode_" + picture);
        // The first failure ends the play. Otherwise the same fault could be reported again in
        // hundreds of frames.
        return frames == kFrames || testing::Test::HasFailure();
    };
    client.RunUntil(play, 300, "half a minute of play");
    // A match may be over before its 900th frame, but it must have lasted at least until the
    // picture.
    EXPECT_GE(frames, kPhotographed);

    // The match is dropped first, then the views get 3 seconds to give back what they took. Any
    // path that is still listed is an object that wasn't returned.
    Client::Current()->Reset();
    client.Run(3);
    EXPECT_EQ(ObjectPoolManager::Instance().TakenPaths(), std::vector<std::string>());
}

// The ball must have a view, because the result of GetBallView is used unchecked.
SceneObject& ObjectOf(const UBasketball& ball) {
    return *MatchView::Current()->sceneView()->GetBallView(ball.m_id)->sceneObject();
}

// A ball in a player's hands must be active together with its ancestors, and must hang on some
// parent object.
void ExpectHeldBallsShown(GameMatch& match) {
    for (const auto& ball : match.mCurScene->balls) {
        if (!ball->m_owner()) continue;
        EXPECT_TRUE(ObjectOf(*ball).activeInHierarchy() && ObjectOf(*ball).parent());
    }
}

// Expects one ball on the conveyor for each ball that waits out of sight.
void ExpectConveyor(GameMatch& match) {
    ExpectHeldBallsShown(match);
    const auto waiting = std::ranges::count_if(match.mCurScene->balls, [](const auto& ball) {
        // A ball without a view isn't counted, and this check must come before ObjectOf.
        // `activeSelf` asks for the ball's own switch, so a hidden ancestor doesn't make it a
        // waiting ball.
        return MatchView::Current()->sceneView()->GetBallView(ball->m_id) && !ObjectOf(*ball).activeSelf();
    });
    EXPECT_EQ(std::ssize(World::Instance().FindComponents<ConveyorBall>()), waiting);
}

TEST(modes, BlockStorm) {
    Play(msg::MatchType::MT_BLOCK_STORM, "blockStorm", ExpectConveyor);
}

TEST(modes, ReboundStorm) {
    Play(msg::MatchType::MT_REBOUND_STORM, "reboundStorm", ExpectConveyor);
}

// When the time is up, the last ball may still be in the air. The match then continues, but the button to leave it is
// hidden.
TEST(modes, ReboundStormHidesBackButtonWhenTimeIsUp) {
    TestClient client;
    const GameMatch& match = StartOfflineMatch(client, {.type = msg::MatchType::MT_REBOUND_STORM});
    const auto isInAir = [](const auto& ball) { return ball->m_ballState() == BallState::eUseBall_Shoot; };
    client.RunUntil([&] { return std::ranges::any_of(match.mCurScene->balls, isInAir); }, 30, "a shot");
    EXPECT_TRUE(client.IsShown("UIMatchReboundStorm(Clone)/ButtonBack"));
    // Ending the clock while the shot is in flight brings about the case at once. The flag is then
    // set by the match itself.
    match.m_gameTime->remainingTime = IM::Number::zero;
    client.RunUntil([&] { return match.m_gameTime->m_bTimeUp; }, 1, "the end of its time");
    EXPECT_EQ(match.curState(), MatchStateType::ePlaying);
    EXPECT_FALSE(client.IsShown("UIMatchReboundStorm(Clone)/ButtonBack"));
}

TEST(modes, MassBall) {
    Play(msg::MatchType::MT_MASSBALL, "massBall", ExpectHeldBallsShown);
}

TEST(modes, BullFight) {
    Play(msg::MatchType::MT_BULLFIGHT, "bullFight", ExpectHeldBallsShown);
}

TEST(modes, GrabPoint) {
    Play(msg::MatchType::MT_GRABPOINT, "grabPoint", [](GameMatch& match) {
        const auto& point = dynamic_cast<GameMatch_GrabPoint&>(match).curPoint;
        const SceneObject* const marker = World::Instance().Find("Point/Position(Clone)");
        // The marker must exist exactly while there is a point. ASSERT_EQ leaves just this lambda,
        // and Play then stops because of the failure.
        ASSERT_EQ(marker != nullptr, point.has_value());
        if (!marker) return;
        EXPECT_LT(Distance(marker->transform.position(), ToStage(point->position)), 0.02f);
    });
}

TEST(modes, GrabZone) {
    // If no zone were ever taken, the checks of colours below would be skipped and the test would
    // prove little. This flag rules that out.
    bool wasAnyOwned = false;
    Play(msg::MatchType::MT_GRABZONE, "grabZone", [&](GameMatch& match) {
        const auto& fight = dynamic_cast<GameMatch_GrabZone&>(match);
        // Zones count from 1, so entry 0 is passed over. The number is also the name of the child
        // object that shows the zone.
        for (size_t zone = 1; zone < fight.m_zoneOwnership.size(); ++zone) {
            const auto& paint = *World::Instance().Find(Format("Zone(Clone)/{0}", zone))->GetComponent<MeshRenderer>();
            const IM::Vector3& middle = fight.m_zonePosition[zone];
            // The centre of the bounds is in the mesh's own space, so it is brought into the world
            // before it is compared with the engine's position.
            EXPECT_LT(Distance(paint.transform().ToWorld(paint.mesh->bounds().centre), ToStage(middle)), 2) << zone;

            const int32_t owner = fight.m_zoneOwnership[zone];
            ASSERT_EQ(paint.enabled(), owner != 0);
            if (owner == 0) continue;
            wasAnyOwned = true;
            EXPECT_TRUE(paint.material->name.ends_with(owner == 1 ? "Self" : "Rival"));
        }
    });
    EXPECT_TRUE(wasAnyOwned);
}

}  // namespace
}  // namespace hc
