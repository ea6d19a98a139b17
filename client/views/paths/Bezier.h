// A cubic Bézier curve, and a component that moves its object along one, such as a coin on its way to a counter.
#pragma once

#include <functional>

#include "base/Singleton.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

// The last two points that Bezier::GetPointAtTime returned, for whichever curve.
struct BezierTrail : Singleton<BezierTrail> {
    Vector3 lastPosition, curPosition;
};

class Bezier {
public:
    Bezier(const Vector3& start, const Vector3& startControl, const Vector3& endControl, const Vector3& end)
        : p0(start), p1(startControl), p2(endControl), p3(end) {}

    Vector3 p0;
    Vector3 p1;  // control point, relative to p0
    Vector3 p2;  // control point, relative to p3
    Vector3 p3;
    float ti = 0;  // unused here; scripts can store a value in it

    Vector3 CalcPoint(float t) const;
    Vector3 GetPointAtTime(float t) const;
    // Returns the direction on the screen from one point of the curve to another, in degrees from 0 to 360.
    float GetAngle(float t, float nextT) const;
    // Returns the angle from the x axis to `direction`, in degrees from -180 to 180.
    static float Vector2ToAngle(Vector2 direction);
    // Returns the anticlockwise angle between two directions in the xy plane, in degrees from 0 to 360.
    static float angle_360(const Vector3& from, const Vector3& to);
};

class BezierAnimator : public Component {
public:
    float delay = 0;  // unused here; scripts can store a value in it
    float duration = 1;
    Vector2 s_ctl_pos;
    Vector2 e_ctl_pos;
    std::function<void()> eachFinishAct;

    // Moves the object to `end`, in world space, with increasing speed. When the object arrives, it is disabled.
    void PlayAni(const Vector3& end);
    void SetFinishCback(std::function<void()> callback) { eachFinishAct = std::move(callback); }

private:
    Routine Fly(Bezier curve);
};

}  // namespace hc
