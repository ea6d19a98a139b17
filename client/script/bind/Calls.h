// Calls in both directions. Scripts call native functions and callbacks, and read and set members. Native code calls a
// script's function as a callback with any signature.
#pragma once

#include <memory>
#include <span>

#include "client/script/bind/Handles.h"

namespace hc {

// Thrown if a script's arguments don't fit the function.
class ArgumentMismatch : public ArgumentError {
public:
    using ArgumentError::ArgumentError;
};

struct Overload {
    const ClassInfo* owner;
    const FunctionInfo* function;
};

// These push a function that scripts can call. If there are several overloads, the function selects one by the number
// of arguments, then by their types.
void PushMethod(Stack lua, std::span<const Overload> overloads);
void PushGetter(Stack lua, const ClassInfo& owner, const MemberInfo& member);  // (object)
void PushSetter(Stack lua, const ClassInfo& owner, const MemberInfo& member);  // (object, value)
void PushCallback(Stack lua, const TypeInfo& type, const void* callback);      // nil for an empty callback

// Calls a function with the arguments on the stack, and returns the number of results that it has pushed. Index 1 holds
// the object, unless the function is static.
int CallOverload(Stack lua, const Overload& overload);
// Pushes a member of the object at `index`.
void PushMember(Stack lua, int index, const ClassInfo& owner, const MemberInfo& member);

// Creates a native callback that calls a script's function. The callback does nothing once the Lua state is gone.
std::shared_ptr<Callee> CalleeOf(LuaFunction function);

}  // namespace hc
