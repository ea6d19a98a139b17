// What the rows of some tables have in common.
#pragma once

#include <cstdint>

namespace hc {

struct ItemBase {
    uint32_t ID = 0;
};

}  // namespace hc
