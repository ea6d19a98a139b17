// Float vectors of the stage: left-handed, x to the right, y up, z forward, in metres.
#pragma once

#include "stage/maths/Maths.h"

namespace hc {

struct Vector2 {
    float x = 0, y = 0;

    // Compares the components exactly, without a tolerance, so two results that differ only by
    // rounding are unequal.
    friend constexpr bool operator==(const Vector2&, const Vector2&) = default;
    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2& operator+=(Vector2 v) { return *this = {x + v.x, y + v.y}; }
    constexpr Vector2& operator-=(Vector2 v) { return *this = {x - v.x, y - v.y}; }
    constexpr Vector2& operator*=(float f) { return *this = {x * f, y * f}; }
};

struct Vector3 {
    float x = 0, y = 0, z = 0;

    friend constexpr bool operator==(const Vector3&, const Vector3&) = default;
    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    // All the sums are computed before the assignment, so `v += v` is correct although the
    // parameter refers to the vector that changes.
    constexpr Vector3& operator+=(const Vector3& v) { return *this = {x + v.x, y + v.y, z + v.z}; }
    constexpr Vector3& operator-=(const Vector3& v) { return *this = {x - v.x, y - v.y, z - v.z}; }
    constexpr Vector3& operator*=(float f) { return *this = {x * f, y * f, z * f}; }

    // Only declared here, because Vector3 is still incomplete inside its own body. The definitions
    // follow the struct.
    static const Vector3 zero, one, right, up, forward;
};
inline constexpr Vector3 Vector3::zero = {0, 0, 0};
inline constexpr Vector3 Vector3::one = {1, 1, 1};
inline constexpr Vector3 Vector3::right = {1, 0, 0};
inline constexpr Vector3 Vector3::up = {0, 1, 0};
inline constexpr Vector3 Vector3::forward = {0, 0, 1};

struct Vector4 {
    float x = 0, y = 0, z = 0, w = 0;

    friend constexpr bool operator==(const Vector4&, const Vector4&) = default;
    constexpr Vector4& operator+=(const Vector4& v) { return *this = {x + v.x, y + v.y, z + v.z, w + v.w}; }
    constexpr Vector4& operator-=(const Vector4& v) { return *this = {x - v.x, y - v.y, z - v.z, w - v.w}; }
    constexpr Vector4& operator*=(float f) { return *this = {x * f, y * f, z * f, w * f}; }
};

constexpr float Dot(Vector2 a, Vector2 b) {
    return a.x * b.x + a.y * b.y;
}
// Gives 0 for perpendicular vectors, and the squared length for a vector with itself, on which
// Length relies.
constexpr float Dot(const Vector3& a, const Vector3& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
constexpr float Dot(const Vector4& a, const Vector4& b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}
// The result is perpendicular to both vectors, and zero if they are parallel. The order matters:
// Cross(right, up) is {0, 0, 1}, which is forward, and Cross(up, right) is its negative.
constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
// Multiplies component by component.
constexpr Vector3 Scale(const Vector3& a, const Vector3& b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}

// Admits the types that the templates below can work on. Plain floats also have += and *=, but no
// Dot; Quaternion has a Dot, but no +=.
template <class V>
concept FloatVector = requires(V v) {
    v += v;
    v *= 1.0f;
    Dot(v, v);
};

// The left operand is taken by value, so += changes a copy and the caller's vector stays as it is.
template <FloatVector V>
constexpr V operator+(V a, const V& b) {
    return a += b;
}
template <FloatVector V>
constexpr V operator-(V a, const V& b) {
    return a -= b;
}
template <FloatVector V>
constexpr V operator*(V v, float f) {
    return v *= f;
}
template <FloatVector V>
constexpr V operator*(float f, V v) {
    return v *= f;
}
template <FloatVector V>
constexpr V operator/(V v, float f) {
    // Divides once and multiplies each component by the result. `f` must not be 0, or the
    // components become infinite or NaN.
    return v *= 1 / f;
}
template <FloatVector V>
float Length(const V& v) {
    return std::sqrt(Dot(v, v));
}
template <FloatVector V>
float Distance(const V& a, const V& b) {
    return Length(a - b);
}
// Returns the vector with length 1, or zero if it is too short to have a direction.
template <FloatVector V>
V Normalized(const V& v) {
    const float length = Length(v);
    // The limit avoids a division by 0 or by a length that is mostly rounding error. {3, 0, 4} has
    // length 5 and gives {0.6, 0, 0.8}.
    return length > 1e-5f ? v / length : V();
}
template <FloatVector V>
V Lerp(const V& from, const V& to, float t) {
    // Clamping keeps the result between the two ends: a `t` of 1.5 has the same effect as 1.
    return from + (to - from) * Clamp01(t);
}
template <FloatVector V>
V MoveTowards(const V& from, const V& to, float maxStep) {
    const float distance = Distance(from, to);
    // From {0, 0, 0} to {10, 0, 0} with a maxStep of 2, the factor is 0.2 and the result {2, 0,
    // 0}. Returning `to` itself avoids overshooting, and also a division by 0 when both points are
    // equal and maxStep isn't negative.
    return distance <= maxStep ? to : from + (to - from) * (maxStep / distance);
}
// Degrees between two directions, 0 to 180; 0 when one of them has no length.
template <FloatVector V>
float Angle(const V& a, const V& b) {
    const float lengths = std::sqrt(Dot(a, a) * Dot(b, b));
    // Rounding can push the quotient slightly past 1 or -1, where acos would return NaN; hence the
    // clamp. For right and up the quotient is 0, which gives 90 degrees.
    return lengths > 0 ? std::acos(std::clamp(Dot(a, b) / lengths, -1.0f, 1.0f)) * kRadToDeg : 0;
}

// Damps each axis on its own with the scalar SmoothDamp. `velocity` is state that the caller keeps
// from one call to the next.
inline Vector3 SmoothDamp(const Vector3& from, const Vector3& to, Vector3& velocity, float smoothTime,
                          float deltaTime) {
    return {SmoothDamp(from.x, to.x, velocity.x, smoothTime, deltaTime),
            SmoothDamp(from.y, to.y, velocity.y, smoothTime, deltaTime),
            SmoothDamp(from.z, to.z, velocity.z, smoothTime, deltaTime)};
}

}  // namespace hc
