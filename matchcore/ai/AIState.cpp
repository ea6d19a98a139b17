/*
 * Gives the AI states short ways to question and steer their player, by passing each request on to
 * his move helper, state machine, input dispatcher or skill system. The constructor binds player,
 * match and basket once, so the scene must already have its basket when a state is built.
 */
#include "matchcore/ai/AIState.h"

#include "base/Debug.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/players/MoveToHelper.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"

namespace hc {

// The timer's callback holds `this`, so a state must stay at its address. AISystem ensures that by
// keeping each one in a unique_ptr.
AIState::AIState(AISystem& system, AIStateType type)
    : m_eType(type)
    , m_system(system)
    , m_player(system.m_player)
    , m_match(system.m_curMatch)
    , m_basket(*system.m_curMatch.mCurScene->mBasket)
    , m_timerTick(system.AI.delay, [this] { OnTick(); }) {}

const IM::Vector3& AIState::m_moveTarget() const {
    return m_player.m_moveHelper->targetPosition;
}

bool AIState::PlayerTryMoveToTarget(const IM::Vector3& value) {
    return m_player.m_moveHelper->MoveTo(value);
}

UBasketball* AIState::m_ball() const {
    return m_player.m_ball() ? m_player.m_ball() : m_match.mCurScene->mBall();
}

bool AIState::PlayerIsIn(PlayerStateType state) const {
    return m_player.m_StateMachine->IsIn(state);
}

// Without a current state, no command is accepted.
bool AIState::PlayerAccepts(Command command) const {
    const PlayerState* state = m_player.m_StateMachine->m_curState();
    return state && state->IsCommandValid(command);
}

bool AIState::InIdleTakeOver() const {
    return m_player.m_inputDispatcher && m_player.m_inputDispatcher->idleTakeOver().inTakeOver;
}

// If no skill fits, the assignment still happens and clears the skill that was pending before.
SkillInstance* AIState::RequestSkill(Command command, EDirection direction) {
    return m_player.m_toSkillInstance = m_player.m_skillSystem->GetValidSkillInMatch(command, direction);
}

void AIState::WarnNoSkill(Command command) const {
    Debug::LogWarningFormat("AISkillSystem({0}), no skill for AI {1}", m_player.m_id(), command);
}

}  // namespace hc
