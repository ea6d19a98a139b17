#include "base/ParseNumber.h"

#include <charconv>
#include <cmath>
#include <cstdint>
#include <string>

#include "base/Errors.h"
#include "base/Text.h"

namespace hc {

template <NumberType T>
std::optional<T> ParseNumber(std::string_view text) {
    text = Trim(text);
    if (text.size() > 1 && text[0] == '+' && text[1] != '-' && text[1] != '+') text.remove_prefix(1);
    // "-0" is valid for unsigned types, too. Any other negative number is out of their range.
    if constexpr (std::unsigned_integral<T>) {
        if (text.size() > 1 && text[0] == '-' && text.find_first_not_of('0', 1) == std::string_view::npos) return T{0};
    }
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    if constexpr (std::floating_point<T>) {
        if (!std::isfinite(value)) return std::nullopt;  // from_chars also reads "inf" and "nan"
    }
    return value;
}

template std::optional<int8_t> ParseNumber(std::string_view);
template std::optional<uint8_t> ParseNumber(std::string_view);
template std::optional<int16_t> ParseNumber(std::string_view);
template std::optional<uint16_t> ParseNumber(std::string_view);
template std::optional<int32_t> ParseNumber(std::string_view);
template std::optional<uint32_t> ParseNumber(std::string_view);
template std::optional<int64_t> ParseNumber(std::string_view);
template std::optional<uint64_t> ParseNumber(std::string_view);
template std::optional<float> ParseNumber(std::string_view);
template std::optional<double> ParseNumber(std::string_view);

std::optional<bool> ParseBool(std::string_view text) {
    const std::string word = ToLower(Trim(text));
    if (word == "true") return true;
    if (word == "false") return false;
    return std::nullopt;
}

void ThrowNotANumber(std::string_view text) {
    throw FormatError("Not a number: \"" + std::string(text) + "\"");
}

}  // namespace hc
