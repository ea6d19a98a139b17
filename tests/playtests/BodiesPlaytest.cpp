// How players move from one picture to the next, measured on their bones.
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <optional>
#include <vector>

#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/views/MatchView.h"
#include "client/views/ViewSpace.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneView.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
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

// One player's limbs: how they leap, against both his body and the court, which may turn under him; and how far his feet
// slide while they are down.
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
            // More than in the frames before and after.
            leaps += limb.step - std::max(limb.stepBefore, step) > 0.3f;
            limb.stepBefore = std::exchange(limb.step, step);
            if (i >= kFirstToes) NoteSlide(limb, way);
        }
        const float lower = std::min(m_limbs[kFirstToes].place.y, m_limbs[kFirstToes + 1].place.y);
        framesAfloat += m_view.player()->m_StateMachine->IsIn(PlayerStateType::eRun) && lower > 0.2f;
    }
    // What was seen last is no measure of what comes now.
    void Forget() {
        for (Limb& limb : m_limbs) limb.stepBefore = limb.step = 100;
    }

    int leaps = 0;
    int framesAfloat = 0;  // he runs with both feet higher than a stride takes them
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

// How far he looks past the ball, in degrees; none while it is no neck's turn away.
std::optional<float> LooksPast(const PlayerView& view, const Vector3& ball) {
    const Transform& head = view.model->head()->transform;
    const Vector3 way = ball - head.position();
    if (Angle(view.transform()->forward(), way) > 50) return {};
    return Angle(head.forward(), way);
}

TEST(bodies, LimbsNeverLeapFeetStandAndHeadsFollowTheShot) {
    TestClient client({.framesPerSecond = 60});
    GameMatch& match = StartOfflineMatch(client, {.seconds = 90});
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
    std::vector<float> slides;
    for (const Body& body : bodies) {
        leaps += body.leaps;
        framesAfloat += body.framesAfloat;
        slides.insert(slides.end(), body.runSlides.begin(), body.runSlides.end());
    }
    client.Note(
        Format("{0} leaps of limbs; {1} steps, sliding by {2:F3} m; {3} bounces, {4} of them unseen; heads "
               "{5:F0} degrees off a shot; {6} frames of runners in the air",
               leaps, slides.size(), Middle(slides), bounces, falseBounces, Middle(looks), framesAfloat));
    EXPECT_LE(leaps, 5);
    EXPECT_LE(framesAfloat, 20);
    EXPECT_LT(Middle(slides), 0.02f);
    EXPECT_GT(bounces, 5);
    EXPECT_LE(falseBounces, 1);
    EXPECT_LT(Middle(looks), 25);
}

}  // namespace
}  // namespace hc
