// Evens out teams of different strength. The fighting capacity of one team over the other's says by how many points
// the stronger should lead; when it leads by less or more, its attributes are scaled by the factor of a level.
#pragma once

#include <cstdint>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/Number.h"

namespace hc {

class FightingCapacityConfig : public ConfigBase {
public:
    FightingCapacityConfig();

    // By the stronger team's capacity over the weaker's, so at least one.
    int32_t GetExpectedScoreDiff(IM::Number fcRatio) const;
    // Levels beyond -6 and 6 count as these.
    IM::Number GetEnhanceFactor(int32_t level) const;

    OrderedMap<IM::Number, int32_t> scoreDiff;  // from a ratio on; ascending
    OrderedMap<int32_t, IM::Number> enhanceFactor;
    OrderedMap<int32_t, OrderedMap<uint32_t, IM::Number>> capacityFactor;  // by position and attribute id

private:
    void ReadScoreDiff(std::string_view text);
    void ReadEnhanceFactor(std::string_view text);
    void ReadCapacityFactor(std::string_view text);
};

}  // namespace hc
