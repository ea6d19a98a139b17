/*
 * Measures distances and directions on the floor by dropping the height first, finds intervals in
 * ascending lists, and computes angles in the x-y plane.
 */
#include "client/common/Geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "stage/objects/Transform.h"

namespace hc {

float GameUtils::HorizonalDistance(const Vector3& a, const Vector3& b) {
    return Length(StripV3Y(a - b));
}

Vector3 GameUtils::HorizonalNormalized(const Vector3& a, const Vector3& b) {
    return DummyV2Y(Normalized(StripV3Y(a - b)));
}

EDirection GameUtils::GetDirection(const Transform& base, const Vector3& target) {
    const Vector3 direction = HorizonalNormalized(target, base.position());
    // A target exactly above or below the base has no horizontal direction. It counts as being in
    // front.
    const float angle = direction == Vector3::zero ? 0 : Angle(direction, base.forward());
    if (angle < 45) return EDirection::eForward;
    if (angle >= 135) return EDirection::eBack;
    // The angle has no sign, so the cross product decides the side. With forward (0, 0, 1) and
    // direction (-1, 0, 0) its y is 1, which means left.
    return Cross(direction, base.forward()).y > 0 ? EDirection::eLeft : EDirection::eRight;
}

GameUtils::Bounds GameUtils::CreateBounds(const Vector3& max, const Vector3& min) {
    return {(max + min) / 2, max - min};
}

int32_t GameUtils::BinarySearchLess(const std::vector<IM::Number>& list, IM::Number item) {
    int32_t low = 0;
    int32_t high = static_cast<int32_t>(list.size()) - 1;
    // Stops when low and high are neighbours. In {10, 20, 30, 40}, 25 moves low to 1 and then high
    // to 2, so the result is 1. In {10, 20, 30}, 30 also gives 1, the start of the last interval.
    while (high - low > 1) {
        const int32_t middle = (low + high) / 2;
        if (list[middle] == item) return middle;
        (list[middle] > item ? high : low) = middle;
    }
    return low;
}

double CommonFunction::PointToAngle(const Vector3& origin, const Vector3& point, double eccentricity) {
    using std::numbers::pi;
    // A vertical line is handled first because the slope below would divide by zero. Two equal
    // points also end here and give 3 * pi / 2.
    if (point.x == origin.x) return point.y > origin.y ? pi / 2 : 3 * pi / 2;
    if (point.y == origin.y) return point.x > origin.x ? 0 : pi;
    // atan() only covers the right half of the plane, so the other quadrants are shifted. From (0,
    // 0) to (-1, 1) with eccentricity 1 it gives -pi / 4, and adding pi makes 3 * pi / 4.
    const double angle = std::atan(eccentricity * (origin.y - point.y) / (origin.x - point.x));
    if (point.x < origin.x) return angle + pi;
    return point.y < origin.y ? angle + 2 * pi : angle;
}

}  // namespace hc
