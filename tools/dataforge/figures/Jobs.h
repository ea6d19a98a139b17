// Work that doesn't depend on each other, on all cores.
#pragma once

#include <functional>
#include <vector>

namespace hc {

using Jobs = std::vector<std::function<void()>>;

// Returns when all are done; throws what one of them has thrown.
void RunAll(const Jobs& jobs);

}  // namespace hc
