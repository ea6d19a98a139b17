// Converts vectors to the type that messages use.
#pragma once

#include "matchcore/fixmath/Vector3.h"
#include "schema/Namespaces.h"
#include "schema/msg/MatchTurns.h"
#include "stage/maths/Vector.h"

namespace hc::GameUtils {

inline msg::SVector3 Convert(const Vector3& v) {
    return {.x = v.x, .y = v.y, .z = v.z};
}

// Copies the raw fixed-point values, so that nothing is rounded: 1 metre is 1024.
inline msg::SVector3 Convert(const IM::Vector3& v) {
    return {.x = static_cast<double>(v.x.raw), .y = static_cast<double>(v.y.raw), .z = static_cast<double>(v.z.raw)};
}

}  // namespace hc::GameUtils
