// The AI of all players in a tutorial match. The current step of the tutorial gives each player a behaviour. In its
// idle state, the AI looks up that behaviour, and enters the AI state for it. The AI becomes idle again when the
// behaviour is done or no longer wanted.
#pragma once

#include "client/practice/tutorial/PractiseStepConfig.h"
#include "matchcore/ai/AIState.h"
#include "matchcore/ai/AISystem.h"

namespace hc {

class AISystem_PractiseGuide : public AISystem {
public:
    using AISystem::AISystem;

protected:
    void _BuildAIState() override;
};

class AI_PractiseGuide_Base : public AIState {
public:
    using AIState::AIState;

protected:
    PractiseStepBehaviourType wanted() const;
    void GoIdle() { m_system.SetTransaction(Type::ePractiseGuide_Idle); }
};

class AI_PractiseGuide_Run2WayPoint : public AI_PractiseGuide_Base {
public:
    explicit AI_PractiseGuide_Run2WayPoint(AISystem& system)
        : AI_PractiseGuide_Base(system, Type::ePractiseGuide_Run2Pos) {}
    void OnEnter(AIState* lastState) override { PlayerTryMoveToTarget(targetPos); }
    void ArriveAtMoveTarget() override { GoIdle(); }

    IM::Vector3 targetPos;
};

}  // namespace hc
