/*
 * Checks how a match measures time in fixed-point steps. Durations are added up one update at a
 * time, so a task, a timer or the shot clock can end only on an update, and the expected numbers
 * follow from the rounded length of an update.
 */
#include <gtest/gtest.h>

#include "base/Errors.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchTasks.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

namespace {

MatchSetup WithTurnLength(uint32_t milliseconds) {
    MatchSetup setup = OneOnOne();
    setup.turnLength = milliseconds;
    return setup;
}

}  // namespace

TEST(Clocks, AnUpdateHasTheSameLengthEverywhere) {
    // The values fit 1024 raw units to the second, rounded to the nearest: 66 ms are 67.58 units,
    // so 68.
    for (const auto& [milliseconds, raw] : {std::pair(100u, 102), std::pair(66u, 68), std::pair(50u, 51)}) {
        EXPECT_EQ(ScriptedMatch(WithTurnLength(milliseconds)).match.deltaTime.raw, raw);
    }
}

TEST(Clocks, ATaskThatFailsIsOver) {
    struct Failing : MatchTask {
        bool Step() override { throw Error("No good."); }
    };
    MatchCoroutineCenter center;
    center.StartCoroutine(std::make_unique<Failing>());
    // The first step runs in Update(), not in StartCoroutine(). The task must be gone afterwards,
    // or the second Update() would throw again.
    EXPECT_THROW(center.Update(), Error);
    EXPECT_NO_THROW(center.Update());
}

TEST(Clocks, DelayedTaskRunsInExactUpdate) {
    ScriptedMatch game(WithTurnLength(100));
    // Five seconds are 5120 raw units. 50 updates of 102 units make only 5100, so the task runs in
    // the 51st.
    for (const auto& [seconds, updates] : {std::pair(5.0, 51), std::pair(2.0, 21), std::pair(1.5, 16)}) {
        int update = 0;
        int done = 0;
        game.match.RunAfter(N(seconds), [&] { done = update; });
        game.match.coCenter.Update();  // the task begins to wait
        for (update = 1; update <= 100; ++update) game.match.coCenter.Update();
        EXPECT_EQ(done, updates) << seconds;
    }
}

TEST(Clocks, ATimerFiresWhenMoreThanItsIntervalHasPassed) {
    int fired = 0;
    MatchTimer timer(
        N(3), [&] { ++fired; }, 2);
    std::vector<int> updates;
    for (int update = 1; update <= 200; ++update) {
        const int before = fired;
        timer.Update(IM::Number::Raw(102));
        if (fired != before) updates.push_back(update);
    }
    // 30 updates make 3060 of the 3072 units needed, and 31 make 3162. The timer then restarts
    // from zero: if it kept the 90 units left over, it would fire again in update 61. Its count of
    // 2 stops it after that.
    EXPECT_EQ(updates, (std::vector<int>{31, 62}));
}

// If the server sends no shot clock, an attack has 18 seconds, as in any other match.
TEST(Clocks, PvPMatchHasDefaultShotClock) {
    for (const auto& [given, expected] : {std::pair(0u, 18), std::pair(10u, 10)}) {
        MatchSetup setup = OneOnOne();
        setup.isPvP = true;
        setup.shotClock = given;
        ScriptedMatch game(setup);
        game.StartPlaying();
        int turns = 0;
        while (game.match.curState() == MatchStateType::ePlaying && turns < 1000) game.Play(), ++turns;
        EXPECT_EQ(game.match.curState(), MatchStateType::eFoul);
        // There are about 20 turns to a second, so 18 seconds take some 360 turns and 10 seconds
        // some 200.
        EXPECT_NEAR(turns, expected * 20, 5);
    }
}

TEST(Clocks, TheShotClockNeverShowsMoreThanTheMatchHasLeft) {
    ScriptedMatch game;
    GameTime& time = *game.match.m_gameTime;
    for (const auto& [left, expected] : {std::pair(60.0, 18.0), std::pair(7.5, 7.5)}) {
        time.remainingTime = N(left);
        time.ResetCount24Time();
        EXPECT_EQ(time.m_count24Time(), N(expected));
    }
}

}  // namespace hc
