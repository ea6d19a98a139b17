/*
 * Takes a jump shot from take-off to release. OnEnter either goes on with the clip of a wind-up or
 * starts a new one, and fixes the area from which the shot counts. Update lets the ball go once,
 * at the clip's key frame. At that moment _OnShoot stops the timing bar, computes the chance to
 * score, chooses a flight for the ball and tells listeners how well the shot was contested. OnExit
 * ends the timing bar and puts the player back on the floor, facing the basket.
 */
#include "matchcore/actions/Shoot.h"

#include "base/Debug.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/actions/ShootStrength.h"
#include "matchcore/actions/ShotRate.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/engine/AOD.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/MatchTracer.h"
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

constexpr uint32_t WITHOUT_BAR = 7003;  // the skill that has no timing bar

}  // namespace

void PlayerState_Shoot::OnEnter(PlayerState* lastState) {
    const bool isWoundUp = lastState && lastState->m_eState == State::ePrepareToShoot;
    if (isWoundUp && m_player.m_toSkillInstance) {
        // The wind-up has already counted the skill and deducted its stamina. EnterSkill() would do so again.
        PlayerState::OnEnter(lastState);
        m_curExecSkill = m_player.m_toSkillInstance;
        m_curAction = _ParseActionToPlay(*m_curExecSkill);
    } else if (!EnterSkill(lastState)) {
        return;
    }
    m_bMoveForward = false;
    // Fixed at take-off. The rate and the counts use this area even if he drifts into another one
    // before the release.
    m_skillArea = m_player.area;
    eventShootOutTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnShoot);
    eventHandled = false;
    const AnimAttr* clip = m_player.m_animAttributes.GetAnimAttrById(m_eState, m_curAction);
    m_lastPrepareShootTime = isWoundUp ? lastState->m_time : Number::zero;
    if (isWoundUp) {
        // Times are measured from the start of the clip, which is still playing. If the wind-up
        // took 0.3 s and the key frame is at 0.5 s, the ball leaves after another 0.2 s.
        m_time = m_lastPrepareShootTime;
    } else {
        StartClip(clip);
    }
    if (UBasketball* ball = m_ball()) {
        const std::vector<uint32_t>& areas = m_curExecSkill->skill->area;
        // An area given by the skill outweighs the one where he stands, but only for the ball. The
        // counts below and the rate keep using m_skillArea.
        ball->m_shootArea = areas.empty() ? m_skillArea : static_cast<core::Area>(areas.front());
    }
    m_player.mStatistics->ReadyToCountShoot();

    const KeyFrame* windUp = clip ? clip->GetKeyFrame(kOnPrepareToShoot) : nullptr;
    // Without a key frame for the wind-up, 0 is passed as its frame.
    m_player.m_blockable->Init(clip, m_player.animMgr->GetFrameRate(m_curAction), windUp ? windUp->frame : 0);
    // Attempts are counted here, so a shot counts even if he loses the ball before the release.
    // Open shots are counted in _OnShoot.
    core::MatchRoleData& record = m_player.mStatistics->data;
    if (m_skillArea == core::Area::eNear) ++record.near_shoot;
    if (m_skillArea == core::Area::eMiddle) ++record.mid_shoot;
    if (m_skillArea == core::Area::eFar) ++record.far_shoot;
}

void PlayerState_Shoot::StartClip(const AnimAttr* clip) {
    Vector3 direction = m_player.dirToBasket;
    if (const auto* turn = clip ? clip->Get<KeyFrame_RotateToAngle>() : nullptr) {
        // The angle starts from the world's forward axis or from the direction to the basket. An
        // angle of 90 turns him towards +x in the first case, and a quarter turn away from the
        // basket in the second. The root motion then follows his new facing.
        const Vector3 from = turn->bWorld ? Vector3::forward : direction;
        m_player.set_forward(Quaternion::AngleAxis(turn->angle, Vector3::up) * from);
        direction = m_player.forward();
    }
    if (m_curAction.empty()) return;
    IM::RootMotion& motion = *m_player.animMgr->CrossFade(m_curAction, true).rootMotion;
    motion.Reset();
    motion.dirMove = direction;
}

// Needs m_curAction, so OnEnter must have run. With 15 frames to go at 30 frames per second, the
// bar lasts 0.5 s.
void PlayerState_Shoot::BeginShoot(uint32_t frameToShoot) {
    if (m_curExecSkill && m_curExecSkill->skill->id == WITHOUT_BAR) return;
    m_player.shootStrength->total_seconds = Number::FromInt(frameToShoot) / m_player.animMgr->GetFrameRate(m_curAction);
    m_player.shootStrength->Begin();
}

void PlayerState_Shoot::Update(Number fDeltaTime) {
    PlayerState_Skill::Update(fDeltaTime);
    // The time of the wind-up is taken off here, so this clock starts at 0 with the shot: 0.5 s
    // into the clip after a wind-up of 0.3 s gives 0.2 s.
    m_player.m_blockable->Update(m_time - m_lastPrepareShootTime);
    if (eventHandled || m_time < eventShootOutTime) return;
    // Set before the call, so that the ball is released only once in each shot.
    eventHandled = true;
    _OnShoot();
}

// --------------------------------------------------------------------------------------------------------- the release

void PlayerState_Shoot::_OnShoot() {
    bool isOpen = false;
    // If he has lost the ball, nothing is released, but the event at the end still goes out, with
    // isOpen false.
    if (m_player.m_bWithBall()) {
        ShootHitFallDownHelper::ShootHitCheck(m_player);
        isOpen = _CheckOpenShoot();
        if (isOpen) {
            core::MatchRoleData& record = m_player.mStatistics->data;
            if (m_skillArea == core::Area::eNear) ++record.near_open_shoot;
            if (m_skillArea == core::Area::eMiddle) ++record.mid_open_shoot;
            if (m_skillArea == core::Area::eFar) ++record.far_open_shoot;
        }
        // Comes before CalcRate, which reads rate_adjustment from the same object.
        m_player.shootStrength->Stop();
        // Looked up before the release, so that the notice afterwards goes to the player who
        // defended at this moment.
        Player* disturber = m_player.GetDefender();
        PrecNumber rate = CalcRate(isOpen);
        rate = m_match.AdjustShootRate(&m_player, static_cast<Number>(rate));
        // Comes after AdjustShootRate, so that no adjustment can raise the rate again once time is
        // up.
        if (m_match.m_gameTime->m_bTimeUp) rate = PrecNumber::zero;
        Debug::LogFormat("投篮:{0}", rate);

        // A blocked shot has a flight already, since the blocker chose one.
        UBasketball* ball = m_player.m_ball();
        const ShootSolution* flight = ball->m_bBlockSuccess ? ball->m_shootSolution().get() : nullptr;
        if (!flight) {
            flight = m_match.GetShootSolution(m_basket, m_skillArea, &m_player, rate, ShootSolutionType::Shoot);
        }
        m_match.tracer->Log(TraceType::ShootRate2, m_player.index, flight ? flight->m_id : 0, rate);
        if (ball->m_owner() != &m_player) {
            Debug::LogFormat("投篮:_OnShoot: The ball owner is not me. {0}", m_player);
        }
        ShotRate::Release(m_player, m_skillArea, false, flight, m_curExecSkill);
        Debugger::Instance().AppendMessage(" Final shoot rate: {0}", rate);
        // Without a flight, the shot counts as missed.
        NotifyDisturbed(disturber, isOpen, flight && flight->m_bSuccess);
    }
    m_player.eventHandler->NotifyAllListeners(AnimEvent::eShoot, isOpen);
}

// The steps can't be swapped freely. Timing and contest come first, then the cut for distance, the
// skill's bonus, the player's special attribute and, last, the factor for an open shot.
PrecNumber PlayerState_Shoot::CalcRate(bool isOpen) const {
    const Number timing = m_player.shootStrength->rate_adjustment;
    Debug::LogFormat("投篮:Shoot rate adjustment: {0}", timing);
    if (!ShotRate::SkillBonus(m_curExecSkill, 1)) Debug::Log("投篮:No side effect data.");
    const ShotRate shot(m_player, m_curExecSkill, ShootSolutionType::Shoot, m_skillArea, "投篮", "投篮:");

    const Number distance = MatchUtils::HorizonalDistance(m_player.position(), m_basket->m_vShootTarget());
    Debugger::Instance().AppendMessage("Distance to basket: {0}", distance);
    const Number range = AttrOf(m_player, AttrSymbol::shoot_far_dist) * Number::Parts(0, 5) + Number::Parts(8, 500);
    const bool isTooFar = m_skillArea == core::Area::eFar && distance > range;
    // The cut for distance doesn't touch shot.side, which is added in full afterwards.
    const PrecNumber disturbed = shot.Disturbed(timing) * (isTooFar ? Number::Parts(0, 100) : Number::one);
    // A negative bonus can't push the rate below zero: 0.5 with a bonus of -0.6 gives 0, not -0.1.
    PrecNumber rate = IM::Math::Max(disturbed + shot.side, PrecNumber::zero);
    rate = ApplySpec(m_player.GetSkillSpecialAttribute(SkillSpecParam::eShoot_rate), rate);
    m_match.tracer->Log(TraceType::ShootRate1, m_player.index, m_skillArea, shot.base, disturbed, rate);
    if (!isOpen) return rate;

    // Stays in force if the role has no entry, if its list is too short for this area or if the
    // value there is zero.
    Number openFactor = Number::Parts(1, 300);
    const auto* role = m_match.tables->roles.GetConfigData(m_player.m_id());
    const auto area = static_cast<size_t>(m_skillArea);
    if (role && area < role->open_shoot_rate.size() && role->open_shoot_rate[area] != Number::zero) {
        openFactor = role->open_shoot_rate[area];
    }
    // A rate of 0.8 with a factor of 1.5 would be 1.2, so it is capped at 1.
    const PrecNumber open = IM::Math::Min(rate * openFactor, PrecNumber::one);
    Debug::LogFormat("投篮:{0} Open shoot rate factor: {1} rate: {2} -> {3}", m_player, openFactor, rate, open);
    return open;
}

// Notifies listeners of how well the shot was contested, whether it goes in or not. If a centre or power forward misses
// from far out, listeners are only notified that this was a bad choice.
void PlayerState_Shoot::NotifyDisturbed(Player* disturber, bool isOpen, bool isSuccess) {
    const auto tell = [this](Player* player, Command command, SkillFailReason reason) {
        m_match.Notify(&IGameMatchListener::OnSkillFailed, player, command, reason);
    };
    using enum core::PositionType;
    const core::PositionType position = m_player.m_position;
    // Checked first, so the bad choice hides the contest, and the defender isn't told anything
    // either.
    if (!isSuccess && m_skillArea == core::Area::eFar && (position == PT_C || position == PT_PF)) {
        tell(&m_player, Command::Shoot, position == PT_C ? SkillFailReason::BadCShoot : SkillFailReason::BadPFShoot);
    } else if (disturber && !isOpen) {
        // Shooter and defender get matching reasons: the best zone gives the strong pair, any
        // other zone the weaker one. For an open shot, or without a defender, neither is told.
        const bool isBest = m_player.m_AOD->GetStateByPlayer(disturber) == AOD::Zone::eBest;
        tell(&m_player, Command::Shoot, isBest ? SkillFailReason::HeavyDisturb : SkillFailReason::MidDisturb);
        tell(disturber, Command::None, isBest ? SkillFailReason::BestDefend : SkillFailReason::ValideDefend);
    }
}

void PlayerState_Shoot::OnExit() {
    PlayerState_Skill::OnExit();
    m_time = Number::zero;
    m_player.m_bForceShoot = false;
    m_player.shootStrength->End();
    const Vector3& pos = m_player.position();
    // He may leave the state while still in the air, so his height is set to the floor here.
    m_player.set_position({pos.x, Number::zero, pos.z});
    // The remainder keeps the direction index between 0 and 23, so that 24, a full turn, becomes
    // 0.
    m_player.set_m_dir(MatchUtils::AngleToDir(Vector3::FromToAngle(Vector3::forward, m_player.dirToBasket)) % 24);
}

}  // namespace hc
