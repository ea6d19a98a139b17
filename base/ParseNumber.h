// Parses decimal numbers, independent of the locale. They may have a sign, and white space around them. For any other
// text, ParseNumber returns nullopt, ParseStrict throws FormatError, and ParseOr returns a default.
#pragma once

#include <concepts>
#include <optional>
#include <string_view>

namespace hc {

template <class T>
concept NumberType = (std::integral<T> && !std::same_as<T, bool>) || std::floating_point<T>;

// Returns nullopt if the text is no number or out of range. Defined for integers of 8 to 64 bits, float and double.
template <NumberType T>
std::optional<T> ParseNumber(std::string_view text);

// "True" or "False", in any letter case.
std::optional<bool> ParseBool(std::string_view text);

[[noreturn]] void ThrowNotANumber(std::string_view text);

template <NumberType T>
T ParseStrict(std::string_view text) {
    const std::optional<T> value = ParseNumber<T>(text);
    if (!value) ThrowNotANumber(text);
    return *value;
}

template <NumberType T>
T ParseOr(std::string_view text, T fallback = 0) {
    return ParseNumber<T>(text).value_or(fallback);
}

}  // namespace hc
