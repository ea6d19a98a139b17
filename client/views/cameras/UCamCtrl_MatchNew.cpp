/*
 * Works out where the camera should stand and moves it there smoothly. OnLateUpdate either
 * advances the close-up in UCamZoomMgr or calls Positioning. Positioning derives pitch and
 * distance from the target's z, adds BallLift and keeps the result within the court with
 * _UpdateViewBound. The smoothing speeds live in members, because each frame continues from the
 * speed of the last.
 */
#include "client/views/cameras/UCamCtrl_MatchNew.h"

#include <cmath>

#include "client/views/ViewSpace.h"
#include "client/views/cameras/UCamShakeMgr2.h"
#include "client/views/cameras/UCamZoomMgr.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayGround.h"
#include "matchcore/engine/UBasketball.h"
#include "stage/objects/World.h"
#include "stage/render/Camera.h"

namespace hc {

void UCamCtrl_MatchNew::OnCreated() {
    m_Zoom = object().GetOrAdd<UCamZoomMgr>();
    m_shake = object().GetOrAdd<UCamShakeMgr2>();
    m_shake->set_enabled(false);
}

Camera* UCamCtrl_MatchNew::camera() const {
    return object().GetComponent<Camera>();
}

// After a goal, `m_star` counts whether or not a zoom is running; during play it counts only while
// one is. `m_star` itself may still hold a player from an earlier close-up, so ask this method
// instead.
const Player* UCamCtrl_MatchNew::star() const {
    using enum MatchStateType;
    const MatchStateType state = m_curMatch ? m_curMatch->curState() : eNone;
    const bool isGoal = state == eGoal || state == eGoalSpecial;
    return isGoal || (state == ePlaying && m_Zoom->m_bZoomState()) ? m_star : nullptr;
}

// A ball without an owner counts as lost only when it is loose or a rebound. Otherwise the
// close-up would end as soon as the ball leaves the player's hands.
bool UCamCtrl_MatchNew::HasStarLostBall() const {
    const UBasketball* const ball = m_curMatch->mCurScene->mBall();
    if (!ball || ball->m_bGoal) return false;
    const BallState state = ball->m_ballState();
    return ball->m_owner() ? ball->m_owner() != m_star : state == BallState::eLoseBall || state == BallState::eRebound;
}

void UCamCtrl_MatchNew::Shake() {
    m_shake->set_enabled(true);
}

void UCamCtrl_MatchNew::OnPause() {
    m_curSpeed = m_curSwitchSpeed = {};
}

void UCamCtrl_MatchNew::OnLateUpdate(const StageTime& time) {
    const MatchStateType state = m_curMatch ? m_curMatch->curState() : MatchStateType::eNone;
    if (state == MatchStateType::eNone || state == MatchStateType::eOpening || state == MatchStateType::eOver) return;

    // If the player loses the ball during his dunk, play continues, so the close-up of him ends.
    if (state == MatchStateType::ePlaying && star() && HasStarLostBall()) m_Zoom->ReleaseZoom();
    if (m_Zoom->m_bZoomState()) {
        m_Zoom->Advance(time.seconds());
    } else if (!m_PositionImmediately && !IsNearlyEqual(time.seconds(), 0)) {
        Positioning(false);
    }
}

void UCamCtrl_MatchNew::Positioning(bool instantly) {
    if (!m_trLook || !m_curMatch) return;
    const Vector3 target = m_trLook->transform.position();
    const float span = m_RadiusThresholdMaxV - m_RadiusThresholdMinV;
    // With the default settings, a target at z = 3.5 gives (3.5 - 1) / 5 = 0.5, so a pitch of 32.5
    // degrees and a distance of 7.5. If the thresholds leave no span, the maximum applies and
    // nothing is divided by 0.
    const float depth = span > 0 ? (target.z - m_RadiusThresholdMinV) / span : 1;
    const float pitch = Lerp(m_MinLookAngleV, m_MaxLookAngleV, depth);
    const Vector3 look = Quaternion::Euler(pitch, 0, 0) * Vector3::forward;

    Vector3 goal = target - look * Lerp(m_MinDistToTarget, m_MaxDistToTarget, depth);
    goal.y += BallLift() + m_CamHeightThreshold;
    _UpdateViewBound(goal);

    Transform& place = transform();
    // Measured before this frame's movement and only horizontally, so a camera that is still
    // rising for a high ball can count as staying.
    m_Staying = instantly || GameUtils::HorizonalDistance(place.position(), goal) <= 0.01f;
    if (instantly) {
        // Clears the movement speeds, so that the next smooth step doesn't carry on a motion from
        // before the jump.
        OnPause();
        place.set_rotation(Quaternion::Euler(pitch, 0, 0));
        return place.set_position(goal);
    }

    const float seconds = World::Instance().time().seconds();
    const Vector3& smooth = m_UseSwitchSpeed ? m_switchRoleSpeed : m_moveSpeed;
    // Must be a reference, because SmoothDamp updates the speed for the next frame. Each set of
    // smoothing times has its own speeds.
    Vector3& speed = m_UseSwitchSpeed ? m_curSwitchSpeed : m_curSpeed;
    const Vector3 from = place.position();
    Turn(pitch, smooth.x, seconds);
    place.set_position({SmoothDamp(from.x, goal.x, speed.x, smooth.x, seconds),
                        SmoothDamp(from.y, goal.y, speed.y, smooth.y, seconds),
                        SmoothDamp(from.z, goal.z, speed.z, smooth.z, seconds)});
}

// With the default settings, a free ball at height 4.1 lifts the camera by 4 * 0.4 / 0.8 = 2.
// There is no upper limit: a ball at 4.9 gives 6.
float UCamCtrl_MatchNew::BallLift() const {
    const UBasketball* const ball = m_curMatch->mCurScene->mBall();
    const float span = m_MaxBallEffectHeight - m_MinBallEffectHeight;
    if (!ball || ball->m_owner() || m_Zoom->m_bZoomState() || span <= 0) return 0;
    return m_heightAdjust * std::max(ToFloat(ball->GetSeenPosition().y) - m_MinBallEffectHeight, 0.0f) / span;
}

void UCamCtrl_MatchNew::_UpdateViewBound(Vector3& goal) const {
    const IM::Vector2& half = m_curMatch->mCurScene->mGround->mHalfSize;
    // std::clamp needs a lower bound that isn't above the upper one. On a court narrower than the
    // margins, this 0 keeps the camera at x = 0.
    const float across = std::max(ToFloat(half.x) - m_HalfSizeBound.x, 0.0f);
    const float along = ToFloat(half.y) - m_HalfSizeBound.z;
    goal.x = std::clamp(goal.x, -across, across);
    // Only the upper end of z is limited. The camera stands at a lower z than its target and may
    // leave the court on that side.
    goal.z = std::min(goal.z, along);
}

// Turns the camera smoothly to `pitch`, and to a yaw of 0. Both angles reach their final value at the same time.
void UCamCtrl_MatchNew::Turn(float pitch, float smoothTime, float deltaTime) {
    const Vector3 now = transform().localEulerAngles();
    const float newPitch = SmoothDampAngle(now.x, pitch, m_fCurRotateSpeedX, smoothTime, deltaTime);
    const float step = DeltaAngle(now.x, newPitch);
    const float way = DeltaAngle(now.x, pitch);
    // If the pitch goes from 30 to 40 and this step reaches 32, the share is 0.2 and a yaw of 10
    // falls to 8. When there is no pitch left to turn, the share is 1, which avoids dividing by 0
    // and sets the yaw to 0 at once.
    const float share = IsNearlyEqual(step, 0) || IsNearlyEqual(way, 0) ? 1 : Clamp01(step / way);
    transform().set_rotation(Quaternion::Euler(newPitch, DeltaAngle(0, now.y) * (1 - share), 0));
}

}  // namespace hc
