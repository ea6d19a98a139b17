// A position and a rotation. All components begin as zero, so the rotation isn't the identity.
#pragma once

#include "matchcore/fixmath/Quaternion.h"

namespace IM {

struct Transform {
    Vector3 position;
    Quaternion rotation;
};

}  // namespace IM
