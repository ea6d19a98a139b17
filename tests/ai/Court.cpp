/*
 * Sets up a headless match in which a test can place players, hand out the ball and read what a
 * player's AI proposes. The constructor loads the game data, puts the match into play and lets the
 * players look at each other. Place and GiveBall don't call LookAround, so a test calls it after
 * them, before it asks a brain. Proposals, and TickOf through it, read the answers from the
 * match's tracer, which the constructor switches on.
 */
#include "tests/ai/Court.h"

#include <cmath>

#include "base/Format.h"
#include "matchcore/ai/AIState.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace hc {

using IM::Number;

MatchSetup Court::ThreeAgainstThree() {
    MatchSetup setup;
    setup.home.roles = {1001, 1005, 1009};  // point guard, small forward, centre
    setup.away.roles = {1002, 1006, 1010};
    return setup;
}

// The tables are loaded once per process, on the first call: the initializer of isLoaded runs
// LoadAll, and its value isn't needed.
DataFolder& Court::Tables() {
    static DataFolder data(GAME_DATA);
    static const bool isLoaded = (data.LoadAll(), true);
    (void)isLoaded;
    return data;
}

// The comma operator loads the tables before m_game is built. The reference can be bound to
// m_game's match because the class declares m_game first.
Court::Court(MatchSetup setup) : m_game((Tables(), setup)), match(m_game.match()) {
    match.m_homeTeam->m_role = MatchRole::eOffense;
    match.m_awayTeam->m_role = MatchRole::eDefense;
    match.m_stateMachine->SetState(MatchStateType::ePlaying);
    for (Player* player : *match.playerMgr) player->m_StateMachine->SetState(PlayerStateType::eStand, true);
    match.tracer->enabled = true;
    LookAround();
}

Player& Court::Find(Team& team, Position position) {
    for (Player* player : team) {
        if (player->m_position == position) return *player;
    }
    throw MissingError("Nobody plays there.");
}

void Court::Place(Player& player, double right, double away) {
    const auto metres = [](double value) { return Number::Raw(std::lround(value * 1024)); };
    // A metre is 1024 raw units, so 4.8 m is rounded to 4915.
    const IM::Vector3& basket = match.mCurScene->mBasket->m_vShootTarget();
    player.set_position({basket.x + metres(right), Number::zero, basket.z - metres(away)});
}

void Court::GiveBall(Player& player, PlayerStateType state) {
    player.GrabBall(match.mCurScene->mBall(), false);
    player.m_StateMachine->SetState(state, true);
}

// Twice, since how one is guarded depends on distances that others measure behind him.
void Court::LookAround() {
    for (int i = 0; i < 2; ++i) {
        for (Player* player : *match.playerMgr) player->GameLateUpdate(Number::zero);
    }
}

std::string Court::Proposals(Player& player, const std::function<void()>& act) {
    // Off and on again: nothing is proposed any more.
    player.m_aiMgr->set_m_enable(false);
    player.m_aiMgr->set_m_enable(true);
    match.tracer->Assemble();
    // Held by reference, so that the entries which the second Assemble adds can be read from index
    // before onwards.
    const auto& entries = match.tracer->traceData().trace_data;
    const size_t before = entries.size();
    act();
    match.tracer->Assemble();
    std::string proposals;
    for (size_t i = before; i < entries.size(); ++i) {
        const auto& [type, values] = entries[i];
        // The low 16 bits of type tell the kind of entry. Values 0, 2 and 3 are the player's
        // index, the proposed state and its raw weight: 81920 is printed as 80.
        if ((type & 0xffff) != static_cast<int32_t>(TraceType::AIStateCandidate) || values[0] != player.index) continue;
        if (!proposals.empty()) proposals += ", ";
        proposals += Format("{0} {1}", static_cast<AIStateType>(values[2]), Number::Raw(values[3]).round());
    }
    return proposals;
}

std::string Court::TickOf(Player& player, AIStateType state) {
    return Proposals(player, [&] { player.m_aiMgr->GetState(state)->OnTick(); });
}

uint64_t Court::Draws(const std::function<void()>& act) {
    const uint64_t before = match.m_random->drawCount();
    act();
    return match.m_random->drawCount() - before;
}

}  // namespace hc
