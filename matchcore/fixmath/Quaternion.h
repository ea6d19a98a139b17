// A rotation in the match's world. It can be created from Euler angles (degrees; about z first, then x, then y), from
// an axis and an angle, or from a direction to look along.
#pragma once

#include <string>
#include <string_view>

#include "matchcore/fixmath/Vector3.h"

namespace IM {

struct Quaternion {
    static const Quaternion identity;

    Number x, y, z, w;

    constexpr Quaternion() = default;  // all components are zero: not a rotation, not even the identity
    // Throws RangeError if a component is out of range.
    Quaternion(Number x_, Number y_, Number z_, Number w_) : x(x_), y(y_), z(z_), w(w_) {
        Math::CheckLengthRange(x, "Quaternion.x");
        Math::CheckLengthRange(y, "Quaternion.y");
        Math::CheckLengthRange(z, "Quaternion.z");
        Math::CheckLengthRange(w, "Quaternion.w");
    }
    static constexpr Quaternion Unchecked(Number x, Number y, Number z, Number w) {
        Quaternion q;
        q.x = x, q.y = y, q.z = z, q.w = w;
        return q;
    }

    friend constexpr bool operator==(const Quaternion&, const Quaternion&) = default;
    friend Quaternion operator*(const Quaternion& q, Number n);
    friend Quaternion operator*(const Quaternion& a, const Quaternion& b);
    friend Vector3 operator*(const Quaternion& q, const Vector3& v);

    // Returns the exact square of the magnitude, in units of 2^-20.
    constexpr int64_t sqrMagnitude() const {
        return int64_t{x.raw} * x.raw + int64_t{y.raw} * y.raw + int64_t{z.raw} * z.raw + int64_t{w.raw} * w.raw;
    }
    Quaternion normalized() const;

    static Quaternion Euler(Number x, Number y, Number z);
    static Quaternion AngleAxis(Number degrees, const Vector3& axis);
    static Quaternion LookRotation(Vector3 forward, const Vector3& up = Vector3::up);

    // The Euler angles in degrees, 0 to 360, for rotations about x first, then y, then z. Euler() uses another order,
    // so its arguments can differ from these. yaw() is never between 90 and 270.
    Number pitch() const;
    Number yaw() const;
    Number roll() const;
    Vector3 eulerAngles() const { return {pitch(), yaw(), roll()}; }

    std::string ToString() const;
    static Quaternion Parse(std::string_view text);
};

inline constexpr Quaternion Quaternion::identity =
    Quaternion::Unchecked(Number::zero, Number::zero, Number::zero, Number::one);

}  // namespace IM
