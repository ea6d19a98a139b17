// Float helpers for what is shown: following, fading, turning. Angles are in degrees. The match must not use them,
// since its numbers are fixed-point.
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
// Held at the ends: t below 0 gives from, above 1 gives to.
inline float Lerp(float from, float to, float t) {
    return from + (to - from) * Clamp01(t);
}
// Equal but for rounding, whatever the size of the two.
bool IsAbout(float a, float b);
// By at most maxStep, and never past the target.
float MoveTowards(float from, float to, float maxStep);
// The short way from one angle to the other: above -180, up to 180.
float DeltaAngle(float from, float to);

// One step of a soft approach, like a spring that never swings over. `velocity` is the caller's to keep between
// the steps; the target is reached after roughly smoothTime seconds.
float SmoothDamp(float from, float to, float& velocity, float smoothTime, float deltaTime);
float SmoothDampAngle(float from, float to, float& velocity, float smoothTime, float deltaTime);

}  // namespace hc
