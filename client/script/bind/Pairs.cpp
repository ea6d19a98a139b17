/*
 * Gives native maps a fixed order under `pairs`. OpenPairs() runs a Lua chunk that replaces the
 * global function and returns the metamethod, which is kept in the registry under the address of
 * the chunk's text. SetOrder() fetches it from there, so OpenPairs() must have run on the same Lua
 * state first.
 */
#include "client/script/bind/Pairs.h"

namespace hc {

namespace {

// Returns the metamethod of native maps. Their metatable is the list of their keys.
constexpr std::string_view kPairs = R"(
local getmetatable, next, rawget, type, usual = getmetatable, next, rawget, type, pairs

function pairs(map)
    local meta = getmetatable(map)
    local own = type(meta) == "table" and rawget(meta, "__pairs")
    if own then return own(map) end
    return usual(map)
end

return function(map)
    local keys, place, isKnown = getmetatable(map), 0, nil
    return function(_, key)
        while keys[place + 1] ~= nil do
            place = place + 1
            local value = rawget(map, keys[place])
            if value ~= nil then return keys[place], value end
        end
        if not isKnown then
            key, isKnown = nil, {}
            for known = 1, place do isKnown[keys[known]] = true end
        end
        local value
        repeat key, value = next(map, key) until key == nil or not isKnown[key]
        return key, value
    end, map, nil
end)";

}  // namespace

void OpenPairs(Stack lua) {
    if (luaL_loadbuffer(lua, kPairs.data(), kPairs.size(), "=pairs") != 0) lua_error(lua);
    lua_call(lua, 0, 1);
    StoreInRegistry(lua, kPairs.data());
    lua_pop(lua, 1);
}

void SetOrder(Stack lua) {
    PushFromRegistry(lua, kPairs.data());
    // The list itself becomes the map's metatable. Its number keys hold the order and this text
    // key holds the metamethod, so they don't collide.
    lua_setfield(lua, -2, "__pairs");
    lua_setmetatable(lua, -2);
}

}  // namespace hc
