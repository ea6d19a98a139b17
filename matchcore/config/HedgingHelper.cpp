/*
 * Copies the parameters of one contest curve out of the hedging table and evaluates the curve.
 * After construction the helper no longer needs the table, so Calc() works on its own fields only.
 */
#include "matchcore/config/HedgingHelper.h"

#include "base/Debug.h"
#include "matchcore/config/HedgingConfig.h"
#include "matchcore/fixmath/Math.h"

namespace hc {

HedgingHelper::HedgingHelper(const HedgingConfig& table, std::string_view function, std::string_view variant)
    : name(function)
    , resultMin(table.GetAttribute("resultMin", function))
    , resultMax(table.GetAttribute("resultMax", function))
    , factorMin(table.factorMin)
    , factorMax(table.factorMax) {
    // Must be taken before `name` changes: with the variant "Far" of "Shoot", the path is
    // "Shoot/Far", while `name` becomes "Shoot(Far)" and serves only the log.
    std::string path = name;
    if (!variant.empty()) {
        path = Format("{0}/{1}", function, variant);
        name = Format("{0}({1})", function, variant);
    }
    resultDefault = table.GetAttribute("resultDefault", path);
    Debug::LogFormat("Hedging, {0}, resultMin:{1} resultMax:{2}  resultDefault:{3} factorMin:{4} factorMax:{5}", name,
                     resultMin, resultMax, resultDefault, factorMin, factorMax);
}

IM::Number HedgingHelper::Calc(IM::Number value1, IM::Number value2) const {
    using IM::Number;
    // Returns before the clamp, so the result is 1 even if resultMax is lower.
    if (value2 == Number::zero) {
        Debug::Log("value2 can't be zero");
        return Number::one;
    }
    // Take the results 0.1 to 0.9 with the default 0.5, factorMin 0.5 and factorMax 2. The ratio
    // 0.5 gives 0.5 + 0.4 * (-0.5) / 1 = 0.3, and 1.5 gives 0.1 + 0.4 * 1 / 0.5 = 0.9. Neither
    // factor may be 1, because each line divides by its distance from 1.
    const Number ratio = value1 / value2;
    // For ratios below 1, resultMax and factorMax define the slope, otherwise resultMin and factorMin. The rate rises
    // with the ratio in both cases.
    const Number rate =
        ratio < Number::one
            ? resultDefault + (resultMax - resultDefault) * (ratio - Number::one) / (factorMax - Number::one)
            : resultMin + (resultDefault - resultMin) * (ratio - factorMin) / (Number::one - factorMin);
    // Neither line ends by itself: with the numbers above, the ratio 3 would give 2.1 and is cut
    // to 0.9.
    const Number result = IM::Math::Clamp(rate, resultMin, resultMax);
    Debug::LogFormat("Hedging calc, {0}, {1}, {2}, {3}", name, value1, value2, result);
    return result;
}

}  // namespace hc
