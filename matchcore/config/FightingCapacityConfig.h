// Balances teams of different strength. The ratio of their fighting capacities gives the number of points by which the
// stronger team should lead. This expected lead minus the actual lead is called the level. The table has a factor for
// each level, by which the contest attributes (AttributeType::HEDGING) of the stronger team are multiplied.
#pragma once

#include <cstdint>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/Number.h"

namespace hc {

class FightingCapacityConfig : public ConfigBase {
public:
    FightingCapacityConfig();

    // Returns the points by which the stronger team should lead. `fcRatio` is its capacity divided by the weaker
    // team's, so at least 1.
    int32_t GetExpectedScoreDiff(IM::Number fcRatio) const;
    // Returns the factor for the contest attributes of the stronger team. `level` is its expected lead minus its actual
    // lead, in points. Values below -6 count as -6, and values above 6 as 6.
    IM::Number GetEnhanceFactor(int32_t level) const;

    // Expected leads in points. The key is the lowest ratio of fighting capacities for which the lead is expected.
    OrderedMap<IM::Number, int32_t> scoreDiff;
    OrderedMap<int32_t, IM::Number> enhanceFactor;                         // by expected lead minus actual lead
    OrderedMap<int32_t, OrderedMap<uint32_t, IM::Number>> capacityFactor;  // by position and attribute id

private:
    void ReadScoreDiff(std::string_view text);
    void ReadEnhanceFactor(std::string_view text);
    void ReadCapacityFactor(std::string_view text);
};

}  // namespace hc
