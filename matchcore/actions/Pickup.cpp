/*
 * Lets a player take a free ball, either by picking it up or by diving for it. Both states read a
 * key frame time on entry, act once when the clip has passed it, and use the ball's m_picker as a
 * claim that other players can see. The pickup checks for an owner only at its key frame, while
 * the dive fixes its result on entry and _OnCatch merely carries it out. A caught ball goes to the
 * player through GrabBall, and a fumbled one is reset and thrown loose with a new velocity.
 */
#include "matchcore/actions/Pickup.h"

#include <algorithm>

#include "base/Debug.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/Debugger.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;
using enum core::AnimType;

namespace {

constexpr core::AnimType WITH_FOOT = B_TYPE_3;

}  // namespace

// ---------------------------------------------------------------------------------------------------------- picking up

PlayerState_Pickup::PlayerState_Pickup(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::ePickup) {
    m_animType = B_TYPE_0;
    m_mapAnimType = {{B_TYPE_0, Name("pickuphigh")},
                     {B_TYPE_1, Name("pickup")},
                     {B_TYPE_2, Name("pickuplow")},
                     {WITH_FOOT, Name("pickWithFoot")}};
}

std::vector<Name> PlayerState_Pickup::GetMixingAnimationList() const {
    // WITH_FOOT is left out, because OnEnter plays that clip by itself with root motion and not
    // through Mixing.
    return ClipsOf({B_TYPE_0, B_TYPE_1, B_TYPE_2});
}

void PlayerState_Pickup::OnEnter(PlayerState* lastState) {
    PlayerState::OnEnter(lastState);
    m_curAction = clipOf(m_animType);
    if (m_animType == WITH_FOOT) {
        m_player.animMgr->CrossFade(m_curAction, true).rootMotion->Reset();
    } else {
        m_player.animMgr->CrossFade(Mixing(m_curAction), false);
    }
    m_eventHandled = false;
    m_eventTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnPickUp);
    // Claims the ball, so that Judge rates another player's dive for it as Owned while this pickup
    // runs.
    if (m_ballToPickup) m_ballToPickup->m_picker = &m_player;
}

void PlayerState_Pickup::Update(Number fDeltaTime) {
    PlayerState::Update(fDeltaTime);
    // The base update may already have moved the player to another state, in which case the ball
    // must not be taken any more.
    if (m_stateMachine.m_curState() != this || m_time <= m_eventTime || m_eventHandled) return;
    m_eventHandled = true;
    OnPickUp();
}

void PlayerState_Pickup::OnPickUp() {
    UBasketball* ball = m_ballToPickup;
    if (!ball) {
        Debug::LogErrorFormat("PlayerState_Pickup, ballToPickup is null. {0}", m_player);
        return;
    }
    if (ball->m_owner()) return;  // somebody was faster
    // Read before GrabBall, which gives the ball an owner and may change its state. Only a loose
    // ball counts as a floor ball.
    const bool isLoose = ball->m_ballState() == BallState::eLoseBall;
    m_player.GrabBall(ball, false);
    if (isLoose) m_player.mStatistics->set_floor_ball(m_player.mStatistics->data.floor_ball + 1);
    m_player.eventHandler->NotifyAllListeners(AnimEvent::ePickupBall);
}

void PlayerState_Pickup::_OnActionDone() {
    // The foot clip doesn't play on top of the run, so the move type decides whether he goes on
    // running.
    const bool isRunning =
        m_stateMachine.IsRunning() || (m_animType == WITH_FOOT && m_player.m_moveType == core::MoveType::eMT_Run);
    if (isRunning) {
        m_stateMachine.SetState(State::eRun, true);
    } else {
        m_stateMachine.SetState(State::eHold);
    }
}

void PlayerState_Pickup::OnExit() {
    PlayerState::OnExit();
    // The caller chooses the type before the transition, so it goes back to the default for the
    // next pickup.
    m_animType = B_TYPE_0;
    // The claim is released even if the pickup was cut short. Otherwise later dives for this ball
    // would be judged Owned.
    if (m_ballToPickup) m_ballToPickup->m_picker = nullptr;
    m_ballToPickup = nullptr;
}

// -------------------------------------------------------------------------------------------------------------- diving

Number PlayerState_BodyThrowCatch::GetMaxDistance(const Player& player) {
    const SkillInstance* dive = player.m_skillSystem->GetFirstBasicSkill(Command::BodyThrowCatch);
    return dive ? player.GetSkillSpecValue(SkillSpecParam::eBodyThrowCatch_dist, dive) : Number::zero;
}

void PlayerState_BodyThrowCatch::OnEnter(PlayerState* lastState) {
    if (!EnterSkill(lastState)) return;
    ++count;
    m_processed = false;
    m_catchEventTime = m_player.GetAnimKeyFrameTime(State::eCatch, m_curAction, kOnCatch);
    UBasketball* ball = m_ball();
    bool isValid = false;
    // Stays the result if there is no ball. The dive is then played and counted, but as neither
    // valid nor successful.
    m_result = Result::OutOfReach;
    if (ball) {
        m_player.FaceTo(ball->position());
        m_result = Judge(*ball, isValid);
    }
    if (m_result == Result::Success) {
        // Claims the ball at once, so that a second player who dives before the catch is judged
        // Owned.
        ball->m_picker = &m_player;
        const Number distance = MatchUtils::HorizonalDistance(ball->position(), m_player.position());
        maxDist2BallOnSucc = IM::Math::Max(maxDist2BallOnSucc, distance);
        maxBallHeightOnSucc = IM::Math::Max(maxBallHeightOnSucc, ball->position().y);
    }
    m_player.animMgr->CrossFade(m_curAction, true).rootMotion->Reset();
    frameRate = m_player.animMgr->GetFrameRate(m_curAction);

    const bool isSuccess = m_result == Result::Success;
    // The result is already final here, so the statistics count a success even if the dive is cut
    // short before the catch.
    m_player.mStatistics->SkillUsageSuccess(m_curExecSkill->skill->id, isSuccess);
    core::MatchRoleData& record = m_player.mStatistics->data;
    ++record.body_throw_catch_times;
    if (isValid) ++record.valid_body_throw_catch_times;
    if (isSuccess) ++record.success_body_throw_catch_times;
}

// Decides the result of a dive with one random number. If the number is above the success rate, the result is Fumbled,
// even if the ball was out of reach.
PlayerState_BodyThrowCatch::Result PlayerState_BodyThrowCatch::Judge(UBasketball& ball, bool& isValid) {
    Result result = ball.m_picker || ball.m_owner() ? Result::Owned : Result::Success;
    const Number distance = MatchUtils::HorizonalDistance(ball.position(), m_player.position());
    // This overrides Owned. The distance is horizontal only, so the height needs its own limit.
    if (distance > GetMaxDistance(m_player) || ball.position().y > Number::two) result = Result::OutOfReach;
    // Taken before the draw: a dive for a free ball within reach is valid even if it is then
    // fumbled.
    isValid = result == Result::Success;
    const Number rate = m_player.GetSkillSpecValue(SkillSpecParam::eBodyThrowCatch_rate, m_curExecSkill);
    const Number drawn = m_match.m_random->value();
    Debugger::Instance().AppendMessage("Dive: distance {0}, height {1}, rate {2}, value {3}", distance,
                                       ball.position().y, rate, drawn);
    // With a rate of 0.6, a draw of 0.7 fumbles, while 0.6 or less keeps the result from above.
    return drawn > rate ? Result::Fumbled : result;
}

void PlayerState_BodyThrowCatch::Update(Number fDeltaTime) {
    PlayerState_Skill::Update(fDeltaTime);
    if (m_time <= m_catchEventTime || m_processed) return;
    m_processed = true;
    if (UBasketball* ball = m_match.mCurScene->mBall()) _OnCatch(*ball);
}

void PlayerState_BodyThrowCatch::OnExit() {
    // A dive that got no skill is not measured. Part frames round up: 0.41 seconds at 30 frames
    // per second is 12.3, so 13.
    if (m_curExecSkill) minFrameCount = std::min(minFrameCount, (m_time * frameRate).ceiling());
    PlayerState_Skill::OnExit();
}

void PlayerState_BodyThrowCatch::_OnCatch(UBasketball& ball) {
    // Owned and OutOfReach match neither branch, so such a dive leaves the ball alone.
    if (m_result == Result::Success) {
        m_player.GrabBall(&ball, false);
        m_player.eventHandler->NotifyAllListeners(AnimEvent::ePickupBall);
        ball.OnCatch();
    } else if (m_result == Result::Fumbled) {
        // Position and velocity are worked out before Reset and set again after it, so that the
        // ball goes on from where it is seen.
        const Vector3 pos = ball.GetSeenPosition();
        const Vector3 away = MatchUtils::HorizonalNormalized(pos, m_player.position());
        // The push is horizontal, away from the player, and adds to the ball's motion: a ball
        // coming at him with speed 1 leaves with 3.
        const Vector3 knock = away * Number::FromInt(4);
        Vector3 velocity = ball.curVel + knock;
        // A ball stuck in a corner keeps its velocity without moving. Repeated dives would increase it without limit.
        if (IM::Math::Max(IM::Math::Abs(velocity.x), IM::Math::Abs(velocity.z)) > IM::Math::MAX_LENGTH) {
            velocity = {knock.x, velocity.y, knock.z};
        }
        // A falling or nearly level ball is sent upwards: a vertical velocity of -2 becomes 5,
        // while 0.5 stays.
        if (velocity.y < Number::half) velocity.y = Number::FromInt(5);
        ball.Reset();
        ball.set_initPos(pos);
        ball.set_initVel(velocity);
        ball.NotifyOnLoseBall();
    }
}

}  // namespace hc
