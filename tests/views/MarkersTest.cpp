// Tests the markers that belong to a player: when they appear, and that they disappear with him.
#include <gtest/gtest.h>

#include "client/views/MatchView.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/modes/GameMatch_BlockStorm.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/Stamina.h"
#include "stage/objects/World.h"
#include "stage/render/MeshRenderer.h"
#include "tests/rig/GreyBackend.h"
#include "tests/rig/Matches.h"
#include "tests/rig/ScriptedPerson.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// The order of the members matters. The person needs a client that already exists, and the screen
// is destroyed after the client, so the world's pointer to it stays valid while the client shuts
// down.
struct Markers : testing::Test {
    GreyBackend screen;
    TestClient client;
    ScriptedPerson person{client};
};

// The smallest and the tallest player take part. The scorer's close-up hides the others, who are out of breath then.
TEST_F(Markers, CrownStaysOnHeadAndDisappearsWithPlayer) {
    const GameMatch& match = StartOfflineMatch(client, {.roles = {1002, 1005, 1012}});
    World::Instance().drawBackend = &screen;
    RunUntilPlaying(client);
    std::vector<const PlayerView*> views;
    for (const Player* player : *match.playerMgr) {
        PlayerView& view = *MatchView::Current()->GetPlayerView(player->index);
        view.SetCrownState(true);
        views.push_back(&view);
    }
    client.Frame();
    float farthest = 0, highest = 0;
    int hidden = 0;
    bool isAlone = false, isSweatAlone = false;
    const auto haveGivenWay = [&] {
        for (const PlayerView* view : views) {
            // SetCrownState has just added the crown, so it is the last child of the model's root.
            // If something else were appended later, this line would pick the wrong object.
            const SceneObject& crown = *view->model->root()->children().back();
            const Vector3 head = view->model->GetBone("HeadNub")->transform.position();
            // A value of 1 means that the player is entirely hidden. His stamina is emptied only
            // after the check for sweat, so it is the following calls that would catch drops
            // flying without him.
            if (view->model->faded() == 1) {
                ++hidden;
                isAlone |= crown.activeInHierarchy();
                isSweatAlone |= client.IsShown("Tired(Clone)");
                view->player()->m_stamina->m_curStamina = IM::Number::zero;
            } else {
                // The search includes inactive objects, because a crown that is switched off must
                // still be found.
                const Vector3 band = crown.GetComponentBelow<MeshRenderer>(Inactive::Include)->transform().position();
                farthest = std::max(farthest, Distance(band, head));
                highest = std::max(highest, head.y);
            }
        }
        // The count adds up players over successive calls: with five hidden players, it reaches 35
        // at the seventh call. One call wouldn't do, as the sweat needs time to appear.
        return hidden > 30;
    };
    person.PlayUntil(haveGivenWay, 300, "a close-up");
    EXPECT_FALSE(isAlone) << "A crown hangs in the air without its player.";
    EXPECT_FALSE(isSweatAlone) << "Drops of sweat fly without their player.";
    EXPECT_LT(farthest, 0.2f);
    // Guards the distance check above: a crown that lags behind its head would go unnoticed if
    // everybody stayed on the ground.
    EXPECT_GT(highest, 2.3f) << "Nobody has jumped.";
}

TEST_F(Markers, AttackerOfBlockStormTakesHisMarkersWithHim) {
    StartOfflineMatch(client, {.type = msg::MatchType::MT_BLOCK_STORM});
    RunUntilPlaying(client);
    const Player& attacker = *dynamic_cast<GameMatch_BlockStorm&>(*CurrentMatch()).npc();
    const PlayerModel& model = *MatchView::Current()->GetPlayerView(attacker.index)->model;
    const auto isMarked = [&] { return client.IsShown("circle_2(Clone)") && client.IsShown("aod(Clone)"); };
    client.RunUntil(isMarked, 30, "both markers");
    client.RunUntil([&] { return model.faded() == 1; }, 60, "the end of his attack");
    // Each marker is checked separately, since !isMarked() would already be true if just one of
    // them had gone.
    EXPECT_FALSE(client.IsShown("circle_2(Clone)"));
    EXPECT_FALSE(client.IsShown("aod(Clone)"));
}

TEST_F(Markers, BallHasNoOwnerAfterMatch) {
    const GameMatch& match = StartOfflineMatch(client, {.seconds = 5});
    World::Instance().drawBackend = &screen;
    const auto isMarked = [&] { return client.IsShown("RebPlacement(Clone)"); };
    RunUntilPlaying(client);
    client.RunUntil(isMarked, 10, "the holder's ring");
    RunUntilOver(client);
    // A player grabs the ball although the match is over. The ring is looked for at once and again
    // after a frame, because either the grab itself or the next update could bring it back.
    match.playerMgr->GetPlayerByIndex(1)->GrabBall(match.mCurScene->mBall(), false);
    EXPECT_FALSE(isMarked());
    client.Frame();
    EXPECT_FALSE(isMarked());
}

TEST_F(Markers, SpeechBubblesEndWhenOvertimeBegins) {
    constexpr const char* kBubble = "ButtonTalk3(Clone)(Clone)";
    GameMatch& match = StartOfflineMatch(client);
    RunUntilPlaying(client);
    MatchView& view = *MatchView::Current();
    const auto talk = [&] {
        for (const Player* player : *match.playerMgr) view.OnBroadcast(1, static_cast<uint32_t>(player->index));
        client.Run(0.2);
    };
    talk();
    EXPECT_TRUE(client.IsShown(kBubble));
    // The bubbles must vanish within 0.1 seconds. The second talk() then shows that they are
    // cleared once, and that later messages aren't suppressed.
    match.TryEnterOverTime();
    client.Run(0.1);
    EXPECT_FALSE(client.IsShown(kBubble));
    talk();
    EXPECT_TRUE(client.IsShown(kBubble)) << "Messages that are sent during the scene must appear.";
}

}  // namespace
}  // namespace hc
