#include "base/Format.h"

#include <charconv>
#include <cmath>
#include <optional>

#include "base/ParseNumber.h"

namespace hc {

namespace {

std::string GeneralText(double value, int digits) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
    char buffer[64];
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::general, digits);
    return std::string(buffer, end.ptr);
}

std::string FixedText(double value, int decimals) {
    if (!std::isfinite(value)) return GeneralText(value, 15);
    // A number such as 0.285 may be stored as slightly less, and would then be rounded down instead of up. So this
    // takes the next floating-point number further from zero. From 1e15 on, that difference would be visible in the
    // text.
    if (std::abs(value) < 1e15) value = std::nextafter(value, value * 2);
    char buffer[512];
    const auto end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::fixed, decimals);
    std::string text(buffer, end.ptr);
    if (text[0] == '-' && text.find_first_of("123456789") == std::string::npos) text.erase(0, 1);  // no "-0.00"
    return text;
}

std::string GroupThousands(std::string text) {
    const size_t first = !text.empty() && text[0] == '-' ? 1 : 0;
    const size_t point = text.find('.');
    for (size_t i = point == std::string::npos ? text.size() : point; i > first + 3; i -= 3) text.insert(i - 3, 1, ',');
    return text;
}

std::string PadDigits(std::string text, size_t digits) {
    const size_t first = !text.empty() && text[0] == '-' ? 1 : 0;
    if (text.size() - first < digits) text.insert(first, digits - (text.size() - first), '0');
    return text;
}

// A number in the forms that the different format codes need.
struct NumberParts {
    double real = 0;
    std::string whole;  // the digits of an integer; empty for other types
    uint64_t bits = 0;
};

std::optional<std::string> WriteNumber(const NumberParts& number, std::string_view how) {
    constexpr int kMostDecimals = 99;
    const char kind = how[0];
    const auto digits = ParseNumber<int>(how.substr(1));
    if (how.size() > 1 && !digits && kind != '0' && kind != '#') return std::nullopt;
    if (digits && (*digits < 0 || *digits > kMostDecimals)) return std::nullopt;
    switch (kind) {
        case 'D':
        case 'd':
            if (number.whole.empty()) return std::nullopt;
            return PadDigits(number.whole, static_cast<size_t>(digits.value_or(0)));
        case 'F':
        case 'f':
            return FixedText(number.real, digits.value_or(2));
        case 'N':
        case 'n':
            return GroupThousands(FixedText(number.real, digits.value_or(2)));
        case 'P':
        case 'p':
            return FixedText(number.real * 100, digits.value_or(2)) + "%";
        case 'X':
        case 'x': {
            if (number.whole.empty()) return std::nullopt;
            char buffer[32];
            const auto end = std::to_chars(buffer, buffer + sizeof buffer, number.bits, 16);
            std::string text(buffer, end.ptr);
            if (kind == 'X') {
                for (char& c : text) {
                    if (c >= 'a') c = static_cast<char>(c - 'a' + 'A');
                }
            }
            return PadDigits(std::move(text), static_cast<size_t>(digits.value_or(0)));
        }
        case '0':
        case '#': {
            // In a sample such as 00.0#, the zeros before the point are the minimum number of digits, and the
            // characters after it are the maximum number of decimals.
            const size_t point = how.find('.');
            const std::string_view front = how.substr(0, point);
            const std::string_view back = point == std::string_view::npos ? std::string_view() : how.substr(point + 1);
            if (how.find_first_not_of("0#.") != std::string_view::npos || back.size() > kMostDecimals)
                return std::nullopt;
            std::string text = FixedText(number.real, static_cast<int>(back.size()));
            const size_t least = back.rfind('0') == std::string_view::npos ? 0 : back.rfind('0') + 1;
            for (size_t spare = back.size() - least; spare > 0 && text.back() == '0'; --spare) text.pop_back();
            if (text.back() == '.') text.pop_back();
            const size_t tail = text.find('.') == std::string::npos ? 0 : text.size() - text.find('.');
            const size_t zeros = front.size() - (front.rfind('#') == std::string_view::npos ? 0 : front.rfind('#') + 1);
            return PadDigits(std::move(text), zeros + tail);
        }
        default:
            return std::nullopt;
    }
}

}  // namespace

std::string NumberText(float value) {
    return GeneralText(value, 7);
}
std::string NumberText(double value) {
    return GeneralText(value, 15);
}

FormatArg::FormatArg(std::string_view text) : m_value(text) {}
FormatArg::FormatArg(char letter) : m_value(std::string(1, letter)) {}
FormatArg::FormatArg(float value) : m_value(value) {}
FormatArg::FormatArg(double value) : m_value(value) {}
FormatArg::FormatArg(Owned owned) : m_value(std::move(owned.text)) {}
FormatArg::FormatArg(bool isSigned, uint64_t value, uint64_t bits) : m_value(value), m_bits(bits) {
    if (isSigned) m_value = static_cast<int64_t>(value);
}
FormatArg::~FormatArg() = default;

void FormatArg::AppendTo(std::string& out, std::string_view how) const {
    if (const auto* view = std::get_if<std::string_view>(&m_value)) {
        out += *view;
        return;
    }
    if (const auto* text = std::get_if<std::string>(&m_value)) {
        out += *text;
        return;
    }
    NumberParts number;
    std::string plain;
    if (const auto* f = std::get_if<float>(&m_value)) {
        plain = NumberText(*f);
        number.real = ParseNumber<double>(plain).value_or(*f);  // without the digits that exceed a float's precision
    } else if (const auto* d = std::get_if<double>(&m_value)) {
        number.real = *d;
        plain = NumberText(*d);
    } else if (const auto* i = std::get_if<int64_t>(&m_value)) {
        number = {static_cast<double>(*i), std::to_string(*i), m_bits};
        plain = number.whole;
    } else if (const auto* u = std::get_if<uint64_t>(&m_value)) {
        number = {static_cast<double>(*u), std::to_string(*u), m_bits};
        plain = number.whole;
    }
    out += how.empty() ? plain : WriteNumber(number, how).value_or(plain);
}

void FormatArgs(std::string& out, std::string_view pattern, const FormatArg* args, size_t count) {
    out.reserve(out.size() + pattern.size() + 16 * count);
    for (size_t i = 0; i < pattern.size(); ++i) {
        const char c = pattern[i];
        if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
            out += c;
            ++i;
            continue;
        }
        const size_t close = c == '{' ? pattern.find('}', i) : std::string_view::npos;
        if (close == std::string_view::npos) {
            out += c;
            continue;
        }
        const std::string_view mark = pattern.substr(i + 1, close - i - 1);
        const size_t colon = mark.find(':');
        const std::string_view place = mark.substr(0, colon);
        const size_t comma = place.find(',');
        const auto index = ParseNumber<uint32_t>(place.substr(0, comma));
        const auto width = comma == std::string_view::npos ? 0 : ParseNumber<int>(place.substr(comma + 1));
        if (!index || *index >= count || !width || *width < -1000 || *width > 1000) {
            out += c;
            continue;
        }
        const size_t start = out.size();
        args[*index].AppendTo(out, colon == std::string_view::npos ? std::string_view() : mark.substr(colon + 1));
        const size_t wide = static_cast<size_t>(std::abs(*width));
        if (out.size() - start < wide) out.insert(*width > 0 ? start : out.size(), wide - (out.size() - start), ' ');
        i = close;
    }
}

}  // namespace hc
