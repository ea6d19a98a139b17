/*
 * Runs the attacker through a cycle: the idle state names positioning as its successor,
 * positioning requests a layup or a dunk near the basket, and both attacks name the idle state as
 * the one to follow.
 */
#include "matchcore/ai/modes/AISystem_BlockStorm.h"

#include "matchcore/engine/UBasket.h"
#include "matchcore/players/Player.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;

namespace {

class AI_BlockStorm_Idle : public AI_ModeWaitForBall {
public:
    explicit AI_BlockStorm_Idle(AISystem& system)
        : AI_ModeWaitForBall(system, Type::eBlockStorm_Idle, Type::eBlockStorm_Positioning) {}
};

class AI_BlockStorm_Layup : public AI_BlockStorm_Attack {
public:
    explicit AI_BlockStorm_Layup(AISystem& system)
        : AI_BlockStorm_Attack(system, Type::eBlockStorm_Layup, Command::Layup, State::eLayup) {}
};

class AI_BlockStorm_Dunk : public AI_BlockStorm_Attack {
public:
    explicit AI_BlockStorm_Dunk(AISystem& system)
        : AI_BlockStorm_Attack(system, Type::eBlockStorm_Dunk, Command::Dunk, State::eDunk) {}
};

}  // namespace

// Doesn't call the base method, so the states of a normal match aren't added. The idle state must
// be among these, because the constructor starts with it.
void AISystem_BlockStorm::_BuildAIState() {
    _AddState(std::make_unique<AI_BlockStorm_Idle>(*this));
    _AddState(std::make_unique<AI_BlockStorm_Positioning>(*this));
    _AddState(std::make_unique<AI_BlockStorm_Layup>(*this));
    _AddState(std::make_unique<AI_BlockStorm_Dunk>(*this));
}

void AI_BlockStorm_Positioning::OnEnter(AIState* lastState) {
    basketCenter = MatchUtils::Horizontal(m_basket.m_vShootTarget());
    // Otherwise time spent standing before could make him step aside at once.
    m_system.standstill.Restart();
    DriveOn();
}

void AI_BlockStorm_Positioning::Update(Number fDeltaTime) {
    constexpr Number kAttackDistance = Number::Parts(2, 400);
    constexpr Number kPatience = Number::Parts(0, 300);
    constexpr Number kEven = Number::FromInt(50);
    AIState::Update(fDeltaTime);
    if (MatchUtils::HorizonalDistance(m_player.position(), basketCenter) > kAttackDistance) {
        if (PlayerIsIn(State::eStand)) {
            DriveOn();  // he got the ball while he staggered from a block, and couldn't start running
        } else if (m_system.standstill.HasLasted(kPatience)) {
            // Gives the side step 0.3 seconds of its own. Without this, each following update
            // could choose a new one. When he arrives, ArriveAtMoveTarget() sends him to the
            // basket again.
            m_system.standstill.Restart();
            PlayerTryMoveToTarget(StepAside(m_player, basketCenter));
        }
        return;
    }
    m_system.SetTransaction(Type::eBlockStorm_Layup, kEven);
    m_system.SetTransaction(Type::eBlockStorm_Dunk, kEven);
}

}  // namespace hc
