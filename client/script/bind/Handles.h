// Handles, through which scripts use native objects. A handle always knows whether its object still exists. It can
// check a Referable, a singleton or a config table directly, and a table's rows exist as long as the table. For any
// other object, the handle keeps the object or a copy alive, or looks for the object again in the member from which it
// came. If none of this is possible, the object can only be passed to a script's callback as an argument. Its handle is
// valid until the callback returns.
#pragma once

#include <string>

#include "base/ClassInfo.h"
#include "client/script/bind/LifetimeCheck.h"
#include "client/script/bind/LuaState.h"
#include "client/script/bind/Marshalling.h"

namespace hc {

struct Handle {
    const void* mark;       // distinguishes a handle from other userdata
    const TypeInfo* type;   // the object's own class if that is registered, otherwise its declared type
    const ClassInfo* info;  // nullptr for an unregistered class, whose objects scripts can only pass on
    void* object;
    LifetimeCheck lifetime;
};

// The source of a value that is passed to a script.
struct Origin {
    // The lifetime check of the object that returned the value. If the value is an argument of a script's callback,
    // this check succeeds only until the callback returns.
    const LifetimeCheck* lender = nullptr;
    // The member that returned the value, and its object. Through them the value can be found again.
    const MemberInfo* member = nullptr;
    void* holder = nullptr;

    std::shared_ptr<void> owner{};  // keeps the value itself alive
    // Looks the record up again, because it may have moved or gone.
    const std::function<void*()>* find = nullptr;
    bool isTemporary = false;  // the value is destroyed after the call, but an object to which it points isn't
    bool isElement = false;    // an element of a list or map
    bool isArgument = false;
    bool isConst = false;
};

void PushObject(Stack lua, const TypeInfo& type, void* object, const Origin& origin);
void PushHandle(Stack lua, const TypeInfo& type, void* object, LifetimeCheck lifetime);
// Returns a check that succeeds as long as the member still returns this object.
LifetimeCheck LifetimeCheckOfMember(const Origin& origin, const void* object);

// Returns nullptr if the value isn't a handle.
Handle* HandleAt(lua_State* lua, int index);
// Returns the handle's object as a pointer to `type`, without checking whether the object still exists. Returns nullptr
// if the object is of another type.
void* ObjectAs(const Handle& handle, const TypeInfo& type);
// Returns the class Transform for SceneObject, SceneObject for Transform, and nullptr for any other class. Scripts can
// use the members of both classes on either object.
const ClassInfo* OtherHalfOf(const ClassInfo& info);
// Returns whether the class is a config table. ConfigManager owns the only object of each such class.
bool IsConfigTable(const ClassInfo& info);
// Throws MissingError if the handle's object is gone.
void RequireAlive(const Handle& handle);
// Adds what all handles have in common to the metatable on top of the stack.
void AddHandleMetamethods(Stack lua);

// Returns the type's name for messages.
std::string NameOf(const TypeInfo& type);

}  // namespace hc
