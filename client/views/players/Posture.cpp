#include "client/views/players/Posture.h"

#include <algorithm>

#include "client/views/MatchView.h"
#include "client/views/court/BallView.h"
#include "client/views/court/SceneView.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

constexpr float kFloor = 0.03f;       // toes below are down
constexpr float kStretched = 0.985f;  // of a leg's length; only clips may show it longer

Vector3 OverFloor(const Vector3& way) {
    return {way.x, 0, way.z};
}

// As near to that direction as a neck comes, both as the chest faces.
Vector3 WithinReach(const Vector3& way) {
    constexpr float kAside = 0.9f, kUp = 0.7f, kDown = -0.5f;  // sines
    Vector2 off = {way.x, way.y};
    if (way.z < 0 || Length(off) > kAside) off = Normalized(off) * kAside;
    off.y = std::clamp(off.y, kDown, kUp);
    return {off.x, off.y, std::sqrt(1 - Dot(off, off))};
}

}  // namespace

Posture::Posture(const PlayerView& view) : m_view(view) {
    if (!view.sceneObject()) return;
    const PlayerModel& model = *view.model;
    for (size_t i = 0; i < m_legs.size(); ++i) {
        const std::string side = i == 0 ? "R " : "L ";
        m_legs[i] = {model.GetBone(side + "Thigh"), model.GetBone(side + "Calf"), model.GetBone(side + "Foot"),
                     model.GetBone(side + "Toe0")};
    }
    m_chest = model.GetBone("Spine2");
    m_head = model.head();
}

void Posture::Correct(float deltaTime) {
    for (size_t i = 0; i < m_legs.size(); ++i) {
        if (m_legs[i].toes) Place(m_legs[i], m_legs[1 - i], deltaTime);
    }
    if (m_chest && m_head) TurnHead(deltaTime);
}

void Posture::LetGo() {
    for (Leg& leg : m_legs) {
        leg.isDown = leg.isStepping = false;
        leg.left = 0;
    }
    m_attention = m_attentionSpeed = 0;
}

// ---- legs

void Posture::Place(Leg& leg, const Leg& other, float deltaTime) {
    constexpr float kSwing = 0.12f, kStep = 0.18f, kStepHeight = 0.07f;  // seconds, metres
    constexpr float kElsewhere = 0.8f;                                   // he has been placed
    const Vector3 toes = leg.toes->transform.position();
    const bool isDown = m_view.player()->m_bOnGround && toes.y < kFloor;

    if (leg.isDown && (!isDown || MustStep(leg, other, toes))) {
        leg.shift = OverFloor(leg.place - toes);
        leg.isDown = false;
        leg.isStepping = isDown;
        leg.left = Length(leg.shift) < kElsewhere ? 1 : 0;
    }
    if (!leg.isDown) {
        leg.left = std::max(0.0f, leg.left - deltaTime / (leg.isStepping ? kStep : kSwing));
        leg.isStepping &= leg.left > 0;
        leg.isDown = isDown && !leg.isStepping;
        leg.place = toes + leg.shift * leg.left;
    }
    Vector3 shift = OverFloor(leg.place - toes);
    if (leg.isStepping) shift.y = kStepHeight * 4 * leg.left * (1 - leg.left);
    if (shift != Vector3::zero) Reach(leg, shift);
}

// He stands on one leg at a time, if he can.
bool Posture::MustStep(const Leg& leg, const Leg& other, const Vector3& toes) const {
    constexpr float kEasy = 0.12f, kFar = 0.3f;  // metres
    const Vector3 shift = OverFloor(leg.place - toes);
    const Vector3 hip = leg.thigh->transform.position(), knee = leg.calf->transform.position();
    const Vector3 ankle = leg.foot->transform.position();
    const float longest = (Distance(hip, knee) + Distance(knee, ankle)) * kStretched;
    const float reach = Distance(hip, ankle + shift);
    return Length(shift) > (other.isStepping ? kFar : kEasy) || (reach > longest && reach > Distance(hip, ankle));
}

// Moves the foot, as it is turned. The knee goes on pointing where it does; that of a leg that is all but straight, where
// the foot points.
void Posture::Reach(const Leg& leg, const Vector3& shift) {
    constexpr float kStraight = 0.16f;  // metres from the knee to the line from hip to ankle
    Transform &thigh = leg.thigh->transform, &calf = leg.calf->transform, &foot = leg.foot->transform;
    const Vector3 hip = thigh.position(), knee = calf.position(), ankle = foot.position();
    const float upper = Distance(hip, knee), lower = Distance(knee, ankle);
    const Vector3 way = ankle + shift - hip;
    const float longest = std::max((upper + lower) * kStretched, Distance(hip, ankle));
    const float distance = std::clamp(Length(way), std::abs(upper - lower) + 0.05f, longest);
    const Vector3 direction = Normalized(way);
    const float along = (upper * upper - lower * lower + distance * distance) / (2 * distance);
    const float beside = std::sqrt(std::max(0.0f, upper * upper - along * along));
    const auto besideWay = [&](const Vector3& v) { return v - direction * Dot(v, direction); };
    Vector3 bent = besideWay(knee - hip);
    const Vector3 ahead = Normalized(leg.toes->transform.position() - ankle);
    bent += besideWay(ahead) * std::max(0.0f, kStraight - Length(bent));
    const Vector3 newKnee = hip + direction * along + Normalized(bent) * beside;

    const Quaternion above = thigh.object().parent()->transform.rotation();
    const Quaternion oldThigh = above * thigh.localRotation(), oldCalf = oldThigh * calf.localRotation();
    const Quaternion footTurn = oldCalf * foot.localRotation();
    const Quaternion newThigh = Quaternion::FromToRotation(knee - hip, newKnee - hip) * oldThigh;
    const Quaternion newCalf = Quaternion::FromToRotation(ankle - knee, hip + direction * distance - newKnee) * oldCalf;
    thigh.set_localRotation((above.Inverse() * newThigh).Normalized());
    calf.set_localRotation((newThigh.Inverse() * newCalf).Normalized());
    foot.set_localRotation((newCalf.Inverse() * footTurn).Normalized());
}

// ---- head

std::optional<Vector3> Posture::WatchedBall() const {
    const Player& player = *m_view.player();
    switch (player.m_StateMachine->curStateType()) {
        case PlayerStateType::eStand:
        case PlayerStateType::eRun:
        case PlayerStateType::eRush:
        case PlayerStateType::eDefense:
        case PlayerStateType::eBoxout:
            break;
        default:
            return {};
    }
    const UBasketball* const ball = player.match->mCurScene->mBall();
    if (!ball) return {};
    const BallState state = ball->m_ballState();
    const bool isUp = state == BallState::eUseBall_Shoot || state == BallState::eOnBasket;
    if (!isUp && state != BallState::eRebound && state != BallState::eLoseBall) return {};
    const SceneView* const scene = m_view.matchView()->sceneView();
    const BallView* const seen = scene ? scene->GetBallView(ball->m_id) : nullptr;
    if (!seen || !seen->sceneObject()) return {};
    return seen->sceneObject()->transform.position();
}

void Posture::TurnHead(float deltaTime) {
    constexpr float kBehind = -0.75f;                      // there he doesn't look
    constexpr float kToNotice = 0.15f, kToFollow = 0.08f;  // seconds
    constexpr float kNoticed = 0.01f;
    const std::optional<Vector3> ball = WatchedBall();
    if (!ball && m_attention < kNoticed) return;
    Transform& head = m_head->transform;
    const Quaternion chest = m_chest->transform.rotation();
    bool isWatching = false;
    if (ball) {
        const Vector3 toBall = Normalized(chest.Inverse() * (*ball - head.position())), way = WithinReach(toBall);
        isWatching = toBall.z > kBehind;
        if (m_attention < kNoticed) {
            m_gaze = way;
            m_gazeSpeed = {};
        } else if (isWatching) {
            m_gaze = Normalized(SmoothDamp(m_gaze, way, m_gazeSpeed, kToFollow, deltaTime));
        }
    }
    m_attention = SmoothDamp(m_attention, isWatching ? 1 : 0, m_attentionSpeed, kToNotice, deltaTime);
    head.set_rotation(Slerp(head.rotation(), Quaternion::LookRotation(chest * m_gaze), m_attention));
}

}  // namespace hc
