// The engine keeps a role's extra attributes as a map where the message has a list of pairs.
#pragma once

#include <cstdint>
#include <vector>

#include "base/OrderedMap.h"

namespace zarn::proto::msg {
struct KeyValueData;
}

namespace hc {

// An id that stands twice is an error.
OrderedMap<uint32_t, uint32_t> ToMap(const std::vector<zarn::proto::msg::KeyValueData>& list);
std::vector<zarn::proto::msg::KeyValueData> ToList(const OrderedMap<uint32_t, uint32_t>& map);

}  // namespace hc
