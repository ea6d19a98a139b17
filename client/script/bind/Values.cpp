/*
 * Moves values between the Lua stack and native memory, with a TypeInfo deciding at run time how
 * the memory is treated. PushValue() and ReadValue() choose a function by the type's kind, and
 * pointers and containers call back into them for what they hold. When pushing, an Origin travels
 * along and helps decide whether a script reaches the native object or gets a copy. When reading,
 * new objects live in a ValueStorage, and what must outlast the reading goes into the caller's
 * Temporaries. Fits() judges a Lua value without converting it, and may refuse what ReadValue()
 * would accept.
 */
#include "client/script/bind/Values.h"

#include <cmath>
#include <cstring>
#include <limits>
#include <utility>

#include "client/script/LuaStringBuffer.h"
#include "client/script/bind/Calls.h"
#include "client/script/bind/Pairs.h"
#include "client/script/bind/Records.h"
#include "client/script/bind/SharedRecords.h"
#include "matchcore/fixmath/Number.h"
#include "stage/maths/Colour.h"
#include "stage/maths/Quaternion.h"

namespace hc {

namespace {

using detail::At;

// --- numbers

// Up to this number, a Lua number can represent every integer exactly.
constexpr int64_t kMostExact = int64_t{1} << 53;

// Calls use(T()), where T is the integer type with the size and sign of `type`.
template <class Use>
void WithInteger(const TypeInfo& type, const Use& use) {
    switch (type.size) {
        case 1:
            return type.isSigned ? use(int8_t()) : use(uint8_t());
        case 2:
            return type.isSigned ? use(int16_t()) : use(uint16_t());
        case 4:
            return type.isSigned ? use(int32_t()) : use(uint32_t());
        // Any size other than 1, 2 or 4 is treated as 8 bytes.
        default:
            return type.isSigned ? use(int64_t()) : use(uint64_t());
    }
}

void PushInteger(Stack lua, const TypeInfo& type, const void* value) {
    WithInteger(type, [&]<class T>(T number) {
        // The argument only carries the type T. Copying the bytes works for enumerations too,
        // whose memory must not be read through a pointer to another type.
        std::memcpy(&number, value, sizeof(T));
        // A uint64_t is a text even if it is small, so scripts can rely on one type. An int64_t
        // becomes a text only beyond the limit: 9007199254740992 is still a number,
        // 9007199254740993 is a text.
        const bool isText =
            std::is_same_v<T, uint64_t> || std::cmp_greater(number, kMostExact) || std::cmp_less(number, -kMostExact);
        if (isText) return PushText(lua, std::to_string(number));
        lua_pushnumber(lua, static_cast<double>(number));
    });
}

double NumberAt(Stack lua, int index) {
    // lua_isnumber() also accepts a text that Lua can convert, such as "12".
    if (!lua_isnumber(lua, index)) ThrowMismatch(lua, index, "a number");
    return lua_tonumber(lua, index);
}

// Converts a number to the integer type T, without its fraction. Throws RangeError if T can't represent the number.
template <class T>
T WholeOf(double number) {
    using Limits = std::numeric_limits<T>;
    // The fraction is cut off before the lower limit is checked, so -0.5 becomes 0 even for an
    // unsigned type. For uint8_t, 255.9 is below 256 and becomes 255. For 64 bits, the maximum is
    // rounded up to a power of two and adding 1 changes nothing, so the limit is still right. The
    // condition is negated so that NaN, for which each comparison is false, throws as well.
    if (!(std::trunc(number) >= static_cast<double>(Limits::min()) && number < static_cast<double>(Limits::max()) + 1))
        throw RangeError(Format("{0} is out of range", number));
    return static_cast<T>(number);
}

void ReadInteger(Stack lua, int index, const TypeInfo& type, void* value) {
    const bool isText = lua_type(lua, index) == LUA_TSTRING;
    // A text that isn't a number is taken as the name of a member. A text such as "3" goes on to
    // be read as a number.
    if (isText && type.kind == TypeKind::Enumeration && type.read && !lua_isnumber(lua, index)) {
        return type.read(value, TextAt(lua, index));
    }
    WithInteger(type, [&]<class T>(T number) {
        // A text for a 64-bit type is parsed as an integer, since a detour through a double would
        // lose digits beyond 2^53. Smaller types fit into a double exactly.
        number = isText && sizeof(T) == 8 ? ParseStrict<T>(TextAt(lua, index)) : WholeOf<T>(NumberAt(lua, index));
        std::memcpy(value, &number, sizeof(T));
    });
}

// Accepts numbers as well, because lua_isstring() does. The result points to memory that Lua owns,
// so it is valid only while the string stays reachable in Lua.
std::string_view RequireText(Stack lua, int index) {
    if (!lua_isstring(lua, index)) ThrowMismatch(lua, index, "a text");
    return TextAt(lua, index);
}

// --- vectors and colours: a few floats in a row, each named by a letter

struct VectorClass {
    const TypeInfo& type;
    // Also the name of the global table that FindVectorClasses() looks up as the metatable.
    const char* name;
    // The letter at position i names the float at that position in the native object, so the order
    // must match the object's layout. For a Colour, "b" is the third float.
    std::string_view letters;
};
// The address of each entry is the registry key of its metatable.
constexpr VectorClass kVectorClasses[] = {{TypeOf<Vector3>(), "Vector3", "xyz"},
                                          {TypeOf<Vector2>(), "Vector2", "xy"},
                                          {TypeOf<Colour>(), "Colour", "rgba"},
                                          {TypeOf<Vector4>(), "Vector4", "xyzw"},
                                          {TypeOf<Quaternion>(), "Quaternion", "xyzw"}};

const VectorClass* VectorClassOf(const TypeInfo& type) {
    for (const VectorClass& vector : kVectorClasses) {
        if (vector.type.described == type.described) return &vector;
    }
    return nullptr;
}

void PushVector(Stack lua, const VectorClass& vector, const void* value) {
    lua_createtable(lua, 0, static_cast<int>(vector.letters.size()));
    for (size_t i = 0; i < vector.letters.size(); ++i) {
        PushText(lua, vector.letters.substr(i, 1));
        lua_pushnumber(lua, At<float>(static_cast<const char*>(value) + i * sizeof(float)));
        lua_rawset(lua, -3);
    }
    // If FindVectorClasses() hasn't stored a metatable for this class, the script gets a plain
    // table with the same fields.
    if (PushFromRegistry(lua, &vector)) lua_setmetatable(lua, -2);
}

// The table must have the first two fields, such as "x" and "y". So a Vector2 is accepted as a Vector3, but a list
// isn't.
void ReadVector(Stack lua, int index, const VectorClass& vector, void* value) {
    for (size_t i = 0; i < vector.letters.size(); ++i) {
        PushText(lua, vector.letters.substr(i, 1));
        // `index` must not be relative to the top, since the letter has just been pushed.
        // ReadValue() makes it absolute.
        lua_rawget(lua, index);
        if (!lua_isnil(lua, -1)) {
            // A later letter that is missing leaves its float as it was. Reading {x = 1, y = 2} as
            // a Vector3 sets two floats and doesn't touch z.
            At<float>(static_cast<char*>(value) + i * sizeof(float)) = static_cast<float>(NumberAt(lua, -1));
        } else if (i < 2) {
            ThrowMismatch(lua, index, Format("a {0}", vector.name));
        }
        lua_pop(lua, 1);
    }
}

// --- objects

bool IsLuaWrapper(const TypeInfo& type) {
    return Is<LuaValue>(type) || Is<LuaTable>(type) || Is<LuaFunction>(type);
}

// Returns whether scripts see values of this type as strings. Name, Layer and Tag are such types.
bool TravelsAsText(const TypeInfo& type) {
    // A type with `write` whose `described` leads to something travels as a handle instead, and
    // vectors travel as tables.
    return Is<LuaStringBuffer>(type) || (type.write && !*type.described && !VectorClassOf(type));
}

void PushAnyObject(Stack lua, const TypeInfo& type, const void* value, const Origin& origin) {
    if (TravelsAsHandle(type)) return PushObject(lua, type, const_cast<void*>(value), origin);
    if (const VectorClass* const vector = VectorClassOf(type)) return PushVector(lua, *vector, value);
    if (Is<LuaValue>(type)) return LuaState::Push(lua, At<LuaValue>(value));
    if (IsLuaWrapper(type)) return LuaState::Push(lua, At<LuaReference>(value));
    if (Is<LuaStringBuffer>(type)) return PushText(lua, At<LuaStringBuffer>(value).bytes());
    // What is left here are types for which TravelsAsText() is true because they have `write`, so
    // the call needs no check.
    PushText(lua, type.write(value));
}

// Returns the object whose handle is at this index of the stack; nullptr if there is no handle to an object of that
// type. Throws MissingError if the object is gone.
void* LivingObjectAt(Stack lua, int index, const TypeInfo& type) {
    const Handle* const handle = HandleAt(lua, index);
    void* const object = handle ? ObjectAs(*handle, type) : nullptr;
    if (object) RequireAlive(*handle);
    return object;
}

void ReadLuaWrapper(Stack lua, int index, const TypeInfo& type, void* value) {
    // Any Lua value fits a LuaValue, so a mismatch means that a table or a function was expected.
    if (!Fits(lua, index, type)) ThrowMismatch(lua, index, Is<LuaTable>(type) ? "a table" : "a function");
    const LuaValue read = LuaState::ValueAt(lua, index);
    if (Is<LuaTable>(type)) {
        At<LuaTable>(value) = read.table();
    } else if (Is<LuaFunction>(type)) {
        At<LuaFunction>(value) = read.function();
    } else {
        At<LuaValue>(value) = read;
    }
}

// Tries the possible forms in turn: a Lua wrapper, a vector's table, a handle, and then a text or
// number that can stand for the object. A handle to a type without `assign` can't be copied and
// ends in the mismatch below.
void ReadObject(Stack lua, int index, const TypeInfo& type, void* value) {
    const int given = lua_type(lua, index);
    const VectorClass* const vector = VectorClassOf(type);
    if (IsLuaWrapper(type)) {
        ReadLuaWrapper(lua, index, type, value);
    } else if (vector && given == LUA_TTABLE) {
        ReadVector(lua, index, *vector, value);
    } else if (const void* const object = LivingObjectAt(lua, index, type); object && type.assign) {
        type.assign(value, object);
    } else if (Is<LuaStringBuffer>(type)) {
        At<LuaStringBuffer>(value) = LuaStringBuffer(std::string(RequireText(lua, index)));
    } else if (Is<IM::Number>(type) && given == LUA_TNUMBER) {
        // Rounds to the nearest step before WholeOf() cuts off the fraction, because a product may
        // fall just below a whole number: 0.29 * 100 is 28.999999999999996 as a double. WholeOf()
        // still refuses what doesn't fit into 32 bits.
        At<IM::Number>(value).raw = WholeOf<int32_t>(std::round(lua_tonumber(lua, index) * IM::Number::FRACTION_RANGE));
    } else if (type.read && given == LUA_TSTRING) {
        type.read(value, TextAt(lua, index));
    } else {
        ThrowMismatch(lua, index, "a " + NameOf(type));
    }
}

void PushAnyRecord(Stack lua, const RecordInfo& info, const void* value, const Origin& origin) {
    // Without an owner or a way to find the record again, a shared table couldn't tell when the
    // record is gone. So such a record is copied, as are constant records and elements of
    // containers.
    if (origin.isConst || origin.isElement || !(origin.owner || origin.find)) return PushRecord(lua, info, value);
    // This pointer leads to the record but shares the ownership of the object around it, so
    // holding the record keeps that whole object alive.
    const std::shared_ptr<void> owner =
        origin.owner ? std::shared_ptr<void>(origin.owner, const_cast<void*>(value)) : nullptr;
    // With an owner the address can't change, so a fixed one is enough. Otherwise the record is
    // looked up again at each access through the Origin's `find`.
    PushSharedRecord(
        lua, info, value,
        {owner ? std::function<void*()>([address = owner.get()] { return address; }) : *origin.find, owner});
}

// --- pointers

void PushPointer(Stack lua, const TypeInfo& type, const void* value, const Origin& origin) {
    const void* const target = type.target(value);
    if (!target) return lua_pushnil(lua);
    Origin pointed = origin;
    // A pointer that can't be given a target is taken as the sole owner. Its object lives and dies
    // with the holder, so the holder's Origin stays valid for it. For other pointers, the
    // ownership and constness come from the pointer itself.
    const bool isSoleOwner = !type.setTarget;
    if (!isSoleOwner) {
        pointed.owner = type.owner ? type.owner(value) : nullptr;
        pointed.isTemporary = false;
        pointed.isConst = type.isToConst;
    }
    PushValue(lua, *type.element, target, pointed);
}

// Sets a pointer from nil, a text, a handle, a shared record's table or a value that has to be
// built first. Whatever the source, `lifetime` then says what keeps the target alive, and the
// checks at the end compare this with what the pointer needs.
void ReadPointer(Stack lua, int index, const TypeInfo& type, void* value, Temporaries* temporaries) {
    if (!type.setTarget) throw ArgumentError("a script can't pass on the ownership of an object");
    if (lua_isnoneornil(lua, index)) return type.setTarget(value, nullptr, nullptr);
    const TypeInfo& element = *type.element;
    // A text can stand for an asset (its path) or a font (its name).
    if (type.read && !type.extra && lua_type(lua, index) == LUA_TSTRING) return type.read(value, TextAt(lua, index));

    LifetimeCheck lifetime;
    void* target = LivingObjectAt(lua, index, element);
    if (target) {
        // The pointer gets the original object, with the same lifetime as the script's handle.
        lifetime = HandleAt(lua, index)->lifetime;
    } else if (type.owner && element.record && (lifetime.owner = SharedRecordAt(lua, index, *element.record))) {
        // Only an owning pointer gets the shared record itself. For a bare pointer, the table is
        // read into a new record below.
        target = lifetime.owner.get();
    } else {
        // The new object lives in this storage, so the storage becomes its owner.
        const auto storage = std::make_shared<ValueStorage>();
        target = ReadArgument(lua, index, element, *storage, temporaries);
        lifetime.owner = storage;
    }
    if (type.owner && !lifetime.owner)
        throw ArgumentError(Format("this {0} can't be shared, since the script doesn't own it", NameOf(element)));
    // A bare pointer doesn't keep its target alive. If only `lifetime.owner` does so, the owner is
    // handed to the caller's list, which has to outlast the use of the pointer. Without such a
    // list, the target could be destroyed on return, so the value is refused.
    if (!type.owner && lifetime.owner && lifetime.ref == RefId()) {
        if (!temporaries)
            throw ArgumentError(Format("this {0} would be destroyed while it is still in use", NameOf(element)));
        temporaries->push_back(lifetime.owner);
    }
    type.setTarget(value, target, lifetime.owner);
}

// --- containers

void PushContainer(Stack lua, const TypeInfo& type, const void* value, const Origin& origin) {
    struct Walk {
        Stack lua;
        const TypeInfo& type;
        Origin origin;
        int count = 0;
        int keys = 0;  // stack index of the list of a map's keys
    } walk{lua, type, origin};
    // Marks what lies in a list, map or pair, so that PushAnyRecord() copies records there. The
    // content of an optional keeps the mark that the optional itself has.
    walk.origin.isElement = origin.isElement || type.kind != TypeKind::Optional;
    RequireStackSpace(lua);
    if (type.kind != TypeKind::Optional) lua_newtable(lua);
    if (type.kind == TypeKind::Map) {
        lua_newtable(lua);
        // From here on, the map's table is directly below the list of its keys, which is how the
        // walk addresses both.
        walk.keys = lua_gettop(lua);
    }
    // The callback captures nothing and gets its state through `context`. It is called once for
    // each element, with a null key if the container has none.
    type.each(value, &walk, [](void* context, const void* key, const void* element) {
        Walk& at = *static_cast<Walk*>(context);
        ++at.count;
        if (key) PushValue(at.lua, *at.type.key, key, at.origin);
        PushValue(at.lua, *at.type.element, element, at.origin);
        if (at.type.kind == TypeKind::List) {
            // The count also rises for a null pointer, which is pushed as nil, so the list then
            // has a gap and the later elements keep their places.
            lua_rawseti(at.lua, -2, at.count);
        } else if (at.type.kind == TypeKind::Map) {
            // The key is needed twice: a copy goes into the list of keys, and the original goes
            // into the map together with the value.
            lua_pushvalue(at.lua, -2);
            lua_rawseti(at.lua, at.keys, at.count);
            lua_rawset(at.lua, at.keys - 1);
        } else if (at.type.kind == TypeKind::Pair) {
            // The value is on top and the key below it, so the value is stored first. Afterwards
            // the table is one place nearer to the top.
            lua_setfield(at.lua, -3, "Value");
            lua_setfield(at.lua, -2, "Key");
        }
    });
    // If the optional had a value, the walk has left it on the stack as the result.
    if (type.kind == TypeKind::Optional && walk.count == 0) lua_pushnil(lua);
    if (walk.keys) SetOrder(lua);
}

// Adds the value on top of the stack to a container. If the container has keys, the key is below the value. Pops both.
void AddElement(Stack lua, const TypeInfo& type, void* holder, size_t place, Temporaries* temporaries) {
    // Key and element are both read completely before add() is called, so a value that can't be
    // converted adds nothing to the container.
    ValueStorage keyRoom, elementRoom;
    void* const key = type.key ? keyRoom.Make(*type.key) : nullptr;
    if (key) ReadValue(lua, -2, *type.key, key, temporaries);
    void* const element = elementRoom.Make(*type.element);
    ReadValue(lua, -1, *type.element, element, temporaries);
    type.add(holder, place, key, element);
    lua_pop(lua, key ? 2 : 1);
}

void ReadContainer(Stack lua, int index, const TypeInfo& type, void* value, Temporaries* temporaries) {
    if (!type.add) throw ArgumentError("a script can't fill this kind of list");
    RequireStackSpace(lua);
    if (type.kind == TypeKind::Optional) {
        // An optional that is given nil stays as it was, which is empty if it has just been made.
        if (lua_isnoneornil(lua, index)) return;
        // AddElement() pops what it reads, so it gets a copy.
        lua_pushvalue(lua, index);
        return AddElement(lua, type, value, 0, temporaries);
    }
    if (type.read && lua_type(lua, index) == LUA_TSTRING) return type.read(value, TextAt(lua, index));
    if (!lua_istable(lua, index)) ThrowMismatch(lua, index, "a table");
    if (type.kind == TypeKind::Pair) {
        lua_getfield(lua, index, "Key");
        lua_getfield(lua, index, "Value");
        AddElement(lua, type, value, 0, temporaries);
    } else if (type.kind == TypeKind::List) {
        for (size_t place = 0, count = lua_objlen(lua, index); place < count; ++place) {
            lua_rawgeti(lua, index, static_cast<int>(place) + 1);
            // Leaving out an element would give the container a different length than the script's
            // list, so a gap is an error. In {1, nil, 3} with a length of 3, element 2 is named.
            if (lua_isnil(lua, -1)) throw ArgumentError(Format("it has no element {0}", place + 1));
            AddElement(lua, type, value, place, temporaries);
        }
    } else {
        // Reading may convert a key to a string, which would disturb the walk. So AddElement() gets copies.
        ForEachEntry(lua, index, [&] {
            lua_pushvalue(lua, -2);
            lua_pushvalue(lua, -2);
            AddElement(lua, type, value, 0, temporaries);
        });
    }
}

void ReadCallback(Stack lua, int index, const TypeInfo& type, void* value) {
    // nil leaves the callback as it was.
    if (lua_isnoneornil(lua, index)) return;
    if (!lua_isfunction(lua, index) || !type.bind) ThrowMismatch(lua, index, "a function");
    type.bind(value, CalleeOf(LuaState::ValueAt(lua, index).function()));
}

bool FitsObject(Stack lua, int index, const TypeInfo& type) {
    if (Is<LuaValue>(type)) return true;
    if (Is<LuaTable>(type)) return lua_istable(lua, index) || lua_isnoneornil(lua, index);
    if (Is<LuaFunction>(type)) return lua_isfunction(lua, index) || lua_isnoneornil(lua, index);
    // Any table fits here. Whether it has the needed letters is checked only when ReadVector()
    // reads it.
    if (VectorClassOf(type)) return lua_istable(lua, index);
    if (TravelsAsText(type)) return lua_type(lua, index) == LUA_TSTRING;
    const Handle* const handle = HandleAt(lua, index);
    // A handle also fits if its object is gone. Reading it then throws MissingError.
    return handle && ObjectAs(*handle, type);
}

}  // namespace

void PushValue(Stack lua, const TypeInfo& type, const void* value, const Origin& origin) {
    switch (type.kind) {
        case TypeKind::Bool:
            return lua_pushboolean(lua, At<bool>(value));
        case TypeKind::Integer:
        case TypeKind::Enumeration:
            return PushInteger(lua, type, value);
        case TypeKind::Float:
            return lua_pushnumber(lua, type.size == sizeof(float) ? At<float>(value) : At<double>(value));
        case TypeKind::Text:
            return PushText(lua, At<std::string>(value));
        case TypeKind::StringView:
            return PushText(lua, At<std::string_view>(value));
        case TypeKind::CString:
            // lua_pushstring() turns a null pointer into nil.
            return lua_pushstring(lua, At<const char*>(value));
        case TypeKind::Object:
            return PushAnyObject(lua, type, value, origin);
        case TypeKind::Record:
            return PushAnyRecord(lua, *type.record, value, origin);
        case TypeKind::Pointer:
            return PushPointer(lua, type, value, origin);
        case TypeKind::Optional:
        case TypeKind::List:
        case TypeKind::Map:
        case TypeKind::Pair:
            return PushContainer(lua, type, value, origin);
        case TypeKind::Callback:
            return PushCallback(lua, type, value);
        case TypeKind::Event:
            // The handle to an event needs the object that contains the event to check its
            // lifetime, and only a member's Origin tells which object that is.
            if (!origin.member) throw ArgumentError("An event can only be reached as a member.");
            return PushHandle(lua, type, const_cast<void*>(value), LifetimeCheckOfMember(origin, value));
    }
}

void ReadValue(Stack lua, int index, const TypeInfo& type, void* value, Temporaries* temporaries) {
    // The functions below push values while they read, which would shift an index that counts from
    // the top.
    index = Absolute(lua, index);
    switch (type.kind) {
        case TypeKind::Bool:
            // nil counts as false here, although Fits() accepts only a real boolean.
            if (!lua_isboolean(lua, index) && !lua_isnil(lua, index)) ThrowMismatch(lua, index, "true or false");
            At<bool>(value) = lua_toboolean(lua, index);
            return;
        case TypeKind::Integer:
        case TypeKind::Enumeration:
            return ReadInteger(lua, index, type, value);
        case TypeKind::Float:
            if (type.size == sizeof(float)) {
                At<float>(value) = static_cast<float>(NumberAt(lua, index));
            } else {
                At<double>(value) = NumberAt(lua, index);
            }
            return;
        case TypeKind::Text:
            At<std::string>(value) = RequireText(lua, index);
            return;
        case TypeKind::StringView:
            // Neither this view nor the pointer of the next case copies the text. The Lua value
            // must stay reachable for as long as the native side uses them.
            At<std::string_view>(value) = RequireText(lua, index);
            return;
        case TypeKind::CString:
            At<const char*>(value) = RequireText(lua, index).data();
            return;
        case TypeKind::Object:
            return ReadObject(lua, index, type, value);
        case TypeKind::Record:
            return ReadRecord(lua, index, *type.record, value);
        case TypeKind::Pointer:
            return ReadPointer(lua, index, type, value, temporaries);
        case TypeKind::Optional:
        case TypeKind::List:
        case TypeKind::Map:
        case TypeKind::Pair:
            return ReadContainer(lua, index, type, value, temporaries);
        case TypeKind::Callback:
            return ReadCallback(lua, index, type, value);
        case TypeKind::Event:
            throw ArgumentError("a script can't make an event");
    }
}

// Returns the address of a value of this type. For a handle this is the original object, so a
// function that gets it can change it. Otherwise it is a new value in `storage`, which must live
// as long as the address is used.
void* ReadArgument(Stack lua, int index, const TypeInfo& type, ValueStorage& storage, Temporaries* temporaries) {
    if (type.kind == TypeKind::Object) {
        if (void* const object = LivingObjectAt(lua, index, type)) return object;
        // A type that can't be constructed has no room in `storage`, so only a handle will do for
        // it.
        if (!type.construct) ThrowMismatch(lua, index, "a " + NameOf(type));
    }
    void* const value = storage.Make(type);
    ReadValue(lua, index, type, value, temporaries);
    return value;
}

// Checks little more than the Lua type. It is often stricter than ReadValue(): the text "12"
// doesn't fit a Float, though NumberAt() would convert it. It may also accept what reading
// refuses, such as a table with wrong fields.
bool Fits(Stack lua, int index, const TypeInfo& type) {
    const int given = lua_type(lua, index);
    switch (type.kind) {
        case TypeKind::Bool:
            return given == LUA_TBOOLEAN;
        case TypeKind::Integer:
            // 3.0 fits and 2.5 doesn't, although reading would cut it to 2. The range isn't
            // checked. Texts fit 64-bit types because PushInteger() produces them for large
            // numbers.
            return (given == LUA_TNUMBER && std::trunc(lua_tonumber(lua, index)) == lua_tonumber(lua, index)) ||
                   (given == LUA_TSTRING && type.size == 8);
        case TypeKind::Enumeration:
        case TypeKind::Float:
            return given == LUA_TNUMBER;
        case TypeKind::Text:
        case TypeKind::StringView:
        case TypeKind::CString:
            return given == LUA_TSTRING;
        case TypeKind::Object:
            return FitsObject(lua, index, type);
        case TypeKind::Pointer:
        case TypeKind::Optional:
            // What isn't nil must fit the type inside, so an optional pointer to a vector accepts
            // nil or a table.
            return lua_isnoneornil(lua, index) || Fits(lua, index, *type.element);
        case TypeKind::Record:
        case TypeKind::List:
        case TypeKind::Map:
        case TypeKind::Pair:
            return given == LUA_TTABLE;
        case TypeKind::Callback:
            return given == LUA_TFUNCTION || lua_isnoneornil(lua, index);
        case TypeKind::Event:
            break;
    }
    return false;
}

bool TakesNil(const TypeInfo& type) {
    return type.kind == TypeKind::Pointer || type.kind == TypeKind::Optional || type.kind == TypeKind::Callback ||
           IsLuaWrapper(type);
}

bool TravelsAsHandle(const TypeInfo& type) {
    // PushAnyObject() relies on this being the exact remainder: an object is a vector, a Lua
    // wrapper, a text or, failing these, a handle.
    return type.kind == TypeKind::Object && !VectorClassOf(type) && !IsLuaWrapper(type) && !TravelsAsText(type);
}

// Keeps the scripts' own vector tables as metatables for PushVector(). The globals must exist by
// the time of this call, because a missing one is skipped without an error.
void FindVectorClasses(Stack lua) {
    for (const VectorClass& vector : kVectorClasses) {
        lua_getglobal(lua, vector.name);
        if (lua_istable(lua, -1)) StoreInRegistry(lua, &vector);
        lua_pop(lua, 1);
    }
}

void ThrowMismatch(Stack lua, int index, std::string_view expected) {
    // For a handle, the message names the native type, which tells a script's author more than the
    // Lua type. A number in place of a table gives "a table is expected, not a number".
    const Handle* const handle = HandleAt(lua, index);
    const std::string given = handle                        ? "a " + NameOf(*handle->type)
                              : lua_isnoneornil(lua, index) ? "nil"
                                                            : Format("a {0}", luaL_typename(lua, index));
    throw ArgumentError(Format("{0} is expected, not {1}", expected, given));
}

void RequireStackSpace(Stack lua) {
    constexpr int kFullestStack = 200;
    // Each level of nesting keeps values on the stack, so its height shows the depth. The limit
    // turns very deep or endless nesting into an error for the script, and lua_checkstack() makes
    // room for the pushes of the next level.
    if (lua_gettop(lua) > kFullestStack || !lua_checkstack(lua, LUA_MINSTACK))
        throw ArgumentError("it is nested too deeply");
}

}  // namespace hc
