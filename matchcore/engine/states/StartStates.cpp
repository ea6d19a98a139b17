/*
 * Leads a match from the explanation of the rules to live play. The rules are followed by the
 * opening show and the close-up, after which GameMatch::OnReady() chooses how to go on. Both the
 * tip-off and eBegin end in ePlaying. Each state sets up the players again in OnEnter() and
 * doesn't rely on what the state before it left behind. Input events, timers or GameUpdate() then
 * trigger the next change of state.
 */
#include "matchcore/engine/states/StartStates.h"

#include "matchcore/actions/CatchHelper.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/PickupDetector.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillBuffSystem.h"
#include "matchcore/players/Stamina.h"

namespace hc {

namespace {

// Resets a player before the tip-off and before every new attack.
void Refresh(Player& player) {
    player.m_bMovedWithBall = false;
    player.m_catchHelper->enabled = true;
    player.m_toSkillInstance = nullptr;
    if (player.m_stamina) player.m_stamina->ResetStamina();
}

}  // namespace

void MatchStateShowRule::OnEnter(MatchState* lastState) {
    for (Player* player : *m_match.playerMgr) {
        Allow(*player, false, false, false);
        ResetAI(*player);
        if (player->m_inputDispatcher) {
            // One person is enough to end the state for everybody. Players without an input
            // dispatcher have no say.
            m_inputs.push_back(player->m_inputDispatcher->onEndShowRule.Add([this] { End(); }));
        }
    }
    m_match.m_gameTime->StopBothClocks();
}

void MatchStateShowRule::End() {
    m_stateMachine.SetState(State::eOpening);
}

void MatchStateOpening::OnEnter(MatchState* lastState) {
    for (Player* player : *m_match.playerMgr) {
        Allow(*player, false, false, false);
        ResetAI(*player);
        // Stays off until Refresh() turns it on again, in eTipOff or eBegin.
        player->m_catchHelper->enabled = false;
        player->m_StateMachine->SetState(PlayerStateType::eNone);
        if (player->m_inputDispatcher) {
            m_inputs.push_back(player->m_inputDispatcher->onScreenTouched.Add([this] { PlayerCloseUp(); }));
        }
    }
    m_match.m_gameTime->StopBothClocks();
    duration =
        IM::Number::FromInt(m_match.sceneInfo->openingShows[static_cast<size_t>(m_match.openingShowIndex)].duration);
    // The show ends after its full duration or at the first touch by a person, whichever comes
    // first.
    AfterIfCurrent(duration, [this] { PlayerCloseUp(); });
}

void MatchStateOpening::PlayerCloseUp() {
    m_stateMachine.SetState(State::ePlayerCloseUp);
}

void MatchStatePlayerCloseUp::OnEnter(MatchState* lastState) {
    m_match.SetCloseupPos();
    for (Player* player : *m_match.playerMgr) {
        // Only players without a mode go to the AI. Modes that were set earlier, as by
        // SetUpSolo(), are kept.
        if (player->operMode() == PlayerOperMode::None) player->set_operMode(PlayerOperMode::AI);
        Allow(*player, false, false, false);
        ResetAI(*player);
        player->m_StateMachine->SetState(PlayerStateType::eStand);
    }
    m_match.m_gameTime->StopBothClocks();
    // The match picks the next state here. Mini games enter eBegin, and the storm modes also
    // schedule their first ball.
    AfterIfCurrent(BEGIN_WAIT_TIME, [this] { m_match.OnReady(); });
}

void MatchStatePlayerCloseUp::OnExit() {
    // Lifts the limits of the close-up. A next state that needs limits sets them in its own
    // OnEnter(), as eTipOff and eBegin do.
    for (Player* player : *m_match.playerMgr) Allow(*player, true, true, true);
}

// The timer advances only in GameUpdate(), and OnEnter() rewinds it, so the ball is tossed 3
// seconds into the state.
MatchStateTipOff::MatchStateTipOff(MatchStateMachine& owner)
    : MatchState(owner, State::eTipOff)
    , m_timer(
          IM::Number::FromInt(3), [this] { _OnCounterDone(); }, 1) {}

void MatchStateTipOff::OnEnter(MatchState* lastState) {
    constexpr IM::Number kBallInitHeight = IM::Number::Parts(4, 200);
    m_match.SetTipoffPos();
    for (Player* player : *m_match.playerMgr) {
        // Movement and actions stay blocked until _OnCounterDone() allows them at the toss.
        Allow(*player, false, false, player->m_pickupDetector != nullptr);
        ResetAI(*player);
        Refresh(*player);
        player->m_StateMachine->SetState(PlayerStateType::eStand);
    }
    const Player* home = m_match.m_homeTeam->GetMember(0);
    const Player* away = m_match.m_awayTeam->GetMember(0);
    if (UBasketball* ball = m_match.mCurScene->mBall()) {
        ball->Reset();
        if (home && away) {
            // Halfway between the two players along x: for -1 and 2, the ball starts at 0.5. Its z
            // comes from the home player alone, so it is between them only if both stand at the
            // same z.
            const IM::Number middle = (home->position().x + away->position().x) * IM::Number::half;
            ball->SetInitPos({middle, kBallInitHeight, home->position().z});
        }
        ball->set_m_ballState(BallState::eNone);
    }
    // MatchStatePlaying::OnEnter() lets the match clock run again.
    if (m_match.m_gameTime->m_game24CountEnable()) m_match.m_gameTime->m_gameMatchCountStop = true;
    if (m_match.EnableEnhanceAttr()) m_match.EnhanceAttr();
    m_timer.Reset();
    m_timer.stop = false;
    // Neither side attacks until somebody wins the ball and OnEvent() calls SwitchRole().
    m_match.m_homeTeam->m_role = m_match.m_awayTeam->m_role = MatchRole::eNone;
    m_match.m_ruler->set_m_toCheckBallTeam(nullptr);
}

void MatchStateTipOff::GameUpdate(IM::Number fDeltaTime) {
    m_timer.Update(fDeltaTime);
    const UBasketball* ball = m_match.mCurScene->mBall();
    if (!counterDone || !ball) return;
    // Does nothing while the ball has no holder. Once it has one, the shot clock is reset just
    // before play begins.
    if (ball->m_ballState() != BallState::eRebound) _OnEnableTipOff();
    if (ball->m_owner()) m_stateMachine.SetState(State::ePlaying);
}

void MatchStateTipOff::_OnCounterDone() {
    constexpr IM::Number kTossSpeed = IM::Number::FromInt(5);
    if (UBasketball* ball = m_match.mCurScene->mBall()) ball->Tipoff(IM::Vector3::up * kTossSpeed);
    for (Player* player : *m_match.playerMgr) {
        player->set_m_enableAction(true);
        player->m_enableMovement = true;
    }
    // From now on, GameUpdate() looks for a holder of the ball.
    counterDone = true;
    onCounterDone();
}

void MatchStateTipOff::_OnEnableTipOff() {
    const UBasketball* ball = m_match.mCurScene->mBall();
    if (ball && ball->m_owner() && m_match.m_gameTime->m_game24CountEnable()) m_match.m_gameTime->ResetCount24Time();
}

void MatchStateTipOff::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    if (!IsCurrent()) return;
    const bool isWon = animEvent == AnimEvent::ePickupBall || animEvent == AnimEvent::eRebound;
    // A steal doesn't switch roles here. If a defender has the ball when play begins,
    // MatchStatePlaying::OnEnter() makes up for it.
    if (isWon && m_match.EnableSwitchRole()) m_match.m_ruler->SwitchRole();
}

void MatchStateTipOff::OnExit() {
    // Without this, a second tip-off would look for a holder before its countdown is over.
    counterDone = false;
    m_timer.stop = true;
}

void MatchStateBegin::OnEnter(MatchState* lastState) {
    needShowScreenShotAmin = true;
    // All balls are dropped before InitBallHolder() picks a holder, so nobody keeps one from the
    // previous play.
    for (size_t i = 0; i < m_match.mCurScene->balls.size(); ++i) {
        Player* owner = m_match.mCurScene->balls[i]->m_owner();
        if (owner) owner->DropBall();
    }
    for (Player* player : *m_match.playerMgr) {
        // Both permissions stay off until MatchStatePlaying::OnEnter() grants them.
        player->set_m_enableAction(false);
        player->m_enableMovement = false;
        ResetAI(*player);
        Refresh(*player);
        player->m_buffSystem->ResetSystem();
        player->m_StateMachine->SetState(PlayerStateType::eStand, true);
    }
    m_match.InitBallHolder();
    m_match.ResetPlayerPos();
    const UBasketball* ball = m_match.mCurScene->mBall();
    if (ball && ball->m_owner() && m_match.m_gameTime->m_game24CountEnable()) {
        m_match.m_gameTime->ResetCount24Time();
        // Both clocks stand still during the preparation, and start when ePlaying is entered.
        m_match.m_gameTime->StopBothClocks();
    }
    if (m_match.EnableEnhanceAttr()) m_match.EnhanceAttr();
    m_match.AssumeDefenseTarget();
}

// Waits for the preparation time, or starts play at once if the match doesn't use it. With a
// prepareTime of 3, an update of 0.2 at 2.9 gives 3.1 and starts play, whereas a sum of exactly 3
// still waits for one more update.
void MatchStateBegin::_StateGuade(IM::Number fDeltaTime) {
    if (m_match.TimmingOnStarting()) {
        m_match.ConstrainMovementOnBegin(m_fCurTime);
        const IM::Number time = m_fCurTime + fDeltaTime;
        if (time <= m_match.m_ruler->prepareTime) {
            m_fCurTime = time;
            return;
        }
    }
    m_stateMachine.SetState(State::ePlaying);
}

}  // namespace hc
