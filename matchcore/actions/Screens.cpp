/*
 * Runs both sides of a screen, each in a state of its own. The screener waits until he lets go of
 * the command, his team loses the attack or a defender runs into him. On contact, each OnCollided
 * picks a clip, and from then on Update waits for that clip to end before he stands again. The
 * defender's state decides by strength and a random number whether he falls. It needs the screener
 * to be in his screening state still, and marks that screen as used up.
 */
#include "matchcore/actions/Screens.h"

#include "matchcore/actions/Contest.h"
#include "matchcore/config/HedgingValues.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/Stamina.h"
#include "matchcore/terms/AttrSymbol.h"
#include "matchcore/terms/TalentType.h"

namespace hc {

using IM::Number;
using IM::Vector3;
using enum core::AnimType;

// The timer's callback holds `this`, so the state must stay at the same address for as long as the
// timer lives.
PlayerState_PickAndRoll::PlayerState_PickAndRoll(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState_Skill(owner, match, State::ePickAndRoll)
    , prNoMove(
          Number::one, [this] { m_bFrozen = false; }, 0) {
    m_bPersistent = true;
    m_mapAnimType = {{N_TYPE_0, Name("pickandrollR")}, {N_TYPE_1, Name("pickandrollL")}};
    AddValidStateTrasition(Command::PickAndRoll);
}

void PlayerState_PickAndRoll::OnEnter(PlayerState* lastState) {
    m_bEnablePickAndRoll = true;
    m_bOnCollide = false;
    if (!EnterSkill(lastState)) return;
    m_player.animMgr->CrossFade(m_curAction, false);
    // Stamina doesn't recover during the screen. OnExit has to turn this on again, since nothing
    // else here does.
    m_player.m_stamina->m_bEnableRecover = false;
    m_player.m_moveType = core::MoveType::eMT_PickAndRoll;
    // Enabled before the radius is computed, so that ApplyTalent can take the talent into account.
    m_player.EnableTalent(TalentType::EnlargePRRange);
    m_fInfluRadius = m_player.ApplyTalent(
        SkillSpecParam::ePickAndRoll_range,
        m_player.GetSkillSpecValue(SkillSpecParam::ePickAndRoll_range, m_curExecSkill, Number::two));
    // The timer and the flag belong together: m_bFrozen is cleared only by the timer's callback.
    prNoMove.stop = false;
    m_bFrozen = true;
}

// Doesn't call the base class, because the screener neither moves nor accepts other commands.
void PlayerState_PickAndRoll::Update(Number fDeltaTime) {
    // Must run before the test of m_bFrozen, or the freeze would never end.
    prNoMove.Update(fDeltaTime);
    if (m_bFrozen) return;
    // Before contact, letting go of the command ends the screen. After contact the command no
    // longer matters, and the clip plays to its end.
    const bool isOver = m_bOnCollide ? !m_player.animMgr->IsPlaying(m_curAction) : !m_player.m_toSkillInstance;
    if (isOver || m_player.m_team->m_role != MatchRole::eOffense) m_stateMachine.SetState(State::eStand);
}

// Only the first contact counts, so stamina is deducted and the statistics rise once per screen.
void PlayerState_PickAndRoll::OnCollided(Player& defender) {
    if (m_bOnCollide) return;
    const SkillLevel* level = m_curExecSkill ? m_curExecSkill->levelData() : nullptr;
    if (level) {
        m_player.m_stamina->ConsumeStamina(Number::FromInt(level->stama));
        curStaminaCost += static_cast<int32_t>(level->stama);
    }
    m_stateMachine.Notify(&IPlayerStateListener::OnCollided, &defender);
    // The sign tells the side. If he faces (0, 0, 1) and the defender is towards (1, 0, 0), y is 1
    // and the clip for the right plays. Zero, for a defender straight ahead or behind, gives the
    // left one.
    const Number side = Vector3::Cross(m_player.forward(), m_player.GetDirToOther(&defender)).y;
    m_curAction = clipOf(side > Number::zero ? N_TYPE_0 : N_TYPE_1);
    m_player.animMgr->CrossFade(m_curAction, false);
    m_bOnCollide = true;
    PlayerStatistics& statistics = *m_player.mStatistics;
    if (m_curExecSkill) statistics.SkillUsageSuccess(m_curExecSkill->skill->id, true);
    statistics.set_pick_and_role_times(statistics.data.pick_and_role_times + 1);
}

void PlayerState_PickAndRoll::OnExit() {
    PlayerState_Skill::OnExit();
    m_player.m_stamina->m_bEnableRecover = true;
}

PlayerState_BePickedAndRolled::PlayerState_BePickedAndRolled(PlayerStateMachine& owner, GameMatch& match)
    : PlayerState(owner, match, State::eBePickAndRoll) {
    m_mapAnimType = {{N_TYPE_0, Name("bepickandrollB")},
                     {N_TYPE_1, Name("bepickandrollL")},
                     {N_TYPE_2, Name("bepickandrollR")},
                     {N_TYPE_3, Name("fall")},
                     {N_TYPE_4, Name("fallingBack")}};
}

// True for the two clips that OnCollided chooses when the defender loses the draw.
bool PlayerState_BePickedAndRolled::IsFallGround() const {
    return m_animType == N_TYPE_3 || m_animType == N_TYPE_4;
}

void PlayerState_BePickedAndRolled::OnCollided(Player& screener) {
    // The cast gives nullptr if the screener has left his state by now, and the contact then has
    // no effect.
    auto* screen = dynamic_cast<PlayerState_PickAndRoll*>(screener.m_StateMachine->m_curState());
    if (m_bOnCollide || !screen) return;
    screen->m_bEnablePickAndRoll = false;
    uint32_t addition = 0;  // stays 0 for the defender, who isn't carrying out a skill
    const auto strengthOf = [&](const Player& player) {
        player.m_skillSystem->HegdingToValue(SkillAddition::strength, addition);
        return Number::FromInt(player.GetAttr(AttrSymbol::strength) + addition);
    };
    // The defender is measured first because both calls share `addition`. In the other order, the
    // screener's bonus could reach the defender's strength.
    const Number own = strengthOf(m_player);
    const Number his = strengthOf(screener);
    const Number rate = m_match.tables->hedge.pickAndRoll.Calc(own, his);
    const Number drawn = m_match.m_random->value();
    // `rate` is the defender's chance to stay on his feet. With a rate of 0.7, a draw of 0.8 makes
    // him fall, while exactly 0.7 doesn't.
    const bool isLost = drawn > rate;
    const Vector3 toScreener = m_player.GetDirToOther(&screener);
    // Beyond a quarter circle the screener is behind him. He then isn't turned round, and falls
    // backwards if he loses.
    if (Vector3::Angle(toScreener, m_player.forward()) > IM::Math::QTR_CIRCLE) {
        m_animType = isLost ? N_TYPE_4 : N_TYPE_0;
    } else if (isLost) {
        m_animType = N_TYPE_3;
    } else {
        m_player.FaceTo(screener.position());
        m_animType = Vector3::Cross(m_player.forward(), toScreener).y > Number::zero ? N_TYPE_2 : N_TYPE_1;
    }
    m_bOnCollide = true;
    m_curAction = clipOf(m_animType);
    m_player.animMgr->CrossFade(m_curAction, true).rootMotion->Reset();
    screener.SetPlayerEvent(PlayerEventType::GoodPickAndRoll);
}

void PlayerState_BePickedAndRolled::Update(Number fDeltaTime) {
    // Without contact the state doesn't end by itself, because there is no clip to wait for.
    if (m_bOnCollide && !m_player.animMgr->IsPlaying(m_curAction)) m_stateMachine.SetState(State::eStand);
}

}  // namespace hc
