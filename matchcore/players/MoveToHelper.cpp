#include "matchcore/players/MoveToHelper.h"

#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/players/Player.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;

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
    IM::Math::CheckRange(vTarget);
    if (movingSpeed() == Number::zero || Vector3::Approximately(vTarget, m_owner.position())) return false;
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

void MoveToHelper::StopMove(core::MoveType nextMove) {
    m_owner.set_m_dir(-1);
    m_bMoveToTarget = false;
    m_owner.m_moveType = nextMove;
    arriveAtTarget = true;
    m_specialMovingSpeed = Number::zero;
}

void MoveToHelper::Update(Number deltaTime) {
    if (!m_bMoveToTarget || !m_owner.m_enableMovement) return;
    m_specialMovingSpeed = Number::zero;
    const Number distance = MatchUtils::HorizonalDistance(targetPosition, m_owner.position());
    if (Number::Approximately(distance, Number::zero)) return;
    if (distance / DefaultMovingSpeed() < deltaTime) m_specialMovingSpeed = distance / deltaTime;
    Steer();
}

void MoveToHelper::Steer() {
    if (!m_bMoveToTarget || !m_owner.m_enableMovement) return;
    const Vector3& position = m_owner.position();
    if (Number::Approximately(MatchUtils::HorizonalDistance(targetPosition, position), Number::zero)) return;
    const Number heading =
        Vector3::FromToAngle(Vector3::forward, MatchUtils::HorizonalNormalized(targetPosition, position));
    const int before = m_owner.m_dir();
    const int dir = MatchUtils::AngleToDir(heading) % static_cast<int>(Player::moveDirections.size());
    m_owner.set_m_dir(dir);
    if (dir != before) {
        m_owner.match->tracer->Log(TraceType::AIMoveDir, m_owner.index, before, dir, m_owner.moveDirection);
    }
}

void MoveToHelper::CheckArrive() {
    const Number distance = MatchUtils::HorizonalDistance(targetPosition, m_owner.position());
    if (!Number::Approximately(distance, Number::zero)) return;
    m_bMoveToTarget = false;
    m_owner.set_m_dir(-1);
    arriveAtTarget = true;
    onMoveToTarget();
}

}  // namespace hc
