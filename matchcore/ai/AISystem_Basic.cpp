/*
 * Sends an attacker elsewhere when he shares a sector with a teammate, so that the offense spreads
 * out. After each such move further collisions are ignored for just over a second, which Update()
 * measures, so that he isn't redirected in every update while the two still overlap.
 */
#include "matchcore/ai/AISystem_Basic.h"

#include <algorithm>

#include "matchcore/ai/AIState.h"
#include "matchcore/ai/RoadPathManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"

namespace hc {

using IM::Number;

namespace {

constexpr Number _collideRefreshingTime = Number::one;

}  // namespace

void AISystem_Basic::Update(Number fDeltaTime) {
    AISystem::Update(fDeltaTime);
    // Time counts only while the AI is on and collisions are being ignored.
    if (!m_enable() || m_enableColliding) return;
    m_collideRefreshingTime += fDeltaTime;
    if (m_collideRefreshingTime > _collideRefreshingTime) m_enableColliding = true;
}

void AISystem_Basic::OnSectorCollided(RoadPathSector& colSector) {
    if (m_player.m_team->m_role != MatchRole::eOffense || !m_enableColliding) return;
    if (IsFinalTime()) return;
    const auto isOtherAttacker = [this](const Player* holder) {
        return holder != &m_player && holder->m_team->m_role == MatchRole::eOffense;
    };
    // Sharing a sector with defenders alone is no reason to move.
    if (std::none_of(colSector.holders.begin(), colSector.holders.end(), isOtherAttacker)) return;

    m_enableColliding = false;
    m_collideRefreshingTime = Number::zero;
    AIState* positioning = GetState(AIStateType::ePositioning);
    RoadPathManager& sectors = *m_curMatch.m_RoadPathManager;
    const RoadPathSector& target =
        sectors.Bounce(m_player, colSector, sectors.BounceSectors(m_player.m_position), m_rim, *m_curMatch.m_random);
    static const Name kTargetSector("targetSector");
    sectors.AddDrawSector(kTargetSector, target);
    // He sets off immediately, whereas the proposal waits for the next random choice and can lose
    // to another one.
    positioning->PlayerTryMoveToTarget(target.center.x0z());
    SetTransaction(positioning);
}

}  // namespace hc
