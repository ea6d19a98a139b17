// Counts a program's heap allocations, by replacing `new` and `delete`. The linker adds the replacement only to
// programs that call AllocationCount().
#pragma once

#include <cstdint>

namespace hc {

uint64_t AllocationCount();

}  // namespace hc
