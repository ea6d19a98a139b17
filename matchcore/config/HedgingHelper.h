// The curve behind every contest of two players: it turns the ratio of their values into a rate between limits. For
// equal values the rate is the default; a larger first value raises it. Each action says whose value comes first.
#pragma once

#include <string>
#include <string_view>

#include "matchcore/fixmath/Number.h"

namespace hc {

class HedgingConfig;

struct HedgingHelper {
    // From the table's element of that name. The default of a variant (an element inside it) replaces its own.
    HedgingHelper(const HedgingConfig& table, std::string_view function, std::string_view variant = {});

    // One for a second value of zero.
    IM::Number Calc(IM::Number value1, IM::Number value2) const;

    std::string name;
    IM::Number resultMin, resultMax;
    IM::Number resultDefault;
    IM::Number factorMin;  // the ratio at which a falling result would reach its least
    IM::Number factorMax;
};

}  // namespace hc
