/*
 * Requests the skill once on entry, then polls the player's state on each update. Leaving clears
 * the chosen skill instance, so it does not carry over.
 */
#include "matchcore/ai/AI_SkillState.h"

#include "matchcore/ai/AISystem.h"
#include "matchcore/players/Player.h"

namespace hc {

void AI_SkillState::OnEnter(AIState* lastState) {
    if (!RequestSkill(m_command)) WarnNoSkill(m_command);
}

void AI_SkillState::Update(IM::Number fDeltaTime) {
    if (!PlayerIsIn(m_playerState)) m_system.SetTransaction(m_next);
}

void AI_SkillState::OnExit() {
    m_player.m_toSkillInstance = nullptr;
}

}  // namespace hc
