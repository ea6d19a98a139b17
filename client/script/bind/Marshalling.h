// Determines which types scripts use through handles. These functions need no Lua state.
#pragma once

#include "base/TypeInfo.h"

namespace hc {

// Returns whether scripts get an object of this type as a handle, not as a Lua value.
bool TravelsAsHandle(const TypeInfo& type);
// Returns true if scripts can get a handle to any object of this type, or to a copy of it. For other types, that
// depends on the lender, the object whose member or function returned this one. If the lender offers no way to check
// whether the returned object still exists, the script gets an error instead of a handle.
bool NeedsNoLender(const TypeInfo& type);

}  // namespace hc
