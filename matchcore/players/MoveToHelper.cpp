/*
 * Converts a target position into the input that makes a player run there: one of 24 directions
 * and, for the last step, a reduced speed. MoveTo stores the target, and Update then works in each
 * tick on the speed, a possible detour and the direction. Player::GameUpdate calls Update before
 * the state machine and CheckArrive after it, so the step is prepared first and the arrival is
 * judged by the new position. A zero m_specialMovingSpeed means that the normal speed applies.
 */
#include "matchcore/players/MoveToHelper.h"

#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Math;
using IM::Number;
using IM::Vector3;

namespace {

constexpr int DIRECTIONS = static_cast<int>(Player::moveDirections.size());
constexpr int QUARTER = DIRECTIONS / 4;  // a turn of 90 degrees to the right

}  // namespace

// Later changes of m_curSpeed don't reach these copies. Player::Build therefore calls
// BuildGameData before it creates the helper.
MoveToHelper::MoveToHelper(Player& player) : m_owner(player) {
    const auto speedOf = [&](PlayerMovement::Type type) {
        return player.mMovements[static_cast<size_t>(type)].mAttr.m_curSpeed;
    };
    m_speedWOB = speedOf(PlayerMovement::Type::eRunWithoutBall);
    m_speedWB = speedOf(PlayerMovement::Type::eRunWithBall);
}

Number MoveToHelper::DefaultMovingSpeed() const {
    return m_owner.m_bWithBall() ? m_speedWB : m_speedWOB;
}

Number MoveToHelper::movingSpeed() const {
    return m_specialMovingSpeed != Number::zero ? m_specialMovingSpeed : DefaultMovingSpeed();
}

bool MoveToHelper::MoveTo(const Vector3& vTarget) {
    Math::CheckRange(vTarget);
    // A refusal changes nothing, so an earlier target stays in force.
    if (movingSpeed() == Number::zero || Vector3::Approximately(vTarget, m_owner.position())) return false;
    // Only a changed target is traced, and before it is overwritten, because the entry holds both
    // the old and the new one.
    if (vTarget != targetPosition) {
        m_owner.match->tracer->Log(TraceType::AIMoveTo, m_owner.index, Number::FromInt(m_bMoveToTarget ? 1 : 0),
                                   targetPosition, vTarget);
    }
    targetPosition = vTarget;
    m_bMoveToTarget = true;
    m_specialMovingSpeed = Number::zero;
    m_owner.m_moveType = core::MoveType::eMT_Run;
    arriveAtTarget = false;
    return true;
}

// Counts as an arrival for arriveAtTarget, but doesn't raise onMoveToTarget.
void MoveToHelper::StopMove(core::MoveType nextMove) {
    m_owner.set_m_dir(-1);
    m_bMoveToTarget = false;
    m_owner.m_moveType = nextMove;
    arriveAtTarget = true;
    m_specialMovingSpeed = Number::zero;
}

void MoveToHelper::Update(Number deltaTime) {
    m_detourTime = Math::Max(m_detourTime - deltaTime, Number::zero);
    if (!m_bMoveToTarget || !m_owner.m_enableMovement) return;
    m_specialMovingSpeed = Number::zero;
    const Number distance = MatchUtils::HorizonalDistance(targetPosition, m_owner.position());
    if (Number::Approximately(distance, Number::zero)) return;
    // At 4 m/s and a tick of 0.05 s, a remaining 0.1 m would take only 0.025 s. The speed becomes
    // 0.1 / 0.05 = 2 m/s, which ends the step exactly on the target.
    if (distance / DefaultMovingSpeed() < deltaTime) m_specialMovingSpeed = distance / deltaTime;
    DetourIfStuck(distance, deltaTime);
    Steer();
}

// Starts a detour if the player makes no progress for a while. Otherwise somebody in his way could block him forever,
// because the sideways steps that the collider allows may lead nowhere, or off the court.
void MoveToHelper::DetourIfStuck(Number distance, Number deltaTime) {
    constexpr Number kNearTarget = Number::half;
    constexpr Number kPatience = Number::FromInt(6);
    constexpr Number kDetour = Number::half;
    m_standstill.Update(m_owner, deltaTime);
    // A defender who has almost reached his target beside the ball's holder isn't blocked. He is meant to stay there.
    const Player* man = m_owner.m_defenseTarget;
    const bool isOnGuard = man && man->m_bWithBall() && distance < kNearTarget;
    if (isOnGuard || !m_owner.m_StateMachine->IsIn(PlayerStateType::eRun)) m_standstill.Restart();
    if (!m_standstill.HasLasted(kPatience)) return;
    m_standstill.Restart();
    m_detourTime = kDetour;
    const auto right = static_cast<size_t>((m_owner.m_dir() + QUARTER) % DIRECTIONS);
    const Vector3 aside = m_owner.position() + Player::moveDirections[right];
    Vector3 onCourt = aside;
    m_owner.match->mCurScene->mGround->BoundInZone(onCourt);
    // BoundInZone leaves a point on the court unchanged, so equality means that there is room on
    // the right. Otherwise he turns by 18 steps, 270 degrees to the right, which is a quarter to
    // the left.
    m_detourTurn = onCourt == aside ? QUARTER : DIRECTIONS - QUARTER;
}

void MoveToHelper::Steer() {
    // The conditions of Update are repeated, because Steer is also called on its own.
    if (!m_bMoveToTarget || !m_owner.m_enableMovement) return;
    const Vector3& position = m_owner.position();
    if (Number::Approximately(MatchUtils::HorizonalDistance(targetPosition, position), Number::zero)) return;
    const Number heading =
        Vector3::FromToAngle(Vector3::forward, MatchUtils::HorizonalNormalized(targetPosition, position));
    const int before = m_owner.m_dir();
    int dir = MatchUtils::AngleToDir(heading) % DIRECTIONS;
    // A heading of 100 degrees gives direction 6. A detour to the right makes it 12, and one to
    // the left (6 + 18) % 24 = 0.
    if (m_detourTime > Number::zero) dir = (dir + m_detourTurn) % DIRECTIONS;
    m_owner.set_m_dir(dir);
    if (dir != before) {
        m_owner.match->tracer->Log(TraceType::AIMoveDir, m_owner.index, before, dir, m_owner.moveDirection);
    }
}

void MoveToHelper::CheckArrive() {
    const Number distance = MatchUtils::HorizonalDistance(targetPosition, m_owner.position());
    if (!Number::Approximately(distance, Number::zero)) return;
    // The state is cleared before the event, so that a handler can call MoveTo with the next
    // target without having it undone here.
    m_bMoveToTarget = false;
    m_owner.set_m_dir(-1);
    arriveAtTarget = true;
    onMoveToTarget();
}

}  // namespace hc
