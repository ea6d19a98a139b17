// How often a program took memory from the heap. Asking for it puts counting operators in the place of the usual ones,
// for that program alone.
#pragma once

#include <cstdint>

namespace hc {

uint64_t AllocationCount();

}  // namespace hc
