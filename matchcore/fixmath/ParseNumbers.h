// Parses the text format of vectors and rotations.
#pragma once

#include <array>
#include <string_view>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"
#include "matchcore/fixmath/Number.h"

namespace IM {

// Parses a text of exactly N numbers, which may be in parentheses. Splits the text at commas or, if that doesn't result
// in N parts, at blanks.
template <size_t N>
std::array<Number, N> ParseNumbers(std::string_view text) {
    if (text.starts_with('(') || text.ends_with(')')) text = text.substr(1, text.size() < 2 ? 0 : text.size() - 2);
    auto parts = hc::Split(text, ',');
    if (parts.size() != N) parts = hc::Split(text, ' ');
    if (parts.size() != N) throw hc::FormatError(hc::Format("The input text must contains {0} elements.", N));
    std::array<Number, N> numbers;
    for (size_t i = 0; i < N; ++i) numbers[i] = Number::Parse(parts[i]);
    return numbers;
}

}  // namespace IM
