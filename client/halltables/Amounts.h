// So many of each: goods and their counts, attributes and their values. In the order in which a table lists them.
#pragma once

#include <cstdint>

#include "base/OrderedMap.h"

namespace hc {

using Amounts = OrderedMap<uint32_t, uint32_t>;

}  // namespace hc
