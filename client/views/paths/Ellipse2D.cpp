#include "client/views/paths/Ellipse2D.h"

#include <cmath>

#include "client/common/CosmeticRandom.h"

namespace hc {

namespace {

// Transforms a point so that the ellipse becomes the unit circle.
Vector2 ToCircle(const Ellipse2D& ellipse, Vector2 point) {
    return {(point.x - ellipse.vPos.x) / ellipse.vExtends.x, (point.y - ellipse.vPos.y) / ellipse.vExtends.y};
}

// The reverse of ToCircle(), for a point in polar coordinates: a `radius` of 1 gives a point on the ellipse.
Vector2 FromCircle(const Ellipse2D& ellipse, float radians, float radius) {
    return ellipse.vPos +
           Vector2{std::cos(radians) * ellipse.vExtends.x, std::sin(radians) * ellipse.vExtends.y} * radius;
}

}  // namespace

bool Ellipse2D::IsPointInside(Vector2 point) const {
    return Length(ToCircle(*this, point)) < 1;
}

Vector2 Ellipse2D::GetRandomPoint() const {
    const float radians = CosmeticRandom::Instance().Range(0.0f, 2 * kPi);
    return FromCircle(*this, radians, std::sqrt(CosmeticRandom::Instance().Range(0.0f, 1.0f)));
}

Vector2 Ellipse2D::GetPointForDegree(int degrees) const {
    return FromCircle(*this, static_cast<float>(degrees % 360) * kDegToRad, 1);
}

bool Ellipse2D::CheckCollision(Vector2 from, Vector2 to) const {
    const Vector2 start = ToCircle(*this, from);
    const Vector2 way = ToCircle(*this, to) - start;
    const float nearest = way == Vector2() ? 0 : Clamp01(-Dot(start, way) / Dot(way, way));
    return Length(start + way * nearest) < 1;
}

}  // namespace hc
