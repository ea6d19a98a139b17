// Maps ids to amounts: goods to their count, or attributes to their value. The entries are in the table's order.
#pragma once

#include <cstdint>

#include "base/OrderedMap.h"

namespace hc {

using Amounts = OrderedMap<uint32_t, uint32_t>;

}  // namespace hc
