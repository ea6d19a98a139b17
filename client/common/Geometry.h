// Geometry with floats, for display only: positions on the floor, directions, and the conversion of a match's
// fixed-point values. A match must not use any of these results.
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
// StripV3Y() drops a position's height, which leaves floor coordinates. DummyV2Y() converts those back, with a height
// of 0.
constexpr Vector2 StripV3Y(const Vector3& v) {
    return {v.x, v.z};
}
constexpr Vector3 DummyV2Y(Vector2 v) {
    return {v.x, 0, v.y};
}
float HorizonalDistance(const Vector3& a, const Vector3& b);
// Returns the horizontal direction from b to a, with length 1.
Vector3 HorizonalNormalized(const Vector3& a, const Vector3& b);
// Returns on which side of `base` the target is: in front, left, right or behind.
EDirection GetDirection(const Transform& base, const Vector3& target);
Bounds CreateBounds(const Vector3& max, const Vector3& min);

// Finds the interval of an ascending list that contains the item, and returns the index of its lower end. An item
// outside the list belongs to the first or the last interval. Returns 0 for fewer than two elements.
int32_t BinarySearchLess(const std::vector<IM::Number>& list, IM::Number item);

}  // namespace GameUtils

namespace CommonFunction {
// Returns the angle of the line from `origin` to `point` in the x-y plane, in radians from 0 up to two pi.
// `eccentricity` multiplies the slope of the line.
double PointToAngle(const Vector3& origin, const Vector3& point, double eccentricity);
}  // namespace CommonFunction

}  // namespace hc
