// Helpers that parse numbers, and the text format of vectors and rotations.
#pragma once

#include <array>
#include <string_view>

#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"
#include "matchcore/fixmath/Number.h"

namespace IM {

// Removes white space from both ends, including the no-break space of spreadsheets and the wide space of Chinese
// keyboards.
inline std::string_view TrimNumber(std::string_view text) {
    for (size_t before = text.size() + 1; text.size() < before;) {
        before = text.size();
        text = hc::Trim(text);
        for (const std::string_view space : {"\u00A0", "\u3000"}) {
            if (text.starts_with(space)) text.remove_prefix(space.size());
            if (text.ends_with(space)) text.remove_suffix(space.size());
        }
    }
    return text;
}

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
