// Determines which types scripts use through handles. These functions need no Lua state.
#pragma once

#include "base/TypeInfo.h"

namespace hc {

// Whether scripts get a handle to the object, not a Lua value.
bool TravelsAsHandle(const TypeInfo& type);
// Whether scripts can get a handle to any object of this type: the object can be copied, or its existence can be
// checked directly. Otherwise that depends on the member or function that returns the object.
bool NeedsNoLender(const TypeInfo& type);

}  // namespace hc
