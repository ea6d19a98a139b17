// Measures one frame of a running match in the whole client: turns, views, HUD and sound, up to the finished list of
// draw calls.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "headless/allocations/AllocationCounter.h"
#include "matchcore/engine/GameMatch.h"
#include "stage/objects/World.h"
#include "stage/touch/TouchInput.h"
#include "tests/rig/Matches.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// Sorts the caller's vector in place. The vector must not be empty. The index is rounded down: for
// 10800 values, the 99th percentile is at 10799 * 99 / 100 = 10691.
double Percentile(std::vector<double>& values, size_t percent) {
    std::ranges::sort(values);
    return values[(values.size() - 1) * percent / 100];
}

void MatchFrameWithoutRendering(benchmark::State& state) {
    constexpr double kFrame = 1.0 / 60;
    TestClient client;
    GameMatch& match = StartOfflineMatch(client, {.seconds = 600});
    RunUntilPlaying(client);

    std::vector<double> microseconds, allocations;
    for (auto _ : state) {
        // The steering and the clock stay outside the measurements below, but the benchmark's own
        // time includes them.
        LetComputerSteer(match);
        client.clock().Advance(kFrame);
        const uint64_t before = AllocationCount();
        const auto began = std::chrono::steady_clock::now();
        TouchInput::Instance().BeginFrame();
        World::Instance().Frame(kFrame);
        const std::chrono::duration<double, std::micro> took = std::chrono::steady_clock::now() - began;
        // The difference is taken before push_back can enlarge the vector, so this bookkeeping
        // isn't counted as part of the frame.
        allocations.push_back(static_cast<double>(AllocationCount() - before));
        microseconds.push_back(took.count());
    }
    state.counters["median_us"] = Percentile(microseconds, 50);
    state.counters["p99_us"] = Percentile(microseconds, 99);
    state.counters["median_allocations"] = Percentile(allocations, 50);
    state.counters["p90_allocations"] = Percentile(allocations, 90);
}
// 10800 frames of 1/60 second are 180 seconds, well within the 600 that the match is started with.
BENCHMARK(MatchFrameWithoutRendering)->Iterations(10800)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace hc
