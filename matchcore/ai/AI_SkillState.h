// An AI state that carries out one skill and nothing else. It chooses the skill on entry. When the skill is over, or if
// it never begins, the next AI state is proposed.
#pragma once

#include "matchcore/ai/AIState.h"

namespace hc {

class AI_SkillState : public AIState {
public:
    AI_SkillState(AISystem& system, AIStateType type, Command command, PlayerStateType playerState, AIStateType next)
        : AIState(system, type), m_command(command), m_playerState(playerState), m_next(next) {}

    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

private:
    const Command m_command;
    const PlayerStateType m_playerState;
    const AIStateType m_next;
};

}  // namespace hc
