// Creates Lua tables from native data. The tables are copies. While there is no script host, these functions return an
// empty reference (LuaValue.h).
#pragma once

#include <ranges>

#include "client/script/LuaValue.h"

namespace hc::LuaTool {

LuaTable CreateLuaTable();

// Converts a list to a table with the keys 1, 2, 3..., or a map to a table with the map's keys.
template <class Holder>
LuaTable CreateLuaTable(const Holder& holder) {
    return LuaValue(holder).table();
}
template <class Holder>
LuaTable toLuaTable(const Holder& holder) {
    return CreateLuaTable(holder);
}

// Converts a list to a table with the keys "0", "1", "2"...
LuaTable SequenceToLuaTable(const LuaValue& list);
// Converts a dictionary to a table with the keys "0", "1", "2"... Each value is a table with Key and Value.
LuaTable PairsToLuaTable(const LuaTable& dictionary);

// Converts an object to a table of the members that are registered for reflection, or a record to a table of its
// fields. Returns an empty reference for nil.
LuaTable ObjectToLuaTable(const LuaValue& object);
inline LuaTable GetLuaTable(const LuaValue& object) {
    return ObjectToLuaTable(object);
}
template <class List>
std::vector<LuaTable> ObjectsToLuaTables(const List& objects) {
    std::vector<LuaTable> tables;
    for (const auto& object : objects) tables.push_back(ObjectToLuaTable(object));
    return tables;
}

}  // namespace hc::LuaTool
