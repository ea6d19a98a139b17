// A cubic curve, and a component that lets its object fly along one: coins on their way to a counter.
#pragma once

#include <functional>

#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class Bezier {
public:
    Bezier(const Vector3& start, const Vector3& startControl, const Vector3& endControl, const Vector3& end)
        : p0(start), p1(startControl), p2(endControl), p3(end) {}

    Vector3 p0;
    Vector3 p1;  // as seen from p0
    Vector3 p2;  // as seen from p3
    Vector3 p3;
    float ti = 0;  // the scripts' own
    // The last two points that GetPointAtTime gave.
    Vector3 lastPosition, curPosition;

    Vector3 CalcPoint(float t) const;
    Vector3 GetPointAtTime(float t);
    // On the screen, from one point to the other: degrees from 0 to 360.
    float GetAngle(float t, float nextT) const;
    static float Vector2ToAngle(Vector2 direction);
    static float angle_360(const Vector3& from, const Vector3& to);
};

class BezierAnimator : public Component {
public:
    float delay = 0;  // the scripts' own
    float duration = 1;
    Vector2 s_ctl_pos;
    Vector2 e_ctl_pos;
    std::function<void()> eachFinishAct;

    // Faster and faster to that place in the world, where its object is switched off.
    void PlayAni(const Vector3& end);
    void SetFinishCback(std::function<void()> callback) { eachFinishAct = std::move(callback); }

private:
    Routine Fly(Bezier curve);
};

}  // namespace hc
