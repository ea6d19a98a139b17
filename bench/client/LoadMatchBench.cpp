// Measures how long a player waits from his request for a match until its opening show, and the longest frame in
// between. A frame counts as long as its work or as the display's interval, whichever is longer. The loading screen's
// cards alone take 4 s to count up to 100 %.
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <thread>

#include "client/account/MainPlayer.h"
#include "client/net/Links.h"
#include "client/session/Client.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/msg/Rooms.h"
#include "tests/rig/Login.h"
#include "tests/rig/TestClient.h"

namespace {

using namespace hc;

constexpr double kDisplayRate = 60;
constexpr int kMostFrames = 1200;

bool IsOpening() {
    const GameMatch* const match = Client::Current()->mCurMatch();
    return match && match->curState() == MatchStateType::eOpening;
}

void OrderToOpeningShow(benchmark::State& bench) {
    for (auto _ : bench) {
        TestClient client;
        LogIn(client);
        client.setup.framesPerSecond = kDisplayRate;
        Links::Instance().SendToPlatform(
            msg::MsgID::CreateRoomReqID,
            msg::CreateRoomReq{.acc_id = MainPlayer::Instance().AccountID(),
                               .league_type = msg::LeagueType::LT_CAREER,
                               .career = msg::CareerMatchReq{.chapter_id = 1, .section_id = 101}});
        double waited = 0, longest = 0;
        for (int frames = 0; !IsOpening(); ++frames) {
            if (frames == kMostFrames) return bench.SkipWithError("The opening show never came.");
            const auto begin = std::chrono::steady_clock::now();
            client.Frame();
            const double work = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
            longest = std::max(longest, work);
            waited += std::max(work, 1 / kDisplayRate);
            std::this_thread::sleep_until(begin + std::chrono::duration<double>(1 / kDisplayRate));
        }
        bench.SetIterationTime(waited);
        bench.counters["longest frame, ms"] = longest * 1000;
    }
}
// Measured once, since only the first match after the start finds nothing loaded.
BENCHMARK(OrderToOpeningShow)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
