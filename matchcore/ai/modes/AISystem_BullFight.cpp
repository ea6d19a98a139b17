#include "matchcore/ai/modes/AISystem_BullFight.h"

#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/modes/GameMatch_BullFight.h"
#include "matchcore/players/Player.h"

namespace hc {

namespace {

// Returns the id of the AI profile. Computer opponents have their own profile, which makes them easier to beat. The
// default profile, 0, is for persons' players, whom the AI also moves at times, and for a table without row 900.
uint32_t BullFightProfile(const Player& player) {
    constexpr uint32_t kOneOnOne = 900;
    return player.isNPC() && player.match->tables->ai.configs.Contains(kOneOnOne) ? kOneOnOne : 0;
}

}  // namespace

AISystem_BullFight::AISystem_BullFight(GameMatch_BullFight& match, Player& player)
    : AISystem(match, player, AIStateType::eInit, BullFightProfile(player)), m_mode(match) {}

void AISystem_BullFight::_BuildAIState() {
    AISystem::_BuildAIState();
    _AddState(std::make_unique<AI_BullFight_Positioning>(*this));
    _AddState(std::make_unique<AI_BullFight_Idle>(*this));
}

void AI_BullFight_Idle::OnTick() {
    if (m_mode.m_inPositioning()) {
        m_system.SetTransaction(Type::eBullFight_Positioning);
    } else {
        AI_Idle::OnTick();
    }
}

void AI_BullFight_Positioning::Update(IM::Number fDeltaTime) {
    AIState::Update(fDeltaTime);
    PlayerTryMoveToTarget(moveTarget);
}

void AI_BullFight_Positioning::ArriveAtMoveTarget() {
    arrived = true;
    onArrive(this);
}

}  // namespace hc
