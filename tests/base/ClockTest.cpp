/*
 * Tests clocks, threads that repeat a step, and the destruction of singletons. A ManualClock makes
 * the step times exact, and promises synchronize the tests that run in real time.
 */
#include "base/Clock.h"

#include <gtest/gtest.h>

#include <atomic>
#include <future>

#include "base/Errors.h"
#include "base/Singleton.h"
#include "base/StepThread.h"
#include "tests/base/LogRecorder.h"

namespace hc {
namespace {

using namespace std::chrono_literals;

TEST(ClockTest, ManualClockRunsThreadStepsAtTheirScheduledTimes) {
    ManualClock clock(1000);
    std::string told;
    const auto tell = [&](const char* who) {
        return [&told, who] { FormatTo(told, "{0}{1} ", who, Clock::Milliseconds()); };
    };
    StepThread slow, quick, once;
    slow.Start("slow", 30ms, tell("s"));
    quick.Start("quick", 20ms, tell("q"));
    // Both threads step at 0, then every 30 and 20 ms, so both are due at 60.
    clock.Advance(65ms);
    EXPECT_EQ(std::exchange(told, {}), "s0 q0 q20 s30 q40 s60 q60 ");

    quick.Stop();
    // Waking restarts the interval: slow steps at 65 and next at 95, not at 90.
    slow.Wake();
    once.StartOnce("once", tell("o"));
    clock.Advance(35ms);
    EXPECT_EQ(std::exchange(told, {}), "s65 o65 s95 ");
    EXPECT_FALSE(once.isRunning());

    // Skipping from 100 to 2100 ms gives one step, not one for each missed interval.
    clock.Skip(2s);
    EXPECT_EQ(told, "s2100 ");
    EXPECT_EQ(Clock::UnixSeconds(), 1002);
}

TEST(ClockTest, AStepMayThrowAndMayEndItsOwnThread) {
    for (const bool isManual : {true, false}) {
        LogRecorder log;
        std::optional<ManualClock> clock;
        if (isManual) clock.emplace();
        std::promise<void> stopped;
        std::atomic<int> steps = 0;
        {
            StepThread thread;
            thread.Start("worker", 1ms, [&] {
                if (++steps == 1) throw Error("slipped");
                thread.Stop();
                stopped.set_value();
            });
            // Runs the steps under the manual clock. In real time, the wait below lasts until the
            // second step.
            if (clock) clock->Advance(1s);
            stopped.get_future().wait();
        }
        EXPECT_EQ(steps, 2);
        EXPECT_EQ(log.Take(), std::vector<std::string>{"error: Thread worker: slipped"});
    }
}

TEST(ClockTest, StopInterruptsSleepingThread) {
    std::promise<void> stepped;
    StepThread thread;
    thread.Start("sleeper", 24h, [&] { stepped.set_value(); });
    stepped.get_future().wait();
    // Must end the sleep of 24 hours, or the test would hang.
    thread.Stop();
    EXPECT_FALSE(thread.isRunning());
}

std::string ends;

template <char name>
struct Ending : Singleton<Ending<name>> {
    ~Ending() { ends += name; }
};
struct Needy : Singleton<Needy> {
    Needy() { Ending<'a'>::Instance(); }
    void OnEnding() { Instance(), Ending<'b'>::Instance(); }
    ~Needy() { ends += 'N'; }
};
struct Circular : Singleton<Circular> {
    Circular() { Instance(); }
};

// The order of creation is a, Needy, b. First b is destroyed, then OnEnding creates it again
// before Needy goes, so the new b precedes a: "bNba".
TEST(SingletonTest, DestroysNewestFirstIncludingThoseRecreatedMeanwhile) {
    ends.clear();
    Needy::Instance();
    Ending<'b'>::Instance();
    DestroySingletons();
    EXPECT_EQ(ends, "bNba");
    EXPECT_EQ(Needy::Existing(), nullptr);
    EXPECT_THROW(Circular::Instance(), Error);
    EXPECT_EQ(Circular::Existing(), nullptr);
}

}  // namespace
}  // namespace hc
