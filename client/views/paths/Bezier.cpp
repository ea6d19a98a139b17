/*
 * Evaluates cubic curves and moves an object along one. PlayAni builds the curve from the object's
 * present position, and Fly follows its own copy frame by frame, then calls the callback and
 * disables the object.
 */
#include "client/views/paths/Bezier.h"

#include <cmath>

#include "stage/objects/World.h"
#include "stage/render/Camera.h"

namespace hc {

Vector3 Bezier::CalcPoint(float t) const {
    const Vector3 c = p1 * 3;
    // As p1 and p2 are offsets, the control points are p0 + p1 and p3 + p2. The coefficients add
    // up to p3 - p0, so t = 1 gives p3.
    const Vector3 b = (p3 + p2 - p0 - p1) * 3 - c;
    const Vector3 a = p3 - p0 - c - b;
    return p0 + ((a * t + b) * t + c) * t;
}

Vector3 Bezier::GetPointAtTime(float t) const {
    BezierTrail& trail = BezierTrail::Instance();
    trail.lastPosition = std::exchange(trail.curPosition, CalcPoint(t));
    return trail.curPosition;
}

float Bezier::GetAngle(float t, float nextT) const {
    const Camera* const camera = Camera::Main();
    const auto seen = [&](float at) { return camera ? camera->WorldToScreen(CalcPoint(at)) : CalcPoint(at); };
    const Vector3 way = seen(nextT) - seen(t);
    const float degrees = Vector2ToAngle({way.x, way.y});
    return degrees < 0 ? degrees + 360 : degrees;
}

float Bezier::Vector2ToAngle(Vector2 direction) {
    return std::atan2(direction.y, direction.x) * kRadToDeg;
}

float Bezier::angle_360(const Vector3& from, const Vector3& to) {
    // Parallel directions take the second branch: opposite ones give 180, equal ones 360.
    return Cross(from, to).z > 0 ? Angle(from, to) : 360 - Angle(from, to);
}

void BezierAnimator::PlayAni(const Vector3& end) {
    StartRoutine(Fly({transform().position(), {s_ctl_pos.x, s_ctl_pos.y, 0}, {e_ctl_pos.x, e_ctl_pos.y, 0}, end}));
}

Routine BezierAnimator::Fly(Bezier curve) {
    for (float share = 0; share < 1;) {
        co_await NextFrame();
        share = duration > 0 ? std::min(share + World::Instance().time().seconds() / duration, 1.0f) : 1;
        // Squaring makes the object speed up: after half the time, t is only 0.25.
        transform().set_position(curve.CalcPoint(share * share));
        transform().set_localPosition(Scale(transform().localPosition(), {1, 1, 0}));
    }
    // Calls a copy, so the callback may replace eachFinishAct while it runs.
    if (const auto finish = eachFinishAct) finish();
    object().SetActive(false);
}

}  // namespace hc
