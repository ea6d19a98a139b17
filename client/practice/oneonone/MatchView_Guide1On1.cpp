/*
 * Presents the guide's steps and leads the players through them. The constructor hooks
 * OnStepForward into the match; from there, a step starts a plain method or, if it has to wait for
 * something in the match, a coroutine. Dialogues pause the match through Say, and their callbacks
 * end the pause or lead on to a button prompt. Some steps also switch the players' control modes
 * and order the opponent's moves, which in turn make the match take its next step. The widgets
 * exist only after OnBegin with the guide on, and the tip methods rely on that.
 */
#include "client/practice/oneonone/MatchView_Guide1On1.h"

#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/hud/HudParts.h"
#include "client/hud/IMatchUI.h"
#include "client/hud/input/UController.h"
#include "client/hud/states/MatchStateViewOver.h"
#include "client/practice/match/AI_PractiseSkill.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/oneonone/GameMatch_Guide1ON1.h"
#include "client/practice/widgets/Hints.h"
#include "client/practice/widgets/UIPlayPlot.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/session/Client.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/ui/widgets/GuideTip.h"
#include "client/views/ViewSpace.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/players/Stamina.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

using Lesson = GuideStep1ON1;
using Sound = MatchSoundEvent;

constexpr float kDialogSeconds = 5, kWarningSeconds = 3;

// Example: "TipOff" looks up the text MATCH_GUIDE_TIP_TipOff.
std::string TextOf(const std::string& name) {
    return CommonFunction::GetConstString("MATCH_GUIDE_TIP_" + name);
}

void PlaySound(Sound sound) {
    MatchSoundPlayer::Instance().PlaySound(sound);
}

void Pause(bool pause) {
    Client::Current()->set_pause(pause);
}

void ShowCountDown(bool isShown) {
    ShowPart(BasePanel(), "UIBeginCounter(Clone)", isShown);
}

// Throws if the template is missing, so callers can use the reference without a test.
SceneObject& MakeWidget(const std::string& name) {
    SceneObject* const object = Hints::Make("Prefab/GUI/" + name, &UIManager::Current()->BasePanel());
    if (!object) throw MissingError(Format("There is no template {0}.", name));
    return *object;
}

GuideTip& MakeTip(const std::string& name) {
    GuideTip& tip = MakeWidget(name).GetOrAdd<GuideTip>();
    tip.set_firstButtonVisible(false);
    tip.Hide();
    return tip;
}

// Makes the opponent's move come at the moment when the lesson needs it, instead of waiting for
// his AI to choose it.
void Order(const Player& player, AIStateType state) {
    player.m_aiMgr->SetTransaction(state, IM::Number::FromInt(10000), true);
}

}  // namespace

MatchView_Guide1On1::MatchView_Guide1On1(GameMatch_Guide1ON1& match) : MatchView(match), m_guide(match) {
    // Captures a Ref and tests it, because the match keeps this callback and may call it when the
    // view is gone.
    match.onStepForward = [view = Ref<MatchView_Guide1On1>(this)](Lesson step) {
        if (view) view->OnStepForward(step);
    };
}

bool MatchView_Guide1On1::EnableCheckBallTip() const {
    // Relies on the order of the enum: false at LooseBall (7), true from ClearBall (8) on, the
    // step that explains this rule.
    return !m_guide.enableGuide || m_guide.mGuideStep() > Lesson::LooseBall;
}

bool MatchView_Guide1On1::EnableAssistTips() const {
    return !m_guide.enableGuide;
}

// ---- life cycle

// Creates the widgets of the guide. The constructor would be too early: there the match has no ball yet, and hasn't
// decided whether it guides the player.
void MatchView_Guide1On1::OnBegin() {
    // Without the guide, the widgets stay null. That is why other overrides test enableGuide
    // before they call HideTips.
    if (!m_guide.enableGuide) return;
    _guideTipLarge = MakeTip("GuideTip_2");
    _guideTipSmall = MakeTip("GuideTip_3");
    _dialog = PartOf<UIPlayPlot>(MakeWidget("UIPlayPlot"), ".");
    _dialog->bPractise = true;
    _dialog->Hide();
    // Warns the pupil after a shot with a defender in front of him. The tip hides itself, since no
    // step is waiting for it.
    m_shot = _match.mCurScene->mBall()->onShoot.Add([this](UBasketball* ball) {
        if (ball->m_actor != mainRole() || !mainRole()->IsDefended()) return;
        ShowTip("ShootUndefended");
        _guideTipSmall->AutoHide(kWarningSeconds);
    });
}

void MatchView_Guide1On1::CreateCustomGUI() {
    // The base class comes first, because m_uiMatch is used right after it. The test covers a
    // match without this UI.
    MatchView::CreateCustomGUI();
    if (m_uiMatch && m_guide.enableGuide) m_uiMatch->set_enableBack(false);
}

// Can run at any moment of the lesson, even in the middle of a dialogue or before OnBegin. So it
// ends the pause, and tests each widget before destroying it.
void MatchView_Guide1On1::OnDestroy() {
    if (Client::Current()) Pause(false);
    // The handlers use the tips, so they are disconnected before the tips are destroyed.
    m_shot = {};
    m_pause = {};
    for (const Command command : {Command::Shoot, Command::Defense})
        Hints::HighlightButton(m_uiController.get(), command, false);
    DestroyIndicator();
    for (const Ref<GuideTip>& tip : {_guideTipLarge, _guideTipSmall}) {
        if (tip) tip->object().Destroy();
    }
    if (_dialog) _dialog->object().Destroy();
    MatchView::OnDestroy();
}

void MatchView_Guide1On1::OnEnterState(MatchState* lastState, MatchState* state) {
    const bool isLast = m_guide.enableGuide && state->m_eState == MatchStateType::eOver;
    // Set before the base class handles the new state, so that the ending knows about the guide
    // from its start.
    if (isLast) dynamic_cast<MatchStateViewOver&>(*GetStateView(MatchStateType::eOver)).enableGuide = true;
    MatchView::OnEnterState(lastState, state);
    if (!isLast) return;
    HideTips();
    DestroyIndicator();
    StartCoroutine(EndGuideWhenDone());
}

// After the last step, the notice "The ball changes hands" may appear in the tip's place.
void MatchView_Guide1On1::OnGrabBall(UBasketball* ball, bool bCatch) {
    MatchView::OnGrabBall(ball, bCatch);
    if (m_guide.enableGuide && m_guide.mGuideStep() == Lesson::Done) HideTips();
}

// Holds back the ending until it has reported m_done and the dialogue is hidden. Without the last
// line, m_canMoveNext would not be set here and the ending could wait for it in vain.
Routine MatchView_Guide1On1::EndGuideWhenDone() {
    auto& ending = dynamic_cast<MatchStateViewOver&>(*GetStateView(MatchStateType::eOver));
    while (!ending.m_done) co_await NextFrame();
    _dialog->Hide();
    ending.m_canMoveNext = true;
}

// ---- the steps

void MatchView_Guide1On1::OnStepForward(Lesson step) {
    // Called from within set_mGuideStep, in the middle of a simulation turn, so it must not block.
    // Steps without a case, such as FirstGoal and Done, just clear the tips.
    switch (step) {
        case Lesson::TipOff:
            return ExplainTipOff();
        case Lesson::Jump:
            return AskForJump();
        case Lesson::ShotClock:
            return StartCoroutine(ExplainShotClock());
        case Lesson::FirstShot:
            HighlightTime(false);
            PlaySound(Sound::Voiceover2);
            return StartCoroutine(AskForShot("OffenseGuide", step));
        case Lesson::Defend:
            return ExplainDefence();
        case Lesson::LooseBall:
            return StartCoroutine(LeadToLooseBall());
        case Lesson::ClearBall:
            PlaySound(Sound::CheckBallGuide);
            return ShowTip("CheckBall");
        case Lesson::SecondShot:
            PlaySound(Sound::Voiceover4);
            return StartCoroutine(AskForShot("Shoot2", step));
        default:
            return HideTips();
    }
}

void MatchView_Guide1On1::ExplainTipOff() {
    PlaySound(Sound::Dialog1);
    // Say has hidden the count-down and paused the match; both are undone here, after the pupil
    // has read the line.
    Say(UIPlayPlot::kRight, *m_guide.homePlayer(), "TipOff", [] {
        ShowCountDown(true);
        Pause(false);
    });
}

void MatchView_Guide1On1::AskForJump() {
    ShowTip("ClickRebound");
    PlaySound(Sound::Voiceover1);
    // The callback is empty, because WaitForButton removes the ring and the tip itself. The step
    // ends later, when the ball is grabbed.
    WaitForButton(Command::Rebound, [] {});
}

// Waits for the landing first, because the dialogue pauses the match and would freeze the pupil in
// the air.
Routine MatchView_Guide1On1::ExplainShotClock() {
    while (!m_guide.homePlayer()->m_bOnGround) co_await NextFrame();
    PlaySound(Sound::Dialog3);
    HighlightTime(true);
    Say(UIPlayPlot::kRight, *m_guide.awayPlayer(), "CounterWarning", [this] {
        ShowTip("OffenseGuide");  // already now, because FirstShot begins only with the next simulation turn
        // Without this flag, the match would stay at ShotClock. It is set before the pause ends,
        // so the next turn can already see it.
        m_guide.waitingStep4 = true;
        Pause(false);
    });
}

// Takes the tip by value, because a coroutine can outlive the caller's temporary string, and a
// reference would dangle. The ring stays on the button until the pupil no longer has the ball.
Routine MatchView_Guide1On1::AskForShot(std::string tip, Lesson step) {
    Player& pupil = *m_guide.homePlayer();
    pupil.set_m_enableAction(true);
    ShowTip(tip);
    Hints::HighlightButton(m_uiController.get(), Command::Shoot, true);
    while (pupil.m_bWithBall()) co_await NextFrame();
    Hints::HighlightButton(m_uiController.get(), Command::Shoot, false);
    // After the first shot the tip stays until the next step replaces or hides it. After the
    // second, the lesson is over: the pupil may move freely, and the opponent, switched to None in
    // LeadToLooseBall, gets his AI back.
    if (step != Lesson::SecondShot) co_return;
    pupil.m_enableMovement = true;
    m_guide.awayPlayer()->set_operMode(PlayerOperMode::AI);
    HideTips();
}

// Takes the control from the pupil until LeadToLooseBall returns it, so that his input can't
// disturb the scripted duel. The callback doesn't end the pause, because the button prompt that
// follows needs it too.
void MatchView_Guide1On1::ExplainDefence() {
    PlaySound(Sound::Dialog6);
    m_guide.homePlayer()->set_operMode(PlayerOperMode::None);
    Say(UIPlayPlot::kLeft, *m_guide.awayPlayer(), "SwitchBall", [this] { AskForDefence(); });
}

void MatchView_Guide1On1::AskForDefence() {
    ShowTip("Defense");
    PlaySound(Sound::Voiceover3);
    // The press starts both sides of the duel. The opponent's stamina is refilled before his
    // crossover is ordered, so that it can't fail for lack of it. The pupil is put into defence by
    // code, since his own control is off. When the crossover ends, the match goes on to LooseBall.
    WaitForButton(Command::Defense, [this] {
        m_guide.awayPlayer()->m_stamina->ResetStamina();
        Order(*m_guide.awayPlayer(), AIStateType::eCrossOver);
        Player& pupil = *m_guide.homePlayer();
        AI_PractiseSkill::Basic(Command::Defense)(pupil);
        pupil.m_StateMachine->SetState(PlayerStateType::eDefense, true);
    });
}

Routine MatchView_Guide1On1::LeadToLooseBall() {
    Player& rival = *m_guide.awayPlayer();
    const UBasketball& ball = *_match.mCurScene->mBall();
    // The step begins while the opponent is leaving his crossover state. One frame later, the
    // state machine has had time to move on, and its current state can be asked.
    co_await NextFrame();
    while (!rival.m_StateMachine->m_curState()->IsCommandValid(Command::Shoot)) co_await NextFrame();
    // Ordered as soon as his state accepts a shot. The match makes this shot miss, which frees the
    // ball.
    Order(rival, AIStateType::eShoot);
    while (rival.m_bWithBall()) co_await NextFrame();
    // The opponent stands still from here on, so the pupil, who gets his control back, can reach
    // the ball first.
    rival.set_operMode(PlayerOperMode::None);
    m_guide.homePlayer()->set_operMode(PlayerOperMode::Input);
    ShowTip("LooseBall", true);

    // The marker needs a fixed place, so this waits until the ball is loose and at rest. If the
    // pupil has taken it before that, the step is already ClearBall, and no marker is needed.
    while (ball.m_ballState() != BallState::eLoseBall || ball.curVel != IM::Vector3::zero) {
        if (m_guide.mGuideStep() != Lesson::LooseBall) co_return;
        co_await NextFrame();
    }
    _goBallIndicator = Hints::Make("Prefab/Indicator/Position");
    // Leaves out the height, so that the marker lies on the floor.
    _goBallIndicator->transform.set_position(ToStage(MatchUtils::Horizontal(ball.position())));
    _goArrowLineEffect = Hints::Make("Prefab/Indicator/PlayerArrowLineEffect",
                                     GetPlayerView(m_guide.homePlayer()->index)->sceneObject());
    while (!ball.m_owner() && _goArrowLineEffect) co_await NextFrame();
    // Reached when somebody owns the ball, or when the arrow is already gone, for example because
    // the match has ended.
    DestroyIndicator();
}

// ---- dialogue, tips and markers

void MatchView_Guide1On1::Say(int side, const Player& speaker, const std::string& name, std::function<void()> then) {
    Pause(true);
    ShowCountDown(false);
    // Keeps a copy of `then`, because the dialogue calls it after Say has returned. The dialogue
    // is hidden first, so the callback can show something new.
    _dialog->onNext = [this, then] {
        _dialog->Hide();
        then();
    };
    _dialog->Show(side, speaker.m_id(), TextOf(name), kDialogSeconds);
}

void MatchView_Guide1On1::ShowTip(const std::string& name, bool isLarge) {
    // Hides both designs, since the previous tip may have used the other one.
    HideTips();
    GuideTip& tip = isLarge ? *_guideTipLarge : *_guideTipSmall;
    tip.set_tip(TextOf(name));
    tip.Show();
    if (isLarge && m_uiController) m_uiController->set_visible(!GlobalConst::GIS_RECORD_VEDIO_HIDE_ALL());
}

void MatchView_Guide1On1::HideTips() {
    _guideTipLarge->Hide();
    _guideTipSmall->Hide();
}

void MatchView_Guide1On1::WaitForButton(Command command, std::function<void()> then) {
    Hints::HighlightButton(m_uiController.get(), command, true);
    // Clears the ring and the tip before calling `then`, so that a tip shown by the callback isn't
    // hidden again.
    m_pause.UntilPressed(*this, {command}, [this, command, then] {
        Hints::HighlightButton(m_uiController.get(), command, false);
        HideTips();
        then();
    });
}

void MatchView_Guide1On1::HighlightTime(bool on) {
    const SceneObject* const ring =
        ResourceLoadManager::Instance().LoadPrefab("Prefab/GUI/TapEffect", true, ResourceTag::etGameMatch);
    if (m_uiMatch) m_uiMatch->HightlightTime(on, ring);
}

// May be called repeatedly, and before any marker exists: a Ref that is empty or whose object is
// gone is skipped.
void MatchView_Guide1On1::DestroyIndicator() {
    for (const Ref<SceneObject>& marker : {_goBallIndicator, _goArrowLineEffect}) {
        if (marker) marker->Destroy();
    }
}

}  // namespace hc
