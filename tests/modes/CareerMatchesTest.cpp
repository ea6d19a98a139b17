#include <gtest/gtest.h>

#include "headless/HeadlessMatch.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "tools/matchsim/Person.h"

namespace hc {
namespace {

// The platform names only the mode, which brings its own opponents.
TEST(CareerMatches, EachIsPlayedToItsEnd) {
    int played = 0;
    for (const auto& [id, mode] : ConfigManager::GetConfig<GameModeConfig>()->modes) {
        if (mode.leagueType != core::LeagueType::LT_CAREER) continue;
        MatchSetup setup;
        setup.gameMode = id;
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

}  // namespace
}  // namespace hc
