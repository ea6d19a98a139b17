// Lua values in native code: any value, a table, or a function. A native value is converted automatically, in both
// directions, if its type may be a parameter or result of a function for scripts (base/ClassInfo.h):
//
//     screen.Set("onOKClick", [](SceneObject& button) { ... });
//     const bool restarts = scene["params"]["reStart"].isTrue();
//     const auto awards = results[0].As<std::vector<msg::KeyValueData>>();
//
// Tables and functions are references, which are cheap to copy. An empty reference, and one whose script host is gone,
// tests as false. Its functions return nil or do nothing. Main thread only.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "base/TypeInfo.h"

namespace hc {

class LuaFunction;
class LuaState;
class LuaTable;
class LuaValue;
struct LuaSlot;

// An error in a script, with file, line and the calls that led there.
class ScriptError : public Error {
public:
    using Error::Error;
};

using LuaValues = std::vector<LuaValue>;

// A reference that keeps a script's table, function or other object alive.
class LuaReference {
public:
    explicit operator bool() const;
    // Returns the same address for all references to one object, and nullptr for an empty reference.
    const void* identity() const;
    friend bool operator==(const LuaReference& a, const LuaReference& b) { return a.identity() == b.identity(); }

protected:
    friend class LuaState;
    friend class LuaValue;

    std::shared_ptr<LuaState> state() const;
    // Pushes the referenced object and calls `work`. Does nothing if the reference is empty.
    template <class Work>
    void With(const Work& work) const;

    std::shared_ptr<const LuaSlot> m_slot;
};

template <class T>
concept NativeValue = !std::is_arithmetic_v<T> && !std::is_convertible_v<const T&, std::string_view> &&
                      !std::is_base_of_v<LuaReference, T> && !std::is_same_v<T, LuaValue>;

class LuaValue {
public:
    LuaValue() = default;
    // Not inline: copying and destroying a variant would add a hundred functions to every file that calls a script.
    LuaValue(const LuaValue& other);
    LuaValue(LuaValue&& other) noexcept;
    LuaValue& operator=(const LuaValue& other);
    LuaValue& operator=(LuaValue&& other) noexcept;
    ~LuaValue();

    LuaValue(std::nullptr_t) {}
    template <class T>
    requires std::is_arithmetic_v<T> LuaValue(T value) {
        if constexpr (std::is_same_v<T, bool>) {
            m_value = value;
        } else if constexpr (std::is_integral_v<T> && sizeof(T) == 8) {
            *this = Of(TypeOf<T>(), &value);
        } else {
            m_value = static_cast<double>(value);
        }
    }
    // The string may contain any bytes, not only text.
    LuaValue(std::string text) : m_value(std::move(text)) {}
    LuaValue(std::string_view text) : m_value(std::string(text)) {}
    LuaValue(const char* text) : m_value(std::string(text)) {}
    LuaValue(const LuaTable& table);
    LuaValue(const LuaFunction& function);
    // Converts a native value to a Lua value, which is nil while there is no script host.
    template <NativeValue T>
    LuaValue(const T& value) {
        if constexpr (requires { &T::operator(); } && !detail::is_a<T, std::function>) {
            *this = LuaValue(std::function(value));
        } else {
            *this = Of(TypeOf<T>(), std::addressof(value));
        }
    }
    static LuaValue Of(const TypeInfo& type, const void* value);
    static LuaValue Global(std::string_view name);

    bool isNil() const;
    bool isTrue() const;  // as a script sees it: neither nil nor false
    // These return nullptr or an empty reference if the value has another type.
    const bool* boolean() const { return std::get_if<bool>(&m_value); }
    const double* number() const { return std::get_if<double>(&m_value); }
    const std::string* text() const { return std::get_if<std::string>(&m_value); }
    LuaTable table() const;
    LuaFunction function() const;
    // Returns a table's field, or nil if this isn't a table.
    LuaValue operator[](const LuaValue& key) const;

    // Converts the value to T. Throws ScriptError if it doesn't fit.
    template <class T>
    T As() const {
        T value{};
        ReadInto(TypeOf<T>(), &value);
        return value;
    }
    template <class T>
    T Or(T forNil) const {
        return isNil() ? forNil : As<T>();
    }
    void ReadInto(const TypeInfo& type, void* value) const;
    // Returns the same text as Lua's tostring.
    std::string ToString() const;

private:
    friend class LuaState;

    template <class Reference>
    Reference ReferenceTo(int type) const;

    std::variant<std::monostate, bool, double, std::string, LuaReference> m_value;
};

class LuaTable : public LuaReference {
public:
    LuaValue Get(const LuaValue& key) const;
    LuaValue operator[](const LuaValue& key) const { return Get(key); }
    // Returns the table's own field, and ignores what the table inherits.
    LuaValue GetRaw(const LuaValue& key) const;
    void Set(const LuaValue& key, const LuaValue& value) const;

    // Returns the number of elements of a table that is a list. The first element has the index 1.
    int32_t length() const;
    void Append(const LuaValue& value) const { Set(length() + 1, value); }
    std::vector<std::pair<LuaValue, LuaValue>> entries() const;  // in the order of `pairs`
};

class LuaFunction : public LuaReference {
public:
    // Calls the function. Throws ScriptError for an error in the script.
    template <class... Args>
    LuaValues Call(const Args&... arguments) const {
        return CallWith({LuaValue(arguments)...});
    }
    LuaValues CallWith(const LuaValues& arguments) const;
    // Calls the function. Logs an error in the script, and then returns no results, so that the caller can go on.
    template <class... Args>
    LuaValues TryCall(const Args&... arguments) const {
        return TryCallWith({LuaValue(arguments)...});
    }
    LuaValues TryCallWith(const LuaValues& arguments) const;
};

// Returns the first of a call's results, or nil if there is none.
inline LuaValue FirstOf(const LuaValues& results) {
    return results.empty() ? LuaValue() : results.front();
}

}  // namespace hc
