/*
 * Plays a steal and settles its outcome. OnEnter() turns the player to the ball and starts the
 * clip; OnSteal() asks _StealBall() whether the attempt succeeds, moves the ball or prepares its
 * loss, puts the victim into the stolen state and records the statistics. The draws come from the
 * match's shared random generator, so their number and order affect what is drawn later.
 * _OnActionDone() picks the next state by whether the player now has the ball.
 */
#include "matchcore/actions/Steal.h"

#include "base/Debug.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/actions/StealHelper.h"
#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/ReactionStates.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/Debugger.h"

namespace hc {

using IM::Number;
using IM::Quaternion;
using IM::Vector3;

void PlayerState_Steal::OnEnter(PlayerState* lastState) {
    if (!EnterSkill(lastState)) return;
    ++count;
    if (const UBasketball* ball = m_match.mCurScene->mBall()) m_player.FaceTo(ball->position());
    m_player.animMgr->CrossFade(m_curAction, true).rootMotion->Reset();
}

// Chooses the stealer's hand by whether he stands to the left or to the right of the ball's holder.
Name PlayerState_Steal::_OnIntepretAction(Name lHandActionId, Name rHandActionId) const {
    const UBasketball* ball = m_match.mCurScene->mBall();
    const Player* holder = ball ? ball->m_owner() : nullptr;
    if (!holder) {
        Debug::LogWarningFormat("PlayerState_Steal.OnInterpretAction, {0} is null. Cur MatchState:{1}",
                                ball ? "ball owner" : "ball", m_match.curState());
        return lHandActionId;
    }
    // Measured from the holder's right: 120 degrees means his left side, 30 his right. Exactly a
    // quarter circle counts as right.
    const bool isLeft = Vector3::Angle(holder->right(), holder->GetDirToOther(&m_player)) > IM::Math::QTR_CIRCLE;
    return isLeft ? lHandActionId : rHandActionId;
}

// Checks the conditions first, then rolls for success. `isValid` turns true only once a number has
// been drawn, so a refused attempt counts in steal_times but not in valid_steal_times.
bool PlayerState_Steal::_StealBall(UBasketball& ball, Player& target, bool& isValid) {
    if (!target.m_bOnGround) return false;
    const PlayerStateType state = target.m_StateMachine->curStateType();
    const Number ratio = m_match.tables->steals.GetRatio(state);
    if (ratio == Number::zero) {
        Debug::LogFormat("Steal failed, state: {0}", state);
        return false;
    }
    if (ball.m_ballState() != BallState::eUseBall) return false;
    if (!StealHelper::InStealPosition(m_player, ball, m_curExecSkill)) {
        Debug::Log("Steal failed.");
        return false;
    }
    const Number steal = AttrOf(m_player, AttrSymbol::steal, SkillAddition::steal) *
                         m_match.GetAttrReduceScale(AttrSymbol::steal, &m_player);
    const Number control = AttrOf(target, AttrSymbol::control, SkillAddition::control) *
                           m_match.GetAttrReduceScale(AttrSymbol::control, &target);
    Number rate = m_match.tables->hedge.steal.Calc(steal, control);
    // The ratio of the victim's state scales the rate after the skill's own change: 0.4 with a
    // ratio of 0.5 goes on as 0.2.
    rate = ApplySpec(m_player.GetSkillSpecialAttribute(SkillSpecParam::eSteal_rate), rate) * ratio;
    PseudoRandom& record = random[&target];
    // The record belongs to this one victim. `isChance` is kept because SumValue() may run only
    // after a success, which isn't known until the draw.
    const bool isChance = record.AdjustRate(rate);
    rate = m_match.AdjustStealRate(&m_player, &target, rate);
    Debug::LogFormat("抢断值:{0}", rate);
    const Number drawn = m_match.m_random->value();
    isValid = true;
    const bool isSuccess = drawn <= rate;
    if (isSuccess) {
        if (isChance) record.SumValue();
    } else {
        // Sent only when the draw is lost; the refusals above don't send it.
        m_match.Notify(&IGameMatchListener::OnSkillFailed, &m_player, Command::Steal, SkillFailReason::Prob);
    }
    Debugger::Instance().AppendMessage(" Steal ball: stealRate: {0} Random value: {1}{2}", rate, drawn,
                                       isSuccess ? ", steal success." : "steal failed.");
    return isSuccess;
}

void PlayerState_Steal::OnSteal() {
    UBasketball* ball = m_match.mCurScene->mBall();
    Player* target = ball ? ball->m_owner() : nullptr;
    bool isValid = false;
    m_success = target && _StealBall(*ball, *target, isValid);
    bool getsBall = false;
    if (m_success) {
        ++succCount;
        maxDist2Target = IM::Math::Max(maxDist2Target, m_player.GetDistToOther(target));
        const Number drawn = m_match.m_random->value();
        // Strictly less, so with a rate of 0 a draw of 0 doesn't give him the ball.
        getsBall = drawn < m_player.GetSkillSpecValue(SkillSpecParam::eSteal_get_ball_rate, m_curExecSkill);
    }
    const uint32_t skillId = m_curExecSkill->skill->id;
    core::MatchRoleData& record = m_player.mStatistics->data;
    ++record.steal_times;
    if (isValid) ++record.valid_steal_times;
    if (m_success) {
        if (getsBall) {
            // The victim lets go first, so that he no longer holds the ball when the stealer grabs
            // it.
            target->DropBall();
            m_player.GrabBall(ball, false);
            m_player.eventHandler->NotifyAllListeners(AnimEvent::eStealGetBall);
        } else {
            KnockLoose(*ball, *target);
        }
        auto* stolen = target->m_StateMachine->GetState<PlayerState_Stolen>(State::eStolen);
        // Set before SetState(), as is the context from KnockLoose(), so that both are in place
        // when the stolen state starts.
        stolen->m_bLostBall = !getsBall;
        target->m_StateMachine->SetState(stolen);
        m_player.eventHandler->NotifyAllListeners(AnimEvent::eSteal);
    }
    m_player.mStatistics->SkillUsageSuccess(skillId, m_success);
}

// Prepares how the victim will lose the ball: from which position, and with which random velocity.
void PlayerState_Steal::KnockLoose(const UBasketball& ball, Player& target) {
    IM::Random& random_ = *m_match.m_random;
    Vector3 from = ball.position();
    from.y = m_player.scale().y * Number::Parts(0, 875);
    const int32_t angle = random_.Range(20, 160);
    const int32_t sign = random_.Range(0, 2) == 0 ? -1 : 1;
    const int32_t speed = random_.Range(2, 4);
    const Quaternion turn = Quaternion::AngleAxis(Number::FromInt(angle), sign < 0 ? Vector3::down : Vector3::up);
    // The turn is about the vertical axis, so the velocity is level. An angle of 90 with speed 3
    // sends the ball sideways at 3, relative to the world's forward axis and not to either player.
    target.m_lostBallContext = {from, turn * Vector3::forward * Number::FromInt(speed)};
}

void PlayerState_Steal::_OnActionDone() {
    // After winning the ball he goes on as its holder; otherwise the skill ends in the way of the
    // base class.
    if (m_player.m_bWithBall()) {
        m_stateMachine.SetState(State::eHold);
    } else {
        PlayerState_Skill::_OnActionDone();
    }
}

}  // namespace hc
