#include "client/script/bind/Classes.h"

#include <map>

#include "client/script/bind/Calls.h"
#include "client/script/bind/Values.h"

namespace hc {

namespace {

// Creates a metatable that finds members by name. Written in Lua, so that the JIT compiler can look up a method without
// calling native code. If a class has functions named "[]" and "[]=", they get and set all other names.
constexpr std::string_view kDispatch = R"(
local name, functions, getters, setters = ...
local function Refuse(key) error(name .. " has no member " .. tostring(key), 3) end
return {
    __index = function(self, key)
        local found = functions[key]
        if found then return found end
        found = getters[key]
        if found then return found(self) end
        found = type(self) == "userdata" and functions["[]"] or Refuse(key)
        return found(self, key)
    end,
    __newindex = function(self, key, value)
        local set = setters[key]
        if set then return set(self, value) end
        set = type(self) == "userdata" and functions["[]="] or Refuse(key)
        return set(self, key, value)
    end,
    __call = function(_, ...) return (functions.New or Refuse("New"))(...) end,
    __metatable = name,
})";

constexpr char kEvents = 0;
constexpr char kUndescribed = 0;

// Takes the tables of functions, getters and setters off the stack, and leaves a metatable.
void MakeMetatable(Stack lua, std::string_view name) {
    if (!PushFromRegistry(lua, kDispatch.data())) {
        if (luaL_loadbuffer(lua, kDispatch.data(), kDispatch.size(), "=binder") != 0) lua_error(lua);
        StoreInRegistry(lua, kDispatch.data());
    }
    lua_insert(lua, -4);
    PushText(lua, name);
    lua_insert(lua, -4);
    lua_call(lua, 4, 1);
}

void PushEmptyTables(Stack lua, int count) {
    for (; count > 0; --count) lua_newtable(lua);
}

using Functions = std::map<std::string_view, std::vector<Overload>>;

// Returns the functions of the class and its bases by name. The class's own overloads come before those of its bases.
// Constructors aren't inherited.
Functions FunctionsOf(const ClassInfo& info) {
    Functions functions;
    for (const ClassInfo* owner = &info; owner; owner = owner->base()) {
        for (const FunctionInfo& function : owner->functions()) {
            if (owner == &info || function.name != "New") functions[function.name].push_back({owner, &function});
        }
    }
    if (const ClassInfo* const half = OtherHalfOf(info)) {
        for (const FunctionInfo& function : half->functions()) functions[function.name].push_back({half, &function});
    }
    return functions;
}

// Adds getters and setters to the two tables on top of the stack.
void AddOwnMembers(Stack lua, const ClassInfo& info) {
    for (const MemberInfo& member : info.members()) {
        PushText(lua, member.name);
        PushGetter(lua, info, member);
        lua_rawset(lua, -4);
        PushText(lua, member.name);
        PushSetter(lua, info, member);
        lua_rawset(lua, -3);
    }
}

// Adds the members of the bases first, so that a class's own member hides one of its base.
void AddMembers(Stack lua, const ClassInfo& info) {
    if (info.base()) AddMembers(lua, *info.base());
    AddOwnMembers(lua, info);
}

// Adds operators to the metatable on top of the stack. They are functions that are registered with names such as
// "__add".
void AddOperators(Stack lua, const Functions& functions) {
    for (const auto& [name, overloads] : functions) {
        if (!name.starts_with("__")) continue;
        PushText(lua, name);
        PushMethod(lua, overloads);
        lua_rawset(lua, -3);
    }
}

// Pushes a metatable that finds the class's members. Handles and the class's global table both use one.
void PushDispatch(Stack lua, const ClassInfo& info, const Functions& functions) {
    lua_newtable(lua);
    for (const auto& [name, overloads] : functions) {
        PushText(lua, name);
        PushMethod(lua, overloads);
        lua_rawset(lua, -3);
    }
    PushEmptyTables(lua, 2);
    if (const ClassInfo* const half = OtherHalfOf(info)) AddOwnMembers(lua, *half);
    AddMembers(lua, info);
    MakeMetatable(lua, info.name());
}

void ConvertToHandleMetatable(Stack lua) {
    lua_pushnil(lua);
    lua_setfield(lua, -2, "__call");
    AddHandleMetamethods(lua);
}

template <void (Listeners::*change)(const Handle&, const LuaFunction&)>
int ChangeListeners(Stack lua) {
    const Handle* const event = HandleAt(lua, 1);
    if (!event || event->type->kind != TypeKind::Event) ThrowMismatch(lua, 1, "an event before a colon");
    RequireAlive(*event);
    LuaFunction function;
    ReadValue(lua, 2, TypeOf<LuaFunction>(), &function);
    (lua.state.listeners.*change)(*event, function);
    return 0;
}

void PushEventDispatch(Stack lua) {
    lua_newtable(lua);
    LuaState::SetFunction<&ChangeListeners<&Listeners::Add>>(lua, "Add");
    LuaState::SetFunction<&ChangeListeners<&Listeners::Remove>>(lua, "Remove");
    LuaState::SetFunction<&ChangeListeners<&Listeners::Set>>(lua, "Set");
    PushEmptyTables(lua, 2);
    MakeMetatable(lua, "Event");
}

void BindEnumeration(Stack lua, const ClassInfo& info) {
    for (const ClassInfo::Constant& constant : info.constants()) {
        PushText(lua, constant.name);
        lua_pushnumber(lua, static_cast<double>(constant.value));
        lua_rawset(lua, -3);
    }
}

}  // namespace

void PushMetatable(Stack lua, const TypeInfo& type) {
    const ClassInfo* const info = *type.described;
    const void* const key = type.kind == TypeKind::Event ? &kEvents
                            : info                       ? static_cast<const void*>(info)
                                                         : &kUndescribed;
    if (PushFromRegistry(lua, key)) return;
    Functions functions;
    if (key == &kEvents) {
        PushEventDispatch(lua);
    } else if (info) {
        functions = FunctionsOf(*info);
        PushDispatch(lua, *info, functions);
    } else {
        PushEmptyTables(lua, 3);
        MakeMetatable(lua, "An object whose class isn't described");
    }
    ConvertToHandleMetatable(lua);
    AddOperators(lua, functions);
    StoreInRegistry(lua, key);
}

void BindClass(Stack lua, const ClassInfo& info) {
    PushNamedTable(lua, info.name());
    BindEnumeration(lua, info);
    PushDispatch(lua, info, FunctionsOf(info));
    lua_setmetatable(lua, -2);
    lua_pop(lua, 1);
}

void PushNamedTable(Stack lua, std::string_view name) {
    lua_pushvalue(lua, LUA_GLOBALSINDEX);
    for (const std::string_view part : Split(name, '.')) {
        PushText(lua, part);
        lua_rawget(lua, -2);
        if (!lua_istable(lua, -1)) {
            lua_pop(lua, 1);
            lua_newtable(lua);
            PushText(lua, part);
            lua_pushvalue(lua, -2);
            lua_rawset(lua, -4);
        }
        lua_remove(lua, -2);
    }
}

}  // namespace hc
