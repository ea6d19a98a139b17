// The order in which scripts see the entries of native maps. Lua's own `pairs` has no defined order. So it is replaced
// by one that supports the metamethod `__pairs`, as later versions of Lua do, and native maps have this metamethod.
#pragma once

#include "client/script/bind/LuaState.h"

namespace hc {

// Replaces the global `pairs`.
void OpenPairs(Stack lua);
// Makes `pairs` visit the entries of the map below in the order of the keys in the list on top of the stack, and after
// them what a script has added. Pops the list.
void SetOrder(Stack lua);

// Calls visit() for each entry of the table at `index`, in the order of `pairs`, with the key and the value on top of
// the stack.
template <class Visit>
void ForEachEntry(Stack lua, int index, const Visit& visit) {
    index = Absolute(lua, index);
    if (!luaL_getmetafield(lua, index, "__pairs")) {
        for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1)) visit();
        return;
    }
    lua_pushvalue(lua, index);
    lua_call(lua, 1, 3);
    const int step = lua_gettop(lua) - 2;  // followed by what it walks through, and by the last key
    while (true) {
        for (int place = step; place < step + 3; ++place) lua_pushvalue(lua, place);
        lua_call(lua, 2, 2);
        if (lua_isnil(lua, -2)) break;
        lua_pushvalue(lua, -2);
        lua_replace(lua, step + 2);
        visit();
        lua_pop(lua, 2);
    }
    lua_settop(lua, step - 1);
}

}  // namespace hc
