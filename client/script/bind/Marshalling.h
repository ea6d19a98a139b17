// Determines which types scripts use through handles. These functions need no Lua state.
#pragma once

#include "base/TypeInfo.h"

namespace hc {

// Returns whether scripts get an object of this type as a handle, not as a Lua value.
bool TravelsAsHandle(const TypeInfo& type);
// Returns true if scripts can get a handle to any object of this type, or to a copy of it. An object of any other type
// needs a lender: the object whose member or function returned it. If the lender offers no way to check whether the
// returned object still exists, the script gets an error instead of a handle.
bool NeedsNoLender(const TypeInfo& type);

}  // namespace hc
