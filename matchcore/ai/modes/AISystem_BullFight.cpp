#include "matchcore/ai/modes/AISystem_BullFight.h"

#include "matchcore/engine/modes/GameMatch_BullFight.h"

namespace hc {

AISystem_BullFight::AISystem_BullFight(GameMatch_BullFight& match, Player& player)
    : AISystem(match, player, AIStateType::eInit, 0), m_mode(match) {}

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
