#include <gtest/gtest.h>

#include <set>

#include "matchcore/engine/GameMatchFactory.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/Team.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

// The computer plays for a person who is offline, until he comes back. When nobody is left, the match ends.
TEST(Accounts, TheComputerStepsInForWhoeverIsOffline) {
    MatchSetup setup = OneOnOne();
    setup.type = core::MatchType::MT_1V1PLUS;
    core::MatchDetailData data = setup.MatchData();
    data.isPvP = 1;
    data.offline_time_limit = 10;
    const auto match = GameMatchFactory::Instance().CreateMatch(data);
    match->Begin({});
    const Player& home = *match->playerMgr->GetPlayerByIndex(0);
    const Player& away = *match->playerMgr->GetPlayerByIndex(1);
    auto report = [&, turn = uint32_t{0}](std::vector<uint32_t> clients) mutable {
        const TurnInfo info = TurnInfo::Unpack({++turn, {}, std::move(clients)});
        match->Update(&info);
    };
    report({});
    EXPECT_EQ(home.operMode(), PlayerOperMode::Input);
    report({TurnClientState{0, 1}.Pack()});
    EXPECT_EQ(home.operMode(), PlayerOperMode::AI);
    EXPECT_EQ(away.operMode(), PlayerOperMode::Input);
    report({TurnClientState{0, 2}.Pack()});
    EXPECT_EQ(home.operMode(), PlayerOperMode::Input);
    report({TurnClientState{1, 0}.Pack()});
    EXPECT_EQ(match->curState(), MatchStateType::eOpening);
    report({TurnClientState{0, 0}.Pack()});
    EXPECT_EQ(match->curState(), MatchStateType::eOver);
}

// While a person is offline, his control may switch to a teammate. The computer then plays that teammate, too.
TEST(Accounts, ComputerPlaysTeammateSelectedWhilePersonIsOffline) {
    MatchSetup setup = ThreeOnThree();
    setup.isPvP = true;
    ScriptedMatch game(setup);
    game.StartPlaying();
    const Team& team = *game.match.m_homeTeam;
    const std::string& account = team.GetMember(0)->m_roleInfo.acc_id;
    game.match.SwitchMainrole(team.GetMember(0));
    game.match.HandleOffline(account);
    game.match.SwitchMainrole(team.GetMember(1));
    EXPECT_EQ(team.GetMember(1)->operMode(), PlayerOperMode::AI);
    game.match.HandReconnect(account);
    EXPECT_EQ(team.GetMember(1)->operMode(), PlayerOperMode::Input);
    EXPECT_EQ(team.GetMember(0)->operMode(), PlayerOperMode::AI);
}

// A person's first switch selects the teammate nearest to the ball. Further switches select the other players of his
// team in turn. Only two switches a second are possible.
TEST(Accounts, SwitchSelectsTeammateNearestToBallThenOthers) {
    ScriptedMatch game(ThreeOnThree());
    game.StartPlaying();
    const Team& team = *game.match.m_homeTeam;
    game.Place(*team.GetMember(0), -3, 3);
    game.Place(*team.GetMember(1), -3, 9);
    game.Place(*team.GetMember(2), 1, 1);  // nearest to the ball, which waits at (0, 0)
    const std::string& account = team.GetMember(0)->m_roleInfo.acc_id;
    game.match.SwitchMainrole(team.GetMember(0));
    std::vector<int> controlled;
    for (int press = 0; press < 8; ++press) {
        game.persons = {Script({{1, InputDirection::None, Command::Switch}})};
        game.Play(6);
        for (int i = 0; i < 3; ++i) {
            if (game.match.GetMainRole(account) == team.GetMember(i)) controlled.push_back(i);
        }
    }
    EXPECT_EQ(controlled, (std::vector<int>{2, 2, 1, 1, 0, 0, 2, 2}));
}

// Two opponents press the switch button almost together, four times. Each still steps through his own team's players.
TEST(Accounts, SimultaneousSwitchesAffectOnlyOwnTeam) {
    MatchSetup setup = ThreeOnThree();
    setup.away.driver = MatchSetup::Side::Driver::OnePerson;
    ScriptedMatch game(setup);
    game.StartPlaying();
    const Team* const teams[] = {game.match.m_homeTeam.get(), game.match.m_awayTeam.get()};
    std::vector<int> controlled[2];
    for (int press = 0; press < 4; ++press) {
        game.persons = {Script({{1, InputDirection::None, Command::Switch}}),
                        Script({{2}, {1, InputDirection::None, Command::Switch}})};
        game.Play(12);
        for (int side = 0; side < 2; ++side) {
            for (int i = 0; i < 3; ++i) {
                const Player* const member = teams[side]->GetMember(i);
                if (game.match.GetMainRole(member->m_roleInfo.acc_id) == member) controlled[side].push_back(i);
            }
        }
    }
    for (const std::vector<int>& round : controlled) {
        ASSERT_EQ(round.size(), 4u);
        EXPECT_EQ(std::set(round.begin(), round.begin() + 3).size(), 3u);
        EXPECT_EQ(round[3], round[0]);
    }
}

}  // namespace hc
