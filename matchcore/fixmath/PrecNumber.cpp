/*
 * Builds numbers with 20 fractional bits from decimal parts, either given as integers or read from
 * a text. TryParse() hands the unsigned parts to Parts() for rounding and applies the sign to the
 * result, so "-0,5" stays negative although its whole part is zero.
 */
#include "matchcore/fixmath/PrecNumber.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "matchcore/fixmath/ParseNumbers.h"

namespace IM {

PrecNumber PrecNumber::Parts(int32_t whole, int32_t millionths) {
    constexpr int64_t kMillion = 1'000'000;
    hc::Debug::Assert(-kMillion <= millionths && millionths <= kMillion);
    const int64_t w = whole < 0 ? -int64_t{whole} : whole;
    const int64_t m = millionths < 0 ? -int64_t{millionths} : millionths;
    // Adding half a million before the division rounds to the nearest step: 300000 millionths are
    // 314572.8 steps and give 314573.
    const int64_t size = w * FRACTION_RANGE + (m * FRACTION_RANGE + kMillion / 2) / kMillion;
    return Raw((whole < 0) != (millionths < 0) ? -size : size);
}

std::string PrecNumber::ToString() const {
    return hc::NumberText(static_cast<double>(*this));
}

bool PrecNumber::TryParse(std::string_view text, PrecNumber& result) {
    result = zero;
    std::string_view digits = TrimNumber(text);
    const int sign = digits.starts_with('-') ? -1 : 1;
    if (sign < 0) digits.remove_prefix(1);

    const auto tokens = hc::Split(digits, ',');
    if (tokens.size() > 2) return false;
    const int32_t whole = hc::ParseStrict<int32_t>(tokens[0]);
    int32_t millionths = 0;
    if (tokens.size() == 2) {
        std::string units(tokens[1]);
        // Decimals count from the left, so "5" must become 500000 and not five millionths.
        if (units.size() < 6) units.resize(6, '0');
        millionths = hc::ParseStrict<int32_t>(units);
    }
    result = Raw(int64_t{Parts(whole, millionths).raw} * sign);
    return true;
}

PrecNumber PrecNumber::Parse(std::string_view text) {
    PrecNumber result;
    if (!TryParse(text, result)) throw hc::FormatError("PrecNumber.Parse: Illegal format" + std::string(text));
    return result;
}

}  // namespace IM
