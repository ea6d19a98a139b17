// Measures how long a player waits from the program's start to the login screen, if there is no update. Many steps of
// the start take one frame each. A frame that is computed in less than the display's refresh interval counts as one
// whole interval, since the player waits that long.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "stage/objects/World.h"
#include "tests/rig/TestClient.h"

namespace {

using namespace hc;

constexpr int kFramesASecond = 60;
constexpr int kLongestStart = 600;

template <class Work>
double SecondsOf(Work work) {
    const auto begin = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

void StartToLoginScreen(benchmark::State& bench) {
    for (auto _ : bench) {
        std::optional<TestClient> client;
        double work = SecondsOf([&] { client.emplace(); });
        double waited = work;
        int frames = 0;
        for (; !client->IsShown("UILogin(Clone)"); ++frames) {
            if (frames == kLongestStart) return bench.SkipWithError("The login screen never came.");
            const int wanted = World::Instance().framesPerSecond;
            client->setup.framesPerSecond = wanted > 0 ? wanted : kFramesASecond;
            const double frame = SecondsOf([&] { client->Frame(); });
            work += frame;
            waited += std::max(frame, 1 / client->setup.framesPerSecond);
        }
        bench.SetIterationTime(waited);
        bench.counters["frames"] = frames;
        bench.counters["work, ms"] = work * 1000;
    }
}
// Measured only once, because a second start in the same process would find caches already filled.
BENCHMARK(StartToLoginScreen)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
