// Converts pairs of an id and a number, such as a role's extra attributes or the awards of a match. Messages have them
// as a list, and the engine and the tables as a map.
#pragma once

#include <cstdint>
#include <vector>

#include "base/OrderedMap.h"

namespace zarn::proto::msg {
struct KeyValueData;
}

namespace hc {

// Throws ArgumentError if an id occurs twice.
OrderedMap<uint32_t, uint32_t> ToMap(const std::vector<zarn::proto::msg::KeyValueData>& list);
std::vector<zarn::proto::msg::KeyValueData> ToList(const OrderedMap<uint32_t, uint32_t>& map);

}  // namespace hc
