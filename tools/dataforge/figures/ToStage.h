// Converts the positions and rotations of posed skeletons to the types of the 3D engine, `stage`.
#pragma once

#include "stage/maths/Quaternion.h"
#include "tools/dataforge/pose/PoseMath.h"

namespace hc {

inline Vector3 ToStage(const pose::Vec& v) {
    return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z)};
}

inline Quaternion ToStage(const pose::Rotation& turn) {
    return Quaternion::LookRotation(ToStage(turn.forward), ToStage(turn.up));
}

}  // namespace hc
