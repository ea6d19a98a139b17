// Reading numbers from texts, independent of the locale: decimal, with white space around and an optional
// sign. ParseStrict throws on anything else and so ends the reading of its file; ParseOr keeps a default.
#pragma once

#include <concepts>
#include <optional>
#include <string_view>

namespace hc {

template <class T>
concept NumberType = (std::integral<T> && !std::same_as<T, bool>) || std::floating_point<T>;

// Defined for 8 to 64-bit integers, float and double. None when the text is no number, or one out of range.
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
