// The AI of the attacker in block storm. With every ball that he gets he drives to the basket, and lays it up or dunks
// it. If somebody stands in his way, he steps round him after a moment.
#pragma once

#include "matchcore/ai/AISystem.h"
#include "matchcore/ai/AI_SkillState.h"
#include "matchcore/ai/modes/ModeStates.h"

namespace hc {

class AISystem_BlockStorm : public AISystem {
public:
    AISystem_BlockStorm(GameMatch& match, Player& player, uint32_t aiID)
        : AISystem(match, player, AIStateType::eBlockStorm_Idle, aiID) {}

protected:
    void _BuildAIState() override;
};

class AI_BlockStorm_Positioning : public AIState {
public:
    explicit AI_BlockStorm_Positioning(AISystem& system) : AIState(system, Type::eBlockStorm_Positioning) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void ArriveAtMoveTarget() override { DriveOn(); }

private:
    void DriveOn() { PlayerTryMoveToTarget(basketCenter); }

    IM::Vector3 basketCenter;
};

// A layup or a dunk. If it isn't possible now, he simply drives on.
class AI_BlockStorm_Attack : public AI_SkillState {
public:
    AI_BlockStorm_Attack(AISystem& system, AIStateType type, Command command, PlayerStateType playerState)
        : AI_SkillState(system, type, command, playerState, Type::eBlockStorm_Idle), m_attack(command) {}
    void OnEnter(AIState* lastState) override { RequestSkill(m_attack); }

private:
    const Command m_attack;
};

}  // namespace hc
