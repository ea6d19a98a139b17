// Determines which types scripts use through handles. These functions need no Lua state.
#pragma once

#include "base/TypeInfo.h"

namespace hc {

// Whether scripts get an object of this type as a handle, not as a Lua value.
bool TravelsAsHandle(const TypeInfo& type);
// Whether scripts can get a handle to every object of this type, because the object can be copied, or its existence can
// be checked directly. For other types, it depends on the member or function that returns the object.
bool NeedsNoLender(const TypeInfo& type);

}  // namespace hc
