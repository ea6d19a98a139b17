#include <gtest/gtest.h>

#include "headless/HeadlessMatch.h"
#include "headless/MatchFuzzer.h"
#include "tests/engine/digest/KeptTables.h"

namespace hc {

// The digest covers every position, state, score and random number of the match. All compilers and optimisation levels
// must produce the same one, and so must a process's second match.
TEST(WholeMatch, IsTheSameOnEveryMachine) {
    constexpr uint64_t kExpected = 0x1a210ccd8105ea51;
    const KeptTables tables;
    MatchSetup setup;
    setup.seconds = 60;
    setup.home.roles = {1009, 1001, 1005};
    setup.away.roles = {1010, 1003, 1007};
    for (const char* match : {"first", "second"}) {
        HeadlessMatch game(setup);
        EXPECT_TRUE(game.PlayToEnd());
        EXPECT_EQ(game.exceptions(), 0);
        EXPECT_EQ(game.digest(), kExpected) << Format(
            "The {0} match came to 0x{1:x16}. If it does so only in ./check or only in tools/check-sanitized, machines "
            "no longer compute the same match. If it does in both, a rule has changed.\n{2}",
            match, game.digest(), tables.Advice());
    }
}

// These matches include all game modes and computer players, which the recorded matches lack.
TEST(ManyMatches, RunAsOnOtherClients) {
    constexpr uint64_t kExpected = 0x3c7c7b8851924baf;
    constexpr uint32_t kMatches = 180;
    const KeptTables tables;
    uint64_t digest = 0;
    for (uint32_t seed = 1; seed <= kMatches; ++seed) {
        MatchFuzzer game(seed);
        game.Play();
        digest = digest * 31 + game.digest();
    }
    EXPECT_EQ(digest, kExpected) << Format(
        "The first {0} matches of MatchFuzzer came to 0x{1:x16}. If they do so only in ./check or only in "
        "tools/check-sanitized, machines no longer compute the same match. If they do in both, a rule has changed, "
        "perhaps one of a game mode or of computer players.\n"
        "To see which matches differ, build and run matchsim before and after your change, and compare:\n"
        "    python3 -m zipfile -e tests/engine/digest/tables.zip build/kept\n"
        "    HC_DATA=build/kept build/bin/matchsim --fuzz --count {0}\n{2}",
        kMatches, digest, tables.Advice());
}

}  // namespace hc
