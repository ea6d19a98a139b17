// Float geometry for what is shown: places on the floor, directions, and the way from the match's fixed-point values to
// the stage's. Nothing computed here may flow back into a match.
#pragma once

#include <cstdint>
#include <vector>

#include "matchcore/fixmath/Quaternion.h"
#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/Directions.h"
#include "stage/maths/Colour.h"
#include "stage/maths/Quaternion.h"
#include "stage/maths/Vector.h"

namespace IM::Utils {

inline hc::Vector3 Convert(const Vector3& v) {
    return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z)};
}
inline hc::Quaternion Convert(const Quaternion& q) {
    return {static_cast<float>(q.x), static_cast<float>(q.y), static_cast<float>(q.z), static_cast<float>(q.w)};
}

}  // namespace IM::Utils

namespace hc {

class Transform;

namespace GameUtils {

inline constexpr Colour red = {1, 0, 0, 1};
inline constexpr Colour yellow = {1, 0.85f, 0, 1};
inline constexpr Colour green = {0.02f, 0.94f, 0.1f, 1};

struct Bounds {
    Vector3 center;
    Vector3 size;
};

constexpr float Vector2Cross(Vector2 a, Vector2 b) {
    return a.x * b.y - a.y * b.x;
}
// Onto the floor's plan, and back.
constexpr Vector2 StripV3Y(const Vector3& v) {
    return {v.x, v.z};
}
constexpr Vector3 DummyV2Y(Vector2 v) {
    return {v.x, 0, v.y};
}
float HorizonalDistance(const Vector3& a, const Vector3& b);
// From b to a.
Vector3 HorizonalNormalized(const Vector3& a, const Vector3& b);
// Forward, left, right or back, as `base` sees it.
EDirection GetDirection(const Transform& base, const Vector3& target);
Bounds CreateBounds(const Vector3& max, const Vector3& min);

// Between which two neighbours of an ascending list the item lies: the index of the lower. What lies outside counts to
// the first or the last pair; 0 when there is no pair.
int32_t BinarySearchLess(const std::vector<IM::Number>& list, IM::Number item);

}  // namespace GameUtils

namespace CommonFunction {
// Around the origin in the x-y plane, from 0 up to two pi; `eccentricity` stretches the slope.
double PointToAngle(const Vector3& origin, const Vector3& point, double eccentricity);
}  // namespace CommonFunction

}  // namespace hc
