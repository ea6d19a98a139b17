// The curve behind every contest of two players: it turns the ratio of their values into a rate between limits. For
// equal values the rate is `resultDefault`; a larger first value raises it. The caller decides whose value comes first.
#pragma once

#include <string>
#include <string_view>

#include "matchcore/fixmath/Number.h"

namespace hc {

class HedgingConfig;

struct HedgingHelper {
    // Reads the curve from the table's element `function`. If `variant` isn't empty, it names a child element, from
    // which `resultDefault` is read instead.
    HedgingHelper(const HedgingConfig& table, std::string_view function, std::string_view variant = {});

    // Returns the rate for the ratio value1 / value2. Returns 1 if `value2` is 0.
    IM::Number Calc(IM::Number value1, IM::Number value2) const;

    std::string name;
    IM::Number resultMin, resultMax;
    IM::Number resultDefault;
    // The curve consists of two straight lines, which meet at the ratio 1 with the rate `resultDefault`.
    IM::Number factorMin;  // for ratios from 1 on: the ratio at which the line, if extended, reaches resultMin
    IM::Number factorMax;  // for ratios below 1: the ratio at which the line, if extended, reaches resultMax
};

}  // namespace hc
