// Float functions for animation on the screen: following, fading, turning. Angles are in degrees. The match engine must
// not use them, since it computes with fixed-point numbers.
#pragma once

#include <algorithm>
#include <cmath>

namespace hc {

inline constexpr float kPi = 3.14159265358979f;
inline constexpr float kDegToRad = kPi / 180;
inline constexpr float kRadToDeg = 180 / kPi;

inline float Clamp01(float value) {
    return std::clamp(value, 0.0f, 1.0f);
}
// Interpolates, with t clamped to 0..1.
inline float Lerp(float from, float to, float t) {
    return from + (to - from) * Clamp01(t);
}
// Whether two numbers are equal except for rounding errors. The tolerance grows with the numbers.
bool IsNearlyEqual(float a, float b);
// Moves `from` towards `to` by at most maxStep, and never past it.
float MoveTowards(float from, float to, float maxStep);
// Returns the shorter way from one angle to the other: above -180, up to 180.
float DeltaAngle(float from, float to);

// One step of a critically damped spring, which approaches `to` softly and never overshoots. The caller keeps
// `velocity` between the steps. From rest, the spring covers about 60% of the distance in smoothTime seconds, and
// 98% in three times as long.
float SmoothDamp(float from, float to, float& velocity, float smoothTime, float deltaTime);
float SmoothDampAngle(float from, float to, float& velocity, float smoothTime, float deltaTime);

}  // namespace hc
