/*
 * Supplies the shared behaviour of the mode-specific AI states. Each state gets its successor in
 * its constructor and proposes it when its condition is met, so a mode only has to chain the
 * types. StepAside() is independent of the states and only computes a point.
 */
#include "matchcore/ai/modes/ModeStates.h"

#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/Team.h"
#include "matchcore/fixmath/Quaternion.h"
#include "matchcore/players/Player.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;

Vector3 StepAside(const Player& player, const Vector3& target) {
    const Vector3& position = player.position();
    const Vector3 way = MatchUtils::HorizonalNormalized(target, position);
    const auto turned = [&](Number angle) { return IM::Quaternion::AngleAxis(angle, Vector3::up) * way; };
    const Number quarter = IM::Math::QTR_CIRCLE;
    const Vector3& toRival = player.GetDirToOther(player.rivalTeam()->GetMember(0));
    // Picks the side whose direction is more than a quarter circle from the rival's. A rival
    // straight ahead is exactly a quarter away, which isn't more, so the turn is then negative.
    const Number turn = Vector3::FromToAngle(toRival, turned(quarter)) > quarter ? quarter : -quarter;
    const Vector3 aside = turned(turn) + position;
    Vector3 bounded = aside;
    player.match->mCurScene->mGround->BoundInZone(bounded);
    // BoundInZone() changes a point that is off the court, so a difference means that this side is
    // blocked.
    return bounded == aside ? aside : turned(-turn) + position;
}

void AI_ModeWait::OnEnter(AIState* lastState) {
    m_player.set_m_dir(-1);
}

void AI_ModeWait::Update(Number fDeltaTime) {
    if (IsReady()) m_system.SetTransaction(m_next);
}

bool AI_ModeWaitForBall::IsReady() const {
    return m_player.m_bWithBall();
}

void AI_ModeWalkToShot::OnEnter(AIState* lastState) {
    // Without the restart, time that he stood still before this state would count towards his
    // patience.
    m_system.standstill.Restart();
}

void AI_ModeWalkToShot::Update(Number fDeltaTime) {
    constexpr Number kPatience = Number::FromInt(3);
    AIState::Update(fDeltaTime);
    if (m_system.standstill.HasLasted(kPatience)) m_system.SetTransaction(m_shot);
}

void AI_ModeShoot::OnEnter(AIState* lastState) {
    Attack(Command::Shoot);
}

void AI_ModeShoot::Attack(Command command) {
    RequestSkill(command);
    m_player.m_bForceShoot = true;
}

void AI_ModeShoot::Update(Number fDeltaTime) {
    if (!PlayerIsIn(State::eShoot) && !PlayerIsIn(State::ePrepareToShoot)) m_system.SetTransaction(m_next);
}

void AI_ModeShoot::OnExit() {
    m_player.m_toSkillInstance = nullptr;
}

}  // namespace hc
