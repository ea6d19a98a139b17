// A fixed-point number with 20 fractional bits, for rates and probabilities. It goes from -2048 to just below 2048.
// Parse() expects a decimal comma (0,5), but ToString() writes a decimal point.
#pragma once

#include "matchcore/fixmath/Number.h"

namespace IM {

class PrecNumber {
public:
    static constexpr int FRACTION_BITS = 20;
    static constexpr int32_t FRACTION_RANGE = 1 << FRACTION_BITS;

    static const PrecNumber max, min, zero, one, two;

    int32_t raw = 0;

    constexpr PrecNumber() = default;
    constexpr PrecNumber(Number n) : raw(static_cast<int32_t>(static_cast<uint32_t>(n.raw) << 10)) {}
    static constexpr PrecNumber Raw(int64_t raw) {
        PrecNumber n;
        n.raw = static_cast<int32_t>(raw);
        return n;
    }
    static constexpr PrecNumber FromInt(int64_t value) { return Raw(value * FRACTION_RANGE); }
    // Parts(1, 500000) is 1.5. The result is negative if exactly one of the parameters is: Parts(-1, 500000) is -1.5.
    static PrecNumber Parts(int32_t whole, int32_t millionths);

    friend constexpr PrecNumber operator+(PrecNumber a, PrecNumber b) { return Raw(int64_t{a.raw} + b.raw); }
    friend constexpr PrecNumber operator*(PrecNumber a, PrecNumber b) {
        return Raw((int64_t{a.raw} * b.raw + FRACTION_RANGE / 2) >> FRACTION_BITS);
    }
    friend constexpr auto operator<=>(PrecNumber, PrecNumber) = default;

    // Rounds to the nearest whole number, halves up.
    constexpr PrecNumber round() const {
        return Raw((int64_t{raw} + FRACTION_RANGE / 2) & ~int64_t{FRACTION_RANGE - 1});
    }
    explicit constexpr operator Number() const { return Number::Raw(raw >> 10); }
    explicit constexpr operator double() const { return raw / 1048576.0; }
    explicit constexpr operator float() const { return static_cast<float>(raw / 1048576.0); }

    // Parses a number with a decimal comma. It must have at most six decimals, or the result is wrong. Returns false if
    // there are several commas. Throws FormatError if a part isn't a number.
    static bool TryParse(std::string_view text, PrecNumber& result);
    // Parses like TryParse(), but also throws FormatError if there are several commas.
    static PrecNumber Parse(std::string_view text);

    std::string ToString() const;
};

inline constexpr PrecNumber PrecNumber::max = PrecNumber::Raw(INT32_MAX);
inline constexpr PrecNumber PrecNumber::min = PrecNumber::Raw(INT32_MIN);
inline constexpr PrecNumber PrecNumber::zero = PrecNumber::Raw(0);
inline constexpr PrecNumber PrecNumber::one = PrecNumber::FromInt(1);
inline constexpr PrecNumber PrecNumber::two = PrecNumber::FromInt(2);

}  // namespace IM
