/*
 * Keeps a script's values and functions behind one type. Reads, writes and the count go to the Lua
 * table if there is one and to mValueMap otherwise, so callers of getValue and setValue needn't
 * know which it is. getTableFunction wraps each function that it finds in a QXFunction and keeps
 * it in mFunctions until clear(). After clear(), the same object works as a plain map.
 */
#include "client/script/qx/QXTable.h"

#include "base/Debug.h"
#include "client/script/qx/QXConfig.h"
#include "client/script/qx/QXFunction.h"

namespace hc {

namespace {

LuaValue ForScript(const QXTable::Key& key) {
    return std::visit([](const auto& held) { return LuaValue(held); }, key);
}

}  // namespace

std::shared_ptr<QXTable> QXTable::conventFromObj(const LuaValue& object, eTableType type) {
    return object.table() ? std::make_shared<QXTable>(object.table(), type) : nullptr;
}

std::shared_ptr<QXTable> QXTable::tryGetReturnTable(const LuaValues& results) {
    for (const LuaValue& result : results) {
        // The first table wins, and results before it are skipped: for nil, 3, t the function
        // returns a wrapper of t.
        if (result.table()) return conventFromObj(result);
    }
    return nullptr;
}

int32_t QXTable::getCount() const {
    return mLuaTable ? mLuaTable.length() : static_cast<int32_t>(mValueMap.size());
}

LuaValue QXTable::getValue(const Key& key) const {
    // A key missing from the plain map gives an empty LuaValue instead of an exception.
    return mLuaTable ? mLuaTable.Get(ForScript(key)) : tryGetValue(key).value_or(LuaValue());
}

void QXTable::setValue(const Key& key, const LuaValue& value) {
    if (mLuaTable) return mLuaTable.Set(ForScript(key), value);
    mValueMap[key] = value;
}

void QXTable::addValue(const Key& key, const LuaValue& value) {
    // Only the plain map refuses a key that it has already. In a Lua table, the new value replaces
    // the old one.
    if (!mLuaTable && mValueMap.contains(key)) throw ArgumentError("The table has that key already.");
    setValue(key, value);
}

std::optional<LuaValue> QXTable::tryGetValue(const Key& key) const {
    std::optional<LuaValue> value;
    if (mLuaTable && std::holds_alternative<std::string>(key)) {
        value.emplace(mLuaTable.Get(ForScript(key)));
    } else if (const auto found = mValueMap.find(key); found != mValueMap.end()) {
        value.emplace(found->second);
    }
    return value;
}

LuaValues QXTable::getValueCollection() const {
    LuaValues values;
    // The values come in the order of the keys. A variant compares its alternative first, so texts
    // precede numbers: the keys 2, "b", 1, "a" give the values of "a", "b", 1, 2.
    for (const auto& [key, value] : mValueMap) values.push_back(value);
    return values;
}

std::shared_ptr<QXFunction> QXTable::getTableFunction(std::string_view name) {
    if (!mLuaTable || name.empty()) return nullptr;
    // A cached wrapper is returned without another look at the Lua table. If the script replaces
    // the function under the same name, callers keep getting the old one until clear(). A failed
    // search isn't cached, so a function that is defined later is still found.
    if (const auto known = mFunctions.find(name); known != mFunctions.end()) return known->second;
    const LuaFunction function = GetLuaFunction(name);
    if (!function) return nullptr;
    if (QXConfig::Instance().isDebug) Debug::LogFormat("获取到函数指针{0}", name);
    return mFunctions.emplace(name, std::make_shared<QXFunction>(function)).first->second;
}

void QXTable::clear() {
    // Callers may hold a wrapper through their own shared_ptr, so dropping the cache alone would
    // leave it in use. That is why each one is cleared first.
    for (const auto& [name, function] : mFunctions) function->clear();
    mFunctions.clear();
    mLuaTable = {};
}

}  // namespace hc
