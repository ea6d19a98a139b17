// Opening a screen of the hall: its template, its script and its first frame. `first_ms` includes reading its files.
#include <benchmark/benchmark.h>

#include <chrono>

#include "base/Format.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

void Open(benchmark::State& state, const char* screen) {
    TestClient client;
    EnterHall(client);
    for (auto _ : state) {
        const auto began = std::chrono::steady_clock::now();
        RunScript(Format("TopPanelManager:ShowPanel('{0}')", screen));
        client.Frame();
        const std::chrono::duration<double> took = std::chrono::steady_clock::now() - began;
        state.SetIterationTime(took.count());
        state.counters.emplace("first_ms", 1000 * took.count());
        client.Run(0.3);
        RunScript("TopPanelManager:CloseAll()");
        client.Frame();
    }
}

[[maybe_unused]] const bool kIsRegistered = [] {
    for (const char* screen : {"UIWelcome", "UIHall", "UIPracticeCourt", "UICareer", "UIRoom", "UIQualifyingNewer",
                               "UISquad", "UIFashion", "UILottery"}) {
        benchmark::RegisterBenchmark(screen, Open, screen)
            ->UseManualTime()
            ->Iterations(10)
            ->Unit(benchmark::kMillisecond);
    }
    return true;
}();

}  // namespace
}  // namespace hc
