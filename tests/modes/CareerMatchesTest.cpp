#include <gtest/gtest.h>

#include "headless/HeadlessMatch.h"
#include "headless/Stick.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/engine/modes/GameMatch_GrabPoint.h"
#include "tests/base/Seed.h"
#include "tools/matchsim/Person.h"

namespace hc {
namespace {

// Plays a match of each game mode of the career. As in the game, the setup names no opponents: the game mode supplies
// them.
TEST(CareerMatches, EachIsPlayedToItsEnd) {
    int played = 0;
    for (const auto& [id, mode] : ConfigManager::GetConfig<GameModeConfig>()->modes) {
        if (mode.leagueType != core::LeagueType::LT_CAREER) continue;
        MatchSetup setup;
        setup.gameMode = id;
        setup.seed = FirstSeed();
        setup.seconds = mode.time;
        setup.home.driver = MatchSetup::Side::Driver::OnePerson;
        setup.home.roles = {1005};
        if (mode.matchType == core::MatchType::MT_NORMAL) setup.home.roles = {1005, 1001, 1010};

        HeadlessMatch game(setup);
        matchsim::Person person(game.match(), setup.seed);
        TurnInput input;
        EXPECT_TRUE(game.PlayToEnd([&] {
            input = person.Decide();
            return std::span<const TurnInput>(&input, 1);
        })) << id;
        EXPECT_EQ(game.exceptions(), 0) << id;
        ++played;
    }
    EXPECT_GT(played, 0);
}

// A simulated person runs to each marker as fast as he can, 4 turns after it appears, but never shoots the balls that
// he gets there. He must win less than half of his matches.
TEST(CareerMatches, GrabPointIsNotWonByRunningAlone) {
    constexpr int kMatches = 400, kReaction = 4;
    int won = 0;
    for (const uint32_t seed : Seeds(kMatches)) {
        MatchSetup setup;
        setup.gameMode = 301;
        setup.seconds = 60;
        setup.seed = 1000 * seed;  // seeds that are close together begin alike
        setup.home.driver = MatchSetup::Side::Driver::OnePerson;
        setup.home.roles = {1005};
        HeadlessMatch game(setup);
        const auto& mode = dynamic_cast<const GameMatch_GrabPoint&>(game.match());
        uint32_t marker = 0;
        int turnsSeen = 0;
        TurnInput input;
        EXPECT_TRUE(game.PlayToEnd([&] {
            input = {InputDirection::None, Command::EndShowRule};
            if (mode.curPoint) {
                turnsSeen = std::exchange(marker, mode.curPoint->number) == marker ? turnsSeen + 1 : 0;
                if (turnsSeen >= kReaction) input.dir = StickTowards(*mode.homePlayer, mode.curPoint->position);
                input.cmd = Command::Rush;
            }
            return std::span<const TurnInput>(&input, 1);
        }));
        won += mode.m_homeScore() > mode.m_awayScore();
    }
    EXPECT_LT(won, kMatches / 2);
}

}  // namespace
}  // namespace hc
