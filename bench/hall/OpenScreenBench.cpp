// Measures opening a screen of the hall: creating it from its object template, running its script, and its first frame.
// `first_ms` is the time of the first opening, which also reads the files.
#include <benchmark/benchmark.h>

#include <chrono>
#include <string>
#include <utility>

#include "base/Format.h"
#include "tests/rig/Hall.h"
#include "tests/rig/Scripts.h"
#include "tests/rig/TestClient.h"

namespace hc {
namespace {

// `opening` is a script that opens a screen and stores it in the variable `opened`.
void Open(benchmark::State& state, const std::string& opening) {
    TestClient client;
    EnterHall(client);
    for (auto _ : state) {
        const auto began = std::chrono::steady_clock::now();
        RunScript(opening);
        client.Frame();
        const std::chrono::duration<double> took = std::chrono::steady_clock::now() - began;
        state.SetIterationTime(took.count());
        state.counters.emplace("first_ms", 1000 * took.count());
        client.Run(0.3);
        RunScript("opened:Close()");
        client.Frame();
    }
}

void Add(const char* name, const std::string& opening) {
    benchmark::RegisterBenchmark(name, Open, opening)->UseManualTime()->Iterations(10)->Unit(benchmark::kMillisecond);
}

// Popups, and the script calls with which other screens fill them with data.
constexpr std::pair<const char*, const char*> kPopups[] = {
    {"RoleDetail", "opened:Show(MainPlayer.Instance.CaptainID)"},
    {"UICareerSection", "opened:Show(1, select(2, Club.NextSection()))"},
    {"UIMatchResult", "opened:Show{result = 0, career = {star_value = 3}, awards = {{id = 2, value = 200}}}"},
    {"RoleAcquirePopupNew", "opened:SetData(1004)"},
    {"GoodsLotteryPopup", "opened:Show('crate', {id = 2, value = 200})"},
    {"UIQualifyingNewerResultPanel", ""},
    {"UINewSeason", ""},
    {"RechargePopup", ""},
};

[[maybe_unused]] const bool kIsRegistered = [] {
    for (const char* screen : {"UIWelcome", "UIHall", "UIPracticeCourt", "UICareer", "UIRoom", "UIQualifyingNewer",
                               "UISquad", "UIFashion", "UILottery"}) {
        Add(screen, Format("opened = TopPanelManager:ShowPanel('{0}')", screen));
    }
    for (const auto& [popup, filling] : kPopups)
        Add(popup, Format("opened = TopPanelManager:Open('{0}') {1}", popup, filling));
    return true;
}();

}  // namespace
}  // namespace hc
