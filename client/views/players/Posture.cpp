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

constexpr float kFloor = 0.03f;       // metres; toes below this height are on the floor
constexpr float kStretched = 0.985f;  // longest reach, as a share of a limb's length; only clips may exceed it

Vector3 Horizontal(const Vector3& way) {
    return {way.x, 0, way.z};
}

// Returns the nearest direction to `way` that the neck allows. Both are relative to the chest.
Vector3 ClampToNeck(const Vector3& way) {
    constexpr float kAside = 0.9f, kUp = 0.7f, kDown = -0.5f;  // sines of the neck's largest angles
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
        m_legs[i] = {{model.GetBone(side + "Thigh"), model.GetBone(side + "Calf"), model.GetBone(side + "Foot")},
                     model.GetBone(side + "Toe0")};
        m_arms[i] = {model.GetBone(side + "UpperArm"), model.GetBone(side + "Forearm"), model.GetBone(side + "Hand")};
    }
    m_trunk = {model.pelvis(), model.GetBone("Spine"), model.GetBone("Spine1"), model.GetBone("Spine2")};
    m_chest = model.GetBone("Spine2");
    m_head = model.head();
    const auto isWhole = [](const Limb& limb) { return limb.upper && limb.lower && limb.end; };
    m_hasAllBones = std::ranges::all_of(m_arms, isWhole) && std::ranges::all_of(m_legs, isWhole) &&
                    std::ranges::all_of(m_legs, [](const Leg& leg) { return bool(leg.toes); }) &&
                    std::ranges::all_of(m_trunk, [](const auto& joint) { return bool(joint); });
}

void Posture::Correct(float deltaTime) {
    for (size_t i = 0; m_hasAllBones && i < m_legs.size(); ++i) Place(m_legs[i], m_legs[1 - i], deltaTime);
    if (m_chest && m_head) TurnHead(deltaTime);
}

void Posture::Reset() {
    for (Leg& leg : m_legs) {
        leg.isDown = leg.isStepping = false;
        leg.left = 0;
    }
    m_attention = m_attentionSpeed = 0;
}

// ---- legs

void Posture::Place(Leg& leg, const Leg& other, float deltaTime) {
    constexpr float kSwing = 0.12f, kStep = 0.18f, kStepHeight = 0.07f;  // times in seconds, height in metres
    constexpr float kElsewhere = 0.8f;                                   // metres; a larger shift is no longer smoothed
    const Vector3 toes = leg.toes->transform.position();
    const bool isDown = m_view.player()->m_bOnGround && toes.y < kFloor;

    if (leg.isDown && (!isDown || MustStep(leg, other, toes))) {
        leg.shift = Horizontal(leg.place - toes);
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
    Vector3 shift = Horizontal(leg.place - toes);
    if (leg.isStepping) shift.y = kStepHeight * 4 * leg.left * (1 - leg.left);
    if (shift != Vector3::zero) Reach(leg, shift);
}

// Returns whether the foot has to take a step. It waits longer while the other foot steps, so that the player stands on
// one foot if possible.
bool Posture::MustStep(const Leg& leg, const Leg& other, const Vector3& toes) const {
    constexpr float kEasy = 0.12f, kFar = 0.3f;  // largest shift in metres; kFar applies while the other foot steps
    const Vector3 shift = Horizontal(leg.place - toes);
    const Vector3 hip = leg.upper->transform.position(), knee = leg.lower->transform.position();
    const Vector3 ankle = leg.end->transform.position();
    const float longest = (Distance(hip, knee) + Distance(knee, ankle)) * kStretched;
    const float reach = Distance(hip, ankle + shift);
    return Length(shift) > (other.isStepping ? kFar : kEasy) || (reach > longest && reach > Distance(hip, ankle));
}

// Moves a foot. The knee of an almost straight leg bends in the direction of the toes.
void Posture::Reach(const Leg& leg, const Vector3& shift) {
    SolveLimb(leg, shift, Normalized(leg.toes->transform.position() - leg.end->transform.position()));
}

// Moves a limb's end by two-bone inverse kinematics, and keeps the end's rotation. The middle joint keeps the direction
// in which it points. If the limb is almost straight, the joint points towards `bendTo`.
void Posture::SolveLimb(const Limb& limb, const Vector3& shift, const Vector3& bendTo) {
    constexpr float kStraight = 0.16f;  // largest distance of a straight limb's joint from its axis, in metres
    Transform &upper = limb.upper->transform, &lower = limb.lower->transform, &end = limb.end->transform;
    const Vector3 top = upper.position(), joint = lower.position(), tip = end.position();
    const float first = Distance(top, joint), second = Distance(joint, tip);
    const Vector3 way = tip + shift - top;
    const float longest = std::max((first + second) * kStretched, Distance(top, tip));
    const float distance = std::clamp(Length(way), std::abs(first - second) + 0.05f, longest);
    const Vector3 direction = Normalized(way);
    const float along = (first * first - second * second + distance * distance) / (2 * distance);
    const float beside = std::sqrt(std::max(0.0f, first * first - along * along));
    const auto besideWay = [&](const Vector3& v) { return v - direction * Dot(v, direction); };
    Vector3 bent = besideWay(joint - top);
    bent += besideWay(bendTo) * std::max(0.0f, kStraight - Length(bent));
    const Vector3 newJoint = top + direction * along + Normalized(bent) * beside;

    const Quaternion above = upper.object().parent()->transform.rotation();
    const Quaternion oldUpper = above * upper.localRotation(), oldLower = oldUpper * lower.localRotation();
    const Quaternion endTurn = oldLower * end.localRotation();
    const Quaternion newUpper = Quaternion::FromToRotation(joint - top, newJoint - top) * oldUpper;
    const Quaternion newLower =
        Quaternion::FromToRotation(tip - joint, top + direction * distance - newJoint) * oldLower;
    upper.set_localRotation((above.Inverse() * newUpper).Normalized());
    lower.set_localRotation((newUpper.Inverse() * newLower).Normalized());
    end.set_localRotation((newLower.Inverse() * endTurn).Normalized());
}

// ---- hands

void Posture::ReachFor(const Vector3& ball, float share, bool isOneHanded) {
    if (!m_hasAllBones) return;
    constexpr std::array kSupple = {40.0f, 12.0f, 12.0f, 12.0f};  // largest rotation of each trunk joint, in degrees
    const Vector3 target = Lerp(Grip(isOneHanded), ball, share);
    std::array<Vector3, 2> ankles = {m_legs[0].end->transform.position(), m_legs[1].end->transform.position()};
    // Both feet of a runner may be in the air. As he bends down, the lower one comes to the floor.
    const float lift = std::min(m_legs[0].toes->transform.position().y, m_legs[1].toes->transform.position().y);
    for (Vector3& ankle : ankles) ankle.y -= std::max(0.0f, lift - kFloor) * share;
    MovePelvis(target - Grip(isOneHanded));
    for (size_t i = 0; i < m_trunk.size(); ++i) {
        Transform& joint = m_trunk[i]->transform;
        const Vector3 from = joint.position();
        const Quaternion turn = Quaternion::FromToRotation(Grip(isOneHanded) - from, target - from);
        joint.set_rotation(RotateTowards(Quaternion::identity, turn, kSupple[i]) * joint.rotation());
    }
    if (m_view.player()->m_bOnGround) {
        for (size_t i = 0; i < m_legs.size(); ++i) Reach(m_legs[i], ankles[i] - m_legs[i].end->transform.position());
    }
    const Vector3 left = target - Grip(isOneHanded);
    for (const Limb& arm : m_arms) {
        SolveLimb(arm, left, -arm.upper->transform.forward());
        if (isOneHanded) break;
    }
}

// Returns the position of a ball that lies in the player's hands.
Vector3 Posture::Grip(bool isOneHanded) const {
    // Metres from the wrist to the palm, and from the palm to the ball's centre.
    constexpr float kPalm = 0.09f, kBall = 0.12f;
    const auto palm = [](const Limb& arm) {
        const Transform& hand = arm.end->transform;
        return hand.position() - hand.up() * kPalm;
    };
    if (isOneHanded) return palm(m_arms[0]) - m_arms[0].end->transform.right() * kBall;
    return (palm(m_arms[0]) + palm(m_arms[1])) / 2;
}

// Moves the pelvis part of the way to the ball. On the ground it only moves down, for a low ball. In the air it moves
// in any direction.
void Posture::MovePelvis(const Vector3& way) {
    constexpr float kShare = 0.5f, kFarthest = 0.35f, kLowest = 0.4f;
    Transform& pelvis = m_trunk[0]->transform;
    Vector3 shift = MoveTowards({}, way * kShare, kFarthest);
    if (m_view.player()->m_bOnGround) {
        const float room = std::max(0.0f, pelvis.position().y - kLowest);
        shift = {0, std::clamp(way.y * kShare, -std::min(room, kFarthest), 0.0f), 0};
    }
    pelvis.set_position(pelvis.position() + shift);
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
    // The player doesn't watch a ball behind him. This is the cosine of the largest angle between the direction of his
    // chest and that of the ball.
    constexpr float kBehind = -0.75f;
    constexpr float kToNotice = 0.15f, kToFollow = 0.08f;  // seconds
    constexpr float kNoticed = 0.01f;
    const std::optional<Vector3> ball = WatchedBall();
    if (!ball && m_attention < kNoticed) return;
    Transform& head = m_head->transform;
    const Quaternion chest = m_chest->transform.rotation();
    bool isWatching = false;
    if (ball) {
        const Vector3 toBall = Normalized(chest.Inverse() * (*ball - head.position())), way = ClampToNeck(toBall);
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
