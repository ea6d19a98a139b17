// What scripts hold, in native hands: any value, a table, a function. Whatever a described function may take or give
// (base/ClassInfo.h) converts by itself, both ways:
//
//     screen.Set("onOKClick", [](SceneObject& button) { ... });
//     const bool restarts = scene["params"]["reStart"].isTrue();
//     const auto awards = results[0].As<std::vector<msg::KeyValueData>>();
//
// Tables and functions are references, cheap to copy. Once their host is gone they test as none, and then, like those
// that never were set, give nil and do nothing. Main thread only.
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

// Keeps something of a script's alive.
class LuaReference {
public:
    explicit operator bool() const;
    // The same for all references to one thing; none for none.
    const void* identity() const;
    friend bool operator==(const LuaReference& a, const LuaReference& b) { return a.identity() == b.identity(); }

protected:
    friend class LuaState;
    friend class LuaValue;

    std::shared_ptr<LuaState> state() const;
    // Runs the work with this on the stack, unless it is none.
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
    // Not inline: copying and ending a variant is a hundred functions for every file that calls a script.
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
    // Any bytes, not only text.
    LuaValue(std::string text) : m_value(std::move(text)) {}
    LuaValue(std::string_view text) : m_value(std::string(text)) {}
    LuaValue(const char* text) : m_value(std::string(text)) {}
    LuaValue(const LuaTable& table);
    LuaValue(const LuaFunction& function);
    // Converted at once; nil while there is no host.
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
    // Each is none for a value of another kind.
    const bool* boolean() const { return std::get_if<bool>(&m_value); }
    const double* number() const { return std::get_if<double>(&m_value); }
    const std::string* text() const { return std::get_if<std::string>(&m_value); }
    LuaTable table() const;
    LuaFunction function() const;
    // A table's field; nil for anything else.
    LuaValue operator[](const LuaValue& key) const;

    // Throws ScriptError when the value doesn't fit.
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
    // As the scripts' tostring writes it.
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
    // Without what the table inherits.
    LuaValue GetRaw(const LuaValue& key) const;
    void Set(const LuaValue& key, const LuaValue& value) const;

    // As a list, which counts from 1.
    int32_t length() const;
    void Append(const LuaValue& value) const { Set(length() + 1, value); }
    std::vector<std::pair<LuaValue, LuaValue>> entries() const;
};

class LuaFunction : public LuaReference {
public:
    // An error in the script is thrown as ScriptError.
    template <class... Args>
    LuaValues Call(const Args&... arguments) const {
        return CallWith({LuaValue(arguments)...});
    }
    LuaValues CallWith(const LuaValues& arguments) const;
    // For a caller who has others to serve: the error is logged, and gives nothing.
    template <class... Args>
    LuaValues TryCall(const Args&... arguments) const {
        return TryCallWith({LuaValue(arguments)...});
    }
    LuaValues TryCallWith(const LuaValues& arguments) const;
};

// The first of a call's results; nil when there is none.
inline LuaValue FirstOf(const LuaValues& results) {
    return results.empty() ? LuaValue() : results.front();
}

}  // namespace hc
