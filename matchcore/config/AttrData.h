// The attributes of a role, a computer player or a robot, from which a match player is created. Their keys are ids in
// the table AttrName. During a match, attributes are looked up by their symbol (`Name`) instead.
#pragma once

#include <cstdint>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/fixmath/Number.h"

namespace hc {

using AttrValues = OrderedMap<uint32_t, uint32_t>;  // by attribute id

struct AttrData {
    uint32_t level = 0;
    uint32_t quality = 0;
    uint32_t bias = 0;
    uint32_t talent = 0;
    IM::Number fightingCapacity;
    std::vector<uint32_t> skills;
    AttrValues attrs;
};

}  // namespace hc
