// What can be told of a type's way to the scripts without a state at hand.
#pragma once

#include "base/TypeInfo.h"

namespace hc {

// Whether a script gets a handle of it, and not a value of its own.
bool TravelsAsHandle(const TypeInfo& type);
// Whether such a handle can be guarded wherever its object comes from.
bool NeedsNoLender(const TypeInfo& type);

}  // namespace hc
