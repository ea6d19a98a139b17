// The AI in bull fight. It plays as in a normal match, and when the possession changes it walks the player to where the
// next attack begins. It walks a person's player there, too.
#pragma once

#include "base/Event.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/ai/BallStates.h"

namespace hc {

class GameMatch_BullFight;

class AISystem_BullFight : public AISystem {
public:
    AISystem_BullFight(GameMatch_BullFight& match, Player& player);

    GameMatch_BullFight& m_mode;

protected:
    void _BuildAIState() override;
};

class AI_BullFight_Idle : public AI_Idle {
public:
    explicit AI_BullFight_Idle(AISystem_BullFight& system) : AI_Idle(system), m_mode(system.m_mode) {}
    void OnTick() override;

private:
    const GameMatch_BullFight& m_mode;
};

class AI_BullFight_Positioning : public AIState {
public:
    explicit AI_BullFight_Positioning(AISystem& system) : AIState(system, Type::eBullFight_Positioning) {}
    void OnEnter(AIState* lastState) override { arrived = false; }
    void Update(IM::Number fDeltaTime) override;
    void ArriveAtMoveTarget() override;

    IM::Vector3 moveTarget;
    bool arrived = false;
    Event<AI_BullFight_Positioning*> onArrive;
};

}  // namespace hc
