#include "client/script/LuaTool.h"

#include "base/OrderedMap.h"
#include "client/script/bind/Calls.h"

namespace hc::LuaTool {

namespace {

// Returns the table that `make` leaves on top of the stack.
template <class Make>
LuaTable MakeTable(const Make& make) {
    LuaTable table;
    if (const auto state = LuaState::Existing()) {
        state->Protect([&](Stack lua) {
            make(lua);
            table = LuaState::ValueAt(lua, -1).table();
        });
    }
    return table;
}

// Copies the members of the object at index 1 to the table on top of the stack.
void AddValues(Stack lua, const ClassInfo& info) {
    if (info.base()) AddValues(lua, *info.base());
    for (const MemberInfo& member : info.members()) {
        if (member.isStatic || member.type->kind == TypeKind::Event) continue;
        PushText(lua, member.name);
        PushMember(lua, 1, info, member);
        lua_rawset(lua, -3);
    }
}

}  // namespace

LuaTable CreateLuaTable() {
    return MakeTable([](Stack lua) { lua_newtable(lua); });
}

LuaTable SequenceToLuaTable(const LuaValue& list) {
    const LuaTable elements = list.table();
    if (!elements) return {};
    OrderedMap<std::string, LuaValue> sequence;
    for (int32_t place = 0, count = elements.length(); place < count; ++place) {
        sequence.InsertOrAssign(std::to_string(place), elements[place + 1]);
    }
    return CreateLuaTable(sequence);
}

LuaTable PairsToLuaTable(const LuaTable& dictionary) {
    OrderedMap<std::string, LuaValue> sequence;
    for (const auto& [key, value] : dictionary.entries()) {
        const LuaTable pair = CreateLuaTable();
        pair.Set("Key", key);
        pair.Set("Value", value);
        sequence.InsertOrAssign(std::to_string(sequence.size()), pair);
    }
    return CreateLuaTable(sequence);
}

// A record needs no conversion, because as a LuaValue it is already a table.
LuaTable ObjectToLuaTable(const LuaValue& object) {
    if (object.isNil() || object.table()) return object.table();
    return MakeTable([&](Stack lua) {
        LuaState::Push(lua, object);
        const Handle* const handle = HandleAt(lua, 1);
        lua_newtable(lua);
        if (handle && handle->info) AddValues(lua, *handle->info);
    });
}

}  // namespace hc::LuaTool
