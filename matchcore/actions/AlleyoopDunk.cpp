/*
 * Matches the receiver's clip to the flight of the lob. PlanCatch comes first, when the ball is
 * thrown: it picks the clip and the meeting point. OnEnter then reuses that clip, and delays it if
 * the flight lasts longer than the clip needs to reach the catch. Update compares m_time with the
 * key frames plus this delay, to start the clip, take the ball and, after a good catch, dunk.
 * CatchBallSucess must be set before PlanCatch, since the choice of clip depends on it.
 */
#include "matchcore/actions/AlleyoopDunk.h"

#include "base/Debug.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/DunkHelper.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;
using enum core::AnimType;

PlayerState_AlleyoopDunk::PlayerState_AlleyoopDunk(PlayerStateMachine& owner, GameMatch& match)
    : DunkState(owner, match, State::aAlleyoopDunk) {
    m_animType = N_TYPE_0;
    m_mapAnimType = {{N_TYPE_0, Name("dunkAlleyOopF")},
                     {N_TYPE_1, Name("dunkAlleyOopB")},
                     {N_TYPE_2, Name("dunkAlleyOopL")},
                     {N_TYPE_3, Name("dunkAlleyOopR")},
                     {N_TYPE_4, Name("passAlleyOopMiss")}};
}

// Returns the receiver's clip. The first call for a lob chooses it by the direction to the passer, and turns the
// receiver to face the basket, or away from it.
Name PlayerState_AlleyoopDunk::MatchDunkAction() {
    // OnEnter has to play the clip that PlanCatch measured, or the hands would miss the planned
    // point. So the choice holds until OnExit clears it.
    if (!m_matchAction.empty()) return m_matchAction;
    const Player* passer = m_ball() ? m_ball()->m_passer : nullptr;
    m_animType = N_TYPE_0;
    if (!CatchBallSucess) {
        if (passer) m_player.FaceTo(passer->position());
        m_animType = N_TYPE_4;
    } else if (passer) {
        // A passer at 160 degrees from the line to the basket gives N_TYPE_1, and one at 30
        // degrees leaves N_TYPE_0. In between, the sign picks the side: with the basket at (0, 0,
        // 1) and the passer at (-1, 0, 0), y is -1, which gives N_TYPE_2.
        const Vector3& toPasser = m_player.GetDirToOther(passer);
        const Number angle = Vector3::Angle(m_player.dirToBasket, toPasser);
        if (angle >= Number::FromInt(150)) {
            m_animType = N_TYPE_1;
        } else if (angle > Number::FromInt(45)) {
            const Number side = Vector3::Cross(m_player.dirToBasket, toPasser).y;
            m_animType = side < Number::zero ? N_TYPE_2 : N_TYPE_3;
        }
    }
    m_player.set_forward(m_animType == N_TYPE_1 ? -m_player.dirToBasket : m_player.dirToBasket);
    return m_matchAction = clipOf(m_animType);
}

// Returns the ball's position at a time of the clip. The base class assumes that the clip moves the player in the
// direction in which he faces. But a receiver with his back to the basket moves backwards, towards the basket. So his
// position at that time is computed here, and the ball's offset from him is added.
Vector3 PlayerState_AlleyoopDunk::BallAt(Name clip, Number time) const {
    const Vector3 ball = DunkState::BallAt(clip, time);
    if (m_animType != N_TYPE_1) return ball;
    Vector3 root;
    m_player.animMgr->GetWorldNodePos(SampleNode::Root, m_player.animMgr->GetPlayInfo(clip), time, root);
    const Vector3& pos = m_player.position();
    const Vector3 there = pos + m_player.dirToBasket * MatchUtils::HorizonalDistance(root, pos);
    // Subtracts pos.y, not root.y. With a level dirToBasket, pos.y cancels out, and the ball keeps
    // the height that the base class found.
    return there + (ball - Vector3{root.x, pos.y, root.z});
}

// Scales the clip's root motion so that it ends at the rim, and returns the scale.
Number PlayerState_AlleyoopDunk::SetRootMotionScale(const AnimAttr& clip) {
    // Needs m_curAction, which PlanCatch sets just before the call.
    eventDunkTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnDunk);
    IM::RootMotion& motion = m_player.animMgr->GetRootMotion(m_curAction);
    motion.Reset();
    motion.dirMove = m_player.dirToBasket;
    const Number scale = ReachScale(m_curAction, eventDunkTime, clip);
    SetRootScale(scale);
    return scale;
}

// The clip for a spoiled catch has its key frame under State::eCatch, so its time is looked up
// there. Its root motion isn't scaled, because he doesn't have to reach the rim.
Vector3 PlayerState_AlleyoopDunk::PlanCatch(Number& catchTime) {
    m_curAction = MatchDunkAction();
    const AnimAttr* clip = m_player.m_animAttributes.GetAnimAttrById(m_eState, m_curAction);
    if (!CatchBallSucess || !clip) {
        catchTime = m_player.GetAnimKeyFrameTime(State::eCatch, m_curAction, kOnCatch);
        return DunkState::BallAt(m_curAction, catchTime);
    }
    catchTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnCatchBall);
    const Number scale = SetRootMotionScale(*clip);
    const Vector3 hands = BallAt(m_curAction, catchTime);
    const Vector3& pos = m_player.position();
    // The scale stretches only the horizontal way. If the clip puts the hands 2 m ahead and the
    // scale is 1.5, they meet the ball 3 m ahead, at the same height.
    return {(hands.x - pos.x) * scale + pos.x, hands.y, (hands.z - pos.z) * scale + pos.z};
}

void PlayerState_AlleyoopDunk::OnEnter(PlayerState* lastState) {
    if (!EnterSkill(lastState)) return;
    if (m_player.m_inputDispatcher) m_player.m_inputDispatcher->set_m_enable(false);
    m_isPlayed = eventDunkHandled = eventCatchHanled = false;
    ResetEasing();
    m_skillArea = m_player.area;
    m_curAction = MatchDunkAction();
    frameRate = m_player.animMgr->GetFrameRate(m_curAction);
    if (CatchBallSucess) {
        if (!PrepareDunk(m_player.m_animAttributes.GetAnimAttrById(m_eState, m_curAction))) return;
        eventCatchTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnCatchBall);
        // Needed although MatchDunkAction() also turns him: once the clip is chosen, that method
        // returns early and leaves his facing alone.
        m_player.set_forward(m_animType == N_TYPE_1 ? -m_player.dirToBasket : m_player.dirToBasket);
        m_dunkRate = DunkHelper::CalcDunkRate(m_player);
        Debug::LogFormat("空中扣篮:{0}", m_dunkRate);
        m_player.mStatistics->ReadyToCountShoot();
        m_player.m_skillSystem->AddSkillInstance(m_curExecSkill);  // records the skill, since no command started it
    } else {
        eventCatchTime = m_player.GetAnimKeyFrameTime(State::eCatch, m_curAction, kOnCatch);
        m_player.animMgr->GetRootMotion(m_curAction).Reset();
        if (m_ball() && m_ball()->m_passer) m_player.FaceTo(m_ball()->m_passer->position());
    }
    m_player.eventHandler->NotifyAllListeners(AnimEvent::eAlleyoop);
    // Delays the clip, so that the receiver's hands don't arrive before the ball.
    m_delayTime = m_actionDelayTime = IM::Math::Max(PassTimeFromPasser - eventCatchTime, Number::zero);
}

void PlayerState_AlleyoopDunk::Update(Number fDeltaTime) {
    PlayerState_Skill::Update(fDeltaTime);
    // Until the delay has passed, the receiver's clip isn't started and his collisions stay as
    // they were. From here until OnExit he is isolated.
    if (m_time >= m_delayTime && !m_isPlayed) {
        m_isPlayed = true;
        m_match.playerMgr->IsolateCollision(&m_player, true);
        m_player.animMgr->Stop();
        m_player.animMgr->Play(m_curAction, true);
    }
    // If the lob flies for 1.0 s and the clip reaches the catch at 0.4 s, the clip waits 0.6 s,
    // and the ball is taken at 0.4 + 0.6 = 1.0 s. For a flight shorter than 0.4 s the delay is 0,
    // and the ball is taken at 0.4 s.
    if (m_time >= eventCatchTime + m_delayTime && !eventCatchHanled) {
        eventCatchHanled = true;
        TakeBall(true);
    }
    // A spoiled catch ends here, with the ball taken but no dunk. PlanCatch sets no dunk time for
    // it, so the checks below must not run.
    if (!CatchBallSucess) return;
    m_player.m_blockable->Update(m_time);
    if (m_time >= eventDunkTime + m_delayTime && !eventDunkHandled) {
        eventDunkHandled = true;
        _OnDunk();
    }
    UpdateEasing(fDeltaTime, m_delayTime);
}

// The scaled part of the motion ends at the rim, so the rest of the clip runs at its own size. He
// may have lost the ball since the catch, so that is checked again; the listeners hear of the dunk
// either way.
void PlayerState_AlleyoopDunk::_OnDunk() {
    SetRootScale(Number::one);
    m_turningSpeed = Number::zero;
    if (m_player.m_bWithBall()) DunkCaughtBall();
    m_player.eventHandler->NotifyAllListeners(AnimEvent::eDunk);
}

void PlayerState_AlleyoopDunk::_OnActionDone() {
    m_stateMachine.SetState(State::eStand, true);
}

// Gives back the input, the collisions and the root scale that this state changed. If
// m_matchAction weren't cleared, the next lob would reuse this clip, wherever its passer stood.
void PlayerState_AlleyoopDunk::OnExit() {
    DunkState::OnExit();
    if (m_player.m_inputDispatcher) m_player.m_inputDispatcher->set_m_enable(true);
    m_match.playerMgr->IsolateCollision(&m_player, false);
    if (!m_curAction.empty()) SetRootScale(Number::one);
    m_matchAction = Name();
}

}  // namespace hc
