#include "matchcore/ai/modes/AISystem_BlockStorm.h"

#include "matchcore/ai/modes/ModeStates.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/players/Player.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;

void AISystem_BlockStorm::_BuildAIState() {
    using enum AIStateType;
    _AddState(std::make_unique<AI_ModeWaitForBall>(*this, eBlockStorm_Idle, eBlockStorm_Positioning));
    _AddState(std::make_unique<AI_BlockStorm_Positioning>(*this));
    _AddState(
        std::make_unique<AI_BlockStorm_Attack>(*this, eBlockStorm_Layup, Command::Layup, PlayerStateType::eLayup));
    _AddState(std::make_unique<AI_BlockStorm_Attack>(*this, eBlockStorm_Dunk, Command::Dunk, PlayerStateType::eDunk));
}

void AI_BlockStorm_Positioning::OnEnter(AIState* lastState) {
    basketCenter = MatchUtils::Horizontal(m_basket.m_vShootTarget());
    PlayerTryMoveToTarget(basketCenter);
}

void AI_BlockStorm_Positioning::Update(Number fDeltaTime) {
    constexpr Number kAttackDistance = Number::Parts(2, 400);
    constexpr Number kEven = Number::FromInt(50);
    AIState::Update(fDeltaTime);
    if (MatchUtils::HorizonalDistance(m_player.position(), basketCenter) > kAttackDistance) return;
    m_system.SetTransaction(Type::eBlockStorm_Layup, kEven);
    m_system.SetTransaction(Type::eBlockStorm_Dunk, kEven);
}

}  // namespace hc
