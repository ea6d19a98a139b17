// Counts a program's heap allocations, by replacing `new` and `delete`. To use it, link the library allocation_counter.
#pragma once

#include <cstdint>

namespace hc {

uint64_t AllocationCount();

}  // namespace hc
