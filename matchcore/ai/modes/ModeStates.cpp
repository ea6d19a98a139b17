#include "matchcore/ai/modes/ModeStates.h"

#include "matchcore/players/Player.h"

namespace hc {

void AI_ModeWait::OnEnter(AIState* lastState) {
    m_player.set_m_dir(-1);
}

void AI_ModeWait::Update(IM::Number fDeltaTime) {
    if (IsReady()) m_system.SetTransaction(m_next);
}

bool AI_ModeWaitForBall::IsReady() const {
    return m_player.m_bWithBall();
}

void AI_ModeShoot::OnEnter(AIState* lastState) {
    Attack(Command::Shoot);
}

void AI_ModeShoot::Attack(Command command) {
    RequestSkill(command);
    m_player.m_bForceShoot = true;
}

void AI_ModeShoot::Update(IM::Number fDeltaTime) {
    if (!PlayerIsIn(State::eShoot) && !PlayerIsIn(State::ePrepareToShoot)) m_system.SetTransaction(m_next);
}

void AI_ModeShoot::OnExit() {
    m_player.m_toSkillInstance = nullptr;
}

}  // namespace hc
