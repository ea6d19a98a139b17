// The base of table rows that have an id.
#pragma once

#include <cstdint>

namespace hc {

struct ItemBase {
    uint32_t ID = 0;
};

}  // namespace hc
