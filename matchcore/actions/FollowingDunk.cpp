/*
 * Plays a put-back from the choice of the clip to the dunk. OnEnter() predicts where the ball will
 * be at the catch, picks one of six clip variants to match, and claims the ball through m_picker.
 * Update() then fires the catch and the dunk at their key frames, once each. If the ball is
 * missing or already claimed, m_scuess stays false and neither event happens.
 */
#include "matchcore/actions/FollowingDunk.h"

#include "base/Debug.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/DunkHelper.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

// Returns the variant of a clip for a high or low ball on one side: "L", "R", or "" for the front.
Name VariantOf(Name clip, const char* side, bool isHigh) {
    // A low ball adds "2" after the side: for a clip named "a", the left variants are "aL" and
    // "aL2", and the front ones "a" and "a2".
    return Name(clip.text() + side + (isHigh ? "" : "2"));
}

}  // namespace

// Builds the names with VariantOf(), as _MatchAction() does, so that the list and the choice can't
// drift apart.
std::vector<Name> PlayerState_FollowingDunk::ClipsFor(Name clip) {
    std::vector<Name> clips;
    for (const char* side : {"", "L", "R"}) {
        for (const bool isHigh : {true, false}) clips.push_back(VariantOf(clip, side, isHigh));
    }
    return clips;
}

Name PlayerState_FollowingDunk::_MatchAction() const {
    const SkillAttr& skill = *m_curExecSkill->skill;
    const Name clip = skill.actions.front()->ClipFor(0).For(true);
    const UBasketball& ball = *m_ball();
    // The variant isn't known yet, so the catch time is taken from the base clip, which is also
    // the variant for a high ball in front.
    const Number catchTime = m_player.GetAnimKeyFrameTime(m_eState, clip, kOnCatchBall);
    // Looks ahead along the flight: if the ball has flown for 0.9 s and the catch comes 0.4 s into
    // the clip, this is its position at 1.3 s.
    const Vector3 point = ball.GetPositionInAir(ball.m_fTime + catchTime);
    const Vector3 direction = MatchUtils::HorizonalNormalized(point, m_player.position());
    const Number angle = Vector3::Angle(m_player.dirToBasket, direction);
    const Number forwardAngle = m_player.GetSkillSpecValue(SkillSpecParam::eFollowingDunk_forwardAngle, m_curExecSkill);
    const Number height = m_player.GetSkillSpecValue(SkillSpecParam::eFollowingDunk_thresholdHeight, m_curExecSkill);
    Debug::LogWarningFormat("MatchAction.angle:{0},angleSpec:{1},thresholdHeight:{2}", angle, forwardAngle, height);
    const bool isHigh = point.y > height;
    if (angle <= forwardAngle) return VariantOf(clip, "", isHigh);
    // The angle has no sign, so the cross product tells the sides apart. With the basket along +z,
    // a ball towards -x gives y = -1, which is left.
    const bool isLeft = Vector3::Cross(m_player.dirToBasket, direction).y < Number::zero;
    return VariantOf(clip, isLeft ? "L" : "R", isHigh);
}

void PlayerState_FollowingDunk::OnEnter(PlayerState* lastState) {
    if (!EnterSkill(lastState)) return;
    UBasketball* ball = m_ball();
    m_scuess = ball && !ball->m_picker;
    // Someone else has the claim, so he plays a clip without a catch. The early return leaves the
    // ball and its m_picker untouched.
    if (!m_scuess) {
        static const Name kMissed{"unrebound"};
        m_curAction = kMissed;
        m_player.animMgr->Play(m_curAction, true).rootMotion->Reset();
        return;
    }
    m_skillArea = m_player.area;
    eventDunkHandled = eventCatchHanled = false;
    ResetEasing();
    m_curAction = _MatchAction();
    const AnimAttr* clip = m_player.m_animAttributes.GetAnimAttrById(m_eState, m_curAction);
    if (!PrepareDunk(clip)) {
        // Without the clip's key frame times, Update() must not fire the catch or the dunk.
        m_scuess = false;
        return;
    }
    eventCatchTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnCatchBall);
    m_player.set_forward(m_player.dirToBasket);
    IM::RootMotion& motion = m_player.animMgr->GetRootMotion(m_curAction);
    motion.Reset();
    motion.dirMove = m_player.dirToBasket;
    SetRootScale(ReachScale(m_curAction, eventDunkTime, *clip));
    m_dunkRate = DunkHelper::CalcDunkRate(m_player);
    Debug::LogFormat("补扣:{0}", m_dunkRate);
    m_player.mStatistics->ReadyToCountShoot();
    m_match.playerMgr->IsolateCollision(&m_player, true);
    m_player.animMgr->Play(m_curAction, true);
    // The claim comes after the last early return, so an attempt that couldn't be prepared leaves
    // the ball free for other players.
    ball->m_picker = &m_player;
}

void PlayerState_FollowingDunk::Update(Number fDeltaTime) {
    PlayerState_Skill::Update(fDeltaTime);
    if (!m_scuess) return;
    m_player.m_blockable->Update(m_time);
    if (m_time >= eventDunkTime && !eventDunkHandled) {
        eventDunkHandled = true;
        _OnDunk();
    }
    if (m_time > eventCatchTime && !eventCatchHanled) {
        eventCatchHanled = true;
        _OnCatchBall();
    }
    UpdateEasing(fDeltaTime);
}

void PlayerState_FollowingDunk::_OnCatchBall() {
    TakeBall(false);
    m_player.eventHandler->NotifyAllListeners(AnimEvent::eRebound);
}

void PlayerState_FollowingDunk::_OnDunk() {
    // The scale was calculated for the way to the rim. From here on, the clip moves him at its
    // natural length.
    SetRootScale(Number::one);
    m_turningSpeed = Number::zero;
    // He may have no ball at this moment, and DunkCaughtBall() uses it without checking.
    if (m_player.m_bWithBall()) DunkCaughtBall();
}

void PlayerState_FollowingDunk::OnExit() {
    DunkState::OnExit();
    m_match.playerMgr->IsolateCollision(&m_player, false);
    // If the state ends before the dunk, the root motion still has the stretched scale. The name
    // is empty if no clip was chosen, and then there is nothing to restore.
    if (!m_curAction.empty()) SetRootScale(Number::one);
}

}  // namespace hc
