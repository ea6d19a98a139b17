/*
 * Supplies the steps that the dunk states share: timing the clip, stretching its root motion to
 * the rim, and deciding the result. A state calls ResetEasing() before PrepareDunk(), because the
 * reset clears the easing length that PrepareDunk() fills in. It then sets the root scale, calls
 * UpdateEasing() in its updates, and ends with PutBallOnRim(), which needs m_dunkRate to be set.
 */
#include "matchcore/actions/DunkState.h"

#include "base/Debug.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/Debugger.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::PrecNumber;
using IM::Quaternion;
using IM::Vector3;

void DunkState::ResetEasing() {
    readyDownTime = false;
    m_costEasingTime = 0;
    countDownTime = easeingTime = Number::zero;
}

bool DunkState::PrepareDunk(const AnimAttr* clip) {
    if (!clip || !clip->Get<KeyFrame_Root2BallOffSet>()) {
        Debug::LogErrorFormat("Current action: {0} in dunk id: {1}", m_curAction, m_curExecSkill->skill->id);
        return false;
    }
    frameRate = m_player.animMgr->GetFrameRate(m_curAction);
    m_player.m_blockable->Init(clip, frameRate);
    eventDunkTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnDunk);
    // The correction ends exactly when the ball reaches the rim. With the dunk at 0.8 s and an
    // offset of 9 frames at 30 frames per second, it lasts 0.3 s and begins at 0.5 s.
    easeingTime = clip->dunkOffSet / frameRate;
    downTime = eventDunkTime - easeingTime;
    return true;
}

void DunkState::UpdateEasing(Number fDeltaTime, Number delay) {
    countDownTime += fDeltaTime;
    if (countDownTime > downTime + delay) readyDownTime = true;
}

Vector3 DunkState::BallAt(Name clip, Number time) const {
    Vector3 ball;
    m_player.animMgr->GetWorldNodePos(SampleNode::Ball, m_player.animMgr->GetPlayInfo(clip), time, ball);
    return ball;
}

Number DunkState::ReachScale(Name clip, Number dunkTime, const AnimAttr& attr) const {
    const auto* offset = attr.Get<KeyFrame_Root2BallOffSet>();
    const Number toBall = offset ? offset->offset.x : Number::zero;
    const Number distance = MatchUtils::HorizonalDistance(m_basket->m_vShootTarget(), m_player.position());
    const Number reach = MatchUtils::HorizonalDistance(BallAt(clip, dunkTime), m_player.position());
    // Adding the offset turns both distances of the ball into distances of the root, since the
    // scale stretches the root's path but not the arm. With distance 4, reach 2.5 and offset 0.5,
    // the scale is 4.5 / 3 = 1.5: the root travels 4.5 instead of 3, and the ball arrives at 4.
    const Number scale = (distance + toBall) / (reach + toBall);
    Debug::LogFormat("Dunk Scale:{0},easingTime:{1}", scale, easeingTime);
    return scale;
}

void DunkState::SetRootScale(Number z) {
    m_player.animMgr->GetRootMotion(m_curAction).scale = {Number::one, Number::one, z};
}

void DunkState::PutBallOnRim(Number drawn, Number missRise) {
    UBasketball* ball = m_player.m_ball();
    // The comparison is strict: at a rate of 0.7, a draw of 0.69 scores and a draw of 0.7 misses.
    const bool isGoal = PrecNumber(drawn) < m_dunkRate;
    Debugger::Instance().AppendMessage(" Dunk rate: {0} Probability: {1}{2}", m_dunkRate, drawn,
                                       isGoal ? " .Dunk goal.\n" : " .Dunk no goal.\n");
    Vector3 velocity;
    if (isGoal) {
        velocity = m_player.forward() * Number::half;
        velocity.y = -Number::half;
    } else {
        // Keep the speed drawn before the angle: swapping them would turn the same random sequence
        // into a different miss.
        const Number speed = m_match.m_random->Range(Number::one, Number::two);
        const Number angle = m_match.m_random->Range(-IM::Math::QTR_CIRCLE, IM::Math::QTR_CIRCLE);
        velocity = Quaternion::AngleAxis(angle, Vector3::up) * Vector3::back * speed;
        velocity.y = missRise;
    }
    m_player.DropBall();
    ball->set_position(m_basket->m_vShootTarget());
    m_player.mStatistics->SkillUsageSuccess(m_curExecSkill->skill->id, isGoal);
    ball->OnDunk(isGoal, velocity, m_basket->m_vShootTarget(), &m_player);
}

// The player must hold the ball. It is told of the dunk only now, because he didn't have it yet
// when the clip began.
void DunkState::DunkCaughtBall() {
    m_player.m_ball()->OnBeginDunk(&m_player);
    const Number drawn = m_match.m_random->value();
    PutBallOnRim(drawn, Number::FromInt(6));
}

void DunkState::TakeBall(bool bCatch) {
    UBasketball* ball = m_ball();
    if (!ball) return;
    // The previous owner lets go first, so that two players never hold the ball at once.
    if (ball->m_owner()) ball->m_owner()->DropBall();
    m_player.GrabBall(ball, bCatch);
}

}  // namespace hc
