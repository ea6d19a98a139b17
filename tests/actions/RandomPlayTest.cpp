#include "headless/RandomPlay.h"

#include <gtest/gtest.h>

namespace hc {

// `matchsim --fuzz` plays thousands of them.
TEST(RandomPlay, NoHandsBringAMatchToAHalt) {
    for (uint32_t seed = 1; seed <= 24; ++seed) {
        RandomPlay game(seed);
        game.Play();
        EXPECT_TRUE(game.faults().empty()) << "seed " << seed << ": " << game.faults().front();
    }
}

}  // namespace hc
