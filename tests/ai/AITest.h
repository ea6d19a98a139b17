// A match in play between two teams of computer players. No player moves by himself: a test places the players, updates
// one AISystem or AIState, and reads its proposals from the match's trace.
//
// The home team attacks. It has a centre, a power forward and a point guard. The away team has a centre, a small
// forward and a shooting guard. Each player guards the opponent with the same number.
#pragma once

#include <gtest/gtest.h>

#include <cmath>
#include <string>
#include <vector>

#include "headless/HeadlessMatch.h"
#include "matchcore/ai/AIState.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"

namespace hc {

class AITest : public ::testing::Test {
protected:
    AITest() {
        match.m_homeTeam->m_role = MatchRole::eOffense;
        match.m_awayTeam->m_role = MatchRole::eDefense;
        match.AssumeDefenseTarget();
        match.m_stateMachine->SetState(MatchStateType::ePlaying);
        // Place the players in a row, 2 m apart and 9 m from the basket. The two teams face in opposite directions.
        for (Player* player : *match.playerMgr) {
            player->m_StateMachine->SetState(PlayerStateType::eStand);
            player->set_forward(player->m_team == match.m_homeTeam.get() ? IM::Vector3::forward : IM::Vector3::back);
            Place(*player, player->index * 2.0 - 5, -9);
        }
    }

    static IM::Number N(double value) { return IM::Number::Raw(std::lround(value * 1024)); }

    Player& attacker(int number) { return *match.m_homeTeam->GetMember(number); }
    Player& defender(int number) { return *match.m_awayTeam->GetMember(number); }
    UBasketball& ball() { return *match.mCurScene->mBall(); }
    const IM::Vector3& rim() { return match.mCurScene->mBasket->m_vShootTarget(); }

    // Places the player on the floor. x and z are metres from the rim: x across the court, z towards the end line
    // behind the basket. So z is negative in front of the basket.
    void Place(Player& player, double x, double z) {
        player.set_position({rim().x + N(x), IM::Number::zero, rim().z + N(z)});
        Measure();
    }
    // Updates the distances between players. The match does this once per update, after all players have moved.
    void Measure() { match.playerMgr->GameLateUpdate(IM::Number::zero); }

    void GiveBall(Player& player, PlayerStateType state = PlayerStateType::eHold) {
        player.GrabBall(&ball(), false);
        player.m_StateMachine->SetState(state, true);
    }

    // Puts the player into a state that carries out a skill, with his basic skill for this command.
    void Perform(Player& player, Command command, PlayerStateType state) {
        player.m_toSkillInstance = player.m_skillSystem->GetBasicSkillsByCommand(command)->front();
        player.m_StateMachine->SetState(state, true);
        ASSERT_TRUE(player.m_StateMachine->IsIn(state));
    }

    // Returns the states that this player's AI has proposed since the last call, with their weights: "eSteal 20". Each
    // call also discards the proposals of all other players.
    std::vector<std::string> TakeProposals(const Player& player) {
        match.tracer->Assemble();
        const auto& entries = match.tracer->traceData().trace_data;
        std::vector<std::string> proposals;
        for (; m_read < entries.size(); ++m_read) {
            const auto& [frame_and_type, values] = entries[m_read];
            if ((frame_and_type & 0xFFFF) != static_cast<int32_t>(TraceType::AIStateCandidate)) continue;
            if (values[0] != player.index) continue;
            const auto odds = std::lround(static_cast<double>(IM::Number::Raw(values[3])));
            proposals.push_back(Format("{0} {1}", AIStateType{values[2]}, odds));
        }
        return proposals;
    }

    // Runs one tick of a state, and returns what it proposes. Earlier proposals are cleared.
    std::vector<std::string> Tick(Player& player, AIStateType state) {
        player.m_aiMgr->set_m_enable(false);
        player.m_aiMgr->set_m_enable(true);
        TakeProposals(player);
        player.m_aiMgr->GetState(state)->OnTick();
        return TakeProposals(player);
    }

    uint64_t draws() const { return match.m_random->drawCount(); }
    // Seeds the generator so that its next value is `raw`, in steps of 1/1024.
    void SeedNextValue(int32_t raw) {
        int32_t seed = 1;
        while (IM::Random(seed).value().raw != raw) ++seed;
        *match.m_random = IM::Random(seed);
    }

private:
    static MatchSetup TwoTeams() {
        MatchSetup setup;
        setup.trace = true;
        setup.home.roles = {1009, 1007, 1001};
        setup.away.roles = {1010, 1005, 1003};
        return setup;
    }

    HeadlessMatch m_headless{TwoTeams()};
    size_t m_read = 0;

protected:
    GameMatch& match = m_headless.match();
};

using Proposals = std::vector<std::string>;

}  // namespace hc
