/*
 * Gives a player's states their common course: OnEnter() resets the movement, Update() advances
 * `m_time`, moves and turns the player, LateUpdate() notices the end of the clip and calls
 * _OnActionDone(), and OnExit() clears what mustn't reach the next state. A state object is
 * entered again and again, so its combo windows last beyond a single entry. PlayerState_Skill adds
 * the skill being carried out: EnterSkill() takes it from the player's `m_toSkillInstance`,
 * chooses the clip and charges stamina. Its Update() then looks in the same place for a skill to
 * go on with, which may replace the state.
 */
#include "matchcore/players/PlayerState.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Find.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/PassHelper.h"
#include "matchcore/config/ActionTuningConfigs.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/players/Stamina.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Quaternion;
using IM::Vector3;

namespace {

// Returns the state that carries out a command, or eStand if the command isn't in the list. The caller handles commands
// that need a further decision, such as a pass.
PlayerStateType StateOf(Command command) {
    using enum PlayerStateType;
    // A new command needs an entry here or a case of its own in _UpdatePassiveStateTransaction();
    // otherwise it makes the player stand.
    static constexpr std::pair<Command, PlayerStateType> kStates[] = {
        {Command::Layup, eLayup},
        {Command::Dunk, eDunk},
        {Command::Block, eBlock},
        {Command::CrossOver, eCrossOver},
        {Command::Steal, eSteal},
        {Command::CutIn, eCutIn},
        {Command::BodyThrowCatch, eBodyThrowCatch},
        {Command::BackToBack, eBackToBack},
        {Command::Boxout, eBoxout},
        {Command::PickAndRoll, ePickAndRoll},
        {Command::Defense, eDefense},
        {Command::FollowingDunk, eFollowingDunk},
        {Command::Interception, eInterception},
        {Command::BoxoutTurnRound, eBoxoutTrunRound},
        {Command::ReboundingBall, eReboundingBall},
    };
    const auto* found = FindBy(kStates, &std::pair<Command, PlayerStateType>::first, command);
    return found ? found->second : eStand;
}

}  // namespace

// A part of a clip in which the next action of a combo may begin, and whether the clip is in that part now.
struct PlayerState::ComboWindow {
    Name clip;
    // Belongs to the player's clip attributes, so the window mustn't outlive them.
    const KeyFrame_Combo* frame;
    bool isOpen = false;
};

// Reads the basket from the scene, so the scene must exist before its players' states are built.
// The scene keeps ownership of the basket.
PlayerState::PlayerState(PlayerStateMachine& owner, GameMatch& match, PlayerStateType state)
    : m_eState(state)
    , m_player(owner.m_owner)
    , m_stateMachine(owner)
    , m_match(match)
    , m_basket(match.mCurScene->mBasket.get()) {}

// Defined here because destroying the combo windows needs the full definition of ComboWindow,
// which only this source file has.
PlayerState::~PlayerState() = default;

// Derived states must call this before they set values of their own, or the reset would wipe them
// out. `m_comboWindows` is left alone, since it is filled only once.
void PlayerState::OnEnter(PlayerState* lastState) {
    m_rotateTo = RotateTo::eNone;
    m_rotateType = RotateType::eDirect;
    m_speed = m_accelerate = Vector3::zero;
    m_bMoveForward = true;
    m_blendMode = true;
    m_turningSpeed = Number::zero;
    curStaminaCost = 0;
    m_time = Number::zero;
}

void PlayerState::Update(Number fDeltaTime) {
    FindComboWindows();
    m_time += fDeltaTime;
    UpdateComboWindows();
    // The speed changes before it is used, so acceleration acts in the same update: from rest, an
    // acceleration of 10 over 0.05 seconds moves the player at 0.5 right away.
    if (m_accelerate != Vector3::zero) m_speed += m_accelerate * fDeltaTime;
    if (m_speed != Vector3::zero) {
        // With `m_bMoveForward`, `m_speed` is relative to the player and must be turned by his
        // rotation; without it, `m_speed` is already in world space. He is told to face where he
        // faces now, so this call moves him without steering him.
        if (m_bMoveForward) {
            const Number speed = m_speed.magnitude();
            m_player.MoveTowards(m_player.forward(), m_turningSpeed, fDeltaTime,
                                 m_player.rotation() * m_speed.normalized() * speed);
        } else {
            m_player.Move(fDeltaTime, m_speed);
        }
    }
    // Comes after the move, so that the direction to the target is taken from the new position.
    if (m_rotateTo != RotateTo::eNone) UpdateRotation(fDeltaTime);
}

// `m_rotateTo` stays set while a turn is going on and becomes eNone when it is finished. The
// direct type finishes in a single update; the smooth type goes on until the angle left is below
// `kThere` degrees.
void PlayerState::UpdateRotation(Number fDeltaTime) {
    constexpr Number kThere = Number::Parts(0, 100);
    Vector3 target;
    switch (m_rotateTo) {
        case RotateTo::eBasket:
            target = m_basket->m_vShootTarget();
            break;
        case RotateTo::eDefenseTarget:
            // `m_rotateTo` isn't cleared here, so the turn starts as soon as there is a target.
            // The same holds for a missing ball.
            if (!m_player.m_defenseTarget) return;
            target = m_player.m_defenseTarget->position();
            break;
        case RotateTo::eBall:
            if (!m_ball()) return;
            target = m_ball()->position();
            break;
        case RotateTo::eNone:
            return;
    }
    Vector3 direction = MatchUtils::HorizonalNormalized(target, m_player.position());
    // `m_relAngle` makes the player face that many degrees to the side of the target, for example
    // 90 to stand side-on to the basket.
    if (m_relAngle != Number::zero) direction = Quaternion::AngleAxis(m_relAngle, Vector3::up) * direction;
    if (Vector3::Angle(m_player.forward(), direction) < kThere) {
        m_rotateTo = RotateTo::eNone;
        return;
    }
    if (m_rotateType == RotateType::eSmooth) {
        // Covers a share of the angle that is left: a turning speed of 4 and 0.05 seconds give a
        // fifth of it. Unlike in Player::MoveTowards(), the share isn't halved.
        direction = Vector3::Slerp(m_player.forward(), direction, m_turningSpeed * fDeltaTime);
    } else {
        m_rotateTo = RotateTo::eNone;
    }
    // The direction is zero if the player stands exactly on the target.
    if (direction != Vector3::zero) m_player.set_forward(direction);
}

// -------------------------------------------------------------------------------------------------------------- combos

// Collects the combo windows in the state's first update, so they are still missing in the first OnEnter(). Don't
// change this: other game clients do the same, and all must compute the same match.
void PlayerState::FindComboWindows() {
    // OnExit() doesn't reset the flag, so the windows are collected once in the life of the state
    // object, not once per entry.
    if (std::exchange(m_initialized, true)) return;
    for (const AnimAttr* clip : m_player.m_animAttributes.GetAnimAttr(m_eState)) {
        if (const auto* frame = clip->Get<KeyFrame_Combo>()) m_comboWindows.push_back({clip->strAnim, frame});
    }
}

// Uses the time of the clip that is playing. After a catch or a pick-up, that may still be the previous state's clip
// instead of this state's. Don't change this: other game clients do the same, and all must compute the same match.
void PlayerState::UpdateComboWindows() {
    const AnimationManager::PlayInfo* playing = m_player.animMgr->curPlayInfo();
    if (!playing || m_curAction.empty() || m_comboWindows.empty()) return;
    const Number rate = m_player.animMgr->GetFrameRate(m_curAction);
    const Number time = playing->realTime();
    for (ComboWindow& window : m_comboWindows) {
        if (window.clip != m_curAction) continue;
        // A window at frame 12 with a `blockFrame` of 6, at 30 frames per second, is open after
        // 0.4 seconds and up to 0.6. The order of the two tests matters: past the end both are
        // true, and the second must have the last word to shut the window.
        if (window.frame->TimeAt(rate) < time) window.isOpen = true;
        if (Number::FromInt(window.frame->frame + window.frame->blockFrame) / rate < time) window.isOpen = false;
    }
}

// An open window of another clip doesn't count, because one state can have several clips with
// combos.
bool PlayerState::IsInCombo(int32_t comboId) const {
    return std::any_of(m_comboWindows.begin(), m_comboWindows.end(), [&](const ComboWindow& window) {
        return window.isOpen && window.clip == m_curAction && window.frame->blockableId == comboId;
    });
}

// False until the first Update() has collected the windows, even if the clips have combos.
bool PlayerState::HasComboFrames() const {
    return !m_comboWindows.empty();
}

// --------------------------------------------------------------------------------------------------- the end of a clip

void PlayerState::LateUpdate(Number fDeltaTime) {
    // A state without a clip has no end to wait for, so something else must end it.
    if (m_curAction.empty()) return;
    const AnimationManager::PlayInfo& playing = m_player.animMgr->GetPlayInfo(m_curAction);
    // After logging the error, this goes on to end the state, so a clip without data doesn't hold
    // the player in it.
    if (!playing.animData) {
        Debug::LogErrorFormat("No play info for clip:{0}, but still in blend mode.", _GetBlendAction());
    } else if (m_blendMode && playing.animData->wrapMode == AnimationWrapMode::Once) {
        // A clip that plays once ends its state early, by the length of the blend into the next
        // clip. Other clips, and states without blend mode, end when the clip stops playing.
        const Number done = _GetActionDoneTime(m_curAction, _GetBlendAction());
        // `m_time` grows in steps, and rounding may leave it a hair short of `done`, which would
        // cost a whole extra update. So a third of an update is allowed: with updates of 0.03
        // seconds and a `done` of 0.6, any time above 0.59 will do.
        const bool isNear = IM::Math::Abs(m_time - done) < m_match.deltaTime / Number::FromInt(3);
        if (m_time <= done && !isNear) return;
    } else if (playing.isPlaying) {
        return;
    }
    // The listeners are told first, because _OnActionDone() may already change to another state.
    m_stateMachine.Notify(&IPlayerStateListener::OnActionDone);
    _OnActionDone();
}

// Predicts the clip that will follow, so that the length of the blend into it can be looked up.
// `m_bMovedWithBall` is tested first and overrides running and standing. With the ball, any hand
// other than the left one counts as the right.
Name PlayerState::_GetBlendAction() const {
    using enum core::AnimType;
    const auto clipOfState = [this](PlayerStateType state, core::AnimType type) {
        return m_stateMachine.GetState(state)->clipOf(type);
    };
    if (m_player.m_bMovedWithBall) return clipOfState(PlayerStateType::eHold, B_TYPE_0);
    const core::AnimType withBall = m_player.m_eHandWithBall == PlayerHandWithBall::eLeft ? B_TYPE_1 : B_TYPE_2;
    if (m_player.m_moveType == core::MoveType::eMT_Run) {
        return clipOfState(PlayerStateType::eRun, m_player.m_bWithBall() ? withBall : N_TYPE_1);
    }
    if (m_player.m_bWithBall()) return clipOfState(PlayerStateType::eStand, withBall);
    const bool isDefending = m_player.m_team->m_role == MatchRole::eDefense;
    return clipOfState(PlayerStateType::eStand, isDefending ? N_TYPE_2 : N_TYPE_1);
}

Number PlayerState::_GetActionDoneTime(Name fromAction, Name toAction) const {
    const AnimationManager::PlayInfo& playing = m_player.animMgr->GetPlayInfo(fromAction);
    // A clip that is played backwards counts as ending at its current time.
    const Number end = playing.speed < Number::zero ? playing.time : m_player.animMgr->GetDuration(fromAction);
    // A clip of 1.2 seconds with a blend of 0.2 and no delay is done at 1.0; a delay of 0.3 moves
    // that to 1.3.
    return end - m_match.tables->blends.GetLength(fromAction, toAction) + m_actionDelayTime;
}

void PlayerState::OnExit() {
    const AnimationManager::PlayInfo* playing = m_player.animMgr->curPlayInfo();
    m_match.tracer->Log(TraceType::PlayerStateExit, m_player.index, m_eState, playing ? playing->clipName : Name(),
                        playing ? playing->time : Number::zero, m_time, m_player.position(), m_player.rotation());
    // The largest and smallest costs cover all uses of this state so far. They must be updated
    // here, since the next OnEnter() sets `curStaminaCost` back to 0.
    maxStaminaCost = std::max(maxStaminaCost, curStaminaCost);
    minStaminaCost = std::min(minStaminaCost, curStaminaCost);
    m_rotateTo = RotateTo::eNone;
    m_speed = m_accelerate = Vector3::zero;
    m_turningSpeed = Number::zero;
    // Closed but kept. A window left open would count at once when the state is entered again with
    // the same clip.
    for (ComboWindow& window : m_comboWindows) window.isOpen = false;
    // This object belongs to the player and outlives the state, so what this state put there must
    // go before the next one begins.
    m_player.m_blockable->Clear();
}

// ------------------------------------------------------------------------------------------------------------- queries

UBasketball* PlayerState::m_ball() const {
    // The player's own ball comes before the one in the scene. The result can still be null, and
    // UpdateRotation() tests for that.
    return m_player.m_ball() ? m_player.m_ball() : m_match.mCurScene->mBall();
}

Number PlayerState::clipTime() const {
    return m_curAction.empty() ? Number::zero : m_player.animMgr->GetPlayInfo(m_curAction).realTime();
}

// An empty name means that this state has no clip of that type.
Name PlayerState::clipOf(core::AnimType type) const {
    const auto at = m_mapAnimType.find(type);
    return at == m_mapAnimType.end() ? Name() : at->second;
}

// The result has one entry for each type, in the same order, so a type without a clip leaves an
// empty name rather than a gap.
std::vector<Name> PlayerState::ClipsOf(std::initializer_list<core::AnimType> types) const {
    std::vector<Name> clips;
    for (const core::AnimType type : types) clips.push_back(clipOf(type));
    return clips;
}

// A shot is open if no rival stands in a circle around the player or in a fan towards the basket.
// The angle has no sign, so the fan spreads by OPEN_SHOOT_FAN_ANGLE to each side and is twice as
// wide in all. Without a defense target, no rivals are known and the shot counts as open.
bool PlayerState::_CheckOpenShoot() const {
    if (!m_player.m_defenseTarget) return true;
    return std::none_of(
        m_player.m_defenseTarget->m_team->begin(), m_player.m_defenseTarget->m_team->end(),
        [this](const Player* rival) {
            // Returning true from here means that this rival hinders the shot. Inside the circle,
            // his direction doesn't matter.
            const Number distance = m_player.GetDistToOther(rival);
            if (distance < CoreConst::OPEN_SHOOT_CYCLE_RADIUS) return true;
            const Vector3 toBasket = MatchUtils::HorizonalNormalized(m_basket->m_vShootTarget(), m_player.position());
            return distance < CoreConst::OPEN_SHOOT_FAN_RADIUS &&
                   Vector3::Angle(toBasket, m_player.GetDirToOther(rival)) <= CoreConst::OPEN_SHOOT_FAN_ANGLE;
        });
}

// ------------------------------------------------------------------------------------------------------ the next skill

void PlayerState::_UpdatePassiveStateTransaction(SkillInstance* newSkill) {
    if (!newSkill) return;
    const SkillAttr& skill = *newSkill->skill;
    const Command command = skill.command();
    if (!IsCommandValid(command)) return;
    Debug::LogFormat("{0} Execute skill {1} {2}", m_player.m_id(), skill.id, skill.nameKey());
    m_match.tracer->Log(TraceType::PlayerCastSkill, m_player.index, m_eState, skill.id,
                        Number::FromInt(static_cast<int32_t>(command)));
    // From here on the skill counts as cast, even if the switch below starts no state, as for a
    // rebound by a player who has the ball or a pass without a target.
    m_player.m_skillSystem->AddSkillInstance(newSkill);
    if (skill.subtype == SkillSubType::NORMAL) m_player.SetPlayerEvent(PlayerEventType::OnCastSkill);

    using enum PlayerStateType;
    switch (command) {
        case Command::Shoot:
            // Relies on the order of the enum: subtypes from NORMAL upwards shoot, and those
            // before it only prepare to.
            m_stateMachine.SetState(skill.subtype >= SkillSubType::NORMAL ? eShoot : ePrepareToShoot);
            break;
        case Command::Rebound:
            if (!m_player.m_bWithBall()) m_stateMachine.SetState(eRebound);
            break;
        case Command::Pass:
            // A target chosen earlier is kept; a new one is sought only if there is none.
            if (!m_player.m_passTarget) m_player.m_passTarget = PassHelper::ChoosePassTarget(m_player);
            if (!m_player.m_passTarget) break;
            // A pass on the run is started as a parallel state, beside the current one. Any other
            // pass replaces the current state.
            if (m_stateMachine.IsMatchRunPassCondition(newSkill)) {
                m_stateMachine.SetParallalState(ePass);
            } else {
                m_stateMachine.SetState(ePass);
            }
            break;
        case Command::RequireBall:
        case Command::RequireAlleyoop:
            m_stateMachine.SetParallalState(eRequireBall);
            break;
        case Command::Alleyoop:
            if (m_player.m_position == core::PositionType::PT_PG) m_stateMachine.SetState(eAlleyoopPass);
            break;
        default:
            m_stateMachine.SetState(StateOf(command));
            break;
    }
}

// -------------------------------------------------------------------------------------------------------- skill states

bool PlayerState_Skill::EnterSkill(PlayerState* lastState) {
    // Must come first: it sets `curStaminaCost` to 0, and the code below fills it in again for a
    // new skill.
    PlayerState::OnEnter(lastState);
    m_curExecSkill = m_player.m_toSkillInstance;
    const SkillAction* action = m_curExecSkill ? m_curExecSkill->curAction() : nullptr;
    if (!action) {
        Debug::Log("SkillState: no reference skill, check config.");
        // The state has already changed when false is returned, so the caller must stop entering
        // this one.
        m_stateMachine.SetState(PlayerStateType::eStand);
        return false;
    }
    m_curAction = _ParseActionToPlay(*m_curExecSkill);
    const uint32_t id = m_curExecSkill->skill->id;
    m_player.mStatistics->AddSkillUsage(id);
    // The usage above is counted on every entry, but stamina is charged only when a new skill
    // begins. If the state goes on with the skill of `lastState`, `curStaminaCost` stays 0.
    if (IsNewSkill(lastState)) {
        m_stateMachine.allSkillIDs.insert(id);
        const SkillLevel* level = m_curExecSkill->levelData();
        if (!level) {
            Debug::AssertFormat(false, "skill:{0} level:{1} not contain", m_curExecSkill->skill->name(),
                                m_curExecSkill->level);
        } else {
            curStaminaCost = static_cast<int32_t>(level->stama);
            m_player.m_stamina->ConsumeStamina(Number::FromInt(level->stama));
        }
    }
    m_match.tracer->Log(TraceType::PlayerStateSkillEnter, m_player.index, id, action->id, m_curExecSkill->matchedKeyIdx,
                        m_curAction, m_player.m_stamina->m_curStamina);
    return true;
}

// A clip that serves both hands takes precedence; the left and right clips are used only if it is
// empty. Without an action, the name is empty.
Name PlayerState_Skill::_ParseAction(const SkillInstance& skill) const {
    const SkillAction* action = skill.curAction();
    if (!action) return Name();
    const SkillClip& clip = action->ClipFor(skill.matchedKeyIdx);
    return clip.clip.empty() ? _OnIntepretAction(clip.left, clip.right) : clip.clip;
}

// Differs from _ParseAction() only in the area eSpecialPass, where the side of the court decides
// instead of the hand: an `x` above zero takes the left clip, and zero or less takes the right
// one.
Name PlayerState_Skill::_ParseActionToPlay(const SkillInstance& skill) const {
    const SkillAction* action = skill.curAction();
    if (!action || m_player.area != core::Area::eSpecialPass) return _ParseAction(skill);
    const SkillClip& clip = action->ClipFor(skill.matchedKeyIdx);
    if (!clip.clip.empty()) return clip.clip;
    return m_player.position().x > Number::zero ? clip.left : clip.right;
}

void PlayerState_Skill::Update(Number fDeltaTime) {
    PlayerState::Update(fDeltaTime);
    // Comes last because it may put the player in another state. OnExit() has then run and
    // `m_curExecSkill` is null, so a derived Update() mustn't rely on the skill after calling this
    // one.
    _UpdatePassiveStateTransaction(m_player.m_toSkillInstance);
}

void PlayerState_Skill::OnExit() {
    PlayerState::OnExit();
    // Holds a skill only between EnterSkill() and this point. Player::GetSkillSpecialAttribute()
    // reads it from outside, through the current state.
    m_curExecSkill = nullptr;
}

void PlayerState_Skill::_OnActionDone() {
    const bool isRunning = m_player.m_moveType == core::MoveType::eMT_Run;
    m_stateMachine.SetState(isRunning ? PlayerStateType::eRun : PlayerStateType::eStand, true);
}

// Any hand other than the right one, including none, gives the left clip. In _GetBlendAction() it
// is the other way round, and the right hand is the default.
Name PlayerState_Skill::_OnIntepretAction(Name lHandActionId, Name rHandActionId) const {
    return m_player.m_eHandWithBall == PlayerHandWithBall::eRight ? rHandActionId : lHandActionId;
}

Number PlayerState_Skill::_GetActionDoneTime() const {
    using enum core::AnimType;
    const bool isRunning = m_player.m_moveType == core::MoveType::eMT_Run && !m_player.m_bMovedWithBall;
    const PlayerState& next = *m_stateMachine.GetState(isRunning ? PlayerStateType::eRun : PlayerStateType::eStand);
    const bool isDefending = m_player.m_team->m_role == MatchRole::eDefense;
    const core::AnimType withoutBall = !isRunning && isDefending ? N_TYPE_2 : N_TYPE_1;
    // Takes off the delay that the base method has added. A clip of 1.2 seconds with a blend of
    // 0.2 and a delay of 0.3 gives 1.3 there and 1.0 here. With the ball, the blend is always
    // looked up for B_TYPE_1, whichever hand holds it.
    return PlayerState::_GetActionDoneTime(m_curAction, next.clipOf(m_player.m_bWithBall() ? B_TYPE_1 : withoutBall)) -
           m_actionDelayTime;
}

}  // namespace hc
