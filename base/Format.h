// Fills in texts with numbered placeholders: Format("{0} of {1:D2}", a, b). Placeholders may repeat and appear in any
// order, as translated texts need it. The result doesn't depend on the locale. Format never throws, because patterns
// come from tables: a placeholder without a valid number or without a value stays in the text as it is, and an invalid
// number format is ignored.
//
// After a colon, a placeholder may say how a number is written: D2 (at least two digits), F3 or f3 (three decimals), X4
// or x4 (hexadecimal), N0 (groups of three), P0 (per cent), or a sample like 00 or 0.00. Before the colon there may be
// a width: {0,5} aligns right, {0,-5} left. Doubled braces give single ones. A half is rounded away from zero: 0.125
// with two decimals is 0.13.
#pragma once

#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

#include "base/EnumNames.h"

namespace hc {

// The value for a placeholder: a text, a number, an enumeration (written by name), or an object of any class that has a
// member ToString().
class FormatArg {
public:
    FormatArg(std::string_view text);
    FormatArg(const std::string& text) : FormatArg(std::string_view(text)) {}
    FormatArg(const char* text) : FormatArg(std::string_view(text ? text : "")) {}
    FormatArg(char letter);
    FormatArg(bool value) : FormatArg(std::string_view(value ? "True" : "False")) {}
    FormatArg(float value);
    FormatArg(double value);
    template <std::integral T>
    FormatArg(T value)
        : FormatArg(std::is_signed_v<T>, static_cast<uint64_t>(value), static_cast<std::make_unsigned_t<T>>(value)) {}
    template <class T>
    requires std::is_enum_v<T> FormatArg(T value) : FormatArg(Owned{EnumText(value)}) {}
    template <class T>
    requires requires(const T& v) {
        { v.ToString() } -> std::convertible_to<std::string>;
    }
    FormatArg(const T& value) : FormatArg(Owned{value.ToString()}) {}
    FormatArg(const FormatArg&) = delete;
    FormatArg& operator=(const FormatArg&) = delete;
    ~FormatArg();

    void AppendTo(std::string& out, std::string_view how) const;

private:
    struct Owned {
        std::string text;
    };
    explicit FormatArg(Owned owned);
    FormatArg(bool isSigned, uint64_t value, uint64_t bits);

    std::variant<int64_t, uint64_t, float, double, std::string_view, std::string> m_value;
    uint64_t m_bits = 0;  // an integer without sign extension, for hexadecimal: int8_t(-1) is 0xFF
};

void FormatArgs(std::string& out, std::string_view pattern, const FormatArg* args, size_t count);

// Appends the formatted text to `out`.
template <class... Args>
void FormatTo(std::string& out, std::string_view pattern, const Args&... args) {
    if constexpr (sizeof...(Args) == 0) {
        FormatArgs(out, pattern, nullptr, 0);
    } else {
        const FormatArg list[] = {FormatArg(args)...};
        FormatArgs(out, pattern, list, sizeof...(Args));
    }
}

template <class... Args>
std::string Format(std::string_view pattern, const Args&... args) {
    std::string text;
    FormatTo(text, pattern, args...);
    return text;
}

// Returns a number in its shortest usual form: up to 7 (float) or 15 (double) significant digits, in any locale.
std::string NumberText(float value);
std::string NumberText(double value);

}  // namespace hc
