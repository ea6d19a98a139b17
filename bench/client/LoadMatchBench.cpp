// Measures the time from a player's request for a match until the match's opening show, and the longest frame in
// between. At 60 frames a second, a frame counts as at least 1/60 s. The loading screen alone takes 4 s, since it has a
// card for each player that counts up to 100 %.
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

void RequestToOpeningShow(benchmark::State& bench) {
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
// Measured only once, because all later matches would find their assets already loaded.
BENCHMARK(RequestToOpeningShow)->UseManualTime()->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
