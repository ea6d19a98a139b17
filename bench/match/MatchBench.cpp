// Measures how fast a match between two computer teams is computed, and how often it allocates memory.
#include <benchmark/benchmark.h>

#include <array>

#include "headless/DataFolder.h"
#include "headless/HeadlessMatch.h"
#include "headless/allocations/AllocationCounter.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace {

using namespace hc;

// The states of all players, and whether any of them has chosen a skill in this turn.
struct ActivitySnapshot {
    // Each player's index must be less than MAX_PLAYERS. States are compared by address, so a
    // player who leaves a state and is back in it by the end of the turn counts as unchanged.
    explicit ActivitySnapshot(GameMatch& match) {
        for (const Player* player : *match.playerMgr) {
            states[static_cast<size_t>(player->index)] = player->m_StateMachine->m_curState();
            hasChosen |= player->m_toSkillInstance || player->m_cachedSkillInstance;
        }
    }
    // Slots without a player stay null, so they are equal in all snapshots.
    std::array<const PlayerState*, GameMatch::MAX_PLAYERS> states{};
    bool hasChosen = false;
};

void PlayMatch(benchmark::State& bench) {
    // Static, because the library may call this function several times while it looks for a
    // suitable number of iterations. The tables are loaded only in the first call.
    static DataFolder data;
    [[maybe_unused]] static const bool isLoaded = (data.LoadAll(), true);
    MatchSetup setup;
    setup.home.roles = {1001, 1003, 1009};
    setup.away.roles = {1002, 1004, 1010};
    double turns = 0, allocations = 0, quietTurns = 0, quietAllocations = 0;
    for (auto _ : bench) {
        bench.PauseTiming();
        HeadlessMatch game(setup);
        // Gives each iteration another match, so the result doesn't rest on the course of a single
        // one.
        ++setup.seed;
        ActivitySnapshot before(game.match());
        bench.ResumeTiming();
        while (!game.isOver()) {
            const uint64_t begin = AllocationCount();
            game.PlayTurn();
            // Taken before the next snapshot, so only the allocations of PlayTurn count.
            const auto taken = static_cast<double>(AllocationCount() - begin);
            const ActivitySnapshot after(game.match());
            // A turn is quiet if no player changed state and no skill was chosen before or after
            // it. The snapshot after one turn serves as the one before the next.
            const bool isQuiet = after.states == before.states && !after.hasChosen && !before.hasChosen;
            before = after;
            ++turns;
            allocations += taken;
            quietTurns += isQuiet;
            quietAllocations += isQuiet ? taken : 0;
        }
    }
    // kIsRate divides the turns by the measured time. The other counters are plain averages over
    // all iterations.
    bench.counters["turns/s"] = benchmark::Counter(turns, benchmark::Counter::kIsRate);
    bench.counters["allocations/turn"] = allocations / turns;
    bench.counters["quiet turns"] = quietTurns / turns;
    bench.counters["allocations/quiet turn"] = quietAllocations / quietTurns;
}
BENCHMARK(PlayMatch)->Unit(benchmark::kMillisecond);

}  // namespace
