// A rotation. Euler angles are in degrees, and turn about z first, then x, then y, as in the match engine.
#pragma once

#include "stage/maths/Vector.h"

namespace hc {

struct Quaternion {
    float x = 0, y = 0, z = 0, w = 1;

    static const Quaternion identity;

    static Quaternion Euler(const Vector3& degrees);
    static Quaternion Euler(float x, float y, float z) { return Euler({x, y, z}); }
    static Quaternion AngleAxis(float degrees, const Vector3& axis);
    // Turns +z to `forward`, and +y as far towards `up` as possible.
    static Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3::up);
    // Returns the smallest rotation that turns the direction `from` to the direction `to`.
    static Quaternion FromToRotation(const Vector3& from, const Vector3& to);

    Vector3 eulerAngles() const;  // each from 0 to 360
    Quaternion Inverse() const;
    Quaternion Normalized() const;

    friend constexpr bool operator==(const Quaternion&, const Quaternion&) = default;
};
inline constexpr Quaternion Quaternion::identity = {0, 0, 0, 1};

Quaternion operator*(const Quaternion& a, const Quaternion& b);  // first b, then a
Vector3 operator*(const Quaternion& rotation, const Vector3& v);
float Dot(const Quaternion& a, const Quaternion& b);
float Angle(const Quaternion& a, const Quaternion& b);
Quaternion Slerp(const Quaternion& from, const Quaternion& to, float t);  // t is clamped to 0..1
Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float maxDegrees);

}  // namespace hc
