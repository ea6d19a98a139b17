/*
 * Computes lengths, directions and angles from exact 64-bit dot products, so rounding comes only
 * at the end.
 */
#include "matchcore/fixmath/Vector2.h"

#include "base/Format.h"
#include "matchcore/fixmath/VectorAngle.h"

namespace IM {

Vector2 Vector2::normalized() const {
    const Number length = magnitude();
    // A zero vector has no direction and stays zero.
    return length == Number::zero ? *this : *this / length;
}

Number Vector2::AngleRad(Vector2 a, Vector2 b) {
    return VectorAngle(_Dot(a, a), _Dot(b, b), _Dot(a, b));
}

std::string Vector2::ToString() const {
    return hc::Format("({0}, {1})", x, y);
}

}  // namespace IM
