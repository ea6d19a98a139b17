// A two-dimensional point or direction, usually on the floor of the court, in IM::Numbers.
#pragma once

#include <string>

#include "matchcore/fixmath/Math.h"

namespace IM {

struct Vector3;

struct Vector2 {
    static const Vector2 zero, one, up, down, left, right;

    Number x, y;

    friend constexpr Vector2 operator-(Vector2 v) { return {-v.x, -v.y}; }
    friend constexpr Vector2 operator+(Vector2 a, Vector2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vector2 operator-(Vector2 a, Vector2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vector2 operator*(Vector2 v, Number n) { return {v.x * n, v.y * n}; }
    friend constexpr Vector2 operator/(Vector2 v, Number n) { return {v.x / n, v.y / n}; }
    friend constexpr bool operator==(const Vector2&, const Vector2&) = default;

    // Returns the exact dot product, in units of 2^-20. Checks the range of both vectors.
    static int64_t _Dot(Vector2 a, Vector2 b) {
        Math::CheckRange(a);
        Math::CheckRange(b);
        return int64_t{a.x.raw} * b.x.raw + int64_t{a.y.raw} * b.y.raw;
    }
    static Number Dot(Vector2 a, Vector2 b) { return Number::Raw(_Dot(a, b) >> Number::FRACTION_BITS); }
    Number magnitude() const { return Number::Raw(Math::Sqrt(_Dot(*this, *this))); }
    Vector2 normalized() const;
    static Number Distance(Vector2 a, Vector2 b) { return (a - b).magnitude(); }
    constexpr Vector3 x0z() const;

    // Returns the angle between two directions in radians, 0 to PI. If one of them is zero, returns a right angle.
    static Number AngleRad(Vector2 a, Vector2 b);
    static Number Angle(Vector2 a, Vector2 b) { return Math::Rad2Deg(AngleRad(a, b)); }

    std::string ToString() const;
};

inline constexpr Vector2 Vector2::zero = {};
inline constexpr Vector2 Vector2::one = {Number::one, Number::one};
inline constexpr Vector2 Vector2::up = {Number::zero, Number::one};
inline constexpr Vector2 Vector2::down = {Number::zero, Number::minus_one};
inline constexpr Vector2 Vector2::left = {Number::minus_one, Number::zero};
inline constexpr Vector2 Vector2::right = {Number::one, Number::zero};

inline void Math::CheckRange(const Vector2& v) {
    CheckLengthRange(v.x, "Vector2.x");
    CheckLengthRange(v.y, "Vector2.y");
}

}  // namespace IM
