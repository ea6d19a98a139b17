/*
 * Implements references to Lua values that native code can keep, copy and use after the script
 * host is gone. A LuaValue holds plain data or a LuaReference, whose slot names the state that it
 * belongs to. Operations on tables and functions go through With(), which pushes the referenced
 * object at index 1 of a protected stack and does nothing if the state is closed. Results are
 * therefore declared outside the lambda, and they stay empty in that case.
 */
#include "client/script/LuaValue.h"

#include "base/Debug.h"
#include "client/script/bind/Pairs.h"
#include "client/script/bind/Values.h"

namespace hc {

LuaReference::operator bool() const {
    return state() != nullptr;
}

const void* LuaReference::identity() const {
    return *this ? m_slot->identity : nullptr;
}

std::shared_ptr<LuaState> LuaReference::state() const {
    // The slot refers to the state weakly, so a reference doesn't keep it alive. The check of
    // isOpen() covers a state that was closed while someone still owns it.
    std::shared_ptr<LuaState> state = m_slot ? m_slot->state.lock() : nullptr;
    return state && state->isOpen() ? state : nullptr;
}

// --- any value

LuaValue::LuaValue(const LuaValue&) = default;
LuaValue::LuaValue(LuaValue&&) noexcept = default;
LuaValue& LuaValue::operator=(const LuaValue&) = default;
LuaValue& LuaValue::operator=(LuaValue&&) noexcept = default;
LuaValue::~LuaValue() = default;

LuaValue::LuaValue(const LuaTable& table) {
    // An empty reference isn't stored, so the value stays nil.
    if (table) m_value.emplace<LuaReference>(table);
}

LuaValue::LuaValue(const LuaFunction& function) {
    if (function) m_value.emplace<LuaReference>(function);
}

LuaValue LuaValue::Of(const TypeInfo& type, const void* value) {
    LuaValue made;
    if (const auto state = LuaState::Existing()) {
        state->Protect([&](Stack lua) {
            PushValue(lua, type, value);
            made = LuaState::ValueAt(lua, -1);
        });
    }
    return made;
}

bool LuaValue::isNil() const {
    const auto* const reference = std::get_if<LuaReference>(&m_value);
    // A reference counts as nil once its state is closed, even though the variant still holds it.
    return reference ? !*reference : std::holds_alternative<std::monostate>(m_value);
}

bool LuaValue::isTrue() const {
    // Follows Lua's rule: only false and nil are untrue, so 0 and an empty string count as true.
    return boolean() ? *boolean() : !isNil();
}

template <class Reference>
Reference LuaValue::ReferenceTo(int type) const {
    Reference found;
    const auto* const reference = std::get_if<LuaReference>(&m_value);
    // The new reference shares the slot, so it stands for the same Lua object and not for a copy.
    // With another type, the result is empty.
    if (reference && reference->m_slot->type == type) found.m_slot = reference->m_slot;
    return found;
}

LuaTable LuaValue::table() const {
    return ReferenceTo<LuaTable>(LUA_TTABLE);
}

LuaFunction LuaValue::function() const {
    return ReferenceTo<LuaFunction>(LUA_TFUNCTION);
}

LuaValue LuaValue::operator[](const LuaValue& key) const {
    return table().Get(key);
}

void LuaValue::ReadInto(const TypeInfo& type, void* value) const {
    const auto state = LuaState::Existing();
    // Throws instead of returning quietly, because the caller would otherwise go on with a value
    // that was never filled in.
    if (!state) throw ScriptError("A script's value can't be read while there is no host.");
    state->Protect([&](Stack lua) {
        LuaState::Push(lua, *this);
        ReadValue(lua, -1, type, value);
    });
}

std::string LuaValue::ToString() const {
    if (text()) return *text();
    // Uses the scripts' own tostring, so its treatment of metatables applies. Without a host
    // nothing is returned, and the text is "nil".
    const LuaValue written = FirstOf(Global("tostring").function().Call(*this));
    return written.text() ? *written.text() : "nil";
}

LuaValue LuaValue::Global(std::string_view name) {
    LuaValue found;
    if (const auto state = LuaState::Existing()) {
        state->Protect([&](Stack lua) {
            PushText(lua, name);
            // The raw read bypasses a metatable on the globals, so looking for an undefined name
            // can't trigger its __index.
            lua_rawget(lua, LUA_GLOBALSINDEX);
            found = LuaState::ValueAt(lua, -1);
        });
    }
    return found;
}

// --- tables and functions

template <class Work>
void LuaReference::With(const Work& work) const {
    if (const auto living = state()) {
        living->Protect([&](Stack lua) {
            LuaState::Push(lua, *this);
            work(lua);
        });
    }
}

LuaValue LuaTable::Get(const LuaValue& key) const {
    LuaValue value;
    With([&](Stack lua) {
        LuaState::Push(lua, key);
        // Honours __index, which may run script code and fail. GetRaw() sees only what is stored
        // in the table itself.
        lua_gettable(lua, 1);
        value = LuaState::ValueAt(lua, -1);
    });
    return value;
}

LuaValue LuaTable::GetRaw(const LuaValue& key) const {
    LuaValue value;
    With([&](Stack lua) {
        LuaState::Push(lua, key);
        lua_rawget(lua, 1);
        value = LuaState::ValueAt(lua, -1);
    });
    return value;
}

void LuaTable::Set(const LuaValue& key, const LuaValue& value) const {
    With([&](Stack lua) {
        LuaState::Push(lua, key);
        LuaState::Push(lua, value);
        // Honours __newindex. Without it, a nil value removes the key.
        lua_settable(lua, 1);
    });
}

int32_t LuaTable::length() const {
    int32_t length = 0;
    // Ignores __len. For a list with gaps, Lua may report the end of any unbroken part.
    With([&](Stack lua) { length = static_cast<int32_t>(lua_objlen(lua, 1)); });
    return length;
}

std::vector<std::pair<LuaValue, LuaValue>> LuaTable::entries() const {
    std::vector<std::pair<LuaValue, LuaValue>> entries;
    With([&](Stack lua) {
        // Collects the pairs in a vector, so the caller can change the table while going through
        // them.
        ForEachEntry(lua, 1, [&] { entries.emplace_back(LuaState::ValueAt(lua, -2), LuaState::ValueAt(lua, -1)); });
    });
    return entries;
}

LuaValues LuaFunction::CallWith(const LuaValues& arguments) const {
    LuaValues results;
    With([&](Stack lua) {
        for (const LuaValue& argument : arguments) LuaState::Push(lua, argument);
        // Removes the function and its arguments from the stack, so the results start at index 1,
        // where the function was.
        lua_call(lua, static_cast<int>(arguments.size()), LUA_MULTRET);
        results = LuaState::ValuesFrom(lua, 1);
    });
    return results;
}

LuaValues LuaFunction::TryCallWith(const LuaValues& arguments) const {
    try {
        return CallWith(arguments);
    } catch (const ScriptError& error) {
        // Only errors of scripts are logged and swallowed. Other exceptions still reach the
        // caller.
        Debug::LogError(error.what());
        return {};
    }
}

}  // namespace hc
