// A point or direction in the match's world, in IM::Numbers. y points up, and -z from the basket into the court. Most
// products, lengths and angles throw RangeError if a component is beyond 22 metres, because that would be an error in
// the simulation.
#pragma once

#include <string>
#include <string_view>

#include "matchcore/fixmath/Math.h"
#include "matchcore/fixmath/Vector2.h"

namespace IM {

struct Vector3 {
    static const Vector3 zero, one, up, down, left, right, forward, back;
    static const Vector3 gravity;

    Number x, y, z;

    friend constexpr Vector3 operator-(const Vector3& v) { return {-v.x, -v.y, -v.z}; }
    friend constexpr Vector3 operator+(const Vector3& a, const Vector3& b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
    friend constexpr Vector3 operator-(const Vector3& a, const Vector3& b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
    friend constexpr Vector3 operator*(const Vector3& v, Number n) { return {v.x * n, v.y * n, v.z * n}; }
    friend constexpr Vector3 operator*(Number n, const Vector3& v) { return v * n; }
    friend constexpr Vector3 operator*(const Vector3& a, const Vector3& b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
    friend constexpr Vector3 operator/(const Vector3& v, Number n) { return {v.x / n, v.y / n, v.z / n}; }
    friend constexpr Vector3 operator/(const Vector3& a, const Vector3& b) { return {a.x / b.x, a.y / b.y, a.z / b.z}; }
    constexpr Vector3& operator+=(const Vector3& v) { return *this = *this + v; }
    constexpr Vector3& operator-=(const Vector3& v) { return *this = *this - v; }
    friend constexpr bool operator==(const Vector3&, const Vector3&) = default;

    // Returns the exact dot product, in units of 2^-20. Checks the range of both vectors.
    static int64_t _Dot(const Vector3& a, const Vector3& b) {
        Math::CheckRange(a);
        Math::CheckRange(b);
        return int64_t{a.x.raw} * b.x.raw + int64_t{a.y.raw} * b.y.raw + int64_t{a.z.raw} * b.z.raw;
    }
    static Number Dot(const Vector3& a, const Vector3& b) { return Number::Raw(_Dot(a, b) >> Number::FRACTION_BITS); }
    // Returns the length, rounded down to a multiple of 1/1024.
    Number magnitude() const { return Number::Raw(Math::Sqrt(_Dot(*this, *this))); }
    // Returns a vector of length 1 with the same direction. The zero vector stays zero.
    Vector3 normalized() const;
    void Normalize() { *this = normalized(); }
    constexpr Vector2 xz() const { return {x, z}; }
    constexpr Vector2 xy() const { return {x, y}; }

    static constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
        const auto part = [](Number p, Number q, Number r, Number s) {
            return Number::Raw((int64_t{p.raw} * q.raw - int64_t{r.raw} * s.raw) >> Number::FRACTION_BITS);
        };
        return {part(a.y, b.z, a.z, b.y), part(a.z, b.x, a.x, b.z), part(a.x, b.y, a.y, b.x)};
    }
    static Vector3 CrossAndNormalize(const Vector3& a, const Vector3& b);

    // Returns the angle between two directions in radians, 0 to PI. If one of them is zero, returns a right angle.
    static Number AngleRad(const Vector3& a, const Vector3& b);
    static Number Angle(const Vector3& a, const Vector3& b) { return Math::Rad2Deg(AngleRad(a, b)); }
    // Returns the angle between two vectors of length one. Cheaper than AngleRad.
    static Number AngleRadNormalized(const Vector3& a, const Vector3& b);
    static Number AngleNormalized(const Vector3& a, const Vector3& b) {
        return Math::Rad2Deg(AngleRadNormalized(a, b));
    }
    // Returns the degrees from one direction to another, clockwise as seen from above: 0 to 360.
    static Number FromToAngle(const Vector3& from, const Vector3& to);

    static constexpr Vector3 Lerp(const Vector3& from, const Vector3& to, Number t) {
        t = Math::Clamp(t);
        return from * (Number::one - t) + to * t;
    }
    // Returns `from`, turned towards `to` by an angle in radians. Unlike in most libraries, the last parameter is this
    // angle, not an interpolation factor from 0 to 1.
    static Vector3 Slerp(const Vector3& from, const Vector3& to, Number angle);
    // Returns `from`, turned towards `to` by a fraction of the angle between them. `t` is the fraction (0 to 1),
    // `cosine` the cosine of the whole angle.
    static Vector3 _Slerp(const Vector3& from, const Vector3& to, Number t, Number cosine);

    static constexpr bool Approximately(const Vector3& a, const Vector3& b) {
        return Number::Approximately(a.x, b.x) && Number::Approximately(a.y, b.y) && Number::Approximately(a.z, b.z);
    }

    std::string ToString() const;
    // Parses "(1, 2, 3)". The parentheses are optional, and blanks may replace the commas.
    static Vector3 Parse(std::string_view text);
};

inline constexpr Vector3 Vector3::zero = {};
inline constexpr Vector3 Vector3::one = {Number::one, Number::one, Number::one};
inline constexpr Vector3 Vector3::up = {Number::zero, Number::one, Number::zero};
inline constexpr Vector3 Vector3::down = {Number::zero, Number::minus_one, Number::zero};
inline constexpr Vector3 Vector3::left = {Number::minus_one, Number::zero, Number::zero};
inline constexpr Vector3 Vector3::right = {Number::one, Number::zero, Number::zero};
inline constexpr Vector3 Vector3::forward = {Number::zero, Number::zero, Number::one};
inline constexpr Vector3 Vector3::back = {Number::zero, Number::zero, Number::minus_one};
inline constexpr Vector3 Vector3::gravity = {Number::zero, -Number::Parts(9, 800), Number::zero};

inline void Math::CheckRange(const Vector3& v) {
    CheckLengthRange(v.x, "Vector3.x");
    CheckLengthRange(v.y, "Vector3.y");
    CheckLengthRange(v.z, "Vector3.z");
}

constexpr Vector3 Vector2::x0z() const {
    return {x, Number::zero, y};
}

}  // namespace IM
