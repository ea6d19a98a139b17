#include "headless/MatchFuzzer.h"

#include <gtest/gtest.h>

#include "tests/base/Seed.h"

namespace hc {

namespace {

// Counts logged errors, except the one for an interrupted interception, which random input may cause.
struct PlayErrors : ErrorCounter {
    void LogError(std::string_view message) override {
        if (!message.ends_with("on block event missed!")) ErrorCounter::LogError(message);
    }
};

}  // namespace

// Plays matches with random input. `matchsim --fuzz --count 1000` plays more of them.
TEST(MatchFuzzer, RandomInputCausesNoFaults) {
    PlayErrors log;
    Debug::set_logger(&log);
    for (const uint32_t seed : Seeds(60)) {
        MatchFuzzer game(seed);
        game.Play();
        EXPECT_TRUE(game.faults().empty()) << "seed " << seed << ": " << game.faults().front();
    }
    Debug::set_logger(nullptr);
    EXPECT_EQ(log.errors, 0);
}

}  // namespace hc
