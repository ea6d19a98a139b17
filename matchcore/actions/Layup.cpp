/*
 * Runs a layup from the approach to the release of the ball. OnEnter() fixes the area and the
 * success rate, then picks one of two ways to cover the distance: a glide at constant speed to the
 * start of the jump, or root motion scaled to fit. Update() ends the glide and, at the release key
 * frame, calls _OnLayup(), which turns the stored rate into a flight and updates the records.
 * Until then a pass may replace the shot, which leaves m_curExecSkill null.
 */
#include "matchcore/actions/Layup.h"

#include "base/Debug.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/actions/ShotRate.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/flights/ShootSolution.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/Debugger.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::PrecNumber;
using IM::Quaternion;
using IM::Vector3;

namespace {

// The area under the basket, eSpecial, shares the records and talents of the near area.
bool IsNear(core::Area area) {
    return area == core::Area::eNear || area == core::Area::eSpecial;
}

}  // namespace

PlayerState_Layup::PlayerState_Layup(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState_Skill(owner, match, State::eLayup) {
    AddValidStateTrasition(Command::Pass);
    AddValidStateTrasition(Command::Alleyoop);
}

void PlayerState_Layup::OnEnter(PlayerState* lastState) {
    if (!EnterSkill(lastState)) return;
    m_passFromShot.Clear();
    // The player moves during the layup, so the area where he started is kept. The rate, the
    // flight and the records all use it.
    m_skillArea = m_player.area;
    // Cleared before the clip is looked up: the return on a missing clip would otherwise let a
    // glide left over from an earlier layup go on.
    m_bMoving = false;
    m_movingTime = Number::zero;
    m_player.mStatistics->ReadyToCountShoot();

    AnimationManager::PlayInfo& playing = m_player.animMgr->CrossFade(m_curAction, true);
    IM::RootMotion& motion = *playing.rootMotion;
    motion.Reset();
    const AnimAttr* clip = m_player.m_animAttributes.GetAnimAttrById(m_eState, m_curAction);
    if (!clip) {
        Debug::LogErrorFormat("Current action: {0} in layup, skill id: {1}", m_curAction, m_curExecSkill->skill->id);
        return;
    }
    frameRate = m_player.animMgr->GetFrameRate(m_curAction);
    m_player.m_blockable->Init(clip, frameRate);
    motion.dirMove = m_player.dirToBasket;
    m_bMoveForward = false;
    // The clip may ask for a fixed facing. The angle counts from the world's forward direction or
    // from the direction to the basket, and the root motion then follows the new facing.
    if (const auto* turn = clip->Get<KeyFrame_RotateToAngle>()) {
        const Vector3 from = turn->bWorld ? Vector3::forward : m_player.dirToBasket;
        m_player.set_forward(Quaternion::AngleAxis(turn->angle, Vector3::up) * from);
        motion.dirMove = m_player.forward();
    }

    const Number toBasket = MatchUtils::HorizonalDistance(m_player.position(), m_basket->m_vShootTarget());
    // The two ways exclude each other. During a glide m_speed carries the player, so root motion
    // is switched off and keeps its normal scale for the jump that follows. Without a glide, the
    // scale alone must make the clip reach the basket.
    m_bMoving = PlanGlide(*clip, toBasket);
    const Number scale = m_bMoving ? Number::one : JumpScale(*clip, toBasket);
    motion.scale = {scale, scale, scale};
    playing.enableRootMotion = !m_bMoving;
    // The rate is settled here and used unchanged at the release.
    m_layupRate = _CalcLayupRate();
    eventLayupTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnLayupShot);
    eventHandled = false;
    m_passFromShot.Begin(*this);
    m_match.playerMgr->IsolateCollision(&m_player, true);
    core::MatchRoleData& record = m_player.mStatistics->data;
    // Attempts are counted at the start, but open shots not before the release, in _OnLayup().
    if (IsNear(m_skillArea)) ++record.layup_near_shoot;
    if (m_skillArea == core::Area::eMiddle) ++record.layup_mid_shoot;
}

// Prepares a glide to the point where the jump begins. Returns false if the player has passed that point, or if the
// clip doesn't define one.
bool PlayerState_Layup::PlanGlide(const AnimAttr& clip, Number toBasket) {
    const auto* start = clip.Get<KeyFrame_MoveToStartPos>();
    if (!start) return false;
    // The jump begins at a set distance before the basket, on the line from the player. From 5
    // away with an offset of 2, he has 3 to glide. If the key frame is at 0.5 s, his speed is 6
    // per second.
    m_vMovePos = MatchUtils::Horizontal(m_basket->m_vShootTarget()) - m_player.dirToBasket * start->toBasketOffset.x;
    m_movingTimeThreshold = start->TimeAt(frameRate);
    const Vector3 way = m_vMovePos - m_player.position();
    // From 1.5 away with an offset of 2, the point lies behind him and the dot product is
    // negative, so he doesn't glide. A key frame at frame 0 leaves no time for a glide, and the
    // division below would be by zero.
    if (toBasket < way.magnitude() || Vector3::Dot(way, m_player.dirToBasket) < Number::zero || start->frame == 0) {
        return false;
    }
    m_speed = way / m_movingTimeThreshold;
    // A zero speed means that he already stands on the point.
    return m_speed != Vector3::zero;
}

// Returns the scale with which the jump takes the player to the basket if he doesn't glide first.
Number PlayerState_Layup::JumpScale(const AnimAttr& clip, Number toBasket) const {
    const auto* release = clip.Get<KeyFrame_LayupShootPos>();
    const KeyFrame* leave = clip.GetKeyFrame(kOnLeaveGround);
    if (!release || !leave) {
        Debug::LogErrorFormat("No keyevent:{0} on clip:{1}", release ? kOnLeaveGround : kOnLayupShot, m_curAction);
        return Number::one;
    }
    Vector3 vPosLayup;
    Vector3 vPosLeaveGround;
    m_player.GetNodePosition(SampleNode::Root, m_curAction, release->TimeAt(frameRate), vPosLayup);
    m_player.GetNodePosition(SampleNode::Root, m_curAction, leave->TimeAt(frameRate), vPosLeaveGround);
    if (vPosLayup == vPosLeaveGround) {
        Debug::LogError("PlayerState_Layup, vPosLayup equals vPosLeaveGround");
    }
    // The length of the unscaled jump, from leaving the ground to releasing the ball.
    const Number jump = (vPosLayup - vPosLeaveGround).magnitude();
    if (jump == Number::zero) Debug::LogError("PlayerState_Layup, DeltaDistance is 0.");
    const auto* start = clip.Get<KeyFrame_MoveToStartPos>();
    const Number startToBasket = start ? start->toBasketOffset.x : Number::zero;
    // startToBasket - jump is the gap that the clip leaves between the release and the basket.
    // With a start at 2 and a jump of 1.5, the gap is 0.5, so from 3 away the scale is 2.5 / 1.5,
    // about 1.67, and from 2 away it is 1. A player nearer than the gap would get a negative scale
    // and jump backwards, hence the lower limit of zero.
    return IM::Math::Max((toBasket - (startToBasket - jump)) / jump, Number::zero);
}

// Combines the skill's layup bonus, or 0 if it has no attributes, with the ShotRate parts, then
// applies the skill's special attribute and the match's adjustment. The trace receives the rate
// both before and after that last step.
PrecNumber PlayerState_Layup::_CalcLayupRate() const {
    const NameMap<uint32_t>* additions = m_player.GetSkillAttribute(m_curExecSkill);
    const uint32_t addition = additions ? additions->Get(AttrSymbol::layup) : 0;
    const ShotRate shot(m_player, m_curExecSkill, ShootSolutionType::Layup, m_skillArea, "上篮", "", addition);
    Debug::LogFormat("上篮 tempRate:{0}", shot.base);
    Debug::LogFormat("上篮 fDisturb:{0}", shot.disturb);
    Debug::LogFormat("上篮 fSideEffect:{0}", shot.side);
    PrecNumber rate = shot.Disturbed() + shot.side;
    rate = ApplySpec(m_player.GetSkillSpecialAttribute(SkillSpecParam::eLayup_rate), rate);
    const PrecNumber adjusted = m_match.AdjustShootRate(&m_player, rate);
    Debug::LogFormat("上篮:{0}", adjusted);
    m_match.tracer->Log(TraceType::LayupRate1, m_player.index, m_skillArea, shot.base, PrecNumber(shot.scale),
                        PrecNumber(shot.disturb), PrecNumber(shot.side), rate, adjusted);
    return adjusted;
}

// A combo is ruled out once he has lost the ball or it has been blocked. Possession is checked
// first because the block flag is read from the ball he holds.
bool PlayerState_Layup::IsInCombo(int32_t comboId) const {
    return m_player.m_bWithBall() && !m_player.m_ball()->m_bBlockSuccess && PlayerState_Skill::IsInCombo(comboId);
}

// Chooses the right hand if the player stands to the left of the basket, otherwise the left hand.
Name PlayerState_Layup::_OnIntepretAction(Name lHandActionId, Name rHandActionId) const {
    // Under the basket, the side comes from the direction to the basket, elsewhere from the
    // court's x coordinate: x = -2 gives the right hand. Exactly in the middle, neither test is
    // below zero, so he uses the left hand.
    const bool isRight = m_player.area == core::Area::eSpecial
                             ? Vector3::Dot(-m_player.dirToBasket, Vector3::right) < Number::zero
                             : m_player.position().x < Number::zero;
    return isRight ? rHandActionId : lHandActionId;
}

void PlayerState_Layup::Update(Number fDeltaTime) {
    // The pass goes first, so that one due in this update takes effect before the ball could be
    // released below.
    m_passFromShot.Update(*this, fDeltaTime);
    PlayerState_Skill::Update(fDeltaTime);
    if (!m_curExecSkill) return;  // he has passed instead
    m_player.m_blockable->Update(m_time);
    if (m_bMoving) {
        m_movingTime += fDeltaTime;
        // Updates rarely end exactly on the threshold. With steps of 0.04 s and a threshold of 0.5
        // s, the glide ends at 0.52 s, which at a speed of 6 is 0.12 too far, so he is set on the
        // exact point. Root motion is reset as it takes over, so that the jump starts from there.
        if (m_movingTime > m_movingTimeThreshold) {
            m_bMoving = false;
            m_speed = Vector3::zero;
            m_player.set_position(m_vMovePos);
            AnimationManager::PlayInfo& playing = m_player.animMgr->GetPlayInfo(m_curAction);
            playing.enableRootMotion = true;
            playing.rootMotion->Reset();
        }
    }
    if (m_time > eventLayupTime && !eventHandled) {
        eventHandled = true;
        _OnLayup();
    }
}

void PlayerState_Layup::_OnLayup() {
    m_turningSpeed = Number::zero;
    bool isOpen = false;
    if (m_player.m_bWithBall()) {
        ShootHitFallDownHelper::ShootHitCheck(m_player);
        const UBasketball& ball = *m_player.m_ball();
        // A blocked ball may already have its own flight, which must be kept. Otherwise the flight
        // is made from the stored rate. It may still be null, so the success test below checks it.
        const ShootSolution* flight = ball.m_bBlockSuccess ? ball.m_shootSolution().get() : nullptr;
        if (!flight) {
            flight = m_match.GetShootSolution(m_basket, m_skillArea, &m_player, m_layupRate, ShootSolutionType::Layup);
        }
        ShotRate::Release(m_player, m_skillArea, true, flight, m_curExecSkill);
        const bool isSuccess = flight && flight->m_bSuccess;
        isOpen = _CheckOpenShoot();
        core::MatchRoleData& record = m_player.mStatistics->data;
        if (IsNear(m_skillArea)) {
            // These talents are used up by the release itself. The goal talents follow at once
            // too, because the flight already knows whether the ball will go in.
            m_player.DisableTalent(TalentCondition::NearLayup);
            if (isSuccess) m_player.DisableTalent(TalentCondition::NearLayupGoal);
            if (isOpen) ++record.layup_near_open_shoot;
        } else if (m_skillArea == core::Area::eMiddle) {
            m_player.DisableTalent(TalentCondition::MiddleLayup);
            if (isSuccess) m_player.DisableTalent(TalentCondition::MiddleLayupGoal);
            if (isOpen) ++record.layup_mid_open_shoot;
        }
        Debugger::Instance().AppendMessage(" Final shoot rate: {0}", m_layupRate);
    }
    // Listeners hear of the layup even if he has lost the ball, and then it is reported as not
    // open.
    m_player.eventHandler->NotifyAllListeners(AnimEvent::eLayup, isOpen);
}

void PlayerState_Layup::OnExit() {
    PlayerState_Skill::OnExit();
    // Ends the isolation begun in OnEnter(), also when a pass or an interruption cuts the layup
    // short.
    m_match.playerMgr->IsolateCollision(&m_player, false);
}

}  // namespace hc
