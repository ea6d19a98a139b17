/*
 * Runs a close-up as a chain of timed phases: waiting, flying, staying, idle. SetZoom() stores the
 * target and parameters, and Advance() counts the time and starts the next phase. It moves the
 * camera only while flying.
 */
#include "client/views/cameras/UCamZoomMgr.h"

#include "stage/objects/SceneObject.h"

namespace hc {

void UCamZoomMgr::SetZoom(const Vector3& target, ZoomType type) {
    const auto index = static_cast<size_t>(type);
    m_zoomTarget = target;
    m_curZoomParam = index < m_zoomParam.size() ? m_zoomParam[index] : ZoomParam();
    Enter(Phase::Waiting, m_curZoomParam.m_timeDelay);
}

void UCamZoomMgr::Enter(Phase phase, float seconds) {
    m_phase = phase;
    m_phaseLength = seconds;
    m_phaseTime = 0;
}

void UCamZoomMgr::BeginFlight() {
    m_targetToCamera = Quaternion::Euler(m_curZoomParam.m_targetAngle, 0, 0) * -Vector3::forward;
    // With 30 degrees and 3 metres, this point is 1.5 metres above the target and about 2.6 metres
    // away horizontally.
    m_targetPos = m_zoomTarget + m_targetToCamera * m_curZoomParam.m_distance;
    // Read only after the delay, so that the flight starts where the camera is by then.
    m_beginZoomPos = transform().position();
    m_beginZoomDir = transform().forward();
    const float speed = m_curZoomParam.m_zoomSpeed;
    // Without a positive speed the flight has no length, and the next Advance() puts the camera at
    // its destination.
    Enter(Phase::Flying, speed > 0 ? Distance(m_beginZoomPos, m_targetPos) / speed : 0);
}

void UCamZoomMgr::Advance(float deltaTime) {
    m_phaseTime += deltaTime;
    const bool isOver = m_phaseTime > m_phaseLength;
    if (m_phase == Phase::Flying) {
        const float share = isOver || m_phaseLength <= 0 ? 1 : m_phaseTime / m_phaseLength;
        const Quaternion from = Quaternion::LookRotation(m_beginZoomDir);
        transform().set_position(Lerp(m_beginZoomPos, m_targetPos, share));
        transform().set_rotation(Slerp(from, Quaternion::LookRotation(-m_targetToCamera), share));
    }
    if (!isOver) return;

    switch (m_phase) {
        case Phase::Waiting:
            return BeginFlight();
        case Phase::Flying:
            return Enter(Phase::Staying, m_curZoomParam.m_timeZoomStay);
        default:
            return ReleaseZoom();
    }
}

}  // namespace hc
