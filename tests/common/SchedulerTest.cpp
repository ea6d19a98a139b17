/*
 * Checks in which frame the scheduler runs its callbacks, and what adding, removing and throwing
 * do to the others. Each callback appends a letter to a shared string and Frames appends a "."
 * after each frame, so an expected string reads as a timeline. The last test covers singletons
 * that are components of scene objects.
 */
#include "client/common/Scheduler.h"

#include <gtest/gtest.h>

#include "base/Errors.h"
#include "client/common/ComponentSingleton.h"
#include "tests/base/LogRecorder.h"

namespace hc {
namespace {

class SchedulerTest : public testing::Test {
public:
    void A() { told += 'a'; }
    void B() { told += 'b'; }
    void Throw() {
        told += '!';
        throw Error("slipped");
    }
    // Removes itself while the scheduler is still going through its updaters.
    void LeaveUpdaters() {
        told += 'l';
        scheduler.RemoveUpdator(Call<&SchedulerTest::LeaveUpdaters>());
    }

protected:
    ~SchedulerTest() override { DestroySingletons(); }

    // Each use makes a new callback object, yet the Remove methods must recognize it as equal to
    // the one added earlier.
    template <auto function>
    Scheduler::Callback Call() {
        return Scheduler::Call<function>(*this);
    }
    // Runs frames of a quarter of a second. Returns the letters that the callbacks wrote, with a "." after each frame.
    std::string Frames(int count) {
        for (; count > 0; --count) {
            // The world's time has to advance before the scheduler reads it.
            World::Instance().Frame(0.25);
            scheduler.Update();
            told += '.';
        }
        return std::exchange(told, {});
    }

    Scheduler& scheduler = Scheduler::Instance();
    std::string told;
};

TEST_F(SchedulerTest, TimersCountFramesOrSecondsFromTheirFirstUpdate) {
    scheduler.AddFrame(3, true, Call<&SchedulerTest::A>());
    scheduler.AddTimer(1, false, Call<&SchedulerTest::B>());
    // A repeats in frames 3, 6 and 9. B's second starts at its first update, in frame 1, and four
    // quarters later is frame 5.
    EXPECT_EQ(Frames(9), "..a..b.a...a.");
}

TEST_F(SchedulerTest, OnlyUnscaledTimersGoOnWhileTimeStandsStill) {
    World::Instance().timeScale = 0;
    scheduler.AddTimer(0.25f, false, Call<&SchedulerTest::A>());
    scheduler.AddUnscaleTimer(0.25f, false, Call<&SchedulerTest::B>());
    EXPECT_EQ(Frames(3), ".b..");
    World::Instance().timeScale = 1;
    // A's first update was in frame 1, while time stood still. One quarter of scaled time is
    // therefore enough, and it runs in the first frame after the change.
    EXPECT_EQ(Frames(2), "a..");
}

TEST_F(SchedulerTest, RemoveTimerRemovesAllMatchesButRemoveFrameOnlyFirst) {
    for (int twice = 0; twice < 2; ++twice) {
        scheduler.AddTimer(0, false, Call<&SchedulerTest::A>());
        scheduler.AddFrame(0, false, Call<&SchedulerTest::B>());
    }
    scheduler.RemoveTimer(Call<&SchedulerTest::A>());
    scheduler.RemoveFrame(Call<&SchedulerTest::B>());
    // The removed timers are still found before the next update, whereas B isn't found although
    // one of its two entries remains.
    EXPECT_TRUE(scheduler.CheckIsExists(Call<&SchedulerTest::A>()));
    EXPECT_FALSE(scheduler.CheckIsExists(Call<&SchedulerTest::B>()));
    EXPECT_EQ(Frames(2), "b..");
    EXPECT_EQ(scheduler.timerCount(), 0u);
}

TEST_F(SchedulerTest, TimerAddedAndRemovedTwiceInOneFrameNeverRuns) {
    for (int twice = 0; twice < 2; ++twice) {
        scheduler.AddUnscaleTimer(0, false, Call<&SchedulerTest::A>());
        scheduler.RemoveUnScaleTimer(Call<&SchedulerTest::A>());
    }
    EXPECT_EQ(Frames(1), ".");
}

TEST_F(SchedulerTest, ACallbackThatThrowsBlocksNothing) {
    LogRecorder log;
    scheduler.AddFrame(1, false, Call<&SchedulerTest::Throw>());
    scheduler.AddFrame(2, true, Call<&SchedulerTest::Throw>());
    scheduler.AddUpdator(Call<&SchedulerTest::A>());
    // The single callback throws in frame 1, the repeating one in frames 2 and 4. It stays
    // registered after throwing, and A runs in each frame regardless.
    EXPECT_EQ(Frames(4), "!a.!a.a.!a.");
    EXPECT_EQ(log.Take().size(), 3u);
}

TEST_F(SchedulerTest, CallbacksMayAddAndRemoveCallbacksDuringUpdate) {
    scheduler.AddUpdator(Call<&SchedulerTest::LeaveUpdaters>());
    scheduler.AddUpdator(Call<&SchedulerTest::A>());
    // A misses the frame in which the updater before it removes itself, and runs from the next one
    // on.
    EXPECT_EQ(Frames(2), "l.a.");

    scheduler.AddFrame(1, false, {.run = [&] { scheduler.AddFrame(0, false, Call<&SchedulerTest::B>()); }});
    scheduler.AddFrame(2, false, {.run = [&] { scheduler.ClearAll(); }});
    scheduler.AddFrame(2, false, Call<&SchedulerTest::B>());
    // In frame 1 the new B runs within the same update. In frame 2 ClearAll also drops the B that
    // is due in that frame, and the updater A.
    EXPECT_EQ(Frames(3), "ba...");
}

class Doorman : public ComponentSingleton<Doorman> {
public:
    // Calling Instance here, too, must not lead to a second Init.
    void OnCreated() override { Instance(); }
    void Init() override { ++inits; }
    int inits = 0;
};

TEST_F(SchedulerTest, AComponentSingletonIsFoundOrMadeAndHasOneInit) {
    Doorman& first = Doorman::Instance();
    EXPECT_EQ(first.object().name, "Doorman");
    EXPECT_EQ(Doorman::Instance().inits, 1);
    first.Destroy();
    EXPECT_FALSE(Doorman::IsHasInstance());
    Frames(1);
    Doorman& placed = SceneObject::Create("Lobby").AddComponent<Doorman>();
    EXPECT_EQ(&Doorman::Instance(), &placed);
    EXPECT_EQ(placed.inits, 1);
}

}  // namespace
}  // namespace hc
