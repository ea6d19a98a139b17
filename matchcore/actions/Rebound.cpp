/*
 * Settles at take-off whether a jump reaches the ball, and acts on the result at the clip's key
 * frame. In both states, OnEnter predicts where the ball will be at that frame, asks ReboundHelper
 * about the reach, claims the ball through m_picker and fits the clip's root motion to the
 * distance. Update waits for the key frame and acts once: one state takes the ball, the other
 * throws it up on a random path. The root motion is held by the animation manager, so a changed
 * scale outlives the jump unless it is set back to one. Both states write the count of tips in the
 * player's statistics.
 */
#include "matchcore/actions/Rebound.h"

#include "base/Debug.h"
#include "matchcore/actions/ReboundHelper.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/Debugger.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"
#include "matchcore/terms/PredefColor.h"
#include "matchcore/terms/TalentType.h"

namespace hc {

using IM::Math;
using IM::Number;
using IM::Quaternion;
using IM::Vector3;

// -------------------------------------------------------------------------------------------------- catching a rebound

PlayerState_Rebound::PlayerState_Rebound(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState_Skill(owner, match, State::eRebound)
    , heightReboundFactor(match.tables->common.GetNumber("gReboundHeightFactor")) {
    // The clip for a jump that misses. A jump that succeeds takes its clip from the skill instead.
    m_mapAnimType = {{core::AnimType::N_TYPE_0, Name("unrebound")}};
}

// The order matters: the key frame gives the ball's position, which decides success, which decides
// clip and scale, and only then can the clip start. m_forceToLose and m_forceToWin aren't reset
// here, because they are set before the jump. OnExit clears them.
void PlayerState_Rebound::OnEnter(PlayerState* lastState) {
    m_success = tooLate = eventHandled = false;
    m_reason = FailReason::None;
    if (!EnterSkill(lastState)) return;
    ++count;
    // Trying to catch the ball ends a row of tips, so PlayerState_ReboundingBall counts from zero
    // again.
    m_player.mStatistics->RebouningBallTimes = 0;
    Debug::LogFormat("{3} Rebound skill: {0} {1} action: {2}", m_curExecSkill->skill->id,
                     m_curExecSkill->skill->nameKey(), m_curAction, m_match.curGameUpdateID);
    // Read from the clip that EnterSkill chose. TurnToBall may switch to the clip for another
    // side, but this time stays in force for the prediction, for ClipScale and for Update.
    eventReboundTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnRebound);
    UBasketball* ball = m_match.mCurScene->mBall();
    if (!ball) return;
    // m_fTime is how long the ball has been flying. If that is 0.8 s and the key frame comes after
    // 0.3 s, this is the ball's position at 1.1 s.
    const Vector3 ballPos = ball->GetPositionInAir(ball->m_fTime + eventReboundTime);
    const bool isTipOff = m_match.curState() == MatchStateType::eTipOff;
    // m_forceToLose outweighs m_forceToWin, and a forced win skips the test of height and
    // distance.
    m_success =
        !m_forceToLose && (IsForcedToWin(*ball) || ReboundHelper::InReboundRange(m_player, m_curExecSkill, m_eState));
    Number scale = Number::one;
    if (m_success) {
        TurnToBall(ballPos);
        scale = ClipScale(ballPos);
        // From now on InReboundRange returns false for everybody, so this must come after his own
        // test above.
        ball->m_picker = &m_player;
    } else {
        m_curAction = clipOf(core::AnimType::N_TYPE_0);
        m_player.FaceTo(ballPos);
        // A rising ball means too early, whatever its height. Otherwise the predicted height
        // decides: with a minimum of 1, a ball at 0.9 gives TooLate and a ball at 1.2 gives
        // OutOfRange. The latter also covers a ball that is too high, too far away or already
        // claimed.
        const bool isRising = ball->curVel.y > Number::zero;
        const bool isLow = ballPos.y <= ReboundHelper::GetHeightRange(m_player, m_curExecSkill).min;
        m_reason = isRising ? FailReason::TooEarly : isLow ? FailReason::TooLate : FailReason::OutOfRange;
        tooLate = isRising || isLow;
    }
    // Jumps at the tip-off stay out of the match record, but `count` above includes them.
    if (!isTipOff) CountAttempt(*ball);
    m_match.playerMgr->IsolateCollision(&m_player, true);
    // m_curAction is final only here, after TurnToBall or the choice of the miss clip. The scale
    // is set after Reset(), so that the reset can't undo it. OnExit sets it back.
    IM::RootMotion& motion = *m_player.animMgr->CrossFade(m_curAction, true).rootMotion;
    motion.Reset();
    motion.scale = {scale, scale, scale};
    heiScale = m_success ? Number::one : heightReboundFactor;
    NotifyFailure(*ball, isTipOff);
}

// Asked at take-off and again in Update, as long as he has no success. Once he has claimed the
// ball, m_picker is set and the answer turns to false.
bool PlayerState_Rebound::IsForcedToWin(const UBasketball& ball) const {
    return m_forceToWin && ball.m_ballState() == BallState::eRebound && !ball.m_picker;
}

void PlayerState_Rebound::CountAttempt(const UBasketball& ball) {
    core::MatchRoleData& record = m_player.mStatistics->data;
    ++record.rebound_times;
    if (!m_success) return;
    ++record.valid_rebound_times;
    ++succCount;
    const auto keepMost = [](Number& most, Number value) { most = Math::Max(most, value); };
    const Vector3& pos = m_player.position();
    // The distances are those at take-off: ball.position() is where the ball is now, not the point
    // predicted for the key frame. After successes at 1.5, 2.0 and 1.8 the record stays at 2.0.
    keepMost(maxDist2BasketOnSucc, MatchUtils::HorizonalDistance(m_basket->m_vShootTarget(), pos));
    keepMost(maxDist2BallOnSucc, MatchUtils::HorizonalDistance(ball.position(), pos));
    keepMost(maxDistBall2FloorOnSucc, ball.position().y);
}

// Chooses the clip for the side on which the ball is, and turns him so that the clip reaches for it. The skill lists
// its clips as front, left, back, right.
void PlayerState_Rebound::TurnToBall(const Vector3& ballPos) {
    const std::vector<const SkillAction*>& actions = m_curExecSkill->skill->actions;
    const Vector3 toBall = MatchUtils::HorizonalNormalized(ballPos, m_player.position());
    size_t side = 0;
    // With the ball straight above him there is no direction to turn to. He keeps his facing and
    // uses the front clip.
    if (toBall != Vector3::zero) {
        const Number angle = Vector3::Angle(m_player.forward(), toBall);
        Vector3 forward = toBall;
        // At 30 degrees he faces the ball, at 90 he uses a side clip and at 150 the back clip,
        // with his back to the ball. Exactly 45 and exactly 135 both count as the side.
        if (angle > Number::FromInt(135)) {
            side = 2;
            forward = -toBall;
        } else if (angle >= Number::FromInt(45)) {
            // A negative y means that the ball is on his left. If toBall is (-1, 0, 0), the cross
            // product with `up` gives the new forward (0, 0, 1), which puts the ball exactly at
            // his left hand. The right side mirrors this.
            const bool isLeft = Vector3::Cross(m_player.forward(), toBall).y < Number::zero;
            side = isLeft ? 1 : 3;
            forward = isLeft ? Vector3::Cross(Vector3::up, toBall) : Vector3::Cross(toBall, Vector3::up);
        }
        Debug::LogFormat("Rebound Angle:{0}", angle);
        if (side >= actions.size()) {  // a skill with a clip for the front only
            side = 0;
            forward = toBall;
        }
        // Has to happen before ClipScale, which measures the hands in world space, where they
        // depend on his facing.
        m_player.set_forward(forward);
    }
    m_curAction = actions[side]->ClipFor(0).For(true);
    Debug::LogFormat("Rebound Action Name:{0}", m_curAction);
}

// Returns the scale for the clip's root motion with which the player's hands reach the ball.
Number PlayerState_Rebound::ClipScale(const Vector3& ballPos) const {
    Vector3 hands;
    const AnimationManager::PlayInfo& clip = m_player.animMgr->GetPlayInfo(m_curAction);
    m_player.animMgr->GetWorldNodePos(SampleNode::Ball, clip, eventReboundTime, hands);
    // If the ball will be 1.5 away from him and the unscaled clip brings his hands 1.2 away, the
    // scale is 1.25. Heights play no part in it.
    return MatchUtils::HorizonalDistance(ballPos, m_player.position()) /
           MatchUtils::HorizonalDistance(hands, m_player.position());
}

// Notifies listeners if the jump was a mistake. For a guard, every jump for a rebound is a mistake, even if he gets the
// ball, because rebounds aren't his task. For other players, and for everybody at the tip-off, only bad timing is a
// mistake.
void PlayerState_Rebound::NotifyFailure(const UBasketball& ball, bool isTipOff) {
    // Jumps far from the ball are ignored: at a distance of 2.9 listeners may be told, at exactly
    // 3 they aren't.
    if (ball.m_ballState() != BallState::eRebound ||
        MatchUtils::HorizonalDistance(m_player.position(), ball.position()) >= Number::FromInt(3)) {
        return;
    }
    SkillFailReason reason;
    if (!isTipOff && m_player.m_position == core::PositionType::PT_PG) {
        reason = SkillFailReason::BadPGRebound;
    } else if (!isTipOff && m_player.m_position == core::PositionType::PT_SG) {
        reason = SkillFailReason::BadSGRebound;
    } else if (m_reason == FailReason::TooEarly) {
        reason = SkillFailReason::TooEarly;
    } else if (m_reason == FailReason::TooLate) {
        reason = SkillFailReason::TooLate;
    } else {
        // A player other than a guard ends here if he succeeded, or if the ball was merely out of
        // range.
        return;
    }
    m_match.Notify(&IGameMatchListener::OnSkillFailed, &m_player, Command::Rebound, reason);
}

void PlayerState_Rebound::Update(Number fDeltaTime) {
    PlayerState_Skill::Update(fDeltaTime);
    UBasketball* ball = m_match.mCurScene->mBall();
    // The claim counts for the test below in the same frame, so if the key frame has already
    // passed, he grabs the ball at once.
    if (ball && !m_success && !m_forceToLose && IsForcedToWin(*ball)) {  // m_forceToWin was set after he had jumped
        m_success = true;
        ball->m_picker = &m_player;
    }
    if (!m_success || eventHandled || m_player.m_bWithBall() || m_time <= eventReboundTime || !ball) return;
    eventHandled = true;
    GrabRebound(*ball);
}

void PlayerState_Rebound::GrabRebound(UBasketball& ball) {
    // Kept before the ball changes hands, so that the talent and the event below refer to the same
    // player.
    Player* shooter = ball.m_actor;
    // A claim doesn't keep others from holding the ball by now, so a present owner has to let go
    // first.
    if (ball.m_owner()) ball.m_owner()->DropBall();
    if (shooter && shooter->m_team->m_role == MatchRole::eOffense) {
        m_player.EnableTalent(TalentType::GrabAttackRebound);
    }
    m_player.GrabBall(&ball, false);
    // Replaces the scale from take-off for the rest of the jump, since the ball is reached.
    // OnGround ends this.
    const Number further = Number::Parts(1, 100);
    m_player.animMgr->GetRootMotion(m_curAction).scale = {further, further, further};
    m_player.mStatistics->SkillUsageSuccess(m_curExecSkill->skill->id, true);
    m_player.eventHandler->NotifyAllListeners(AnimEvent::eRebound, shooter);
}

void PlayerState_Rebound::OnGround() {
    PlayerState_Skill::OnGround();
    m_player.animMgr->GetRootMotion(m_curAction).scale = Vector3::one;
}

// The switch to eHold comes after the base class has finished the action, so it has the last word
// for a player who stands with the ball.
void PlayerState_Rebound::_OnActionDone() {
    PlayerState_Skill::_OnActionDone();
    if (m_player.m_bWithBall() && m_player.m_moveType == core::MoveType::eMT_Stand) {
        m_stateMachine.SetState(State::eHold);
    }
}

// The tutorial flags apply to one jump and end here. The scale is set back here too, because he
// can leave the state before OnGround runs.
void PlayerState_Rebound::OnExit() {
    PlayerState_Skill::OnExit();
    m_success = m_forceToLose = m_forceToWin = false;
    if (!m_curAction.empty()) m_player.animMgr->GetRootMotion(m_curAction).scale = Vector3::one;
    m_match.playerMgr->IsolateCollision(&m_player, false);
}

// ------------------------------------------------------------------------------------------------- tipping the ball up

PlayerState_ReboundingBall::PlayerState_ReboundingBall(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState_Skill(owner, match, State::eReboundingBall) {
    m_mapAnimType = {{core::AnimType::N_TYPE_0, Name("unrebtouch")}};
}

Name PlayerState_ReboundingBall::ParseAction(const Player& player, const SkillInstance& skill) {
    if (skill.skill->actions.empty()) return Name();
    const std::vector<Name>& clips = skill.skill->actions.front()->clipNames;
    if (clips.empty()) return Name();
    // With two clips, a centre gets the first and the others the second. With a single clip,
    // min(1, 0) gives index 0, so all share it.
    return player.m_position == core::PositionType::PT_C ? clips.front() : clips[std::min<size_t>(1, clips.size() - 1)];
}

void PlayerState_ReboundingBall::OnEnter(PlayerState* lastState) {
    m_success = m_eventHanled = false;
    if (!EnterSkill(lastState)) return;
    // Replaces the clip that EnterSkill chose, and must come before the key frame is read, since
    // the time depends on the clip.
    m_curAction = ParseAction(m_player, *m_curExecSkill);
    m_reboundingTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnRebound);
    UBasketball* ball = m_match.mCurScene->mBall();
    int32_t& tips = m_player.mStatistics->RebouningBallTimes;
    const Number most = m_player.GetSkillSpecValue(SkillSpecParam::eReboundingBall_maxTimes, m_curExecSkill);
    // With a limit of 2, the counts 0 and 1 allow a tip. At 2 the attempt fails and the count
    // returns to 0, so the next attempt may succeed again. A miss for lack of reach resets the
    // count too.
    m_success =
        ball && ReboundHelper::InReboundRange(m_player, m_curExecSkill, m_eState) && Number::FromInt(tips) < most;
    if (m_success) {
        ++tips;
        ball->m_picker = &m_player;
        PrepareTip(*ball);
    } else {
        tips = 0;
        m_curAction = clipOf(core::AnimType::N_TYPE_0);
        m_player.animMgr->GetRootMotion(m_curAction).Reset();
    }
    m_player.animMgr->Play(m_curAction, true);
}

// Scales the clip's root motion so that his hand gets under the ball.
void PlayerState_ReboundingBall::PrepareTip(UBasketball& ball) {
    const Vector3 ballPos = ball.GetPositionInAir(ball.m_fTime + m_reboundingTime);
    // He turns before the hand is measured, because its world position depends on his facing.
    m_player.FaceTo(ballPos);
    Vector3 hand;
    m_player.animMgr->GetWorldNodePos(SampleNode::Ball, m_player.animMgr->GetPlayInfo(m_curAction), m_reboundingTime,
                                      hand);
    const AnimAttr* clip = m_player.m_animAttributes.GetAnimAttrById(m_eState, m_curAction);
    const auto* offset = clip ? clip->Get<KeyFrame_Root2BallOffSet>() : nullptr;
    const Number toBall = offset ? offset->offset.x : Number::zero;
    // Both distances include the clip's offset, which is 0 if the clip has no such key frame. With
    // the ball at 1.4, the hand at 0.9 and an offset of 0.1, the z scale is 1.5 / 1.0 = 1.5. The x
    // and y scales stay at one, so the clip keeps its rise.
    const Number way = MatchUtils::HorizonalDistance(ballPos, m_player.position()) + toBall;
    const Number reach = MatchUtils::HorizonalDistance(hand, m_player.position()) + toBall;
    IM::RootMotion& motion = m_player.animMgr->GetRootMotion(m_curAction);
    motion.Reset();
    motion.scale = {Number::one, Number::one, way / reach};
    // The ball starts just above the hand, at the predicted x and z. Its own predicted height
    // isn't used, so it seems to leave the hand.
    m_initPos = {ballPos.x, hand.y + Number::Raw(100), ballPos.z};
    if (Debugger& debugger = Debugger::Instance(); debugger.EnableDebugMsg) {
        debugger.DrawSphere("BallInitPos", m_initPos, PredefColor::Yellow, kMarkerSize);
        debugger.DrawSphere("VBallPosOnRebound", ballPos, PredefColor::Red, kMarkerSize);
        debugger.DrawSphere("RootBallPosOnRebound", hand, PredefColor::Blue, kMarkerSize);
    }
}

void PlayerState_ReboundingBall::Update(Number fDeltaTime) {
    PlayerState_Skill::Update(fDeltaTime);
    UBasketball* ball = m_match.mCurScene->mBall();
    if (!m_success || m_eventHanled || m_time <= m_reboundingTime || !ball) return;
    // Set even if somebody owns the ball by now. The tip is then dropped, not put off until the
    // ball is free.
    m_eventHanled = true;
    if (!ball->m_owner()) Tip(*ball);
}

// Throws the ball up by a random height. It comes down at a random distance, in a random direction. If the ball is in
// front of the basket, it never flies towards the basket.
void PlayerState_ReboundingBall::Tip(UBasketball& ball) {
    constexpr Number kHeavier = Number::Raw(1100);
    m_match.m_gameTime->m_count24TimeStop = true;
    m_player.animMgr->GetRootMotion(m_curAction).scale = Vector3::one;
    // The same factor goes into the simulation and into `gravity` below, so that the speeds
    // computed here suit the flight. The minus sign makes `gravity` positive for the square root.
    m_match.shootSimulation.gFixed = kHeavier;
    const Number gravity = -(kHeavier * Vector3::gravity).y;
    const auto limit = [this](SkillSpecParam param) { return m_player.GetSkillSpecValue(param, m_curExecSkill); };
    // The draws for height, radius and angle come from the match's shared generator. A change in
    // their order or number would change the later draws as well.
    IM::Random& random = *m_match.m_random;
    const Number height = random.Range(limit(SkillSpecParam::eReboundingBall_minHeight),
                                       limit(SkillSpecParam::eReboundingBall_maxHeight));
    const Number radius = random.Range(Number::zero, limit(SkillSpecParam::eReboundingball_maxRadius));
    // The speed that just reaches `height`. With a gravity of 10 and a height of 1.8 it is the
    // root of 36, which is 6.
    const Number up = Math::Sqrt(gravity * Number::two * height);
    // The ball is back at its starting height after 2 * up / gravity, here 1.2 s. For a radius of
    // 1.2 it therefore needs a sideways speed of 1.2 * 10 / 12 = 1.
    const Number along = radius * gravity / (Number::two * up);

    const Number rimZ = m_basket->m_vShootTarget().z;
    const Vector3 toLeft = MatchUtils::HorizonalNormalized({Number::minus_one, Number::zero, rimZ}, m_initPos);
    const Vector3 toRight = MatchUtils::HorizonalNormalized({Number::one, Number::zero, rimZ}, m_initPos);
    const Vector3 from = Vector3{along, Number::zero, Number::zero}.normalized();
    // The range runs the long way round, from the point right of the basket to the point left of
    // it. For a ball centred and 1 in front of the target, it spans 270 degrees and leaves out the
    // 90 that face the basket.
    const Number angle =
        random.Range(Vector3::FromToAngle(from, toRight) - Math::CIRCLE, Vector3::FromToAngle(from, toLeft));
    ball.ReboundingBall(m_initPos, Quaternion::AngleAxis(angle, Vector3::up) * Vector3{along, up, Number::zero});
}

}  // namespace hc
