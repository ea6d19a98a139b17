/*
 * Runs the drills against an opponent as a sequence of steps. Enter() changes the step, sets the
 * tip and the input to match, and then calls the drill's OnStep(). Events from the ball and the
 * players end a try with Succeed() or a failed objective, and Reset() begins the next one. The
 * drills for layups, blocks and rebounds add their own flags for a try, which their Reset() clears
 * before it calls DuelDrill::Reset(). Each drill's GameUpdate() watches for the moment at which
 * the pupil has to act.
 */
#include "client/practice/drills/DuelDrills.h"

#include "client/halltables/PractiseConfig.h"
#include "client/hud/input/InputReader.h"
#include "client/practice/drills/DrillBrains.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/match/MatchView_Practise.h"
#include "client/views/ViewSpace.h"
#include "matchcore/actions/Blockable.h"
#include "matchcore/actions/DunkHelper.h"
#include "matchcore/actions/ReboundHelper.h"
#include "matchcore/engine/AOD.h"
#include "matchcore/flights/ShootSolutionManager.h"
#include "matchcore/players/LocomotionStates.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

using IM::Number;
using enum DuelDrill::Step;

constexpr Number kTakeOff = Number::Parts(3, 500);  // metres from the basket

// `State` must have a constructor that takes the state machine and the match.
template <class State>
void ReplaceState(Player& player) {
    player.m_StateMachine->ReplaceState(std::make_unique<State>(*player.m_StateMachine, *player.match));
}

}  // namespace

// ------------------------------------------------------------------------------------------------ common to all drills

Player& DuelDrill::rival() const {
    // Throws instead of returning null, so callers can use the result unchecked. The layup drill,
    // which also works without an opponent, keeps the pointer `defenser` instead.
    Player* const player = match->m_awayTeam->GetMember(0);
    if (!player) throw MissingError("This drill needs an opponent.");
    return *player;
}

void DuelDrill::OnMatchSetted() {
    for (Player* player : *match->playerMgr) player->m_alwaysForbiddenPickup = true;
    matchView().onTipClick = [this] { OnTipClick(); };
}

void DuelDrill::OnStart() {
    PractiseBehaviour::OnStart();
    // Set before Reset(), which reads it: a Tip1 left from an earlier start would make Reset()
    // enter Run. After the tutorial part the step is assigned without Enter(), because entering
    // TipEnd would complete an objective.
    m_step = in_tutorial() ? Tip0 : TipEnd;
    Reset();
    if (in_tutorial()) Enter(Tip0);
}

void DuelDrill::Reset() {
    // A reset that is still waiting would otherwise interrupt the new try.
    m_delayedReset.Stop();
    match->m_homeTeam->m_role = m_pupilsRole;
    match->m_awayTeam->m_role = m_pupilsRole == MatchRole::eOffense ? MatchRole::eDefense : MatchRole::eOffense;
    match->m_stateMachine->SetState(MatchStateType::eBegin, true);
    // The pupil has pressed the button too late, or not at all. So the computer repeats the situation.
    if (in_tutorial() && m_step == Tip1) Enter(Run);
}

void DuelDrill::ResetAfter(double seconds) {
    // While a reset is waiting, further requests are ignored, so the first deadline stands:
    // requests for 2 seconds at times 0 and 1 lead to one reset at time 2.
    if (m_delayedReset.done()) m_delayedReset = StartRoutine(WaitAndReset(seconds));
}

Routine DuelDrill::WaitAndReset(double seconds) {
    co_await WaitSeconds(seconds);
    Reset();
}

void DuelDrill::Enter(Step next) {
    // Set first, because the calls below, and those made from OnStep(), may ask for the current
    // step.
    m_step = next;
    if (next == Run || next == TipEnd) {
        matchView().HideGuideTip();
    } else {
        // Tip0, Tip1 and Tip2 show the tips 0, 1 and 2. The last argument is false only for Tip1,
        // which waits for the taught button and not for a tap on the tip.
        ShowTip(next == Tip0 ? 0 : next == Tip1 ? 1 : 2, next != Tip1);
    }
    // The pupil has no control while he reads or watches. He gets it for the taught action, and
    // for good at TipEnd.
    InputReader::Instance().set_enabled(next == Tip1 || next == TipEnd);
    OnStep(next);
    // The whole tutorial part counts as one objective, completed here. So TipEnd may be entered
    // only once in each run of it.
    if (next == TipEnd) FinishObjective(true);
}

// Taps in the other steps have no effect: Run ends by the course of play, and Tip1 by the pupil's
// action.
void DuelDrill::OnTipClick() {
    if (m_step == Tip0) {
        Enter(Run);
    } else if (m_step == Tip2) {
        Enter(TipEnd);
    }
}

// Used by the drills for blocks and rebounds, where the right moment is short. The layup drill
// lets the match go on in Tip1.
void DuelDrill::PauseUntilPressed() {
    m_pause.UntilPressed(matchView(), {m_taught});
}

// In the tutorial part a success only leads to the closing tip; the objective follows when that is
// tapped and TipEnd begins.
void DuelDrill::Succeed() {
    in_tutorial() ? Enter(Tip2) : FinishObjective(true);
}

bool DuelDrill::IsCommandValid(Command command) const {
    return command == m_taught && (!in_tutorial() || m_step == Tip1);
}

void DuelDrill::GameUpdate(Number deltaTime) {
    // Refreshed in every update, so the highlight goes out once the step changes. A drill's own
    // IsCommandValid() applies here too: without the ball, the layup button isn't highlighted.
    matchView().HighlightButton(m_taught, in_tutorial() && IsCommandValid(m_taught));
}

// ---------------------------------------------------------------------------------------------------- layups and dunks

void PractiseBehaviourLayupDunk::OnMatchSetted() {
    DuelDrill::OnMatchSetted();
    mainRole().eventHandler->AddListener(this, 0);
    defenser = match->m_awayTeam->GetMember(0);
    if (defenser) ReplaceState<PlayerState_PractiseLayupDunk_Stand>(*defenser);
    m_subscriptions.push_back(ball().onHitGround.Add([this](UBasketball* fallen) {
        // Only the first bounce starts the delay. While a correction is shown, the reset is left
        // to the tap on the tip.
        if (fallen->m_bounceCnt == 1 && !m_isCorrecting) ResetAfter(2);
    }));
}

void PractiseBehaviourLayupDunk::GameUpdate(Number deltaTime) {
    DuelDrill::GameUpdate(deltaTime);
    UpdateAllowedShots();
    Player& pupil = mainRole();
    // The first time, the pupil gets a correction, which sets m_isHelped. From then on, clearing
    // m_bMovedWithBall lets him continue as long as he holds a direction; if he holds none, the
    // correction is shown again.
    if (MayNoLongerDribble(pupil) && !m_isCorrecting) {
        if (m_isHelped && pupil.m_dir() >= 0) {
            pupil.m_bMovedWithBall = false;
        } else {
            Correct();
        }
    }
    const bool isNear = MatchUtils::HorizonalDistance(pupil.position(), BasketPoint(*match)) < kTakeOff;
    // Once helped, a pupil who tries a jump shot within 3.5 m of the basket gets a layup in its
    // place.
    if (m_isHelped && isNear) ReplaceJumpShot(pupil, pupil.m_skillSystem->GetFirstBasicSkill(Command::Layup));
}

// Shows the tip with the correction. If the practice's table row has no such tip, shows the tip with the task again.
void PractiseBehaviourLayupDunk::Correct() {
    // These are indexes into the tips: a row with four tips has the correction at 3, and a row
    // with three falls back to 1.
    constexpr size_t kTask = 1, kCorrection = 3;
    // m_isCorrecting lasts until the tap, and keeps GameUpdate() and the bounce from interfering.
    // m_isHelped stays set through Reset(), so the help applies to the following tries.
    m_isHelped = m_isCorrecting = true;
    EnableInput(false);
    ShowTip(practise().tips.size() > kCorrection ? kCorrection : kTask, true);
}

void PractiseBehaviourLayupDunk::OnTipClick() {
    // Clears the flag and tests its old value in one go, so a tap closes a correction once; any
    // other tap belongs to the steps of the tutorial part.
    if (!std::exchange(m_isCorrecting, false)) return DuelDrill::OnTipClick();
    matchView().HideGuideTip();
    // Comes before Reset(), which may enter Run and then decides about the input itself.
    EnableInput(true);
    Reset();
}

// The shoot button chooses a jump shot, a layup or a dunk at random, and a dunk that can't begin becomes a jump shot.
// So this disables jump shots, and dunks wherever they can't begin.
void PractiseBehaviourLayupDunk::UpdateAllowedShots() const {
    const Player& pupil = mainRole();
    InputDispatcher& button = *pupil.m_inputDispatcher;
    const SkillInstance* const dunk = pupil.m_skillSystem->GetFirstBasicSkill(Command::Dunk);
    // Both commands are disabled first, and the dunk is then allowed again if it is in range. This
    // is repeated in every update, since the range depends on where the pupil is.
    button.DisableCommand(Command::Shoot);
    button.DisableCommand(Command::Dunk);
    if (dunk && DunkHelper::InDunkRange(pupil, dunk)) button.CancelDisableCommand(Command::Dunk);
}

void PractiseBehaviourLayupDunk::Reset() {
    // Must come before DuelDrill::Reset(). That may enter Run, which hands the pupil to the AI,
    // and the reverse order would take him away from it again.
    mainRole().set_operMode(PlayerOperMode::Input);
    DuelDrill::Reset();
}

bool PractiseBehaviourLayupDunk::ResetPlayerPos() {
    const IM::Vector3 basket = BasketPoint(*match);
    mainRole().set_position(match->tables->points.ThreePTCenter.transform.position +
                            RandomDirectionIntoCourt(*match) * Number::two);
    // Points from the basket to the pupil. With the basket at (0, 0) and the pupil at (0, 8) it is
    // (0, 1), so the defender stands at (0, 2), between the two and facing the pupil.
    const IM::Vector3 outwards = MatchUtils::HorizonalNormalized(mainRole().position(), basket);
    mainRole().set_forward(-outwards);
    if (!defenser) return true;
    defenser->set_position(basket + outwards * Number::two);
    defenser->set_forward(outwards);
    return true;
}

// The given rate is ignored: a layup or dunk goes in, and every other shot misses.
IM::PrecNumber PractiseBehaviourLayupDunk::AdjustShootRate(Player& shooter, IM::PrecNumber rate) const {
    return IsIn(shooter, PlayerStateType::eLayup) || IsIn(shooter, PlayerStateType::eDunk) ? IM::PrecNumber::one
                                                                                           : IM::PrecNumber::zero;
}

bool PractiseBehaviourLayupDunk::IsCommandValid(Command command) const {
    return DuelDrill::IsCommandValid(command) && mainRole().m_bWithBall();
}

void PractiseBehaviourLayupDunk::OnStep(Step entered) {
    // The mark belongs to Tip1 alone, so every change of step removes it first.
    HideLayupArea();
    if (entered == Run) {
        WalkToLayupArea();
    } else if (entered == Tip1) {
        // Ends the AI's control, which Run began, so that the pupil can do the layup himself.
        mainRole().set_operMode(PlayerOperMode::Input);
        layupArea = props.Show("Prefab/Indicator/LayupArea");
        // Lifted slightly, so that the mark doesn't lie in the same plane as the floor.
        if (layupArea) layupArea->transform.set_position(ToStage(BasketPoint(*match)) + Vector3::up * 0.01f);
        matchView().ShowTouchGuide([this] { HideLayupArea(); });
    } else if (entered == Tip2) {
        matchView().ShowIconTip(true);
        matchView().HideTouchGuide();
    }
}

// Starts play first, because nobody can move before that.
void PractiseBehaviourLayupDunk::WalkToLayupArea() {
    constexpr AIStateType kWalk = AIStateType::ePractiseLayupDunk_Positioning;
    match->m_stateMachine->SetState(MatchStateType::ePlaying);
    Player& pupil = mainRole();
    pupil.set_operMode(PlayerOperMode::AI);
    // Set before the AI enters the state, so that it is there for the first update. It keeps
    // `this`, so the drill must exist for as long as that state can be updated.
    pupil.m_aiMgr->GetState<AI_PractiseLayupDunk_Positioning>(kWalk)->onEnterLayupArea = [this] { Enter(Tip1); };
    pupil.m_aiMgr->SetTransaction(kWalk);
}

void PractiseBehaviourLayupDunk::HideLayupArea() {
    if (layupArea) layupArea->Destroy();
}

void PractiseBehaviourLayupDunk::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    // Counts when the layup or dunk reports its event, without waiting for the ball to drop;
    // AdjustShootRate() lets such shots go in.
    if (animEvent == AnimEvent::eLayup || animEvent == AnimEvent::eDunk) {
        Succeed();
    } else if (animEvent == AnimEvent::eShoot) {
        m_isHelped = true;
        // After the tutorial part a jump shot costs an objective; before that, it only brings up
        // the correction.
        isTutorialPartOver() ? FinishObjective(false) : Correct();
    }
}

// -------------------------------------------------------------------------------------------------------------- blocks

void PractiseBehaviourBlock::OnMatchSetted() {
    DuelDrill::OnMatchSetted();
    mainRole().eventHandler->AddListener(this, 0);
    // Only notes the end of the try. GameUpdate() does the reset, so the match isn't restarted
    // from within the ball's event.
    m_subscriptions.push_back(ball().onHitGround.Add([this](UBasketball*) { m_isTryOver = true; }));
}

void PractiseBehaviourBlock::Reset() {
    // If m_isTryOver stayed set, GameUpdate() would reset the match in every update.
    blocked = m_isTryOver = false;
    DuelDrill::Reset();
}

bool PractiseBehaviourBlock::ResetPlayerPos() {
    const IM::Vector3 basket = BasketPoint(*match);
    // Both players use the same direction: the rival stands 4.5 m from the basket and the pupil
    // 0.4 m, so the pupil is on the rival's way, 4.1 m from him.
    const IM::Vector3 direction = RandomDirectionIntoCourt(*match);
    rival().set_position(basket + direction * Number::Parts(4, 500));
    mainRole().set_position(basket + direction * Number::Parts(0, 400));
    mainRole().FaceTo(rival().position());
    rival().FaceTo(basket);
    GiveBall(ball(), rival());
    return true;
}

void PractiseBehaviourBlock::OnStep(Step entered) {
    if (entered == Tip1) PauseUntilPressed();
}

// All three conditions are needed, because Tip1 pauses the match: a pause at any other moment
// would ask for a block that can't succeed.
bool PractiseBehaviourBlock::IsTimeToBlock() const {
    return IsIn(rival(), PlayerStateType::eLayup) &&
           rival().m_AOD->GetStateByPlayer(&mainRole()) != DefenseZone::eInvalid && rival().m_blockable->blockable();
}

void PractiseBehaviourBlock::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    // A second block event in the same try is ignored. GameUpdate() also reads `blocked`, so that
    // a blocked try isn't counted as failed.
    if (animEvent != AnimEvent::eBlock || std::exchange(blocked, true)) return;
    Succeed();
}

void PractiseBehaviourBlock::GameUpdate(Number deltaTime) {
    mainRole().m_enableMovement = !in_tutorial();
    if (step() == Run && IsTimeToBlock()) Enter(Tip1);
    // The try also ends when the pupil stands with the ball in his hands, as the ball may then
    // never touch the floor. Reset() clears the flags, so each try is judged once.
    if (m_isTryOver || (mainRole().m_bWithBall() && IsIn(mainRole(), PlayerStateType::eStand))) {
        if (!blocked && isTutorialPartOver()) FinishObjective(false);
        Reset();
    }
    // Comes last, so that the highlight fits a step entered above.
    DuelDrill::GameUpdate(deltaTime);
}

// ------------------------------------------------------------------------------------------------------------ rebounds

void PractiseBehaviourRebound::OnMatchSetted() {
    DuelDrill::OnMatchSetted();
    ReplaceState<PlayerState_Stand_Simple>(mainRole());
    // Once set, the flag holds until Reset(). Only misses of the rival count.
    m_subscriptions.push_back(
        ball().onRebound.Add([this](UBasketball* missed) { ball_rebounding |= missed->m_actor == &rival(); }));
    m_subscriptions.push_back(ball().onHitGround.Add([this](UBasketball*) { m_isTryOver = true; }));
    // A success needs the rival's miss, a pupil who is in his rebound jump, and no earlier failure
    // in this try. A ball that he simply picks up doesn't count.
    m_subscriptions.push_back(ball().onGrab.Add([this](UBasketball* held) {
        if (held->m_owner() == &mainRole() && player_rebounding && ball_rebounding && !m_hasFailed) Succeed();
    }));
}

void PractiseBehaviourRebound::Reset() {
    ball_rebounding = player_rebounding = m_hasFailed = m_isTryOver = false;
    DuelDrill::Reset();
}

bool PractiseBehaviourRebound::ResetPlayerPos() {
    rival().set_position(match->tables->points.ThreePTCenter.transform.position);
    rival().set_forward(IM::Vector3::forward);
    mainRole().set_position(BasketPoint(*match) + IM::Vector3::back * Number::half);
    mainRole().set_forward(IM::Vector3::back);
    GiveBall(ball(), rival());
    // Ends whatever the pupil was doing in the last try, such as an unfinished jump.
    mainRole().m_StateMachine->SetState(PlayerStateType::eStand, true);
    return true;
}

IM::PrecNumber PractiseBehaviourRebound::AdjustShootRate(Player& shooter, IM::PrecNumber rate) const {
    // The rival must miss, or there would be no rebound.
    return &shooter == &rival() ? IM::PrecNumber::zero : rate;
}

// In the tutorial part the pupil can't move, so the ball must come to him.
const ShootSolution* PractiseBehaviourRebound::GetShootSolution(Player& shooter) const {
    constexpr int32_t kSector = 22, kFlight = 3;
    // A null result prescribes no flight.
    return in_tutorial() ? match->tables->flights.GetShootSolution(kSector, false, kFlight) : nullptr;
}

void PractiseBehaviourRebound::OnStep(Step entered) {
    if (entered == Tip1) PauseUntilPressed();
}

void PractiseBehaviourRebound::OnStepComplete() {
    // Takes the rival from the AI, so that he doesn't begin another try.
    rival().set_operMode(PlayerOperMode::None);
}

void PractiseBehaviourRebound::Fail() {
    // Counts at most one failure for each try, and none in the tutorial part. The flag is set in
    // both parts, and also rules out a later success in the same try.
    if (!std::exchange(m_hasFailed, true) && isTutorialPartOver()) FinishObjective(false);
}

void PractiseBehaviourRebound::GameUpdate(Number deltaTime) {
    Player& pupil = mainRole();
    pupil.m_enableMovement = !in_tutorial();
    // True only in the update in which the pupil leaves the rebound state. The exchange returns
    // the old value and stores the new one, which the right operand then reads, so the operands
    // must keep their order: old true and new false give true.
    const bool hasLanded =
        std::exchange(player_rebounding, IsIn(pupil, PlayerStateType::eRebound)) && !player_rebounding;
    // The ball has touched the floor. If it was a rebound, the pupil has missed it; Fail() does
    // nothing if that was already counted.
    if (m_isTryOver) {
        if (ball_rebounding) Fail();
        Reset();
    } else if (hasLanded && ball_rebounding) {
        if (!pupil.m_bWithBall()) Fail();
        // A landing ends the try with or without the ball; the short delay lets the pupil see the
        // result.
        ResetAfter(0.5);
    }
    // Tip1 pauses the match, so it must wait until the ball is rebounding and within the pupil's
    // reach.
    if (step() == Run && ball().m_ballState() == BallState::eRebound &&
        ReboundHelper::InReboundRange(pupil, nullptr, PlayerStateType::eRebound)) {
        Enter(Tip1);
    }
    DuelDrill::GameUpdate(deltaTime);
}

}  // namespace hc
