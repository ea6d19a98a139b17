/*
 * Runs three drills on a live practice match: moving, passing and shooting. OnFirstStart() or
 * OnMatchSetted() creates props and adds listeners, and OnStart() puts the match into its opening
 * state for each run. Each drill then keeps a step, which ticks, taps on the tip and match events
 * move forward; the step decides which tip is shown and, in two drills, which commands are valid.
 * Passing and shooting begin with a tutorial part and afterwards count objectives through
 * FinishObjective(). Coroutines that wait can outlast the step that started them, so some check it
 * again.
 */
#include "client/practice/drills/BallDrills.h"

#include "client/practice/match/AI_PractiseSkill.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/match/MatchView_Practise.h"
#include "client/ui/Screens.h"
#include "client/views/ViewSpace.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/actions/PrepareToShoot.h"
#include "matchcore/actions/ShootStrength.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerCollider.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Label.h"

namespace hc {

namespace {

void Place(Player& player, const IM::Vector3& position, const IM::Vector3& forward) {
    player.set_position(position);
    player.set_forward(forward);
}

// Begins a new attack in which `holder` has the ball. Without this, the match would give the ball to each member of the
// team in turn.
void BeginWithBall(GameMatch& match, Player& holder) {
    match.m_stateMachine->SetState(MatchStateType::eBegin);
    if (holder.m_bWithBall()) return;
    // Read before GiveBall(), because afterwards the owner is the new holder. It is null if the
    // ball was loose. A former owner must leave his holding state, or two players would act as if
    // they had the ball.
    Player* const other = match.mCurScene->mBall()->m_owner();
    GiveBall(*match.mCurScene->mBall(), holder);
    holder.m_StateMachine->SetState(PlayerStateType::eHold, true);
    if (other) other->m_StateMachine->SetState(PlayerStateType::eStand, true);
}

}  // namespace

// -------------------------------------------------------------------------------------------------------------- moving

void PractiseBehaviourMove::OnFirstStart() {
    // Created once and reused by every run: PointAt() moves and shows them, and Complete() hides
    // them.
    m_mark = props.Show("Prefab/Indicator/Position");
    _tip_on_scene = props.CreateUIEffect("Prefab/GUI/TipOnScene", *m_mark);
}

void PractiseBehaviourMove::OnStart() {
    _free_mode = false;
    PractiseBehaviour::OnStart();
    match->m_stateMachine->SetState(MatchStateType::eBegin);
    matchView().ShowTouchGuide([this] {
        if (_step == Step::GrabBall) StartRoutine(OnStickTouched());
    });

    const auto& points = match->tables->points.PractiseMovePos;
    // The pupil has to start without the ball, because GameUpdate() takes an owner of the ball as
    // the sign that he has picked it up.
    mainRole().DropBall();
    mainRole().m_StateMachine->SetState(PlayerStateType::eStand, true);
    // Raised by its radius, the ball lies on the point instead of being sunk into the floor by
    // half.
    ball().SetInitPos(points.ball_transform.position + IM::Vector3::up * ball().m_ballRadius);
    ShowTip(0, false);
    PointAt(points.ball_transform.position, 4);
    _step = Step::GrabBall;
}

void PractiseBehaviourMove::PointAt(const IM::Vector3& place, size_t tip) {
    m_mark->SetActive(true);
    _tip_on_scene->SetActive(true);
    m_mark->transform.set_position(ToStage(place));
    PartOf<Label>(*_tip_on_scene, "Tip").set_text(Tip(tip));
}

Routine PractiseBehaviourMove::OnStickTouched() {
    matchView().HideGuideTip();
    co_await WaitSeconds(0.5);
    // The pupil may have picked up the ball during the half second. Tip 3 would then replace the
    // tip for the next step.
    if (_step == Step::GrabBall) ShowTip(3, false);
}

void PractiseBehaviourMove::GameUpdate(IM::Number deltaTime) {
    const IM::Vector3& goal = match->tables->points.PractiseMovePos.move1_transform.position;
    // Only one step is taken in each tick, so the distance to the goal is first checked in the
    // tick after the ball was picked up. Height doesn't count, and a distance of exactly one is
    // close enough.
    if (_step == Step::GrabBall && ball().m_owner()) {
        matchView().ShowIconTip(true);
        ShowTip(1, false);
        PointAt(goal, 5);
        _step = Step::Move1;
    } else if (_step == Step::Move1 && MatchUtils::HorizonalDistance(mainRole().position(), goal) <= IM::Number::one) {
        Complete();
    }
}

void PractiseBehaviourMove::Complete() {
    // Set first, so that the following ticks can't complete the drill again.
    _step = Step::Complete;
    matchView().ShowIconTip(true);
    ShowTip(2, false);
    m_mark->SetActive(false);
    _tip_on_scene->SetActive(false);
    matchView().HideTouchGuide();
    onOver();
    StartRoutine(isCompletedAlready() ? LeaveSoon() : Step_Complete());
}

Routine PractiseBehaviourMove::LeaveSoon() {
    co_await WaitSeconds(2);
    ReturnToList();
}

// ------------------------------------------------------------------------------------------------------------- passing

void PractiseBehaviourPass::OnFirstStart() {
    mainRole().eventHandler->AddListener(this, 0);
    matchView().onTipClick = [this] { OnTipClick(); };
}

void PractiseBehaviourPass::OnStart() {
    PractiseBehaviour::OnStart();
    // Forgets a pass that was in the air when the drill was restarted, or it would count for the
    // new run.
    passer = nullptr;
    BeginWithBall(*match, mainRole());
    if (in_tutorial()) Enter(Step::TipPassIntro, 0, true, false);
}

// The partner stands at least two units to the side: if both points have x = 0, he is moved to x =
// 2. The two players face each other.
bool PractiseBehaviourPass::ResetPlayerPos() {
    const IM::Vector3 own = match->tables->points.ThreePTCenter.transform.position;
    IM::Vector3 partners = match->tables->points.FreeThrowCenter.transform.position;
    // The camera is behind the pupil, who would hide a partner right in front of him.
    partners.x = IM::Math::Max(partners.x, own.x + IM::Number::two);
    Place(*MateOf(mainRole()), partners, IM::Vector3::back);
    Place(mainRole(), own, IM::Vector3::forward);
    return true;
}

// In the tutorial part a command is valid only in the step that teaches it. GameUpdate() uses the
// same answer to highlight the buttons, so the highlight and the permission can't disagree.
bool PractiseBehaviourPass::IsCommandValid(Command command) const {
    switch (command) {
        case Command::Pass:
            return !in_tutorial() || step == Step::TipPass;
        case Command::RequireBall:
            return !in_tutorial() || step == Step::TipRequire;
        case Command::Shoot:
            return !in_tutorial();
        default:
            return false;
    }
}

// Steps that wait for a tap have an arrow and block the input. TipWellDone blocks it too but has
// no arrow, because a timer ends it.
void PractiseBehaviourPass::Enter(Step next, size_t tip, bool hasArrow, bool mayAct) {
    step = next;
    ShowTip(tip, hasArrow);
    EnableInput(mayAct);
}

void PractiseBehaviourPass::OnTipClick() {
    if (!in_tutorial()) return;
    if (step == Step::TipPassIntro) {
        Enter(Step::TipPass, 1, false, true);
    } else if (step == Step::TipRequireIntro) {
        Enter(Step::TipRequire, 3, false, true);
    } else if (step == Step::TipRepractise) {
        FinishObjective(true);
        matchView().HideGuideTip();
        EnableInput(true);
    }
}

void PractiseBehaviourPass::GameUpdate(IM::Number deltaTime) {
    // In the tutorial part the pupil has to call for the ball, so he can't pick up what his partner drops.
    mainRole().m_alwaysForbiddenPickup = in_tutorial();
    // A pass is reported when it ends, not when it begins. While the ball is in the air its passer
    // is remembered; in the first tick after that, exchange() clears him, so OnPassed() runs once
    // for each pass.
    if (ball().m_ballState() == BallState::eUseBall_Pass) {
        if (!passer) passer = ball().m_passer;
    } else if (passer) {
        OnPassed(*std::exchange(passer, nullptr));
    }
    for (const Command command : {Command::Pass, Command::RequireBall}) {
        matchView().HighlightButton(command, in_tutorial() && IsCommandValid(command));
    }
}

// In the tutorial part, the pupil's pass leads to TipWellDone, then after two seconds to
// TipRequireIntro, and a tap leads to TipRequire. The partner's pass then ends the part with
// TipRepractise. Later, only the pupil's own passes count.
void PractiseBehaviourPass::OnPassed(const Player& from) {
    const bool isPupil = &from == &mainRole();
    if (!in_tutorial()) {
        if (isPupil) FinishObjective(true);
        return;
    }
    matchView().ShowIconTip(true);
    if (!isPupil) {
        onTutorialOver();
        return Enter(Step::TipRepractise, 5, true, false);
    }
    Enter(Step::TipWellDone, 4, false, false);
    StartRoutine(AskForBallSoon());
}

Routine PractiseBehaviourPass::AskForBallSoon() {
    co_await WaitRealSeconds(2);
    // If the drill was restarted during the wait, the step is a different one, and its tip must
    // stay.
    if (step == Step::TipWellDone) Enter(Step::TipRequireIntro, 2, true, false);
}

void PractiseBehaviourPass::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    const bool isAttack =
        animEvent == AnimEvent::eShoot || animEvent == AnimEvent::eDunk || animEvent == AnimEvent::eLayup;
    // The drill is about passing, so an attack on the basket ends the attempt as failed.
    if (isAttack && isTutorialPartOver()) FinishObjective(false);
}

// ------------------------------------------------------------------------------------------------------------ shooting

void PractiseBehaviourShoot::OnMatchSetted() {
    Player& pupil = mainRole();
    pupil.m_StateMachine->ReplaceState(
        std::make_unique<PlayerState_PrepareToShoot_ForceShoot>(*pupil.m_StateMachine, *match));
    pupil.shootStrength->mode = ShootStrength::Mode::Absolute;
    pupil.eventHandler->AddListener(this, 0);
    UBasket& basket = *match->mCurScene->mBasket;
    ListenToGoals([this](const UBasketball&) { OnBasketResult(true); });
    m_subscriptions.push_back(basket.onNoGoal.Add([this](UBasket*, UBasketball*) { OnBasketResult(false); }));
    matchView().onTipClick = [this] { OnTipClick(); };
}

void PractiseBehaviourShoot::OnStart() {
    PractiseBehaviour::OnStart();
    m_misses = 0;
    Reset();
    ShowPartner(!in_tutorial());
    if (in_tutorial()) Enter(Step::Tip0, true);
}

void PractiseBehaviourShoot::Reset() {
    shooting = false;
    BeginWithBall(*match, mainRole());
    // BeginWithBall() leaves the match in its opening state. Going on to ePlaying at once lets the
    // pupil shoot without delay.
    match->m_stateMachine->SetState(MatchStateType::ePlaying);
}

bool PractiseBehaviourShoot::ResetPlayerPos() {
    Place(mainRole(), match->tables->points.ThreePTCenter.transform.position, IM::Vector3::forward);
    Place(*MateOf(mainRole()), BasketPoint(*match) + IM::Vector3::back * IM::Number::half, IM::Vector3::back);
    return true;
}

// After two misses in the tutorial part every shot goes in, so that everybody sees the rest of the drill.
IM::PrecNumber PractiseBehaviourShoot::AdjustShootRate(Player& shooter, IM::PrecNumber rate) const {
    constexpr int kMostMisses = 2;
    // With no miss or one miss the rate stays as it is; from the second on, it is one.
    return in_tutorial() && m_misses >= kMostMisses ? IM::PrecNumber::one : rate;
}

// Hiding the view isn't enough: an unseen partner could still run, pick up the ball or stand in
// the pupil's way. So control, pickup and collision are switched together with the view.
void PractiseBehaviourShoot::ShowPartner(bool isShown) {
    Player& partner = *MateOf(mainRole());
    partner.set_operMode(isShown ? PlayerOperMode::AI : PlayerOperMode::None);
    partner.m_alwaysForbiddenPickup = !isShown;
    partner.m_moveCollider->enabled = isShown;
    PlayerView& view = *matchView().GetPlayerView(partner.index);
    isShown ? view.Show() : view.Hide();
}

bool PractiseBehaviourShoot::IsCommandValid(Command command) const {
    return command == Command::Shoot && (!in_tutorial() || step == Step::Tip1 || step == Step::Tip2);
}

void PractiseBehaviourShoot::Enter(Step next, bool waitsForTap) {
    step = next;
    // The step's number is also the index of its tip, so the order of the steps and that of the
    // tips must stay the same.
    ShowTip(static_cast<size_t>(next), waitsForTap);
    EnableInput(!waitsForTap);
}

void PractiseBehaviourShoot::OnTipClick() {
    // The first tap only opens the way to the shot. A tap counts again at Tip3, after a goal,
    // where it ends the tutorial part; taps in other steps are ignored.
    if (step == Step::Tip0) return Enter(Step::Tip1, false);
    if (step != Step::Tip3) return;
    step = Step::TipEnd;
    EnableInput(true);
    matchView().HideGuideTip();
    FinishObjective(true);
    ShowPartner(true);
}

void PractiseBehaviourShoot::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    if (animEvent == AnimEvent::ePrepareToShoot) StopBarIfReleased(*sender);
    if (animEvent == AnimEvent::eShoot) shooting = true;
}

void PractiseBehaviourShoot::OnBasketResult(bool isGoal) {
    // exchange() comes first, so the flag is cleared after a miss as well. A goal without a shot
    // reported by the pupil's event handler doesn't count as scored.
    const bool hasScored = std::exchange(shooting, false) && isGoal;
    if (!in_tutorial()) return FinishObjective(hasScored);
    if (hasScored) {
        onTutorialOver();
        return Enter(Step::Tip3, true);
    }
    ++m_misses;
    Enter(Step::Tip2, false);
    matchView().ShowIconTip(false);
    StartRoutine(ResetAfterBounce());
}

Routine PractiseBehaviourShoot::ResetAfterBounce() {
    // Waits until somebody has the ball, or until it is loose and has touched the floor at least
    // once, so that the miss can be seen before the ball is back in the pupil's hands.
    while (!ball().m_owner() && (ball().m_ballState() != BallState::eLoseBall || ball().m_bounceCnt < 1))
        co_await NextFrame();
    Reset();
    ShowPartner(true);
}

void PractiseBehaviourShoot::GameUpdate(IM::Number deltaTime) {
    // Checked in each tick, so the highlight goes out while the ball is in the air and returns
    // with the ball.
    matchView().HighlightButton(Command::Shoot,
                                in_tutorial() && IsCommandValid(Command::Shoot) && mainRole().m_bWithBall());
}

}  // namespace hc
