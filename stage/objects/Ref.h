// Ref is defined in base/, since it can also point to what isn't in the scene.
#pragma once

#include "base/Ref.h"
