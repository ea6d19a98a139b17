// A script's table with a cache of its functions. Without a Lua table, it is a plain map whose keys are texts or
// numbers.
#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <variant>

#include "client/script/LuaValue.h"

namespace hc {

class QXFunction;

enum class eTableType { Array, Dictionary, HashMap };

class QXTable {
public:
    using Key = std::variant<std::string, int32_t>;

    explicit QXTable(LuaTable table = {}, eTableType type = eTableType::Dictionary)
        : mTableType(type), mLuaTable(std::move(table)) {}
    // These return nullptr if `object` isn't a table, or if there is no table in `results`.
    static std::shared_ptr<QXTable> conventFromObj(const LuaValue& object, eTableType type = eTableType::Dictionary);
    static std::shared_ptr<QXTable> tryGetReturnTable(const LuaValues& results);

    const LuaTable& getData() const { return mLuaTable; }
    const LuaTable& getLuaTable() const { return mLuaTable; }
    int32_t getCount() const;

    // --- fields
    LuaValue getValue(const Key& key) const;
    void setValue(const Key& key, const LuaValue& value);
    // Throws ArgumentError if this is a plain map that already has the key.
    void addValue(const Key& key, const LuaValue& value);
    // Always true for a Lua table, in which a missing key has the value nil.
    bool containsValue(const Key& key) const { return mLuaTable || mValueMap.contains(key); }
    // Returns nullopt if a plain map doesn't have the key. For a Lua table, returns nullopt if the key is a number, and
    // the value nil if a string key is missing.
    std::optional<LuaValue> tryGetValue(const Key& key) const;
    LuaValues getValueCollection() const;

    // --- functions
    // Caches the functions that it finds. Returns nullptr if there is none.
    std::shared_ptr<QXFunction> getTableFunction(std::string_view name);
    LuaFunction GetLuaFunction(std::string_view name) const { return mLuaTable.GetRaw(name).function(); }

    // Drops the Lua table and its functions, but keeps the plain map.
    void clear();

    const eTableType mTableType;

private:
    std::map<Key, LuaValue> mValueMap;
    LuaTable mLuaTable;
    std::map<std::string, std::shared_ptr<QXFunction>, std::less<>> mFunctions;
};

}  // namespace hc
