/*
 * Plays the passer's clip and, at its key frame, hands the play over to the receiver. OnEnter
 * fixes the target, the clip and the time of the throw; Update waits for that time and calls
 * _OnPass once. _OnPass decides whether the catch will succeed before the ball flies, stores the
 * result in the receiver's PlayerState_AlleyoopDunk, and moves him into that state.
 */
#include "matchcore/actions/AlleyoopPass.h"

#include "base/Debug.h"
#include "matchcore/actions/AlleyoopDunk.h"
#include "matchcore/actions/Contest.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;
using enum core::AnimType;

PlayerState_AlleyoopPass::PlayerState_AlleyoopPass(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState_Skill(owner, match, State::eAlleyoopPass)
    , DISTURB_ANGLE(match.tables->common.GetNumber("AlleyoopDefenseAngle")) {
    m_mapAnimType = {{N_TYPE_0, Name("passAlleyOopF")},
                     {N_TYPE_1, Name("passAlleyOopB")},
                     {N_TYPE_2, Name("passAlleyOopL")},
                     {N_TYPE_3, Name("passAlleyOopR")}};
}

std::vector<Name> PlayerState_AlleyoopPass::GetMixingAnimationList() const {
    return ClipsOf({N_TYPE_0, N_TYPE_1, N_TYPE_2, N_TYPE_3});
}

void PlayerState_AlleyoopPass::OnEnter(PlayerState* lastState) {
    // Copied, so that the choice of clip, the turn and the throw all use the same receiver, even
    // if m_alleyTarget changes in the meantime.
    passTarget = m_player.m_alleyTarget;
    eventPassHandled = false;
    if (!EnterSkill(lastState)) return;
    if (passTarget) {
        m_curAction = _MatchPassAction();
        m_player.FaceTo(passTarget->position());
    }
    eventPassTime = m_player.GetAnimKeyFrameTime(m_eState, m_curAction, kOnPassBall);
    m_player.animMgr->CrossFade(Mixing(m_curAction), true);
}

// The skill names its clips in the order front, back, left, right.
Name PlayerState_AlleyoopPass::_MatchPassAction() const {
    const std::vector<Name>& clips = m_curExecSkill->skill->actions.front()->clipNames;
    const Vector3& toReceiver = m_player.GetDirToOther(passTarget);
    const Number angle = Vector3::Angle(m_player.dirToBasket, toReceiver);
    // The first clip also serves a receiver at 135 degrees or more, and a skill with fewer than
    // four clips, for which the indexes below could be out of range. At 90 degrees the sign
    // decides: a negative y gives clips[2], otherwise clips[3].
    if (angle <= Number::FromInt(45) || angle >= Number::FromInt(135) || clips.size() < 4) return clips.front();
    return Vector3::Cross(m_player.dirToBasket, toReceiver).y < Number::zero ? clips[2] : clips[3];
}

void PlayerState_AlleyoopPass::Update(Number fDeltaTime) {
    PlayerState_Skill::Update(fDeltaTime);
    if (eventPassHandled || m_time < eventPassTime) return;
    eventPassHandled = true;
    _OnPass();
}

void PlayerState_AlleyoopPass::_OnPass() {
    // The passer may have lost the ball between the start of the clip and the key frame. Then
    // nothing is thrown, and the receiver isn't disturbed.
    if (!passTarget || !m_player.m_bWithBall()) return;
    // Fetched before DropBall(), because afterwards the passer no longer holds the ball.
    UBasketball* ball = m_player.m_ball();
    auto* dunk = passTarget->m_StateMachine->GetState<PlayerState_AlleyoopDunk>(State::aAlleyoopDunk);
    const SkillSystem::SkillList& dunks = passTarget->m_skillSystem->GetSkillList(Command::AlleyoopDunk);
    if (!dunk || dunks.empty()) {
        // The receiver can't dunk a lob, so the passer throws a plain pass instead.
        Debug::LogError(dunk ? "空接球员，没有空接扣篮技能" : "空传对象不存在空接扣篮状态机,存在逻辑错误");
        m_player.DropBall();
        ball->OnPass(&m_player, passTarget, Vector3::zero, nullptr, m_curExecSkill, BallState::eUseBall_Pass);
        m_player.eventHandler->NotifyAllListeners(AnimEvent::ePass);
        return;
    }
    m_player.DropBall();
    // Must precede OnPass(): the receiver's PlanCatch runs when the lob is thrown, and chooses
    // between dunking and merely catching by this flag. SetState() comes last, so that his OnEnter
    // finds the plan ready.
    dunk->CatchBallSucess = _CalcSuccessRate();
    ball->OnPass(&m_player, passTarget, Vector3::zero, nullptr, m_curExecSkill, BallState::eUseBall_Alleyoop);
    passTarget->m_toSkillInstance = dunks.front();
    passTarget->m_StateMachine->SetState(dunk);
}

// Returns the rival nearest to the receiver among those between him and the basket, or nullptr. Ignores a rival who has
// come closer since the last update: GetDistToOther() still returns his distance at that update.
const Player* PlayerState_AlleyoopPass::FindSpoiler() const {
    const Player* spoiler = nullptr;
    Number least = Number::FromInt(Number::MAX_INTEGER);
    for (const Player* rival : *m_player.rivalTeam()) {
        const Number distance = passTarget->GetDistToOther(rival);
        const Number angle = Vector3::Angle(passTarget->dirToBasket, passTarget->GetDirToOther(rival));
        // The first rival within the angle is accepted, since `least` starts at the largest
        // integer. With rivals at 3 m and then 2 m, the second replaces the first; at equal
        // distances the earlier one stays. A rival recorded at 2 m who now stands at 1.5 m is
        // skipped.
        if (angle >= DISTURB_ANGLE || distance >= least ||
            distance > MatchUtils::HorizonalDistance(passTarget->position(), rival->position())) {
            continue;
        }
        spoiler = rival;
        least = distance;
    }
    return spoiler;
}

// Without a spoiler the catch succeeds and no random number is drawn. An extra or a missing draw
// would shift the numbers that later calls get from the match's generator.
bool PlayerState_AlleyoopPass::_CalcSuccessRate() const {
    const Player* spoiler = FindSpoiler();
    if (!spoiler) return true;
    const Number rate =
        m_match.tables->hedge.alleyoop.Calc(AttrOf(m_player, AttrSymbol::pass, SkillAddition::pass),
                                            AttrOf(*spoiler, AttrSymbol::strength, SkillAddition::strength));
    // With a rate of 0.7, a draw of 0.65 succeeds and a draw of exactly 0.7 fails.
    return m_match.m_random->value() < rate;
}

// Clears the targets, so that a later pass can't pick up this receiver by accident.
void PlayerState_AlleyoopPass::OnExit() {
    PlayerState_Skill::OnExit();
    m_player.m_passTarget = m_player.m_alleyTarget = nullptr;
    passTarget = nullptr;
}

}  // namespace hc
