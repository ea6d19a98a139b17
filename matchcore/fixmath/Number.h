// A fixed-point number: a signed 32-bit value in steps of 1/1024. All positions, times, speeds and angles of a match
// have this type, and some probabilities, too. Calculations use integer arithmetic with defined rounding, so that every
// machine computes the same match. Overflow wraps, and division by zero gives zero.
//
// There is no conversion from int: Number::Raw(5) is 5/1024, Number::FromInt(5) is five, and
// Number::Parts(0, 500) is a half, given in thousandths.
#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

namespace IM {

class Number {
public:
    static constexpr int FRACTION_BITS = 10;
    static constexpr int32_t FRACTION_RANGE = 1 << FRACTION_BITS;
    static constexpr int32_t FRACTION_MASK = FRACTION_RANGE - 1;
    static constexpr int32_t MIN_INTEGER = INT32_MIN / FRACTION_RANGE;
    static constexpr int32_t MAX_INTEGER = INT32_MAX / FRACTION_RANGE;

    static const Number max, min, zero, one, minus_one, epsilon, two, half;
    static const Number deviation;  // the default tolerance of Approximately

    int32_t raw = 0;

    constexpr Number() = default;
    // Returns raw / 1024. Only the low 32 bits of `raw` count.
    static constexpr Number Raw(int64_t raw) {
        Number n;
        n.raw = static_cast<int32_t>(raw);
        return n;
    }
    static constexpr Number FromInt(int64_t value) { return Raw(value * FRACTION_RANGE); }
    // Parts(1, 500) is 1.5. The result is negative if exactly one of the parameters is: Parts(-1, 500) is -1.5.
    static constexpr Number Parts(int32_t whole, int32_t thousandths) {
        const int64_t w = whole < 0 ? -int64_t{whole} : whole;
        const int64_t t = thousandths < 0 ? -int64_t{thousandths} : thousandths;
        const int64_t size = w * FRACTION_RANGE + (t * FRACTION_RANGE + 500) / 1000;
        return Raw((whole < 0) != (thousandths < 0) ? -size : size);
    }

    friend constexpr Number operator-(Number a) { return Raw(-int64_t{a.raw}); }
    friend constexpr Number operator+(Number a, Number b) { return Raw(int64_t{a.raw} + b.raw); }
    friend constexpr Number operator-(Number a, Number b) { return Raw(int64_t{a.raw} - b.raw); }
    // Returns the product, rounded to the nearest 1/1024 (halves up).
    friend constexpr Number operator*(Number a, Number b) {
        return Raw((int64_t{a.raw} * b.raw + FRACTION_RANGE / 2) >> FRACTION_BITS);
    }
    friend constexpr Number operator/(Number a, Number b) {
        if (b.raw == 0) return Number();
        return Raw((int64_t{a.raw} * (2 * FRACTION_RANGE) / b.raw + 1) >> 1);
    }
    // Returns the remainder of a / b, with the sign of `a`. If `b` is zero, returns `a`.
    friend constexpr Number operator%(Number a, Number b) { return b.raw == 0 ? a : Raw(int64_t{a.raw} % b.raw); }
    friend constexpr Number operator<<(Number a, int bits) { return Raw(static_cast<uint32_t>(a.raw) << (bits & 31)); }
    constexpr Number& operator+=(Number b) { return *this = *this + b; }
    constexpr Number& operator-=(Number b) { return *this = *this - b; }
    constexpr Number& operator*=(Number b) { return *this = *this * b; }
    constexpr Number& operator/=(Number b) { return *this = *this / b; }
    friend constexpr auto operator<=>(Number, Number) = default;

    constexpr int32_t floor() const { return raw >> FRACTION_BITS; }
    constexpr int32_t ceiling() const { return Number::Raw(int64_t{raw} + FRACTION_MASK).floor(); }
    constexpr int32_t round() const { return Number::Raw(int64_t{raw} + FRACTION_RANGE / 2).floor(); }
    constexpr int32_t truncate() const { return raw / FRACTION_RANGE; }
    explicit constexpr operator double() const { return raw / 1024.0; }
    explicit constexpr operator float() const { return static_cast<float>(raw / 1024.0); }

    static constexpr bool Approximately(Number a, Number b, Number tolerance = deviation) {
        const int32_t difference = (a - b).raw;
        return (difference < 0 ? -int64_t{difference} : difference) <= tolerance.raw;
    }

    // Parses a number with a decimal point. A comma is accepted, too, but logged as an error. The fraction is
    // truncated, not rounded. Returns false for a text that isn't a number. Throws FormatError for a malformed
    // fraction.
    static bool TryParse(std::string_view text, Number& result);
    // Parses like TryParse(), but throws FormatError for any text that isn't a number.
    static Number Parse(std::string_view text);
    // Converts a fraction in units of 10^-10 to steps of 1/1024, rounded down.
    static int32_t ParseFracPart(int64_t units);

    std::string ToString() const;
    // `how` is a number format such as "f2" or "0.0", as in the placeholders of hc::Format.
    std::string ToString(std::string_view how) const;
};

inline constexpr Number Number::max = Number::Raw(INT32_MAX);
inline constexpr Number Number::min = Number::Raw(INT32_MIN);
inline constexpr Number Number::zero = Number::Raw(0);
inline constexpr Number Number::one = Number::FromInt(1);
inline constexpr Number Number::minus_one = Number::FromInt(-1);
inline constexpr Number Number::epsilon = Number::Raw(1);
inline constexpr Number Number::two = Number::FromInt(2);
inline constexpr Number Number::half = Number::Parts(0, 500);
inline constexpr Number Number::deviation = Number::Parts(0, 1);

}  // namespace IM

template <>
struct std::hash<IM::Number> {
    size_t operator()(IM::Number n) const noexcept { return static_cast<uint32_t>(n.raw); }
};
