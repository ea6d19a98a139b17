// The basket's net: open cloth that hangs on three bones, so that clips can let it swell and whip.
#pragma once

#include <memory>

#include "stage/draw/Mesh.h"

namespace hc {

std::shared_ptr<Mesh> MakeNet();

}  // namespace hc
