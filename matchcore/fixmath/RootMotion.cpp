/*
 * Turns the root node's positions and angles in a clip into steps for the target. Each Apply()
 * works on the difference from the previous call, so Reset() must clear the remembered pose before
 * a new clip.
 */
#include "matchcore/fixmath/RootMotion.h"

namespace IM {

void RootMotion::Reset() {
    m_lastPos = Vector3::zero;
    m_lastAngle = Number::zero;
    scale = Vector3::one;
    m_initRot = m_target.GetInitialRotation();
    m_initPos = m_target.GetInitialPosition();
}

void RootMotion::Apply(const Vector3& curPos, Number curAngle, Number ratio) {
    m_target.ResetRoot();
    Vector3 delta;
    if (!Vector3::Approximately(scale, Vector3::zero)) delta = (curPos - m_lastPos) * scale;
    // Updated even while `scale` is zero, so the skipped movement isn't made up for later.
    m_lastPos = curPos;
    const Number turn = Math::DeltaAngle(m_lastAngle, curAngle);
    m_lastAngle = curAngle;

    const Quaternion heading =
        dirMove == Vector3::zero
            ? m_initRot
            : Quaternion::Euler(Number::zero, Vector3::FromToAngle(Vector3::forward, dirMove), Number::zero);
    // `ratio` shortens or lengthens the movement but leaves the turn as it is.
    m_target.Apply(heading * delta.normalized() * delta.magnitude() * ratio,
                   Quaternion::Euler(Number::zero, turn, Number::zero));
}

}  // namespace IM
