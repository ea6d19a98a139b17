// What the angles of two- and three-dimensional vectors share.
#pragma once

#include "matchcore/fixmath/Math.h"

namespace IM {

// The angle between two vectors, from their exact dot products with themselves and with each other.
inline Number VectorAngle(int64_t aa, int64_t bb, int64_t ab) {
    const int32_t lengths = Math::Sqrt((aa >> Number::FRACTION_BITS) * (bb >> Number::FRACTION_BITS));
    if (lengths == 0) return Math::HALF_PI;
    return Math::Acos(Math::Clamp(Number::Raw(ab / lengths), Number::minus_one, Number::one));
}

}  // namespace IM
