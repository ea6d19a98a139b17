// How values of a type are passed to scripts, as far as that can be said without a Lua state.
#pragma once

#include "base/TypeInfo.h"

namespace hc {

// Whether scripts get a handle to the object, not a Lua value.
bool TravelsAsHandle(const TypeInfo& type);
// Whether scripts can get a handle to such an object wherever it comes from.
bool NeedsNoLender(const TypeInfo& type);

}  // namespace hc
