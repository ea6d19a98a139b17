/*
 * Plays matches of the special modes to their end, and checks that nothing but the seed decides
 * how they go. PlayWhole() builds a new match and a new person from one seed on each call and
 * returns a digest of the match, so two matches can be compared by one number. Another test holds
 * the help text of matchsim against the modes that the factory can create.
 */
#include <gtest/gtest.h>

#include "matchcore/engine/GameMatchFactory.h"
#include "tests/base/Seed.h"
#include "tests/modes/ModeMatch.h"
#include "tools/matchsim/Options.h"
#include "tools/matchsim/Person.h"

namespace hc {

namespace {

class WholeMode : public ::testing::TestWithParam<core::MatchType> {};

struct Result {
    uint64_t digest;
    int exceptions;
    bool isOver;
};

Result PlayWhole(core::MatchType type, uint32_t seed) {
    MatchSetup setup = ModeSetup(type, true);
    setup.seed = seed;
    HeadlessMatch game(setup);
    matchsim::Person person(game.match(), seed);
    // Outlives the lambda's calls, because the span that each call returns points to it.
    TurnInput input;
    const bool isOver = game.PlayToEnd([&] {
        input = person.Decide();
        return std::span<const TurnInput>(&input, 1);
    });
    return {game.digest(), game.exceptions(), isOver};
}

}  // namespace

// A seed always gives the same match, even if another match is played in between.
TEST_P(WholeMode, EndsByItselfAndAlwaysAlike) {
    const Result first = PlayWhole(GetParam(), FirstSeed());
    EXPECT_TRUE(first.isOver);
    EXPECT_EQ(first.exceptions, 0);
    // The neighbouring seed must give another digest, or the equality below would prove little.
    const Result other = PlayWhole(GetParam(), FirstSeed() + 1);
    EXPECT_TRUE(other.isOver);
    EXPECT_NE(other.digest, first.digest);
    EXPECT_EQ(PlayWhole(GetParam(), FirstSeed()).digest, first.digest);
}

INSTANTIATE_TEST_SUITE_P(All, WholeMode,
                         ::testing::Values(core::MatchType::MT_BLOCK_STORM, core::MatchType::MT_REBOUND_STORM,
                                           core::MatchType::MT_MASSBALL, core::MatchType::MT_GRABZONE,
                                           core::MatchType::MT_GRABPOINT, core::MatchType::MT_BULLFIGHT),
                         [](const auto& param) { return std::string(EnumText(param.param)); });

TEST(Modes, MatchsimHelpListsAllPlayableModes) {
    for (const auto& [type, name] : EnumTable(core::MatchType{})) {
        const bool isPlayed = GameMatchFactory::Instance().CreateMatch(ModeSetup(type, true).MatchData()) != nullptr;
        // Holds both ways: a playable mode must be named, and a mode without a match must not be.
        EXPECT_EQ(matchsim::Options::USAGE.find(name) != std::string_view::npos, isPlayed) << name;
    }
}

}  // namespace hc
