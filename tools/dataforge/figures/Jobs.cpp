/*
 * Lets one thread per core take jobs from a shared counter until none are left.
 */
#include "tools/dataforge/figures/Jobs.h"

#include <algorithm>
#include <atomic>
#include <future>
#include <thread>

namespace hc {

void RunAll(const Jobs& jobs) {
    std::atomic<size_t> next = 0;
    const auto work = [&] {
        for (size_t job = next++; job < jobs.size(); job = next++) jobs[job]();
    };
    // The number of cores can be reported as 0, but at least one worker is needed.
    std::vector<std::future<void>> workers(std::max(1u, std::thread::hardware_concurrency()));
    for (auto& worker : workers) worker = std::async(std::launch::async, work);
    // After a failure, the destructors of the other futures still wait for their threads, which
    // use `next`.
    for (auto& worker : workers) worker.get();
}

}  // namespace hc
