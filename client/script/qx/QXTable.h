// A script's table with a cache of its functions. Without a table it is a plain map of its own, by texts or numbers.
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
    // None when it is no table, or when there is none among them.
    static std::shared_ptr<QXTable> conventFromObj(const LuaValue& object, eTableType type = eTableType::Dictionary);
    static std::shared_ptr<QXTable> tryGetReturnTable(const LuaValues& results);

    const LuaTable& getData() const { return mLuaTable; }
    const LuaTable& getLuaTable() const { return mLuaTable; }
    int32_t getCount() const;

    // --- fields
    LuaValue getValue(const Key& key) const;
    void setValue(const Key& key, const LuaValue& value);
    // The map throws ArgumentError for a key that it has.
    void addValue(const Key& key, const LuaValue& value);
    // A script's table has every key, if only with nil.
    bool containsValue(const Key& key) const { return mLuaTable || mValueMap.contains(key); }
    // A number is only looked for in the map.
    std::optional<LuaValue> tryGetValue(const Key& key) const;
    LuaValues getValueCollection() const;

    // --- functions
    // Remembers those that it has found.
    std::shared_ptr<QXFunction> getTableFunction(std::string_view name);
    LuaFunction GetLuaFunction(std::string_view name) const { return mLuaTable.GetRaw(name).function(); }

    // Ends its script's side; the map stays.
    void clear();

    const eTableType mTableType;

private:
    std::map<Key, LuaValue> mValueMap;
    LuaTable mLuaTable;
    std::map<std::string, std::shared_ptr<QXFunction>, std::less<>> mFunctions;
};

}  // namespace hc
