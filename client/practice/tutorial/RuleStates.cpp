/*
 * Sets up a forced shot that leads to idling, and chases a loose ball until the player holds it.
 */
#include "client/practice/tutorial/RuleStates.h"

#include "client/practice/match/MatchEngine.h"

namespace hc {

AI_PractiseRule_Shoot::AI_PractiseRule_Shoot(AISystem& system)
    : AI_PractiseSkill(system, Type::ePractiseRule_Shoot, ForcedShot, {State::ePrepareToShoot, State::eShoot},
                       Type::ePractiseRule_Idle) {}

void AI_PractiseRule_TraceBall::Update(IM::Number fDeltaTime) {
    if (m_player.m_bWithBall()) return m_system.SetTransaction(Type::ePractiseRule_CheckBall);
    // Aims anew at each update, so the run follows a moving ball.
    PlayerTryMoveToTarget(MatchUtils::Horizontal(m_ball()->position()));
}

}  // namespace hc
