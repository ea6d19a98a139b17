// Makes new script tables of native data. The tables are copies, and belong to the scripts; while there is no host,
// each is none.
#pragma once

#include <ranges>

#include "client/script/LuaValue.h"

namespace hc::LuaTool {

LuaTable CreateLuaTable();

// Of a list, with the keys 1, 2, 3, or of a map, with its own.
template <class Holder>
LuaTable CreateLuaTable(const Holder& holder) {
    return LuaValue(holder).table();
}
template <class Holder>
LuaTable toLuaTable(const Holder& holder) {
    return CreateLuaTable(holder);
}

// Of a plain sequence, with the keys "0", "1", "2".
LuaTable SequenceToLuaTable(const LuaValue& list);
// A dictionary as such a sequence: of pairs with Key and Value, in any order.
LuaTable PairsToLuaTable(const LuaTable& dictionary);

// One entry for each described member of an object, or each field of a record. None for nil.
LuaTable ObjectToLuaTable(const LuaValue& object);
inline LuaTable GetLuaTable(const LuaValue& object) {
    return ObjectToLuaTable(object);
}

}  // namespace hc::LuaTool
