/*
 * Plays random matches from fixed seeds, expecting no faults or logged errors.
 */
#include "headless/RandomPlay.h"

#include <gtest/gtest.h>

namespace hc {

// `matchsim --fuzz` plays thousands of them.
TEST(RandomPlay, NoHandsBringAMatchToAHalt) {
    ErrorCounter log;
    Debug::set_logger(&log);
    for (uint32_t seed = 1; seed <= 24; ++seed) {
        RandomPlay game(seed);
        game.Play();
        // `front()` runs only on failure, when there is a fault.
        EXPECT_TRUE(game.faults().empty()) << "seed " << seed << ": " << game.faults().front();
    }
    // `log` is local, so it's detached before it dies.
    Debug::set_logger(nullptr);
    EXPECT_EQ(log.errors, 0);
}

}  // namespace hc
