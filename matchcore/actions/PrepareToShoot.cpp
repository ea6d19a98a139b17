/*
 * Plays the wind-up of a shot and decides whether it becomes one. Update watches whether the shoot
 * command stays pending, and OnPrepareToShoot then either enters eShoot with the skill cached on
 * entry or runs the clip backwards, after which the player holds the ball.
 */
#include "matchcore/actions/PrepareToShoot.h"

#include "base/Debug.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"

namespace hc {

using IM::Number;
using IM::Vector3;

void PlayerState_PrepareToShoot::OnEnter(PlayerState* lastState) {
    mCanShoot = true;
    if (!EnterSkill(lastState)) return;
    // Cached because Update replaces m_curExecSkill with whatever is pending.
    mCachedShootSkill = m_curExecSkill;
    m_skillArea = m_player.area;
    IM::RootMotion& motion = *m_player.animMgr->CrossFade(m_curAction, true).rootMotion;
    motion.Reset();
    const AnimAttr* clip = m_player.m_animAttributes.GetAnimAttrById(m_eState, m_curAction);
    if (!clip) {
        Debug::LogErrorFormat("Current action: {0} in shoot id: {1}", m_curAction, m_curExecSkill->skill->id);
        return;
    }
    if (const auto* turn = clip->Get<KeyFrame_RotateToBasket>()) {
        motion.dirMove = m_player.dirToBasket;
        const Number angle = Vector3::AngleRad(m_player.forward(), m_player.dirToBasket);
        // A turn of 1.5 radians over 15 frames at 30 per second takes 0.5 seconds, so the speed is
        // 3.
        m_turningSpeed = angle / (Number::FromInt(turn->duration) / turn->frameRate);
        m_rotateTo = RotateTo::eBasket;
        m_rotateType = RotateType::eSmooth;
    }
}

void PlayerState_PrepareToShoot::Update(Number fDeltaTime) {
    PlayerState_Skill::Update(fDeltaTime);
    if (!mCanShoot) return;
    const SkillInstance* pending = m_player.m_toSkillInstance;
    // One update without the shoot command is enough: mCanShoot stays false until the next
    // OnEnter, though m_bForceShoot can still override it.
    if ((!pending || pending->skill->command() != Command::Shoot) && !m_player.m_bForceShoot) mCanShoot = false;
    m_curExecSkill = m_player.m_toSkillInstance;
}

void PlayerState_PrepareToShoot::OnPrepareToShoot() {
    if (m_player.m_bForceShoot || mCanShoot) {
        // Must be set before SetState, because OnExit clears mCachedShootSkill.
        m_player.m_toSkillInstance = mCachedShootSkill;
        m_stateMachine.SetState(State::eShoot);
        m_player.m_toSkillInstance = nullptr;
    } else {
        m_player.animMgr->SetSpeed(m_curAction, Number::minus_one);
    }
    m_player.eventHandler->NotifyAllListeners(AnimEvent::ePrepareToShoot);
}

void PlayerState_PrepareToShoot::_OnActionDone() {
    if (!mCanShoot) m_stateMachine.SetState(State::eHold);
}

void PlayerState_PrepareToShoot::OnExit() {
    PlayerState_Skill::OnExit();
    mCachedShootSkill = nullptr;
    m_player.m_bForceShoot = false;
    const Vector3& pos = m_player.position();
    // Puts him back on the floor, whatever height the clip left him at.
    m_player.set_position({pos.x, Number::zero, pos.z});
}

void PlayerState_PrepareToShoot_ForceShoot::OnEnter(PlayerState* lastState) {
    PlayerState_PrepareToShoot::OnEnter(lastState);
    _inst = m_player.m_toSkillInstance;
}

void PlayerState_PrepareToShoot_ForceShoot::Update(Number fDeltaTime) {
    // Restores the skill from entry before each base update, so that the check there doesn't
    // depend on later input.
    m_player.m_toSkillInstance = _inst;
    PlayerState_PrepareToShoot::Update(fDeltaTime);
}

}  // namespace hc
