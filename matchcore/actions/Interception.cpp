#include "matchcore/actions/Interception.h"

#include "base/Debug.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PickupDetector.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;

bool PlayerState_Interception::CanIntercept(const SkillInstance& skill, const Player& passer, const Player& catcher,
                                            Vector3& ballPosWhenIntercepted) {
    ballPosWhenIntercepted = Vector3::zero;
    const PlayerStateType state = m_stateMachine.curStateType();
    const UBasketball* ball = m_ball();
    if (!ball ||
        (state != State::eStand && state != State::eRun && state != State::eRush && state != State::eDefense)) {
        return false;
    }
    const Vector3& lane = passer.GetDirToOther(&catcher);
    if (lane == Vector3::zero) return false;  // passer and receiver stand on one spot
    const Vector3 forward = m_player.forward();
    m_player.set_forward(-lane);
    const Name clip = _ParseAction(skill);
    const AnimAttr* attr = m_player.m_animAttributes.GetAnimAttrById(m_eState, clip);
    const KeyFrame* meeting = attr ? attr->GetKeyFrame(kOnBlock) : nullptr;
    bool canMeet = false;
    if (meeting) {
        const Number time = meeting->TimeAt(m_player.animMgr->GetFrameRate(clip));
        canMeet = m_player.GetDistToOther(&passer) >= ball->m_passSpeed * time &&
                  m_player.GetNodePosition(SampleNode::Ball, clip, time, ballPosWhenIntercepted);
    } else {
        Debug::LogFormat("Can not find animAttr: {0}", clip);
    }
    m_player.set_forward(forward);
    return canMeet;
}

Name PlayerState_Interception::_OnIntepretAction(Name lHandActionId, Name rHandActionId) const {
    const Vector3 lane = m_passer->GetDirToOther(m_catcher);
    const bool isLeft = Vector3::Cross(lane, m_passer->GetDirToOther(&m_player)).y < Number::zero;
    return isLeft ? lHandActionId : rHandActionId;
}

void PlayerState_Interception::OnEnter(PlayerState* lastState) {
    if (!EnterSkill(lastState)) return;
    m_player.set_forward(-m_passer->GetDirToOther(m_catcher));
    m_player.animMgr->GetRootMotion(m_curAction).Reset();
    m_player.m_enableMovement = false;
    m_player.set_m_enableAction(false);  // also keeps him from picking up a ball
    if (m_player.m_bIsAI()) m_player.m_aiMgr->Reset();
    m_fEventTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnBlock);
    Debug::AssertFormat(m_fEventTime != Number::zero, "Interception, OnBlock time is 0. {0}", m_curAction);
    m_fActDistance = m_ball() ? m_ball()->m_passSpeed * m_fEventTime : Number::zero;
    m_bOnEvent = m_bActing = false;
    m_cachedAction = m_curAction;
    m_curAction = Name();  // no clip while he waits, since the end of a clip would end the state
    ++m_player.mStatistics->data.interception;
    m_blendMode = false;
}

// Whether the pass that he is to cut off is in the air.
bool PlayerState_Interception::IsPassFlying() const {
    const UBasketball* ball = m_match.mCurScene->mBall();
    return ball && ball->m_ballState() == BallState::eUseBall_Pass && ball->m_interceptor == &m_player;
}

// Whether the pass that he is to cut off is in the air, or still in the passer's hands.
bool PlayerState_Interception::IsPassComing() const {
    return IsPassFlying() || (m_passer->m_bWithBall() && m_passer->m_StateMachine->IsIn(State::ePass));
}

// Whether he can reach the ball: the pass is in the air, or the receiver has caught it right beside him. If play has
// stopped meanwhile, the ball may be elsewhere, and he can't.
bool PlayerState_Interception::IsBallWithinReach() const {
    constexpr Number kReach = Number::Parts(1, 500);
    return IsPassFlying() || (m_catcher->m_bWithBall() && m_player.GetDistToOther(m_catcher) < kReach);
}

void PlayerState_Interception::Update(Number fDeltaTime) {
    PlayerState_Skill::Update(fDeltaTime);
    if (!m_bActing) {
        // The pass was never thrown, or something else has ended it: there is nothing to wait for.
        if (!IsPassComing()) {
            m_bOnEvent = true;
            m_stateMachine.SetState(State::eStand);
            return;
        }
        const UBasketball& ball = *m_match.mCurScene->mBall();
        if (!IsPassFlying() || MatchUtils::HorizonalDistance(ball.m_interceptedPos, ball.position()) > m_fActDistance) {
            return;
        }
        m_curAction = m_cachedAction;
        m_player.animMgr->CrossFade(m_curAction, true);
        m_bActing = true;
        m_time = Number::zero;
    }
    if (m_time > m_fEventTime && !m_bOnEvent) {
        m_bOnEvent = true;
        if (IsBallWithinReach()) _OnBlock(false);
    }
}

void PlayerState_Interception::_OnBlock(bool isLeaving) {
    UBasketball* ball = m_match.mCurScene->mBall();
    const uint32_t skillId = m_curExecSkill ? m_curExecSkill->skill->id : 0;
    Debug::Log("onblock");
    if (!ball) return;
    if (ball->m_owner()) {
        ball->m_owner()->DropBall();
        m_player.eventHandler->NotifyAllListeners(AnimEvent::eStolen);
    }
    if (m_bGetBall) {
        m_player.GrabBall(ball, true);
        m_match.m_ruler->set_m_toCheckBallTeam(m_player.m_team);
        if (!isLeaving) m_stateMachine.SetState(State::eHold);
        m_player.eventHandler->NotifyAllListeners(AnimEvent::ePickupBall);
    } else {
        Vector3 hand;
        if (!m_player.GetNodePosition(SampleNode::Ball, m_cachedAction, m_fEventTime, hand)) {
            Debug::Log("Can not get bone position");
            hand = ball->position();
        }
        ball->OnInterception(hand, m_passer->forward());
    }
    ball->onIntercepted(ball);
    m_player.mStatistics->SkillUsageSuccess(skillId, true);
    m_player.eventHandler->NotifyAllListeners(AnimEvent::eIntercepted);
}

void PlayerState_Interception::OnExit() {
    // The interception was already decided when the pass began, so it happens even if a collision or a stop of play
    // ends this state.
    if (!m_bOnEvent && IsPassFlying()) {
        m_bOnEvent = true;
        _OnBlock(true);
        Debug::LogErrorFormat("PlayerState_Interception:{0} on block event missed!", m_player.m_id());
    }
    m_player.m_enableMovement = true;
    m_player.set_m_enableAction(true);  // also lets him pick up a ball again
    m_bOnEvent = m_bActing = false;
}

}  // namespace hc
