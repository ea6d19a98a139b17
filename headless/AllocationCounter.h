// Counts a program's heap allocations. Only in a program that calls AllocationCount(), counting operators replace the
// usual `new` and `delete`.
#pragma once

#include <cstdint>

namespace hc {

uint64_t AllocationCount();

}  // namespace hc
