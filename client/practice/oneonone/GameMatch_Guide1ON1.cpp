/*
 * Runs the rules of a guided one-on-one as a chain of steps. Simulation turns, match and player
 * states, animation events and the grabbing of the ball move the chain on through set_mGuideStep,
 * which reports the step and tells the view through onStepForward. The view answers by setting
 * waitingStep4 and by steering the players, whose actions come back here as events. Meanwhile, the
 * Adjust methods and GetShootSolution bend the chances so that the expected event can happen. With
 * enableGuide off, IsAt is false for any step, so the chain stands still.
 */
#include "client/practice/oneonone/GameMatch_Guide1ON1.h"

#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/common/ClientDebugger.h"
#include "client/practice/LessonStatistics.h"
#include "client/practice/match/MatchEngine.h"
#include "client/session/match/TurnController.h"
#include "matchcore/actions/Defense.h"
#include "matchcore/actions/ReboundHelper.h"
#include "matchcore/ai/BallStates.h"
#include "matchcore/ai/DefenseStates.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/flights/ShootSolutionManager.h"
#include "matchcore/players/PlayerActionEventHandler.h"

namespace hc {

namespace {

using enum GuideStep1ON1;
using IM::Number;

constexpr uint32_t kFirstUnguidedLevel = 2;
// The ids under which the steps are reported to the platform server; the index is a GuideStep1ON1. Done isn't reported.
constexpr uint32_t kRecordOfStep[] = {100190, 100191, 100192, 100193, 100194, 100195,
                                      100199, 100196, 100197, 100200, 0,      100198};

}  // namespace

Player* GameMatch_Guide1ON1::homePlayer() const {
    return m_homeTeam->GetMember(0);
}

Player* GameMatch_Guide1ON1::awayPlayer() const {
    return m_awayTeam->GetMember(0);
}

// Other methods dereference both players without a test, so a missing player has to be reported
// before they run.
void GameMatch_Guide1ON1::CheckLineUp() const {
    if (!homePlayer() || !awayPlayer()) throw MissingError("One against one needs a player on each side.");
}

void GameMatch_Guide1ON1::OnGameBegin(const core::GameBeginResp& resp) {
    GameMatch::OnGameBegin(resp);
    // Decided before the rest, because the ball handler and the state listeners below depend on it
    // through IsAt.
    enableGuide = MainPlayer::Instance().Level() < kFirstUnguidedLevel;
    if (enableGuide) TurnController::Instance().forceNormalSpeed = false;
    // The first grab after the jump ends the step, whoever gets the ball. The opponent's AI was
    // switched off in WaitForTipOffBall and has to be woken here, or he would stand idle from now
    // on.
    m_grab = mCurScene->CreateBall()->onGrab.Add([this](UBasketball*) {
        if (!IsAt(Jump)) return;
        awayPlayer()->m_aiMgr->set_m_enable(true);
        set_mGuideStep(ShotClock);
    });
    AssumeDefenseTarget();
    if (!ClientDebugger::IsDefenderActionEnabled()) {
        awayPlayer()->set_m_enableAction(false);
        awayPlayer()->m_enableMovement = false;
    }
    m_homeTeam->m_role = MatchRole::eOffense;
    m_awayTeam->m_role = MatchRole::eDefense;
    for (const Player* player : *playerMgr) player->eventHandler->AddListener(this, 0);
    // This listener must be in place before OnReady sets eTipOff, since entering that state starts
    // the first step.
    m_stateMachine->AddListener(this, 0);
    m_stateMachine->SetState(MatchStateType::eOpening);
}

// Adjusts single states of both players and then starts the tip-off. None of this depends on
// enableGuide, so it also holds for matches without steps.
void GameMatch_Guide1ON1::OnReady() {
    const AISystem& brain = *awayPlayer()->m_aiMgr;
    brain.GetState<AI_TraceBall>(AIStateType::eTraceBall)->disableBodyThrowCatch = true;
    brain.GetState<AI_Steal>(AIStateType::eSteal)->bypass = true;
    auto& guarding = *homePlayer()->m_StateMachine->GetState<PlayerState_DefenseCross>(PlayerStateType::eDefenseCross);
    guarding.mustCollide = guarding.dontFall = true;
    // From here on, player states reach OnEnterState and OnExitState. The steps Defend and
    // SecondShot rely on this.
    for (const Player* player : *playerMgr) player->m_StateMachine->AddListener(this, 0);
    m_stateMachine->SetState(MatchStateType::eTipOff);
}

// ---- the steps

void GameMatch_Guide1ON1::set_mGuideStep(Step step) {
    // Setting the current step again does nothing, so a step isn't counted or reported twice in a
    // row. Example: going from TipOff (1) to Jump (2) counts step 2, reports the duration of step
    // 1, and sends record 100192.
    if (step == _guideStep) return;
    const auto before = static_cast<uint32_t>(std::exchange(_guideStep, step));
    const auto now = static_cast<uint32_t>(step);
    Debug::LogFormat("Set guide step to {0}", now);
    LessonStatistics::CountStep("gameMatch_Guide1ON1", now, {{"stepID", std::to_string(now)}});
    LessonStatistics::ReportDuration("gameMatch_Guide1ON1_time", Format("gameMatch_Guide1ON1{0}", before), before,
                                     {{"stepID", std::to_string(before)}});
    // The new step is already stored, so the view can read mGuideStep() in its handler.
    if (onStepForward) onStepForward(step);
    // The variable changes, but `now` keeps the value 11, so the record of Over, 100198, is still
    // sent below.
    if (step == Over) _guideStep = Done;
    if (step != Done) LessonStatistics::SendStep(kRecordOfStep[now]);
}

// Polls the steps that end with a condition instead of an event. The branches exclude each other,
// so one turn makes at most one step forward here.
void GameMatch_Guide1ON1::GameUpdate(Number dt) {
    GameMatch::GameUpdate(dt);
    if (IsAt(TipOff)) {
        WaitForTipOffBall();
    } else if (IsAt(ShotClock) && homePlayer()->m_bOnGround && waitingStep4) {
        set_mGuideStep(FirstShot);
    } else if (IsAt(ClearBall) && !m_ruler->m_toCheckBallTeam()) {
        // The clocks may have been stopped during this step, and would otherwise stay stopped.
        RestartClocks();
        set_mGuideStep(SecondShot);
    } else if (IsAt(FirstShot) || IsAt(Defend) || IsAt(LooseBall) || IsAt(ClearBall) || IsAt(SecondShot)) {
        KeepShotClockFromRunningOut();
    }
}

// Runs on each turn of TipOff. The pupil's input stays off until a rebound jump could reach the
// ball, so that he can't jump too early. The opponent's AI stays off until the ball is grabbed, so
// that he doesn't contest it.
void GameMatch_Guide1ON1::WaitForTipOffBall() {
    const bool isInReach = ReboundHelper::InReboundRange(*homePlayer(), nullptr, PlayerStateType::eRebound);
    homePlayer()->m_inputDispatcher->set_m_enable(isInReach);
    awayPlayer()->m_aiMgr->set_m_enable(false);
    if (isInReach) set_mGuideStep(Jump);
}

// Stops the clocks, but doesn't start them again; that is left to RestartClocks. With 4 s left
// they still run, with 3.9 s they stop, so a slow pupil doesn't lose the ball to the shot clock.
void GameMatch_Guide1ON1::KeepShotClockFromRunningOut() const {
    if (m_gameTime->m_count24Time() < Number::FromInt(4)) m_gameTime->StopBothClocks();
}

void GameMatch_Guide1ON1::RestartClocks() const {
    m_gameTime->m_gameMatchCountStop = m_gameTime->m_count24TimeStop = false;
}

void GameMatch_Guide1ON1::OnEnterState(MatchState* lastState, MatchState* state) {
    if (!enableGuide) return;
    const MatchStateType entered = state->m_eState;
    if (entered == MatchStateType::eTipOff) {
        set_mGuideStep(TipOff);
    } else if (entered == MatchStateType::eGoal && (IsAt(FirstShot) || IsAt(SecondShot))) {
        // A goal counts in the two shooting steps alone. The first leads to FirstGoal, which lasts
        // until play resumes; the second completes the lesson.
        set_mGuideStep(IsAt(FirstShot) ? FirstGoal : Done);
    } else if (entered == MatchStateType::ePlaying && IsAt(FirstGoal)) {
        set_mGuideStep(Defend);
    } else if (entered == MatchStateType::eOver) {
        set_mGuideStep(Over);
    }
}

void GameMatch_Guide1ON1::OnEnterState(PlayerState* lastState, PlayerState* state) {
    if (enableGuide) ShootWhenTapped(*state);
}

// Leaving a state marks the end of an action. The end of the opponent's crossover, ordered by the
// view, starts LooseBall. The end of the pupil's second shot lets the clocks run again.
void GameMatch_Guide1ON1::OnExitState(PlayerState* state) {
    const bool isPupil = &state->m_player == homePlayer();
    if (IsAt(Defend) && !isPupil && state->m_eState == PlayerStateType::eCrossOver) set_mGuideStep(LooseBall);
    if (IsAt(SecondShot) && isPupil && state->m_eState == PlayerStateType::eShoot) RestartClocks();
}

void GameMatch_Guide1ON1::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    // The missed shot can be caught in the air or picked up from the floor, so both events count,
    // but just for the pupil.
    const bool hasWonBall = animEvent == AnimEvent::ePickupBall || animEvent == AnimEvent::eRebound;
    if (IsAt(LooseBall) && hasWonBall && sender == homePlayer()) set_mGuideStep(ClearBall);
}

// ---- the rules

void GameMatch_Guide1ON1::OnRebound(UBasketball* ball) {
    m_gameTime->ResetCount24Time();
}

// A former owner has to drop the ball before it is reset. Without a team on offence, the ball then
// stays without an owner.
void GameMatch_Guide1ON1::InitBallHolder() {
    UBasketball& ball = *mCurScene->mBall();
    if (ball.m_owner()) ball.m_owner()->DropBall();
    ball.Reset();
    Player* const holder = m_offenseTeam() ? m_offenseTeam()->GetMember(0) : nullptr;
    if (!holder) return;
    holder->GrabBall(&ball, false);
    holder->m_StateMachine->SetState(PlayerStateType::eHold);
}

bool GameMatch_Guide1ON1::IsCommandValid(Command command) {
    return !(enableGuide && _guideStep != Done && command == Command::CrossOver) && GameMatch::IsCommandValid(command);
}

// The opponent is tested first, because he must miss in the shooting steps too. Example with a
// rate of 0.6: the opponent gets 0, the pupil gets 1 in FirstShot and SecondShot, and in other
// steps the base class decides.
IM::PrecNumber GameMatch_Guide1ON1::AdjustShootRate(Player* shooter, IM::PrecNumber rate) {
    if (enableGuide && shooter == awayPlayer()) return IM::PrecNumber::zero;
    return IsAt(FirstShot) || IsAt(SecondShot) ? IM::PrecNumber::one : GameMatch::AdjustShootRate(shooter, rate);
}

Number GameMatch_Guide1ON1::AdjustBlockRate(Player* shooter, Player* blocker, Number rate) {
    return enableGuide ? Number::zero : rate;
}

// The given rate doesn't matter while the guide is on: the pupil's crossover succeeds, and the
// opponent's fails.
Number GameMatch_Guide1ON1::AdjustCrossRate(Player* crosser, Player* defender, Number rate) {
    return !enableGuide ? rate : crosser == homePlayer() ? Number::one : Number::zero;
}

Number GameMatch_Guide1ON1::AdjustStealRate(Player* stealer, Player* target, Number rate) {
    return enableGuide ? Number::zero : rate;
}

// In LooseBall, the opponent's shot takes one fixed entry of the flight table, so that it runs the
// same way each time. If the table lacks this entry, the base class chooses, as it does for other
// shots.
const ShootSolution* GameMatch_Guide1ON1::GetShootSolution(UBasket* basket, core::Area area, Player* shooter,
                                                           IM::PrecNumber rate, ShootSolutionType type) {
    constexpr int32_t kSector = 33, kFlight = 3;
    const bool isLesson = IsAt(LooseBall) && shooter == awayPlayer();
    const ShootSolution* const miss = isLesson ? tables->flights.GetShootSolution(kSector, false, kFlight) : nullptr;
    return miss ? miss : GameMatch::GetShootSolution(basket, area, shooter, rate, type);
}

}  // namespace hc
