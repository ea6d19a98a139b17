// Described classes as scripts see them: a table under the class's name, and a metatable for its handles. Both reach
// all that the class and its bases have, and a name that it hasn't is an error, so that a slip of the pen is noticed.
#pragma once

#include <string_view>

#include "base/ClassInfo.h"
#include "client/script/bind/LuaState.h"

namespace hc {

// Of an object or an event; it is made when it is first needed.
void PushMetatable(Stack lua, const TypeInfo& type);
// A class, a namespace or an enumeration, under its name.
void BindClass(Stack lua, const ClassInfo& info);
// The global table of that dotted name, made if there is none.
void PushNamedTable(Stack lua, std::string_view name);

}  // namespace hc
