#include "matchcore/ai/modes/ModeStates.h"

#include "matchcore/players/Player.h"
#include "matchcore/terms/MatchUtils.h"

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

void AI_ModeWalkToShot::OnEnter(AIState* lastState) {
    m_nearest = IM::Number::max;
    m_stuckTime = IM::Number::zero;
}

void AI_ModeWalkToShot::Update(IM::Number fDeltaTime) {
    constexpr IM::Number kHeadway = IM::Number::Parts(0, 100);
    constexpr IM::Number kPatience = IM::Number::FromInt(3);
    AIState::Update(fDeltaTime);
    const IM::Number distance = MatchUtils::HorizonalDistance(m_moveTarget(), m_player.position());
    if (distance + kHeadway < m_nearest) {
        m_nearest = distance;
        m_stuckTime = IM::Number::zero;
    }
    m_stuckTime += fDeltaTime;
    if (m_stuckTime > kPatience) m_system.SetTransaction(m_shot);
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
