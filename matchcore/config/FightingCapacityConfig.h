// Balances teams of different strength. The ratio of their fighting capacities gives the number of points by which the
// stronger team should lead. The difference between this and its actual lead is a level. The level's factor scales the
// attributes of the stronger team.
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
    // Returns the factor of a level. Levels below -6 count as -6, and those above 6 as 6.
    IM::Number GetEnhanceFactor(int32_t level) const;

    OrderedMap<IM::Number, int32_t> scoreDiff;  // expected leads; each applies from its capacity ratio upwards
    OrderedMap<int32_t, IM::Number> enhanceFactor;
    OrderedMap<int32_t, OrderedMap<uint32_t, IM::Number>> capacityFactor;  // by position and attribute id

private:
    void ReadScoreDiff(std::string_view text);
    void ReadEnhanceFactor(std::string_view text);
    void ReadCapacityFactor(std::string_view text);
};

}  // namespace hc
