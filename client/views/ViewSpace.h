// Converts the match engine's fixed-point values to the floats of the renderer (module `stage`). To place a widget over
// a point of the court, use PointToUi from stage/render/Camera.h.
#pragma once

#include "client/common/Geometry.h"

namespace hc {

inline float ToFloat(IM::Number number) {
    return static_cast<float>(number);
}
inline Vector3 ToStage(const IM::Vector3& v) {
    return IM::Utils::Convert(v);
}
// Normalises the rotation. With only ten fractional bits its length isn't exactly 1, which would scale a model.
inline Quaternion ToStage(const IM::Quaternion& q) {
    return IM::Utils::Convert(q).Normalized();
}

}  // namespace hc
