/*
 * Tests coroutines that a RoutineRunner advances frame by frame. The routines append to `written`,
 * and Frames plays both moments of each frame, so the resulting text shows in which frame and in
 * what order each step ran. Starting a routine runs it up to its first wait, before any frame is
 * played.
 */
#include "base/Routine.h"

#include <gtest/gtest.h>

#include "base/Errors.h"
#include "tests/base/LogRecorder.h"

namespace hc {
namespace {

class RoutineTest : public testing::Test {
public:
    // Runs frames of a tenth of a second. Returns what the routines wrote, with a "." between Update and EndOfFrame.
    std::string Frames(int count, double timeScale = 1) {
        // Drops what was written at Start, so the result covers these frames only.
        written.clear();
        for (int i = 0; i < count; ++i) {
            // The first number is the scaled time that has passed, the second the real time.
            runner.Step(FrameMoment::Update, {0.1 * timeScale, 0.1});
            written += '.';
            runner.Step(FrameMoment::EndOfFrame, {0.1 * timeScale, 0.1});
        }
        return written;
    }

    // `text` is stored in the routine's frame. So the address sanitizer finds a frame that is destroyed twice, or
    // never.
    Routine Write(std::string text) {
        written += text + '1';
        co_await NextFrame();
        written += text + '2';
        co_await NextFrame();
        written += text + '3';
    }
    Routine Fail(std::string text) {
        co_await NextFrame();
        throw Error(text + " has failed, in a sentence of some length");
    }

    std::string written;
    RoutineRunner runner;
};

TEST_F(RoutineTest, TakesItsFirstStepAtOnceAndOneMoreEachFrame) {
    const RoutineHandle a = runner.Start(Write("a"));
    const RoutineHandle b = runner.Start(Write("b"));
    EXPECT_EQ(written, "a1b1");
    EXPECT_EQ(Frames(1), "a2b2.");
    EXPECT_FALSE(a.done());
    // The third part runs in the first of these two frames and ends both routines, so the second
    // frame adds only its dot.
    EXPECT_EQ(Frames(2), "a3b3..");
    EXPECT_TRUE(a.done());
    EXPECT_TRUE(runner.empty());
}

TEST_F(RoutineTest, AnInnerRoutineRunsToItsEndBeforeTheOuterGoesOn) {
    // The test is passed as a parameter, because parameters are kept in the routine's frame.
    // Captures would stay in the lambda object, which must then outlive the routine.
    const auto outer = [](RoutineTest& test, std::string text) -> Routine {
        test.written += text;
        co_await test.Write("inner");
        test.written += text;
        co_await test.Write("again");
        test.written += text;
    };
    runner.Start(outer(*this, "|"));
    EXPECT_EQ(written, "|inner1");
    // No frame is lost between routines: when the inner one ends, the outer goes on in the same
    // step and starts the next, hence "inner3|again1" before the dot.
    EXPECT_EQ(Frames(4), "inner2.inner3|again1.again2.again3|.");
    EXPECT_TRUE(runner.empty());
}

TEST_F(RoutineTest, WaitsForTimeForConditionsAndForTheEndOfAFrame) {
    const auto waiting = [](std::string& out, char name, Wait wait) -> Routine {
        co_await std::move(wait);
        out += name;
    };
    bool isOpen = false;
    runner.Start(waiting(written, 's', WaitSeconds(0.25)));
    runner.Start(waiting(written, 'r', WaitRealSeconds(0.25)));
    runner.Start(waiting(written, 'e', EndOfFrame()));
    runner.Start(waiting(written, 'u', WaitUntil([&] { return isOpen; })));
    // At 0.1 real seconds a frame, 0.25 is reached in the third frame, so r precedes the third
    // dot. The e follows the first dot because it waits for EndOfFrame.
    EXPECT_EQ(Frames(4, 0), ".e.r..");  // scaled time stands still, real time goes on
    isOpen = true;
    // u passes in the first frame after its condition holds. s needs three frames of 0.1 scaled
    // seconds to reach 0.25.
    EXPECT_EQ(Frames(3), "u..s.");
}

TEST_F(RoutineTest, OneThatIsStartedByAnotherBeginsAtOnceAndGoesOnWithTheNextFrame) {
    const auto starter = [](RoutineTest& test) -> Routine {
        co_await NextFrame();
        test.runner.Start(test.Write("new"));
        test.written += '|';
    };
    runner.Start(starter(*this));
    // The new routine writes its first part inside Start, before the '|', and isn't stepped again
    // in that frame.
    EXPECT_EQ(Frames(3), "new1|.new2.new3.");
}

TEST_F(RoutineTest, StopsFromOutsideAndFromInside) {
    RoutineHandle outside = runner.Start(Write("a"));
    outside.Stop();
    EXPECT_TRUE(outside.done());

    RoutineHandle inside;
    // Takes the handle by reference, since it is assigned only after Start returns.
    const auto stopping = [](RoutineTest& test, RoutineHandle& self, std::string text) -> Routine {
        // Start runs the routine up to this wait, so `self` is set by the time the next line uses
        // it.
        co_await NextFrame();
        self.Stop();
        test.written += text;  // a stopped routine still runs to its next wait
        co_await test.Write("never");
        test.written += "never";
    };
    inside = runner.Start(stopping(*this, inside, "a text of its own, kept on the heap"));
    EXPECT_EQ(Frames(3), "a text of its own, kept on the heap...");
    EXPECT_TRUE(runner.empty());

    runner.Start(Write("b"));
    runner.Start(Write("c"));
    // Both routines have written their first part by now, which Frames clears. Nothing may follow.
    runner.StopAll();
    EXPECT_EQ(Frames(2), "..");
}

TEST_F(RoutineTest, AnErrorEndsItsRoutineAndNoOther) {
    LogRecorder log;
    const auto outer = [](RoutineTest& test) -> Routine {
        // The error passes from the inner routine to this one and ends it too. The log names the
        // routine that was given to Start.
        co_await test.Fail("The inner one, whose name needs room of its own,");
        test.written += "never";
    };
    const RoutineHandle failing = runner.Start(outer(*this), "loading");
    runner.Start(Write("a"));
    EXPECT_EQ(Frames(2), "a2.a3.");
    EXPECT_TRUE(failing.done());
    EXPECT_EQ(log.Take(), std::vector<std::string>{"error: Routine loading: The inner one, whose name needs room of "
                                                   "its own, has failed, in a sentence of some length"});

    std::string heard;
    // With this handler set, the error goes to it and is no longer logged.
    runner.onError = [&](const RoutineTask& task, const std::exception& error) { heard = task.name; };
    runner.Start(Fail("x"), "other");
    Frames(1);
    EXPECT_EQ(heard, "other");
    EXPECT_EQ(log.Take(), std::vector<std::string>());
}

TEST_F(RoutineTest, WhatNeverEndsIsDestroyedWithTheRunner) {
    const auto life = std::make_shared<int>();
    const auto endless = [](std::shared_ptr<int> held) -> Routine {
        while (true) co_await NextFrame();
    };
    {
        RoutineRunner other;
        other.Start(endless(life));
        // One owner is `life`, the other the parameter in the frame of the waiting routine. The
        // count falls to 1 only if the runner destroys that frame.
        EXPECT_EQ(life.use_count(), 2);
    }
    EXPECT_EQ(life.use_count(), 1);
}

}  // namespace
}  // namespace hc
