// The curve behind every contest of two players: it turns the ratio of their values into a rate between limits. For
// equal values the rate is `resultDefault`; a larger first value raises it. The caller decides whose value comes first.
#pragma once

#include <string>
#include <string_view>

#include "matchcore/fixmath/Number.h"

namespace hc {

class HedgingConfig;

struct HedgingHelper {
    // Reads the curve from the table's element `function`. If a `variant` is given, reads `resultDefault` from the
    // child element with that name instead.
    HedgingHelper(const HedgingConfig& table, std::string_view function, std::string_view variant = {});

    // Returns the rate, but 1 if `value2` is 0.
    IM::Number Calc(IM::Number value1, IM::Number value2) const;

    std::string name;
    IM::Number resultMin, resultMax;
    IM::Number resultDefault;
    IM::Number factorMin;  // with resultMin, defines the slope for ratios from 1 on
    IM::Number factorMax;  // with resultMax, defines the slope for ratios below 1
};

}  // namespace hc
