// From the engine's fixed-point numbers to the stage's floats. From there on to the widgets leads PointToUi, beside the
// stage's Camera.
#pragma once

#include "client/common/Geometry.h"

namespace hc {

inline float ToFloat(IM::Number number) {
    return static_cast<float>(number);
}
inline Vector3 ToStage(const IM::Vector3& v) {
    return IM::Utils::Convert(v);
}
// The engine's ten bits leave a rotation a little short or long, which would scale a model.
inline Quaternion ToStage(const IM::Quaternion& q) {
    return IM::Utils::Convert(q).Normalized();
}

}  // namespace hc
