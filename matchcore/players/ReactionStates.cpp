/*
 * Plays the clip of a player who suffers another player's action, then hands control back to the
 * state machine. The constructors map animation types to clip names; OnEnter picks a type, looks
 * up its clip with clipOf and cross-fades to it. At the end of the clip, _OnActionDone requests
 * the next state, except in PlayerState_Knocked, whose Update polls the clip instead. Flags such
 * as m_bToHoldBall, m_bLostBall and left are inputs that must be set before the transition,
 * because OnEnter or a later step reads them.
 */
#include "matchcore/players/ReactionStates.h"

#include "base/Debug.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace hc {

using IM::Number;
using enum core::AnimType;

namespace {

// Passes Move twice the reversed forward vector. It runs once per Update for as long as the
// calling state wants the slide to go on.
void SlideBack(Player& player, Number deltaTime) {
    player.Move(deltaTime, -player.forward() * Number::two);
}

}  // namespace

PlayerState_FallGround::PlayerState_FallGround(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eFallGround) {
    m_mapAnimType = {{N_TYPE_0, Name("fallingbig")}, {N_TYPE_1, Name("fallingBack")}};
}

void PlayerState_FallGround::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    m_animType = N_TYPE_0;
    m_curAction = clipOf(m_animType);
    m_player.animMgr->CrossFade(m_curAction, true).rootMotion->Reset();
}

// Resumes the movement that m_moveType asks for, so a player who is still running goes straight to
// eRun without a stop in eStand. Any move type but run and rush ends in eStand.
void PlayerState_FallGround::_OnActionDone() {
    const core::MoveType moveType = m_player.m_moveType;
    m_stateMachine.SetState(moveType == core::MoveType::eMT_Run    ? State::eRun
                            : moveType == core::MoveType::eMT_Rush ? State::eRush
                                                                   : State::eStand);
}

PlayerState_FallLostBall::PlayerState_FallLostBall(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eFallLostBall) {
    m_mapAnimType = {{N_TYPE_0, Name("fallLostBall")}};
}

void PlayerState_FallLostBall::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    m_step = Step::eFall;
    m_animType = N_TYPE_0;
    IM::Vector3 hand;
    // Puts the ball at the animated hand before the context is stored, so that m_lostBallContext
    // gets the hand's position. If the node lookup fails, the ball stays where it was.
    if (m_player.m_ball() && m_player.GetNodeCurWorldPos(SampleNode::Ball, hand)) m_player.m_ball()->set_position(hand);
    m_player.m_lostBallContext = {m_ball() ? m_ball()->position() : hand, m_player.forward()};
    Debug::LogFormat("m_animType: {0}", m_animType);
    m_curAction = clipOf(m_animType);
    m_player.animMgr->CrossFade(m_curAction, false);
}

void PlayerState_FallLostBall::Update(Number fDeltaTime) {
    PlayerState::Update(fDeltaTime);
    // The slide lasts only while m_step is eFall; a change to eHipGrounded stops it.
    if (m_step == Step::eFall) SlideBack(m_player, fDeltaTime);
}

void PlayerState_FallLostBall::_OnActionDone() {
    m_stateMachine.SetState(State::eStand);
}

PlayerState_Knocked::PlayerState_Knocked(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eKnocked) {
    const Name left("knockedWithBallL");
    const Name right("knockedWithBallR");
    // Two types share each clip with the ball, because the type also records what follows:
    // B_TYPE_0 and B_TYPE_2 lead to eHold, the others to eStand.
    m_mapAnimType = {{B_TYPE_0, left},
                     {B_TYPE_1, left},
                     {B_TYPE_2, right},
                     {B_TYPE_3, right},
                     {N_TYPE_0, Name("knockedWithoutBall")}};
}

// Combines the hand that has the ball with m_bToHoldBall. For example, the right hand with the
// flag set gives B_TYPE_2, so the right-hand clip plays and Update then requests eHold. Without a
// ball in either hand the flag has no effect.
void PlayerState_Knocked::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    switch (m_player.m_eHandWithBall) {
        case PlayerHandWithBall::eRight:
            m_animType = m_bToHoldBall ? B_TYPE_2 : B_TYPE_3;
            break;
        case PlayerHandWithBall::eLeft:
            m_animType = m_bToHoldBall ? B_TYPE_0 : B_TYPE_1;
            break;
        default:
            m_animType = N_TYPE_0;
            break;
    }
    m_curAction = clipOf(m_animType);
    m_player.animMgr->CrossFade(m_curAction, true);
    m_bKnockedRecover = false;
}

void PlayerState_Knocked::Update(Number fDeltaTime) {
    if (!m_player.animMgr->IsPlaying(m_curAction)) {
        const bool isHolding = m_animType == B_TYPE_0 || m_animType == B_TYPE_2;
        m_stateMachine.SetState(isHolding ? State::eHold : State::eStand);
    } else if (!m_bKnockedRecover) {
        SlideBack(m_player, fDeltaTime);
    }
}

void PlayerState_Knocked::OnExit() {
    PlayerState::OnExit();
    // Cleared on exit, not on entry, because the flag is set before OnEnter reads it. Otherwise
    // the next knock would inherit it.
    m_bToHoldBall = false;
}

PlayerState_Stolen::PlayerState_Stolen(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eStolen) {
    m_mapAnimType = {{B_TYPE_0, Name("stolen")}};
}

void PlayerState_Stolen::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    m_player.set_m_dir(-1);
    m_animType = B_TYPE_0;
    m_curAction = clipOf(m_animType);
    m_player.eventHandler->NotifyAllListeners(AnimEvent::eStolen);
    m_player.animMgr->CrossFade(m_curAction, false);
}

// Does nothing if m_bLostBall is false, so a ball that has already changed hands isn't released a
// second time.
void PlayerState_Stolen::OnLostBall() {
    if (m_bLostBall) m_player.OnLostBall();
}

void PlayerState_Stolen::_OnActionDone() {
    m_stateMachine.SetState(State::eStand);
}

void PlayerState_Stolen::OnExit() {
    m_player.m_lostBallContext = {};
    // Back to the default, so that a steal that cleared the flag doesn't affect the next one.
    m_bLostBall = true;
}

// Expects the derived constructor to have mapped both N_TYPE_0 and N_TYPE_1, since `left` can
// select either.
void PlayerState_Sided::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    m_animType = left ? N_TYPE_0 : N_TYPE_1;
    m_curAction = clipOf(m_animType);
    AnimationManager::PlayInfo& clip = m_player.animMgr->CrossFade(m_curAction, m_usesRootMotion);
    if (m_usesRootMotion) clip.rootMotion->Reset();
}

void PlayerState_Sided::_OnActionDone() {
    m_stateMachine.SetState(State::eStand);
}

PlayerState_Blocked::PlayerState_Blocked(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState_Sided(owner, match, State::eBlocked) {
    // Both types map to the same clip, so `left` makes no visible difference for a block.
    m_mapAnimType = {{N_TYPE_0, Name("blockjiangzhi")}, {N_TYPE_1, Name("blockjiangzhi")}};
}

// The state of a player who was beaten by a crossover. If he has the skill 3209, he stumbles less.
PlayerState_Crossed::PlayerState_Crossed(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState_Sided(owner, match, State::eCrossed) {
    constexpr uint32_t kKeepsHisFeet = 3209;
    // Read once, when the state is created; a skill gained later doesn't change the clips.
    const bool isSure = m_player.HasSkill(kKeepsHisFeet);
    m_mapAnimType = {{N_TYPE_0, Name(isSure ? "spasticitybuquR" : "spasticityR")},
                     {N_TYPE_1, Name(isSure ? "spasticitybuquL" : "spasticityL")}};
    m_usesRootMotion = false;
}

PlayerState_CrossedDown::PlayerState_CrossedDown(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState_Sided(owner, match, State::eCrossedDown) {
    m_mapAnimType = {{N_TYPE_0, Name("spasticityGroundL")}, {N_TYPE_1, Name("spasticityGroundR")}};
}

}  // namespace hc
