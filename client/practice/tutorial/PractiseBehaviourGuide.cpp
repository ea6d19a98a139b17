/*
 * Drives a scripted match as a chain of steps. ListObjectives puts the first step's id in
 * readyStepID; each GameUpdate polls the running step, ends it if stepFinished is set, and runs
 * the step that readyStepID names. RunStep applies the settings of a step, while EndStep removes
 * its effects, pause and disabled actions and picks the successor by stepFailed. The tap handlers
 * set stepFinished and leave the change of step to GameUpdate. When there is no successor,
 * Step_Over ends the match, waits until the account has advanced, and changes the scene.
 */
#include "client/practice/tutorial/PractiseBehaviourGuide.h"

#include <set>

#include "client/account/MainPlayer.h"
#include "client/common/GlobalConst.h"
#include "client/hud/input/InputReader.h"
#include "client/hud/input/UController.h"
#include "client/net/Links.h"
#include "client/practice/LessonStatistics.h"
#include "client/practice/match/MatchEngine.h"
#include "client/practice/match/MatchView_Practise.h"
#include "client/practice/widgets/Hints.h"
#include "client/practice/widgets/UIPlayPlot.h"
#include "client/session/Client.h"
#include "client/session/match/VirtualGameServer.h"
#include "client/ui/SceneLoading.h"
#include "client/ui/SceneManager.h"
#include "client/ui/Screens.h"
#include "client/ui/UIForm.h"
#include "client/ui/UIManager.h"
#include "client/ui/audio/MatchSoundPlayer.h"
#include "client/ui/widgets/GuideTip.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Login.h"
#include "schema/msg/Newcomer.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"
#include "stage/touch/BoxCollider.h"
#include "stage/touch/UICamera.h"
#include "stage/widgets/Button.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"

namespace hc {

namespace {

// Step_Over stays in its loop until the account's CreateStep has reached at least this value.
constexpr uint32_t kCreateStepAfterTutorial = 2;
constexpr double kSecondsBetweenRequests = 3, kSecondsBeforeWelcome = 1.5, kSecondsOfPraise = 2;

// A step whose outcome is also counted as an event of its own in the statistics.
struct CountedEnd {
    uint32_t step;
    bool hasFailed;
    const char* event;
};
// A row counts only if both step and outcome match: 132 has one event for success and another for
// failure, while a failed 131 matches no row.
constexpr CountedEnd kCountedEnds[] = {
    {131, false, "practiceStepShootClick"},
    {132, false, "practiceStepShootSucceed"},
    {132, true, "practiceStepShootFailed"},
    {208, true, "practiceStepReboundFailed"},
};

// Without a current camera, no button counts as touched.
bool IsTouched(const Button& button) {
    const UICamera* const camera = UICamera::Current();
    return camera && camera->IsHolding(button.object());
}

// A step 7 named "Run" gives stepID "7" and stepName "7_Run"; a step without a name gets no
// stepName entry.
LessonStatistics::Facts FactsOf(const PractiseStep& step) {
    LessonStatistics::Facts facts = {{"stepID", std::to_string(step.ID)}};
    if (!step.name.empty()) facts.emplace_back("stepName", Format("{0}_{1}", step.ID, step.name));
    return facts;
}

}  // namespace

// ListObjectives and GameUpdate read the chain through this method and GetStep. Both are virtual,
// so a subclass can supply other steps without changing the loop.
const PractiseStep* PractiseBehaviourGuide::GetFirstStep() const {
    return ConfigManager::GetConfig<PractiseStepConfig>()->GetFirstStep();
}

const PractiseStep* PractiseBehaviourGuide::GetStep(uint32_t id) const {
    return ConfigManager::GetConfig<PractiseStepConfig>()->GetStep(id);
}

// Lets callers that may run between two steps read default fields instead of testing m_step. The
// empty step is static, so the returned reference stays valid.
const PractiseStep& PractiseBehaviourGuide::step() const {
    static const PractiseStep kEmpty;
    return m_step ? *m_step : kEmpty;
}

Player* PractiseBehaviourGuide::GetPlayer(int index) const {
    Player* const player = match->playerMgr->GetPlayerByIndex(index);
    if (!player) Debug::LogErrorFormat("PractiseStep, Can't find player, index: {0} step: {1}", index, step().ID);
    return player;
}

// Searches the markers first. Some markers have a number as their name, and so do many other objects in the scene.
SceneObject* PractiseBehaviourGuide::GetSceneObject(const std::string& name) const {
    SceneObject* found = m_markers ? m_markers->Find(name) : nullptr;
    try {
        // The tag search throws for an unknown tag. The catch turns that into a miss, which lets a
        // plain object name reach the search by name below.
        if (!found) found = World::Instance().FindByTag(name);
    } catch (const MissingError&) {  // there is no tag with this name
    }
    if (!found) found = World::Instance().Find(name);
    if (!found) Debug::LogErrorFormat("PractiseStep, Can't find scene obj, name or tag: {0} step:{1}", name, step().ID);
    return found;
}

// ---- setting up

void PractiseBehaviourGuide::OnMatchSetted() {
    SetUpPlayers();
}

// The controls start hidden. ShowDialog makes them visible once a step has neither a track nor a
// dialog.
void PractiseBehaviourGuide::OnCreateUIController(UController& controller) {
    Hints::SkipEntryAnimation(controller);
    controller.set_visible(false);
}

// The markers come first because GetSceneObject searches them for the places that steps name.
// ListObjectives sets readyStepID, which makes the next GameUpdate run the first step.
void PractiseBehaviourGuide::OnFirstStart() {
    LessonStatistics::CountAndMark("begin_guide");
    LessonStatistics::ReportTimeBetween("enter_loginScene", "begin_guide", "loginToGuideTime");
    m_markers = props.Show(kMarkers);
    CreateWidgets();
    ListenToMatch();
    ListObjectives();
}

// The widgets are made once and shared by the steps, which only fill, show and hide them. The
// dialog, the track player and the tip each report back through a handler that can finish the
// running step.
void PractiseBehaviourGuide::CreateWidgets() {
    plot = PartOf<UIPlayPlot>(props.ShowOnScreen("Prefab/GUI/UIPlayPlot"), ".");
    plot->Hide();
    plot->onNext = [this] { OnPlotNext(); };
    plot->bPractise = true;

    MatchView_Practise& view = matchView();
    view.trackPlayer.onFinish = [this] { OnTrackPlayNext(); };
    view.HideSignal();
    view.HideTitle();
    view.HideBackButton();

    guideTip = props.ShowOnScreen("Prefab/GUI/GuideTip_3").GetOrAdd<GuideTip>();
    guideTip->transform().set_localPosition(GlobalConst::STANDARD_TIP_POS);
    guideTip->set_firstButtonVisible(false);
    guideTip->set_enableFullscreenClick(false);
    guideTip->onFullscreenClick = [this](SceneObject*) { OnGuideTipClick(); };
    guideTip->Hide();
}

void PractiseBehaviourGuide::ListObjectives() {
    m_objectives.Attach(props.ShowOnScreen("Prefab/GUI/MatchGuideObjectivePane"));
    const PractiseStep* at = GetFirstStep();
    readyStepID = at ? at->ID : 0;
    // Follows only the next links, so an objective reached solely through failNext isn't listed.
    // The set ends the walk at the first repeated id: for the chain 1, 2, 3, 2 it visits 1, 2 and
    // 3, then stops instead of looping forever.
    for (std::set<uint32_t> seen; at && seen.insert(at->ID).second; at = at->next != 0 ? GetStep(at->next) : nullptr) {
        if (at->startObjective.first != 0) m_objectives.Add(at->startObjective.first, at->startObjective.second);
    }
}

void PractiseBehaviourGuide::OnStart() {
    _free_mode = false;
    PractiseBehaviour::OnStart();
}

// ---- running the steps

void PractiseBehaviourGuide::GameUpdate(IM::Number deltaTime) {
    // A step is first polled in the turn after the one that ran it, so its running time goes from
    // 0 to that turn's deltaTime before the check.
    if (m_step) {
        stepRunningTime += static_cast<float>(deltaTime);
        PollConditions();
    }
    // Ending and running share one turn, so the match doesn't advance without a step in between.
    // If there is no successor, EndStep starts Step_Over itself and leaves readyStepID at 0, which
    // keeps the block below from starting it again.
    if (m_step && stepFinished) EndStep();
    if (readyStepID != 0) {
        // Clears the id while reading it, or the same step would run again every turn. An id
        // without a step in the table also ends the tutorial.
        m_step = GetStep(std::exchange(readyStepID, 0));
        if (m_step) {
            RunStep();
        } else {
            StartRoutine(Step_Over());
        }
    }
    // The match starts the shot clock when play begins, a player wins the ball or a shot touches the ring. In a step
    // without clocks, it must be stopped again: if it ran out, the player would lose the ball for good.
    if (m_step && m_step->timing != 1 && !match->m_gameTime->m_count24TimeStop) Timing();
}

void PractiseBehaviourGuide::RunStep() {
    Debug::LogFormat("PractiseStep: Run step:{0} {1}", m_step->ID, m_step->name);
    LessonStatistics::CountStep("practiceStep_begin", m_step->ID, FactsOf(*m_step));
    // Cleared before the settings are applied, so that a finish signalled during the setup is kept
    // for the next GameUpdate.
    stepFinished = stepFailed = false;
    StartObjective();
    GameBegin();
    Timing();
    ShowDialog();
    PlaySound();
    ShowVoiceover();
    SetOppo();
    PlayTrack();
    SetCanPick();
    SetVisibility();
    SetBallOwner();
    PositionObjects();
    OrientateObjects();
    SetZoneConstrain();
    SetBehaviour();
    SetActionHint();
    SetDisabledAction(true);
    SetScreenEffect();
    SetSceneEffect();
    SetSceneTip();
    SetTimeScale();
    SetCameraTarget();
    stepRunningTime = 0;
}

// m_step must stay set until the successor is chosen, because the counting and the clean-up read
// it too. stepFailed keeps its value here and is reset by RunStep.
void PractiseBehaviourGuide::EndStep() {
    // Stops the flight only now, so that the next step begins in the same frame.
    if (!m_step->trackplayRes.empty()) matchView().StopTrack();
    Debug::LogFormat("PractiseStep, End step:{0} Success:{1}", m_step->ID, !stepFailed);
    CountEndOfStep();
    if (!stepFailed) {
        LessonStatistics::SendStep(m_step->ID);
        EndObjective();
    } else if (m_step->mustGoal) {
        ++m_failedGoals;
    }
    stepFinished = false;
    ClearPresentation();
    SetDisabledAction(false);
    RestoreTimeScale();
    // With next 12 and failNext 10, a success leads to 12 and a failure to 10. A link of 0, or
    // IS_GUIDE being off, ends the chain.
    readyStepID = !GlobalConst::Instance().IS_GUIDE ? 0 : stepFailed ? m_step->failNext : m_step->next;
    m_step = nullptr;
    if (readyStepID == 0) StartRoutine(Step_Over());
}

// If step 132 fails, this counts practiceStepShootFailed, then sends practiceStep_end with the
// fact "132_true". The duration refers to practiceStep_begin132, which is the event name from
// RunStep followed by the id.
void PractiseBehaviourGuide::CountEndOfStep() const {
    const uint32_t id = m_step->ID;
    for (const CountedEnd& end : kCountedEnds) {
        if (end.step == id && end.hasFailed == stepFailed) LessonStatistics::Count(end.event);
    }
    LessonStatistics::Facts facts = FactsOf(*m_step);
    facts.emplace_back("stepFailed", Format("{0}_{1}", id, stepFailed ? "true" : "false"));
    LessonStatistics::CountStep("practiceStep_end", id, facts);
    LessonStatistics::ReportDuration("practiceStep_time", Format("practiceStep_begin{0}", id), id, facts);
}

void PractiseBehaviourGuide::RequestCreateStep() {
    Links::Instance().SendToPlatform(msg::MsgID::CreateStepInID, msg::CreateStepIn{});
}

// Runs over many frames. It checks CreateStep each frame but repeats the request only after 3
// seconds: if it asked at 10.0, it asks again in the first frame at or after 13.0. Nothing but a
// sufficient CreateStep leaves the loop.
Routine PractiseBehaviourGuide::Step_Over() {
    match->GameOver();
    RequestCreateStep();
    onOver();
    LessonStatistics::CountAndMark("practiceStep_over");
    Debug::Log("Guide over, wait CreateStep 2");
    double asked = Clock::Seconds();
    while (MainPlayer::Instance().CreateStep < kCreateStepAfterTutorial) {
        co_await NextFrame();
        if (Clock::Seconds() < asked + kSecondsBetweenRequests) continue;
        RequestCreateStep();
        asked = Clock::Seconds();
    }
    // Praises the player while he waits for the next scene.
    props.ShowOnScreen("Prefab/GUI/MatchGuideObjectiveFinish");
    InputReader::Instance().set_enabled(true);
    co_await WaitSeconds(kSecondsBeforeWelcome);
    Client::Current()->Reset();
    // Read after the wait, just before the change of scene. A MasterID of 0 leads to the welcome
    // scene, any other to the hall.
    const bool isComplete = MainPlayer::Instance().MasterID() != 0;
    SceneManager::Instance().ChangeScene(isComplete ? GlobalConst::SCENE_HALL : GlobalConst::SCENE_WELCOME);
    SceneLoading::Show();
}

// ---- objectives

void PractiseBehaviourGuide::StartObjective() {
    const auto& [id, key] = step().startObjective;
    if (id != 0) {
        Debug::LogFormat("PractiseStep, step:{0} Start objective: {1}, {2}", step().ID, id, key);
        // Parks the id instead of starting it directly. While the previous objective is still
        // being ticked off, it stays here until StartNextObjectiveAfter takes it; a later step
        // that names another objective replaces it.
        m_nextObjective = id;
    }
    // The exchange empties the slot, so an objective is started once. A slot of 0 does nothing, as
    // ListObjectives never adds that id.
    if (!m_isTickingOff) m_objectives.Start(std::exchange(m_nextObjective, 0));
}

void PractiseBehaviourGuide::EndObjective() {
    const int32_t id = m_step->endObjective;
    if (id == 0) return;
    Debug::LogFormat("PractiseStep, step:{0} End objective: {1}", m_step->ID, id);
    props.ShowOnScreen("Prefab/GUI/MatchGuideObjectiveFinish").DestroyAfter(kSecondsOfPraise);
    StartRoutine(StartNextObjectiveAfter(m_objectives.End(id)));
    // The last objective is the last one on the list, whatever the order of completion. The pane
    // closes after the same 2 seconds that the praise stays on the screen.
    if (m_objectives.IsLast(id)) StartRoutine(CloseObjPaneLater());
}

Routine PractiseBehaviourGuide::StartNextObjectiveAfter(float seconds) {
    m_isTickingOff = true;
    co_await WaitSeconds(seconds);
    m_isTickingOff = false;
    m_objectives.Start(std::exchange(m_nextObjective, 0));
}

Routine PractiseBehaviourGuide::CloseObjPaneLater() {
    co_await WaitSeconds(kSecondsOfPraise);
    m_objectives.Close();
}

// ---- what a step shows

void PractiseBehaviourGuide::ShowDialog() {
    // A track takes precedence: the controls are hidden and a dialog in the same step isn't shown.
    if (!m_step->trackplayRes.empty()) return matchView().m_uiController->set_visible(false);
    const bool hasDialog = !m_step->dialog.empty();
    if (hasDialog) {
        const Player* const speaker = match->playerMgr->GetPlayerByIndex(m_step->dialogRole);
        // Leaves before the controls are touched, so they keep the visibility they had in the
        // previous step.
        if (!speaker) return Debug::LogErrorFormat("get player failed by index {0}", m_step->dialogRole);
        plot->Show(UIPlayPlot::kRight, speaker->m_id(), m_step->dialog, DIALOG_DELAY);
    }
    UController& controller = *matchView().m_uiController;
    controller.RefreshButtonState();
    controller.set_visible(!hasDialog && !GlobalConst::GIS_RECORD_VEDIO_HIDE_ALL());
}

// Plays a sound only if it differs from the last one played, so a retried step doesn't repeat its
// sound. Silent steps don't reset the memory: the sequence 5, 0, 5 plays once, but 5, 6, 5 plays
// three times.
void PractiseBehaviourGuide::PlaySound() {
    const int32_t sound = m_step->soundId;
    if (sound != 0 && std::exchange(m_lastSound, sound) != sound) MatchSoundPlayer::Instance().PlaySound(sound);
}

void PractiseBehaviourGuide::ShowVoiceover() {
    if (m_step->voiceover.empty()) return;
    guideTip->set_tip(m_step->voiceover);
    // Set anew for each tip, because the widget is shared: a tip that follows a ClickScreen step
    // would otherwise still take taps on the full screen.
    guideTip->set_enableFullscreenClick(m_step->Has(PractiseStepCondition::ClickScreen));
    guideTip->Show();
}

void PractiseBehaviourGuide::PlayTrack() {
    if (!m_step->trackplayRes.empty()) matchView().PlayTrack(m_step->trackplayRes);
}

void PractiseBehaviourGuide::SetActionHint() {
    if (m_step->hintMove) matchView().ShowTouchGuide();
    for (const Command command : m_step->hintAction) matchView().HighlightButton(command, true);
    // Forgets the button of the previous step. Only the first hinted command is considered, and
    // only in a step that lets the player move; ViewUpdate then waits until that button is
    // enabled.
    m_earlyPress = nullptr;
    if (!m_step->canMove || m_step->hintAction.empty()) return;
    const UController::Button* const first = matchView().m_uiController->GetButton(m_step->hintAction.front());
    if (first && first->btn && IsTouched(*first->btn)) m_earlyPress = first->btn;
}

void PractiseBehaviourGuide::SetScreenEffect() {
    if (m_step->screenEffect.empty()) return;
    UIManager& screens = *UIManager::Current();
    SceneObject* const effect = props.Show("Prefab/GUI/" + m_step->screenEffect, &screens.BasePanel());
    if (!effect) {
        return Debug::LogErrorFormat("PractiseStep, Can not find screen effect:{0} step: {1}", m_step->screenEffect,
                                     m_step->ID);
    }
    // Stored before the checks below, so that ClearPresentation destroys the effect even if one of
    // them returns early.
    effects.push_back(effect);
    if (effect->GetComponent<UIManagedPanel>()) screens.BringPanelForward(effect);
    // The collider is needed only by steps that wait for a tap on the effect; elsewhere an effect
    // may lack one.
    if (!m_step->Has(PractiseStepCondition::ClickScreenEffect)) return;
    const BoxCollider* const area = effect->GetComponentBelow<BoxCollider>();
    if (!area) return Debug::LogErrorFormat("No box collider in screen effect. step: {0}", m_step->ID);
    AddClick(area->object(), [this](SceneObject&) { ValidateCondition(PractiseStepCondition::ClickScreenEffect); });
}

void PractiseBehaviourGuide::SetSceneEffect() {
    // An empty or unknown place gives no anchor, and the effect is still shown. The name is tried
    // as an indicator first, then as a GUI prefab. If both fail, the list receives an empty entry,
    // which ClearPresentation skips.
    for (const auto& [place, name] : m_step->sceneEffect) {
        SceneObject* const anchor = place.empty() ? nullptr : GetSceneObject(place);
        SceneObject* effect = props.Show("Prefab/Indicator/" + name, anchor);
        if (!effect) effect = props.Show("Prefab/GUI/" + name, anchor);
        if (!effect) Debug::LogErrorFormat("PractiseStep, Can not find scene effect:{0} step: {1}", name, m_step->ID);
        effects.push_back(effect);
    }
}

void PractiseBehaviourGuide::SetSceneTip() {
    for (const auto& [place, text] : m_step->sceneHint) {
        SceneObject* const target = GetSceneObject(place);
        // Unlike a scene effect, a tip needs its target, so it is left out if there is none.
        if (!target) continue;
        SceneObject& tip = props.CreateUIEffect("Prefab/GUI/TipOnScene", *target);
        PartOf<Label>(tip, "Tip").set_text(text);
        effects.push_back(tip);
    }
}

// Client and server scale must match, but there may be no server. A scale of 0.5 simply lasts
// until EndStep. A scale of 0 with an action waits for that button; without an action, the pause
// lasts until a tap on the tip or another call of RestoreTimeScale.
void PractiseBehaviourGuide::SetTimeScale() {
    Client::Current()->timeScale = m_step->timeScale;
    if (VirtualGameServer* const server = VirtualGameServer::Instance()) server->set_timeScale(m_step->timeScale);
    if (m_step->timeScale != 0 || m_step->action.empty()) return;
    // If no button offers the command, nothing would end the pause. So the match goes on immediately.
    if (!m_pause.UntilPressed(matchView(), m_step->action, [this] { RestoreTimeScale(); })) RestoreTimeScale();
}

// Called by the awaited button, by a tap on the tip and by EndStep, so it also runs when nothing
// is paused. The client's scale is restored before the test for a server, so it returns to 1 in
// either case.
void PractiseBehaviourGuide::RestoreTimeScale() {
    m_pause.Resume();
    Client::Current()->timeScale = 1;
    VirtualGameServer* const server = VirtualGameServer::Instance();
    if (!server) return;
    server->Resume();
    server->set_timeScale(1);
}

void PractiseBehaviourGuide::SetCameraTarget() {
    // Without a target, the camera keeps looking at the one that an earlier step set.
    if (m_step->cameraTarget.empty()) return;
    SceneObject* const target = GetSceneObject(m_step->cameraTarget);
    if (!target)
        return Debug::LogErrorFormat("Can't find camera target: {0} step:{1}", m_step->cameraTarget, m_step->ID);
    matchView().m_cam->m_trLook = target;
}

void PractiseBehaviourGuide::ClearPresentation() {
    plot->Hide();
    guideTip->Hide();
    // The exchange empties the member before the loop, so the next step starts with a fresh list
    // and no effect is destroyed twice.
    for (const Ref<SceneObject>& effect : std::exchange(effects, {})) {
        if (effect) effect->DestroyNow();
    }
    for (const Command command : m_step->hintAction) matchView().HighlightButton(command, false);
}

// Also updates the buttons: if the player already touches a button when it is enabled, marks the button as pressed.
// Removes the highlight of a pressed button.
void PractiseBehaviourGuide::ViewUpdate(float seconds) {
    PractiseBehaviour::ViewUpdate(seconds);
    // Waits until the button is on, then checks the touch again: a finger lifted in the meantime
    // leaves the button unpressed. Clearing the reference makes this happen once per step.
    if (m_earlyPress && m_earlyPress->isOn()) {
        m_earlyPress->set_isPressed(IsTouched(*m_earlyPress));
        m_earlyPress = nullptr;
    }
    UController* const controller = matchView().m_uiController.get();
    // isWaiting() also guarantees that m_step is set for the loop below.
    if (!isWaiting() || !controller || !InputReader::Instance().enabled()) return;
    for (const Command command : m_step->hintAction) {
        const UController::Button* const button = controller->GetButton(command);
        if (button && button->btn && button->btn->isPressed()) matchView().HighlightButton(command, false);
    }
}

// ---- taps on the screen

void PractiseBehaviourGuide::OnPlotNext() {
    if (step().dialog.empty())
        Debug::LogFormat("PractiseStep, OnPlotNext, cur step has no dialog. Step: {0}", step().ID);
    // Only sets the flag; the step ends in the next GameUpdate. If no step is running, RunStep
    // clears the flag before it can end the next one.
    stepFinished = true;
}

void PractiseBehaviourGuide::OnTrackPlayNext() {
    if (step().trackplayRes.empty()) {
        Debug::LogFormat("PractiseStep, OnTrackPlayNext, cur step has no track resource. Step: {0}", step().ID);
    }
    stepFinished = true;
}

void PractiseBehaviourGuide::OnGuideTipClick() {
    if (step().voiceover.empty()) {
        Debug::LogFormat("PractiseStep, OnGuideTipClick, cur step has no voiceover. Step: {0}", step().ID);
    }
    // A tap counts only while a step that waits for ClickScreen is unfinished, so a second tap has
    // no further effect.
    if (!isWaiting() || !m_step->Has(PractiseStepCondition::ClickScreen)) return;
    stepFinished = true;
    // EndStep is reached only through GameUpdate, which follows a simulation turn. A paused match
    // must therefore resume here, or the finished step would never end.
    if (m_step->timeScale == 0) RestoreTimeScale();
}

}  // namespace hc
