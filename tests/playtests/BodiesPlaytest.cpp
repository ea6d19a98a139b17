// Measures how players' limbs move from one frame to the next.
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

#include "client/session/match/GameMsgSender.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneView.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "headless/Stick.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/MatchUtils.h"
#include "stage/objects/SceneObject.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

constexpr std::array kLimbs = {"R Hand", "L Hand", "R Foot", "L Foot", "R Toe0", "L Toe0"};
constexpr size_t kFirstToes = 4;

float Middle(std::vector<float> values) {
    std::ranges::nth_element(values, values.begin() + values.size() / 2);
    return values[values.size() / 2];
}

// Watches one player's limbs, and counts their leaps. A limb leaps only if it moves far both on the court and relative
// to his body. So a turn of his body doesn't count. Also measures how far his feet slide while he runs.
class Body {
public:
    explicit Body(const PlayerView& view) : m_view(view) {
        for (size_t i = 0; i < kLimbs.size(); ++i) m_limbs[i].bone = view.model->GetBone(kLimbs[i]);
    }

    void Look() {
        for (size_t i = 0; i < kLimbs.size(); ++i) {
            Limb& limb = m_limbs[i];
            const Vector3 place = limb.bone->transform.position(), held = m_view.transform()->ToLocal(place);
            const float way = GameUtils::HorizonalDistance(limb.place, place);
            const float step = std::min(Distance(std::exchange(limb.place, place), place),
                                        Distance(std::exchange(limb.held, held), held));
            // A leap: the limb moved at least 0.3 m further than in the frames before and after.
            leaps += limb.step - std::max(limb.stepBefore, step) > 0.3f;
            limb.stepBefore = std::exchange(limb.step, step);
            if (i < kFirstToes) continue;
            steps += way;
            NoteSlide(limb, way);
        }
        const float lower = std::min(m_limbs[kFirstToes].place.y, m_limbs[kFirstToes + 1].place.y);
        const PlayerStateMachine& states = *m_view.player()->m_StateMachine;
        framesAfloat += states.IsIn(PlayerStateType::eRun) && lower > 0.2f;
        if (states.IsIn(PlayerStateType::ePickup)) highestStoop = std::max(highestStoop, lower);
    }
    bool isOnHisFeet() const {
        const PlayerStateMachine& states = *m_view.player()->m_StateMachine;
        return states.IsIn(PlayerStateType::eRun) || states.IsIn(PlayerStateType::eStand);
    }
    // Call this after a break in play: the player may have been placed elsewhere, which doesn't count as a leap.
    void Forget() {
        for (Limb& limb : m_limbs) limb.stepBefore = limb.step = 100;
    }

    float steps = 0;  // horizontal distance that both feet together have moved, in metres
    int leaps = 0;
    int framesAfloat = 0;    // frames in which he runs with both feet higher than in a stride
    float highestStoop = 0;  // greatest height of his lower foot while he stoops for a ball, in metres
    std::vector<float> runSlides;

private:
    struct Limb {
        const SceneObject* bone = nullptr;
        Vector3 place{}, held{};
        float step = 100, stepBefore = 100;
        float slide = 0;
        int framesDown = 0;
    };

    void NoteSlide(Limb& toes, float step) {
        const Player& player = *m_view.player();
        if (player.m_bOnGround && toes.place.y < 0.03f) {
            if (toes.framesDown++ > 0) toes.slide += step;
            return;
        }
        if (toes.framesDown > 3 && player.m_StateMachine->IsIn(PlayerStateType::eRun)) runSlides.push_back(toes.slide);
        toes.framesDown = 0;
        toes.slide = 0;
    }

    const PlayerView& m_view;
    std::array<Limb, kLimbs.size()> m_limbs;
};

// Returns by how many degrees a player looks past the ball; nullopt if he couldn't turn his neck that far.
std::optional<float> LooksPast(const PlayerView& view, const Vector3& ball) {
    const Transform& head = view.model->head()->transform;
    const Vector3 way = ball - head.position();
    if (Angle(view.transform()->forward(), way) > 50) return {};
    return Angle(head.forward(), way);
}

TEST(bodies, LimbsDontJumpFeetDontSlideAndHeadsFollowTheShot) {
    TestClient client({.framesPerSecond = 60});
    // With this seed a diver loses the ball, and another player picks it up immediately.
    GameMatch& match = StartOfflineMatch(client, {.seconds = 90, .seed = 810'003});
    RunUntilPlaying(client);
    const MatchView& view = *MatchView::Current();
    std::vector<Body> bodies;
    for (const Player* player : *match.playerMgr) bodies.emplace_back(*view.GetPlayerView(player->index));

    int bounces = 0, framesSinceLow = 0, falseBounces = 0;
    const Subscription sounds = MatchSoundPlayer::Instance().onEvent.Add([&](int32_t event) {
        if (event != static_cast<int32_t>(MatchSoundEvent::BallOnGround)) return;
        ++bounces;
        falseBounces += framesSinceLow > 6;
    });
    int framesOfShot = 0;
    std::vector<float> looks;
    const auto look = [&] {
        LetComputerSteer(match);
        const bool isPlay = match.curState() == MatchStateType::ePlaying;
        for (Body& body : bodies) isPlay ? body.Look() : body.Forget();
        const BallView& ball = *view.sceneView()->GetBallViewOwner();
        const Vector3 place = ball.sceneObject()->transform.position();
        framesSinceLow = place.y < 0.35f || !isPlay ? 0 : framesSinceLow + 1;
        framesOfShot = ball.ball()->m_ballState() == BallState::eUseBall_Shoot ? framesOfShot + 1 : 0;
        for (const Player* player : *match.playerMgr) {
            const PlayerStateMachine& states = *player->m_StateMachine;
            if (framesOfShot < 30 || !(states.IsIn(PlayerStateType::eStand) || states.IsIn(PlayerStateType::eRun)))
                continue;
            if (const auto past = LooksPast(*view.GetPlayerView(player->index), place)) looks.push_back(*past);
        }
        return match.over;
    };
    client.RunUntil(look, 600, "the match's end");

    int leaps = 0, framesAfloat = 0;
    float highestStoop = 0;
    std::vector<float> slides;
    for (const Body& body : bodies) {
        leaps += body.leaps;
        framesAfloat += body.framesAfloat;
        highestStoop = std::max(highestStoop, body.highestStoop);
        slides.insert(slides.end(), body.runSlides.begin(), body.runSlides.end());
    }
    client.Note(
        Format("{0} leaps of limbs; {1} steps of runners, half of them sliding by less than {2:F3} m; {3} bounces, {4} "
               "of them unseen; heads "
               "{5:F0} degrees off a shot; {6} frames of runners in the air; {7:F2} m under a stoop",
               leaps, slides.size(), Middle(slides), bounces, falseBounces, Middle(looks), framesAfloat, highestStoop));
    EXPECT_LE(leaps, 3);
    EXPECT_LE(framesAfloat, 20);
    EXPECT_LT(highestStoop, 0.18f);
    EXPECT_LT(Middle(slides), 0.02f);
    EXPECT_GT(bounces, 5);
    EXPECT_LE(falseBounces, 1);
    EXPECT_LT(Middle(looks), 25);
}

// Steers the player under the basket, where his opponent wants to be, too.
void StandUnderBasket(const GameMatch& match, const Player& me) {
    const IM::Vector3& rim = match.mCurScene->mBasket->m_vShootTarget();
    const bool isThere = MatchUtils::HorizonalDistance(rim, me.position()) < IM::Number::Parts(0, 200);
    GameMsgSender::SendInput(isThere ? InputDirection::None : StickTowards(me, rim), Command::None);
}

TEST(bodies, PlayerWhosePositionIsTakenDoesntRunOnTheSpot) {
    TestClient client;
    GameMatch& match = StartOfflineMatch(client, {.type = msg::MatchType::MT_REBOUND_STORM});
    RunUntilPlaying(client);
    const MatchView& view = *MatchView::Current();
    const Player& me = *view.mainRole();
    const auto isOther = [&](const Player* player) { return player != &me; };
    const PlayerView& opponent = *view.GetPlayerView((*std::ranges::find_if(*match.playerMgr, isOther))->index);
    Body body(opponent);
    // An opponent whose position is taken may run on the spot for a moment. This many half seconds in a row are too
    // long.
    constexpr int kLong = 3;
    int spells = 0, inARow = 0, tooLong = 0;
    for (; match.curState() != MatchStateType::eOver; ++spells) {
        const Vector3 place = opponent.transform()->position();
        body.steps = 0;
        for (int frame = 0; frame < 15; ++frame) {
            StandUnderBasket(match, me);
            client.Frame();
            body.Look();
        }
        const bool isOnTheSpot = body.steps > 0.8f && Distance(place, opponent.transform()->position()) < 0.12f;
        inARow = isOnTheSpot ? inARow + 1 : 0;
        tooLong += inARow >= kLong;
    }
    client.Note(Format("of {0} half seconds he runs on the spot for too long in {1}", spells, tooLong));
    EXPECT_GT(spells, 60);
    EXPECT_LT(tooLong, 3);
}

// When the ball goes in, the player still holds the button with which he chases it. He must stop running all the same.
TEST(bodies, PlayerChasingBallStopsRunningAfterGoal) {
    constexpr int kBaskets = 4;
    TestClient client;
    GameMatch& match = StartOfflineMatch(client, {.seconds = 600});
    const Player* chaser = nullptr;
    const auto isChasing = [&] {
        if (match.curState() != MatchStateType::ePlaying) return match.curState() == MatchStateType::eGoal && chaser;
        const bool isFree = !match.mCurScene->mBall()->m_owner();
        GameMsgSender::SendInput(InputDirection::None, isFree ? Command::TraceBall : Command::None);
        const Player& me = *MatchView::Current()->mainRole();
        chaser = isFree && me.m_StateMachine->IsIn(PlayerStateType::eRun) ? &me : nullptr;
        return false;
    };
    float steps = 0;
    for (int basket = 0; basket < kBaskets; ++basket) {
        client.RunUntil(isChasing, 400, "a basket");
        client.Run(0.15);
        Body body(*MatchView::Current()->GetPlayerView(std::exchange(chaser, nullptr)->index));
        body.Look();
        body.steps = 0;
        for (int frame = 0; frame < 15; ++frame) {
            client.Frame();
            body.Look();
        }
        steps += body.steps;
    }
    client.Note(Format("his feet go {0:F2} m after a basket", steps / kBaskets));
    EXPECT_LT(steps / kBaskets, 0.5f);
}

TEST(bodies, AllPlayersStopRunningAfterWhistle) {
    TestClient client;
    GameMatch& match = StartOfflineMatch(client);
    // The player does nothing with the ball, so the shot clock runs out.
    client.RunUntil([&] { return match.curState() == MatchStateType::eFoul; }, 120, "the whistle");
    client.Run(0.5);
    std::vector<Body> bodies;
    for (const Player* player : *match.playerMgr) {
        bodies.emplace_back(*MatchView::Current()->GetPlayerView(player->index)).Look();
        bodies.back().steps = 0;
    }
    for (int frame = 0; frame < 30; ++frame) {
        client.Frame();
        for (Body& body : bodies) {
            body.Look();
            if (!body.isOnHisFeet()) body.steps = 0;  // steps during a fall don't count
        }
    }
    EXPECT_EQ(match.curState(), MatchStateType::eFoul);
    // `steps` is in metres, for both feet together. A player who has stopped may take a step or two to bring his feet
    // together. If he ran on, `steps` would be seven or more.
    for (const Body& body : bodies) EXPECT_LT(body.steps, 1.5f);
}

}  // namespace
}  // namespace hc
