/*
 * Runs a pass from the choice of clip to the flight of the ball. OnEnter takes the receiver from
 * the player, turns the passer if needed, and lets ContestLane send at most one defender into his
 * interception state. Update waits for the clip's key frame and calls _OnPass, which gives the
 * ball its receiver, interceptor and interception point. The flag eventHandled keeps the release
 * to one per pass, whether Update or _OnActionDone gets there first. OnExit clears the receiver,
 * so m_passTarget must be set again before the next pass.
 */
#include "matchcore/actions/Pass.h"

#include "base/Debug.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/actions/Interception.h"
#include "matchcore/actions/PassHelper.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/KeyFrameNames.h"

namespace hc {

using IM::Number;
using IM::Vector3;
using enum core::AnimType;

PlayerState_Pass::PlayerState_Pass(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState_Skill(owner, match, State::ePass) {
    m_animType = B_TYPE_0;
    m_mapAnimType = {{B_TYPE_0, Name("passBallLRChest")}, {B_TYPE_1, Name("passL")},
                     {B_TYPE_2, Name("passR")},           {B_TYPE_3, Name("passOne")},
                     {B_TYPE_4, Name("passjiao")},        {B_TYPE_5, Name("passBallLRHead")},
                     {B_TYPE_6, Name("passBounce")},      {B_TYPE_7, Name("passBounceR")},
                     {B_TYPE_8, Name("passBounceRL")},    {B_TYPE_9, Name("passback")}};
}

std::vector<Name> PlayerState_Pass::GetMixingAnimationList() const {
    return ClipsOf(
        {B_TYPE_0, B_TYPE_1, B_TYPE_2, B_TYPE_3, B_TYPE_4, B_TYPE_5, B_TYPE_6, B_TYPE_7, B_TYPE_8, B_TYPE_9});
}

void PlayerState_Pass::OnEnter(PlayerState* lastState) {
    // These are set before EnterSkill can return early, so that no interceptor or interception
    // point remains from the previous pass.
    passTarget = m_player.m_passTarget;
    m_interceptor = nullptr;
    m_interceptedPos = Vector3::zero;
    eventHandled = false;
    if (!EnterSkill(lastState)) return;
    if (!passTarget) {
        m_stateMachine.SetState(State::eStand);
        Debug::LogError("No pass target but in playerstate_pass");
        return;
    }
    const SkillAttr& skill = *m_curExecSkill->skill;
    Debug::LogFormat("Pass skill: {0} ({1} {2}) pos:{3} action:{4} passTarget:{5} {6} dist:{7}", m_player, skill.id,
                     skill.nameKey(), m_player.position(), m_curAction, *passTarget, passTarget->position(),
                     m_player.GetDistToOther(passTarget));
    if (m_curAction == clipOf(B_TYPE_4) &&
        InputDispatcher::GetMoveDirection(m_player.forward(), m_player.GetDirToOther(passTarget)) !=
            EDirection::eBack) {
        Debug::LogError("脚传球不是向后传");
    }
    const Number pass = AttrOf(m_player, AttrSymbol::pass);
    // The fraction grows with the attribute but stays below 1: a pass value of 200 adds 200 / 1000
    // = 0.2, and 800 adds 0.5.
    passFactor = Number::Parts(0, 100) + pass / (Number::FromInt(800) + pass);
    // The turn must come before the run branch below stores forward(). Otherwise Update would keep
    // restoring the old direction.
    const Number faces = m_player.GetSkillSpecValue(SkillSpecParam::ePass_face_to_target, m_curExecSkill);
    if (faces.truncate() == 1 || m_curExecSkill->curInput.moveDir == EDirection::eForward) {
        m_player.FaceTo(passTarget->position());
    }
    // ContestLane dereferences m_defenseTarget, so it needs this check. If it is skipped,
    // m_interceptor stays null.
    if (m_player.m_defenseTarget && !IsFarThrow(skill.id)) ContestLane();

    // On the run, the direction is frozen here and Update writes it back each frame. isLockRotate
    // also tells Update that the stored values are valid.
    if (m_stateMachine.IsMatchRunPassCondition(m_curExecSkill)) {
        m_player.animMgr->CrossFade(Mixing(m_curAction), false);
        m_player.isLockRotate = true;
        _playerForward = m_player.forward();
        _playerMoveDir = m_player.m_dir();
    } else {
        m_player.animMgr->CrossFade(m_curAction, false);
    }
    eventPassTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnPass);
}

// ---------------------------------------------------------------------------------------------------- the interceptors

// Whether the candidate stands between passer and receiver, and near enough to the line between them.
bool PlayerState_Pass::IsInLane(const Player& candidate, const SkillInstance& interception) const {
    const Vector3& toReceiver = m_player.GetDirToOther(passTarget);
    const Vector3& toCandidate = m_player.GetDirToOther(&candidate);
    // A negative product means that the candidate is behind the passer. The next check does the
    // same from the receiver's end and drops candidates who stand beyond him.
    if (Vector3::Dot(toCandidate, toReceiver) < Number::zero) return false;
    if (Vector3::Dot(passTarget->GetDirToOther(&candidate), -toReceiver) < Number::zero) return false;
    // Distance times sine gives the perpendicular distance to the line: a candidate 5 away at 30
    // degrees to it is 2.5 off.
    const Number off = m_player.GetDistToOther(&candidate) * IM::Math::Sin(Vector3::AngleRad(toReceiver, toCandidate));
    Debug::LogFormat("Player id: {0} distance to plane: {1}", m_player.m_id(), off);
    return off <= candidate.GetSkillSpecValue(SkillSpecParam::eInterception_dist, &interception);
}

// Lets the defenders in the lane contest the pass, the nearest first. A random number decides for each. The first one
// who succeeds and can reach the ball will intercept the pass.
void PlayerState_Pass::ContestLane() {
    for (Player* candidate : m_player.m_defenseTarget->m_team->GetSortedPlayersByDistance(&m_player, true)) {
        const auto* skills = candidate->m_skillSystem->GetSkillList(Command::Interception, EDirection::eNone);
        if (!skills || skills->empty()) continue;
        SkillInstance* skill = skills->front();
        if (!IsInLane(*candidate, *skill)) continue;
        const Number rate =
            m_match.tables->hedge.pass.Calc(AttrOf(*candidate, AttrSymbol::steal, SkillAddition::interception),
                                            AttrOf(m_player, AttrSymbol::pass, SkillAddition::pass));
        const Number drawn = m_match.m_random->value();
        Debug::LogFormat("Interception rate: {0} random value:{1} defenser:{2}", rate, drawn, *candidate);
        // With a rate of 0.3, a draw of 0.29 succeeds and 0.3 already fails.
        if (drawn >= rate) continue;
        auto* interception = candidate->m_StateMachine->GetState<PlayerState_Interception>(State::eInterception);
        interception->m_passer = &m_player;
        interception->m_catcher = passTarget;
        // Drawn before the reach is checked, so a defender who then can't reach the ball has still
        // used two random numbers.
        const Number drawnForBall = m_match.m_random->value();
        interception->m_bGetBall =
            drawnForBall < candidate->GetSkillSpecValue(SkillSpecParam::eInterception_get_ball_rate, skill);
        // A defender who can't reach the ball isn't stored as interceptor, and the next nearest
        // gets his chance.
        if (!interception->CanIntercept(*skill, m_player, *passTarget, m_interceptedPos)) continue;
        // The skill is pending only while the defender changes state. It is cleared right after,
        // so that it can't start a second time.
        candidate->m_toSkillInstance = skill;
        m_interceptor = candidate;
        candidate->m_StateMachine->SetState(interception);
        candidate->m_toSkillInstance = nullptr;
        return;
    }
}

// --------------------------------------------------------------------------------------------------------- the release

void PlayerState_Pass::Update(Number fDeltaTime) {
    PlayerState_Skill::Update(fDeltaTime);
    // Runs after the base update, so that the stored direction overrides any turn made there.
    if (m_player.isLockRotate) {
        m_player.set_forward(_playerForward);
        m_player.set_m_dir(_playerMoveDir);
    }
    // Looks one frame ahead: at clip time 0.48 with a step of 0.03, a key frame at 0.5 releases
    // the ball now, not in the next update.
    if (!eventHandled && clipTime() + fDeltaTime >= eventPassTime) _OnPass();
}

void PlayerState_Pass::_OnPass() {
    eventHandled = true;
    // OnExit sets passTarget to null, so this also stops a release after the state has ended.
    if (!passTarget || !m_player.m_bWithBall()) return;
    // The interceptor may have run into a screen since the pass began. A ball that flies to him would then never be
    // caught.
    if (m_interceptor && !m_interceptor->m_StateMachine->IsIn(State::eInterception)) m_interceptor = nullptr;
    // The pointer is fetched first, because the player no longer holds the ball after DropBall.
    UBasketball* ball = m_player.m_ball();
    m_player.DropBall();
    ball->OnPass(&m_player, passTarget, m_interceptedPos, m_interceptor, m_curExecSkill, BallState::eUseBall_Pass);
    m_player.eventHandler->NotifyAllListeners(AnimEvent::ePass);
}

void PlayerState_Pass::_OnActionDone() {
    // If the player turns while running, the pass clip on top of the run slows down. The state can then end before the
    // clip releases the ball, so the ball is released here.
    if (!eventHandled) _OnPass();
    if (!m_stateMachine.IsRunning()) m_player.m_moveType = core::MoveType::eMT_Stand;
    PlayerState_Skill::_OnActionDone();
}

void PlayerState_Pass::OnExit() {
    PlayerState_Skill::OnExit();
    // The lock belongs to the player and outlives this state, so it has to be released here.
    m_player.isLockRotate = false;
    m_player.m_passTarget = nullptr;
    passTarget = nullptr;
    if (m_player.m_bWithBall()) {
        Debug::LogErrorFormat("球没有传出去，出手帧被溶掉了。出手时间: {0} 状态切出时间[name:{2}]: {1}", eventPassTime,
                              clipTime(), m_curAction);
    }
}

}  // namespace hc
