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

void AISystem_BlockStorm::_BuildAIState() {
    _AddState(std::make_unique<AI_BlockStorm_Idle>(*this));
    _AddState(std::make_unique<AI_BlockStorm_Positioning>(*this));
    _AddState(std::make_unique<AI_BlockStorm_Layup>(*this));
    _AddState(std::make_unique<AI_BlockStorm_Dunk>(*this));
}

void AI_BlockStorm_Positioning::OnEnter(AIState* lastState) {
    basketCenter = MatchUtils::Horizontal(m_basket.m_vShootTarget());
    m_stopTime = Number::zero;
    DriveOn();
}

void AI_BlockStorm_Positioning::Update(Number fDeltaTime) {
    constexpr Number kAttackDistance = Number::Parts(2, 400);
    constexpr Number kEven = Number::FromInt(50);
    AIState::Update(fDeltaTime);
    if (MatchUtils::HorizonalDistance(m_player.position(), basketCenter) > kAttackDistance) {
        if (!IsStopped(fDeltaTime)) return;
        // Who runs on the spot has somebody in his way. Who stands got this ball while he staggered from a block, and
        // that ended his drive.
        PlayerTryMoveToTarget(PlayerIsIn(State::eRun) ? StepAside(m_player, basketCenter) : basketCenter);
        return;
    }
    m_system.SetTransaction(Type::eBlockStorm_Layup, kEven);
    m_system.SetTransaction(Type::eBlockStorm_Dunk, kEven);
}

bool AI_BlockStorm_Positioning::IsStopped(Number fDeltaTime) {
    constexpr Number kStep = Number::Parts(0, 100);
    constexpr Number kPatience = Number::Parts(0, 300);
    m_stopTime += fDeltaTime;
    if (MatchUtils::HorizonalDistance(m_player.position(), m_place) >= kStep) {
        m_place = m_player.position();
        m_stopTime = Number::zero;
    }
    if (m_stopTime < kPatience) return false;
    m_stopTime = Number::zero;
    return true;
}

}  // namespace hc
