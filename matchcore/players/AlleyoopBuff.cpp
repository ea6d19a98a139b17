/*
 * Each player's buff object decides its own state in GameUpdate. For a power forward or centre,
 * OnEnterState leaves a flag that the next GameUpdate uses up. The point guard's object has no
 * trigger of its own: in each update it searches the team for the inside player's buff and derives
 * its state and remaining time from that.
 */
#include "matchcore/players/AlleyoopBuff.h"

#include "matchcore/config/CommonConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/SkillBuffSystem.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;

bool IsInsidePosition(const Player& player) {
    return player.m_position == core::PositionType::PT_PF || player.m_position == core::PositionType::PT_C;
}

AlleyoopBuff::AlleyoopBuff(Player& player)
    : SkillBuff(player, Type::TimeLimit, BuffName::Alleyoop)
    , m_radius(player.match->tables->common.GetNumber("AlleyoopRadius"))
    , m_buffDuration(player.match->tables->common.GetNumber("BuffDuration")) {}

void AlleyoopBuff::OnEnterState(PlayerState* lastState, PlayerState* state) {
    if (state->m_eState == PlayerStateType::eRequireBall && IsInsidePosition(m_player)) m_enterRequireBall = true;
}

// Counts a buff in a state other than None, so an inactive one too. If several inside players
// qualify, the last in team order is returned; if none does, nullptr.
Player* AlleyoopBuff::InsidePlayerWithBuff() const {
    Player* found = nullptr;
    for (Player* player : *m_player.m_team) {
        const SkillBuff* buff = player->m_buffSystem->GetSkillBuff(BuffName::Alleyoop);
        if (IsInsidePosition(*player) && buff && buff->m_state() != BState::None) found = player;
    }
    return found;
}

bool AlleyoopBuff::CanActivate() const {
    const Player* other = InsidePlayerWithBuff();
    // A teammate's running buff blocks this player, but his own doesn't, so a second call can
    // renew it.
    return m_player.match->m_ruler->m_toCheckBallTeam() != m_player.m_team && (!other || other == &m_player) &&
           (m_player.area == core::Area::eMiddle || m_player.area == core::Area::eNear);
}

// Whether the player is near the basket and in front of it.
bool AlleyoopBuff::IsInAlleyoopArea(const Player& player) const {
    const Vector3& rim = player.match->mCurScene->mBasket->m_vShootTarget();
    // The flattened rim position serves as a direction from the world's origin. The player is in
    // front if his direction to the basket is less than a quarter circle from it.
    return MatchUtils::HorizonalDistance(player.position(), rim) <= m_radius &&
           Vector3::Angle(player.dirToBasket, MatchUtils::Horizontal(rim).normalized()) < IM::Math::QTR_CIRCLE;
}

void AlleyoopBuff::GameUpdate(Number fdeltaTime) {
    SkillBuff::GameUpdate(fdeltaTime);
    const UBasketball* ball = m_player.match->mCurScene->mBall();
    if (IsInsidePosition(m_player)) {
        // The flag is cleared before CanActivate() is asked, so a call that comes at a bad moment
        // is dropped and not retried later.
        if (std::exchange(m_enterRequireBall, false) && CanActivate()) {
            if (m_state() == BState::Active) {
                SetDuration(m_buffDuration);
            } else {
                SetState(BState::Active, m_buffDuration);
            }
            return;
        }
        // The buff has served its purpose once its holder is the ball's catcher.
        const bool isCatching = ball && ball->m_catcher == &m_player && InsidePlayerWithBuff() == &m_player;
        if (isCatching || m_player.match->m_ruler->m_toCheckBallTeam() == m_player.m_team) SetState(BState::None);
        return;
    }
    if (m_player.m_position != core::PositionType::PT_PG) return;
    const Player* inside = InsidePlayerWithBuff();
    if (!inside) {
        SetState(BState::None);
    } else if (ball && m_player.area == core::Area::eMiddle && m_player.m_bWithBall() && IsInAlleyoopArea(*inside)) {
        // Takes over the inside player's remaining time, so the point guard's buff doesn't outlast
        // it.
        SetState(BState::Active, inside->m_buffSystem->GetSkillBuff(BuffName::Alleyoop)->m_remaintime());
    } else {
        SetState(BState::InActive);
    }
}

}  // namespace hc
