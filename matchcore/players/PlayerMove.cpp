/*
 * Changes a player's position, rotation and scale, either from a speed or from the root motion of
 * a clip. The setters tell the listeners at once, whereas Move() and Apply() write `m_pos`
 * directly and send no OnPositioned. Both first pass their step through `m_moveCollider`, which
 * may turn it aside, and then add the speed really reached to `velocity`, so several moves add up.
 */
#include "base/Debug.h"
#include "base/ProfileTool.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/LocomotionStates.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerCollider.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Quaternion;
using IM::Vector3;

void Player::set_position(const Vector3& pos) {
    m_pos = pos;
    Notify(&IListener::OnPositioned);
}

void Player::set_rotation(const Quaternion& rotation) {
    // The other methods here turn the player through this setter, so this one test also locks
    // facing, steering and root motion.
    if (isLockRotate) return;
    m_rot = rotation;
    Notify(&IListener::OnRotated);
}

void Player::set_scale(const Vector3& scale) {
    m_scaling = scale;
    Notify(&IListener::OnScaled);
}

void Player::set_forward(const Vector3& direction) {
    if (direction == Vector3::zero) {
        Debug::AssertFormat(false, "Player.forward can't be set to zero. {0} {1}", m_team->m_side, m_id());
    }
    set_rotation(Quaternion::LookRotation(direction));
}

// Faces the target at once, ignoring its height. If the player stands right on it, there is no
// direction to face and his rotation stays.
void Player::FaceTo(const Vector3& vTarget) {
    const ProfileTool section("Player.FaceTo");
    const Vector3 direction = MatchUtils::HorizonalNormalized(vTarget, m_pos);
    if (direction != Vector3::zero) set_forward(direction);
    match->tracer->Log(TraceType::FaceTo, index, m_StateMachine->curStateType(), vTarget, m_rot);
}

void Player::Move(Number deltaTime, const Vector3& speed) {
    // This also protects the division by `deltaTime` below.
    if (speed == Vector3::zero || Number::Approximately(deltaTime, Number::zero)) return;
    match->tracer->Log(TraceType::Move, index, m_StateMachine->curStateType(), speed);
    const Vector3 step = m_moveCollider->AdjustDeltaMove(speed * deltaTime);
    m_pos += step;
    // Measured from the adjusted step, not from `speed`: a step cut to 0.1 metres in 0.05 seconds
    // counts as 2 metres per second, whatever was asked for.
    const Number measured = step.magnitude() / deltaTime;
    maxVelocity = IM::Math::Max(measured, maxVelocity);
    velocity += measured;
}

void Player::MoveTowards(const Vector3& dirFaceTo, Number turningSpeed_, Number deltaTime, const Vector3& speed) {
    match->tracer->Log(TraceType::MoveTowards, index, m_StateMachine->curStateType(), turningSpeed_, dirFaceTo, speed);
    // Without the height, the player stays upright as he turns.
    const Vector3 target = {dirFaceTo.x, Number::zero, dirFaceTo.z};
    // Slerp() takes a share of the remaining angle, not an angle. A turning speed of 6 and a step
    // of 0.05 seconds give 6 * 0.05 * 0.5 = 0.15, so a gap of 90 degrees shrinks by 13.5, and the
    // next update takes 15% of the rest.
    const Vector3 direction = Vector3::Slerp(forward(), target, turningSpeed_ * deltaTime * Number::half);
    set_rotation(Quaternion::LookRotation(direction));
    Move(deltaTime, speed);
    turningSpeed = turningSpeed_;
}

// While the player stands or runs, keeps turning him to the last input direction.
void Player::HandleRotation(Number deltaTime) {
    // Forgets the input while movement is disabled; otherwise the old direction would turn the
    // player once movement is enabled again.
    if (!m_enableMovement || m_lastOpDir == Vector3::zero) {
        m_lastOpDir = Vector3::zero;
        return;
    }
    const PlayerState* moving = m_StateMachine->GetCurState(ParallalLayer::eMovement);
    // Here the direction is kept, so the turn goes on when there is a movement state again.
    if (!moving) return;
    Vector3 direction = m_lastOpDir;
    // A player who runs backward faces away from where he is going.
    if (const auto* run = dynamic_cast<const PlayerState_Run*>(moving); run && run->IsBackward())
        direction = -direction;
    // In degrees. Each update covers only a share of the gap, so without this limit the turn would
    // hardly ever count as finished.
    const Number closeEnough = Number::FromInt(m_isNPC ? 15 : 5);
    const Vector3 before = forward();
    if (Vector3::Angle(direction, before) < closeEnough) {
        m_lastOpDir = Vector3::zero;
        return;
    }
    const auto type = m_bWithBall() ? PlayerMovement::Type::eRunWithBall : PlayerMovement::Type::eRunWithoutBall;
    const Number turn = mMovements[static_cast<size_t>(type)].mAttr.m_TurningSpeed;
    const Vector3 after = Vector3::Slerp(before, direction, turn * deltaTime * Number::half);
    set_rotation(Quaternion::LookRotation(after));
    match->tracer->Log(TraceType::MoveRotation, index, turn, before, direction, after, m_rot);
}

// --------------------------------------------------------------------------------------------------------- root motion

void Player::ResetRoot() {
    rootLocalPos = Vector3::zero;
    rootLocalRotation = PRESET_ROOT_ROT;
}

// `rotation` is a change relative to the current rotation, hence the product, while `movement` is
// added to the position as it is and so must already be in world space.
void Player::Apply(const Vector3& movement, const Quaternion& rotation) {
    turningSpeed = rotation.eulerAngles().y / match->deltaTime;
    set_rotation(m_rot * rotation);
    const Vector3 step = m_moveCollider->AdjustDeltaMove(movement);
    m_pos += step;
    match->tracer->Log(TraceType::RootMotionApply, index, movement, m_pos, rotation, m_rot);
    // Only views use `velocity`, so it may depend on the frame rate.
    const int32_t updates = match->gameUpdateNumPerLoop == 0 ? 1 : match->gameUpdateNumPerLoop;
    // With a `deltaTime` of 0.06 and 3 updates per loop, the step counts as made in 0.02 seconds.
    Number time = match->deltaTime / Number::FromInt(updates);
    if (time == Number::zero) time = Number::one;
    velocity += step.magnitude() / time;
}

}  // namespace hc
