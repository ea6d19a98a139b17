// Makes classes that are registered for reflection available to scripts. Each class has a global table with its name,
// and a metatable for handles to its objects. Both give access to all members of the class and its bases. An unknown
// name is an error, so that typing mistakes are noticed.
#pragma once

#include <string_view>

#include "base/ClassInfo.h"
#include "client/script/bind/LuaState.h"

namespace hc {

// Pushes the metatable for handles to an object or event. It is created on first use.
void PushMetatable(Stack lua, const TypeInfo& type);
// Creates the global table of a class, a namespace or an enumeration.
void BindClass(Stack lua, const ClassInfo& info);
// Pushes the global table with that dotted name. Creates it if there is none.
void PushNamedTable(Stack lua, std::string_view name);

}  // namespace hc
