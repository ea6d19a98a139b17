/*
 * Converts fixed-point numbers to and from text. TryParse() trims the text, takes off a minus
 * sign, splits the rest at the separator, joins the integer part to the bits from ParseFracPart(),
 * and applies the sign last. Parse() turns a false result into an exception, whereas a malformed
 * fraction already throws inside TryParse().
 */
#include "matchcore/fixmath/Number.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "matchcore/fixmath/ParseNumbers.h"

namespace IM {

using hc::Debug;

std::string Number::ToString() const {
    // A float holds 24 significant bits, so numbers beyond 16384 can lose their last steps in the
    // text.
    return hc::NumberText(static_cast<float>(*this));
}

std::string Number::ToString(std::string_view how) const {
    return hc::Format("{0:" + std::string(how) + "}", static_cast<float>(*this));
}

// Sets one bit per halving of `step`, from 1/2 down to 1/1024. The last step is exactly 9765625,
// so no halving that counts loses anything. 0.3 arrives as 3000000000 and gives 307, as 0.3 * 1024
// is 307.2. The result stays within 0 to 1023 whatever `units` is.
int32_t Number::ParseFracPart(int64_t units) {
    int32_t bits = 0;
    int64_t step = 5'000'000'000;  // 0.5 in units of 10^-10
    for (int bit = FRACTION_BITS - 1; bit >= 0; --bit, step /= 2) {
        if (units / step >= 1) bits |= 1 << bit;
        units %= step;
    }
    return bits;
}

bool Number::TryParse(std::string_view text, Number& result) {
    // A caller that ignores a failure gets zero, not its old value.
    result = zero;
    const std::string_view whole = TrimNumber(text);
    const bool isNegative = whole.starts_with('-');
    const std::string_view digits = whole.substr(isNegative ? 1 : 0);

    const bool hasComma = digits.find(',') != std::string_view::npos;
    if (hasComma) Debug::LogErrorFormat("TryParseError,text:{0}", digits);
    const auto tokens = hc::Split(digits, hasComma ? ',' : '.');
    if (tokens.size() > 2) return false;

    const auto integer = hc::ParseNumber<int32_t>(tokens[0]);
    if (!integer) {
        if (tokens[0].empty()) {
            Debug::LogErrorFormat("[Length == {0}]TryParseError,token[0] IsNullOrEmpty", tokens.size());
        } else {
            Debug::LogErrorFormat("[Length == {0}]TryParseError,token[0]:{1}", tokens.size(), tokens[0]);
        }
        return false;
    }
    int32_t fraction = 0;
    bool isWrong = false;
    if (tokens.size() == 2) {
        // This doesn't reject the text: the padding below makes ten zeros of an empty fraction.
        if (tokens[1].empty()) Debug::LogError("[Length == 2]TryParseError,token[1] IsNullOrEmpty");
        // A longer fraction usually gets a wrong value. But it isn't cut off, since all clients must read it alike.
        constexpr size_t kDecimals = 10;
        std::string units(tokens[1]);
        // Brings the digits to units of 10^-10: "5" becomes 5000000000, which is a half.
        if (units.size() < kDecimals) units.resize(kDecimals, '0');
        fraction = ParseFracPart(hc::ParseStrict<int64_t>(units));
        isWrong =
            units.size() > kDecimals && fraction != ParseFracPart(hc::ParseOr<int64_t>(units.substr(0, kDecimals)));
    }
    // The low ten bits of FromInt() are zero, so the OR works as an addition: 1.5 is 1024 | 512 =
    // 1536. Negating afterwards truncates towards zero and keeps the sign of "-0.5", whose integer
    // part has none.
    const Number size = Raw(FromInt(*integer).raw | fraction);
    result = isNegative ? -size : size;
    if (isWrong) Debug::LogErrorFormat("\"{0}\" has more than ten decimals, so it counts as {1}.", whole, result);
    return true;
}

Number Number::Parse(std::string_view text) {
    Number result;
    if (!TryParse(text, result)) throw hc::FormatError("Number.Parse: Illegal format" + std::string(text));
    return result;
}

}  // namespace IM
