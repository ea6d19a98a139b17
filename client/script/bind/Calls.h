// Calls in both directions: a script calls described functions and native callbacks, reads and sets members; native
// code calls a script's function as a callback of any signature.
#pragma once

#include <memory>
#include <span>

#include "client/script/bind/Handles.h"

namespace hc {

// The arguments that a script has given don't suit the function.
class ArgumentMismatch : public ArgumentError {
public:
    using ArgumentError::ArgumentError;
};

struct Overload {
    const ClassInfo* owner;
    const FunctionInfo* function;
};

// These push a function for scripts. Among overloads it chooses by the number of arguments, then by their types.
void PushMethod(Stack lua, std::span<const Overload> overloads);
void PushGetter(Stack lua, const ClassInfo& owner, const MemberInfo& member);  // (object)
void PushSetter(Stack lua, const ClassInfo& owner, const MemberInfo& member);  // (object, value)
void PushCallback(Stack lua, const TypeInfo& type, const void* callback);      // nil for an empty one

// With the object at 1, unless it is static, and the arguments after it. Tells how many results it has pushed.
int CallOverload(Stack lua, const Overload& overload);
// Of the object at that index.
void PushMember(Stack lua, int index, const ClassInfo& owner, const MemberInfo& member);

// It does nothing once its state is gone.
std::shared_ptr<Callee> CalleeOf(LuaFunction function);

}  // namespace hc
