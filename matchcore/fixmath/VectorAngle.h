// Computes angles for both Vector2 and Vector3.
#pragma once

#include "matchcore/fixmath/Math.h"

namespace IM {

// Returns the angle between vectors a and b in radians, from their exact dot products a*a, b*b and a*b.
inline Number VectorAngle(int64_t aa, int64_t bb, int64_t ab) {
    const int32_t lengths = Math::Sqrt((aa >> Number::FRACTION_BITS) * (bb >> Number::FRACTION_BITS));
    if (lengths == 0) return Math::HALF_PI;
    return Math::Acos(Math::Clamp(Number::Raw(ab / lengths), Number::minus_one, Number::one));
}

}  // namespace IM
