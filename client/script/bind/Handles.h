// What a script holds of a native object. No pointer goes out unguarded: an object says itself when it is gone (a
// Referable, a singleton, a table), or is shared, or is found again where it came from, or is copied. What allows none
// of these is refused.
#pragma once

#include <string>

#include "base/ClassInfo.h"
#include "client/script/bind/LifetimeCheck.h"
#include "client/script/bind/LuaState.h"
#include "client/script/bind/Marshalling.h"

namespace hc {

struct Handle {
    const void* mark;       // tells it from the userdata of other libraries
    const TypeInfo* type;   // the most derived that is known
    const ClassInfo* info;  // none for a class without description, which scripts can only pass on
    void* object;
    LifetimeCheck lifetime;
};

// Where a value on its way to a script comes from.
struct Origin {
    const LifetimeCheck* lender = nullptr;  // of the object that was asked, or of the call whose argument it is
    // With these it can be found again.
    const MemberInfo* member = nullptr;
    void* holder = nullptr;

    std::shared_ptr<void> owner{};  // of the value itself
    bool isTemporary = false;       // it ends with this call, though what it points to does not
    bool isElement = false;         // of a list or map
    bool isArgument = false;
    bool isConst = false;
};

void PushObject(Stack lua, const TypeInfo& type, void* object, const Origin& origin);
void PushHandle(Stack lua, const TypeInfo& type, void* object, LifetimeCheck lifetime);
// Holds while the member still gives that very object.
LifetimeCheck LifetimeCheckOfMember(const Origin& origin, const void* object);

// None for any other value.
Handle* HandleAt(lua_State* lua, int index);
// Its object as one of that type, dead or alive; none when it is of another.
void* ObjectAs(const Handle& handle, const TypeInfo& type);
// Scene objects and their transforms stand for each other: scripts may use either as if it were both. None for any
// other class.
const ClassInfo* OtherHalfOf(const ClassInfo& info);
// There is one of each, which the registry owns.
bool IsTable(const ClassInfo& info);
// Throws MissingError when its object is gone.
void RequireAlive(const Handle& handle);
// Gives the metatable on top what all handles have.
void AddHandleMetamethods(Stack lua);

// For messages.
std::string NameOf(const TypeInfo& type);

}  // namespace hc
