#include "matchcore/actions/Dunk.h"

#include "base/Debug.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/DunkHelper.h"
#include "matchcore/actions/ShotRate.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/SkillSystem.h"

namespace hc {

using IM::Number;

PlayerState_Dunk::PlayerState_Dunk(PlayerStateMachine& owner, GameMatch& match)
    : DunkState(owner, match, State::eDunk) {
    AddValidStateTrasition(Command::Pass);
    AddValidStateTrasition(Command::Alleyoop);
}

void PlayerState_Dunk::OnEnter(PlayerState* lastState) {
    if (!EnterSkill(lastState)) return;
    Debug::LogFormat("Dunk:Action:{0},Id:{1}", m_curAction, m_curExecSkill->curActionId());
    m_passFromShot.Clear();
    m_skillArea = m_player.area;
    eventHandled = false;
    ResetEasing();
    const AnimAttr* clip = m_player.m_animAttributes.GetAnimAttrById(m_eState, m_curAction);
    if (!PrepareDunk(clip)) return;
    IM::RootMotion& motion = m_player.animMgr->GetRootMotion(m_curAction);
    motion.Reset();
    motion.dirMove = m_player.dirToBasket;
    m_bMoveForward = false;
    SetRootScale(ReachScale(m_curAction, eventDunkTime, *clip));
    m_dunkRate = DunkHelper::CalcDunkRate(m_player);
    Debug::LogFormat("扣篮:{0}", m_dunkRate);
    if (UBasketball* ball = m_player.m_ball()) ball->OnBeginDunk(&m_player);
    m_player.mStatistics->ReadyToCountShoot();
    m_match.playerMgr->IsolateCollision(&m_player, true);
    m_blendMode = false;
    m_player.animMgr->Play(m_curAction, true);
    CountAttempt();
    m_passFromShot.Begin(*this);
}

// Counts the dunk. By their names, dunk_mid_open_shoot and dunk_near_open_shoot should count the open dunks, but they
// count the guarded ones. Don't change this: other game clients do the same, and all must report the same result.
void PlayerState_Dunk::CountAttempt() {
    core::MatchRoleData& record = m_player.mStatistics->data;
    const bool isDefended = m_player.IsDefended();
    if (m_skillArea == core::Area::eMiddle) {
        ++record.dunk_mid_shoot;
        if (isDefended) ++record.dunk_mid_open_shoot;
    } else if (m_skillArea == core::Area::eNear || m_skillArea == core::Area::eSpecial) {
        ++record.dunk_near_shoot;
        if (isDefended) ++record.dunk_near_open_shoot;
    }
}

// Chooses the hand. Under the basket, it depends on whether the player stands to the left or to the right of the
// basket. Elsewhere, it is the hand that holds the ball.
Name PlayerState_Dunk::_OnIntepretAction(Name lHandActionId, Name rHandActionId) const {
    const bool isRight = m_player.area == core::Area::eSpecial ? m_player.position().x >= Number::zero
                                                               : m_player.m_eHandWithBall == PlayerHandWithBall::eRight;
    return isRight ? rHandActionId : lHandActionId;
}

void PlayerState_Dunk::Update(Number fDeltaTime) {
    m_passFromShot.Update(*this, fDeltaTime);
    PlayerState_Skill::Update(fDeltaTime);
    if (!m_curExecSkill) return;  // he has passed instead
    m_player.m_blockable->Update(m_time);
    UpdateEasing(fDeltaTime);
    if (m_time > eventDunkTime && !eventHandled) {
        eventHandled = true;
        _OnDunk();
    }
}

void PlayerState_Dunk::_OnDunk() {
    SetRootScale(Number::one);
    m_turningSpeed = Number::zero;
    if (m_player.m_bWithBall()) {
        ShootHitFallDownHelper::ShootHitCheck(m_player);
        const Number drawn = m_match.m_random->value();
        m_dunkRate = m_match.AdjustShootRate(&m_player, m_dunkRate);
        PutBallOnRim(drawn, Number::Parts(4, 800));
    }
    m_player.eventHandler->NotifyAllListeners(AnimEvent::eDunk);
}

void PlayerState_Dunk::OnExit() {
    DunkState::OnExit();
    m_match.playerMgr->IsolateCollision(&m_player, false);
}

}  // namespace hc
