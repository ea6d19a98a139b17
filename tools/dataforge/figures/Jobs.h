// Runs independent jobs on all cores.
#pragma once

#include <functional>
#include <vector>

namespace hc {

using Jobs = std::vector<std::function<void()>>;

// Returns when all jobs are done. Rethrows the exception of a job that failed.
void RunAll(const Jobs& jobs);

}  // namespace hc
