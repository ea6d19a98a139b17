#include "client/views/players/Footing.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "client/views/ViewSpace.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "stage/objects/Transform.h"

namespace hc {

namespace {

constexpr int kStuck = 7;  // simulation steps after which the displayed model of a blocked runner stands still

float HeadingOf(const Vector3& way) {
    return std::atan2(way.x, way.z) * kRadToDeg;
}

}  // namespace

void Footing::Follow(Transform& figure, const Vector3& way, float deltaTime) {
    constexpr float kPatience = 0.06f;  // seconds in which the displayed model should reach its target position
    if (!hasStopped()) {
        NoteStep();
        m_target = FindPlace(figure.position());
    }
    m_isStanding = (hasStopped() || isStuck()) && (m_isStanding || m_target == figure.position());
    const float speed = std::max(ToFloat(m_player.velocity), Distance(figure.position(), m_target) / kPatience);
    figure.set_position(MoveTowards(figure.position(), m_target, speed * deltaTime));
    Turn(figure, HeadingOf(hasStopped() ? figure.forward() : way), deltaTime);
}

// Rotates the displayed model. Its rotation speed is limited so that it can brake in time, and no rotation begins or
// ends with a jerk.
void Footing::Turn(Transform& figure, float heading, float deltaTime) {
    constexpr float kPush = 14000;  // acceleration, in degrees per second squared
    if (deltaTime <= 0) return;
    const float now = HeadingOf(figure.forward()), way = DeltaAngle(now, heading);
    const float fastest = kPush * (std::sqrt(deltaTime * deltaTime + 2 * std::abs(way) / kPush) - deltaTime);
    m_spin = MoveTowards(m_spin, std::copysign(fastest, way), kPush * deltaTime);
    figure.set_rotation(Quaternion::Euler(0, now + m_spin * deltaTime, 0));
}

void Footing::SnapToPlayer(Transform& figure) {
    m_turn = m_player.match->curTurnID;
    m_place = m_target = ToStage(m_player.position());
    m_step = {};
    m_turnsSinceReversal = kReversalTurns;
    m_turnsBlocked = 0;
    m_isStanding = false;
    m_spin = 0;
    figure.set_position(m_place);
    figure.set_rotation(ToStage(m_player.rotation()));
}

bool Footing::IsTooFarBehind(const Transform& figure) const {
    constexpr float kFar = 0.9f;  // metres
    return !hasStopped() && Distance(figure.position(), ToStage(m_player.position())) > kFar;
}

bool Footing::hasStopped() const {
    using enum PlayerStateType;
    const PlayerStateType state = m_player.m_StateMachine->curStateType();
    const MatchStateType phase = m_player.match->curState();
    // After a basket, the engine itself stops all runners except a player who chases the ball. If he is blocked, he
    // would be seen running on the spot, so his displayed model must stop.
    const bool isCalled = phase == MatchStateType::eFoul || (phase == MatchStateType::eGoal && m_turnsBlocked > 0);
    return isCalled && (state == eStand || state == eHold || state == eRun || state == eRush || state == eDefense);
}

// Returns whether the player moves without making progress: a defender who has just reversed his direction, or a runner
// who has been blocked for a while.
bool Footing::isStuck() const {
    const bool isGuarding = m_player.m_StateMachine->IsIn(PlayerStateType::eDefense);
    return isGuarding ? m_turnsSinceReversal < kReversalTurns : m_turnsBlocked >= kStuck;
}

void Footing::NoteStep() {
    if (std::exchange(m_turn, m_player.match->curTurnID) == m_player.match->curTurnID) return;
    const Vector3 place = ToStage(m_player.position());
    Vector3 step = place - std::exchange(m_place, place);
    step.y = 0;
    const bool hasTurnedBack = Dot(step, std::exchange(m_step, step)) < 0;
    m_turnsSinceReversal = hasTurnedBack ? 0 : std::min(m_turnsSinceReversal + 1, kReversalTurns);
    constexpr float kSlow = 0.08f;  // metres per simulation step; an unblocked runner covers over twice as much
    const PlayerStateType state = m_player.m_StateMachine->curStateType();
    const bool isRunning = state == PlayerStateType::eRun || state == PlayerStateType::eRush;
    m_turnsBlocked = isRunning && Length(step) < kSlow ? m_turnsBlocked + 1 : 0;
}

// Returns the position to which the displayed model should move. If the player turns back or is blocked, the model only
// has to stay near the midpoint between his last two positions.
Vector3 Footing::FindPlace(const Vector3& figure) const {
    constexpr float kLeash = 0.15f;  // metres
    const Vector3 place = ToStage(m_player.position()) + SeparationOffset();
    return m_turnsSinceReversal < kReversalTurns || isStuck() ? MoveTowards(place - m_step / 2, figure, kLeash) : place;
}

// Returns an offset that keeps the players' models apart. The engine lets players overlap, for example during a layup,
// a dunk or a rebound, when it disables their collisions. The offset of the player with the ball is always zero.
Vector3 Footing::SeparationOffset() const {
    constexpr float kWidth = 0.55f;  // metres
    Vector3 room;
    if (m_player.m_bWithBall()) return room;
    for (const Player* other : *m_player.match->playerMgr) {
        Vector3 apart = ToStage(m_player.position() - other->position());
        apart.y = 0;
        const float distance = Length(apart);
        if (other == &m_player || distance >= kWidth) continue;
        const float share = other->m_bWithBall() ? 0.7f : 0.5f;
        // If both players are at the same point, one moves to the right, and the other to the left.
        const Vector3 side = m_player.index < other->index ? Vector3::right : -Vector3::right;
        room += (distance > 0.01f ? apart / distance : side) * ((kWidth - distance) * share);
    }
    return room;
}

}  // namespace hc
