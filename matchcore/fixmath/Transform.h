// A place and a facing that several objects share. Both begin as zero, the rotation too.
#pragma once

#include "matchcore/fixmath/Quaternion.h"

namespace IM {

struct Transform {
    Vector3 position;
    Quaternion rotation;
};

}  // namespace IM
