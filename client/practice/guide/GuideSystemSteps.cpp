/*
 * Runs a guide module one step at a time, driven by Update(). The next step waits in readyStep
 * until its screen is visible; RunStep() then makes it current and either highlights a control or
 * calls a function or script. While it is current, Update() watches for its completion or for a
 * reason to stop the module. EndStep() clears the step and fetches its successor into readyStep,
 * which closes the circle, or reports the module as completed. A lesson hands control to a
 * practice match, whose end event ends the step.
 */
#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/common/ClientStatus.h"
#include "client/halltables/PractiseConfig.h"
#include "client/practice/LessonStatistics.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/practice/match/GameMatch_Practise.h"
#include "client/practice/match/PractiseBehaviour.h"
#include "client/script/InterfaceForLua.h"
#include "client/script/LuaComponent.h"
#include "client/script/LuaScriptMgr.h"
#include "client/script/qx/QXChunkDefine.h"
#include "client/session/Client.h"
#include "client/session/NetworkManager.h"
#include "client/session/handlers/PlatMsgHandler.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Enums.h"
#include "stage/objects/SceneObject.h"
#include "stage/objects/World.h"
#include "stage/play/Animator.h"

namespace hc {

namespace {

using enum GuideCompleteCondition;

// The longest wait for a response of the platform server, or for a lesson to begin.
constexpr std::chrono::seconds kLongestWaitForAnswer{15};
// Id of the step that offers to resume an interrupted module. A click opens that module's screen, and begins the module
// again.
constexpr uint32_t kResumeStep = 1;
constexpr uint32_t kFirstHallStep = 13101;  // its start is also counted as the event "showFirstHallGuide"

// The ids under which the player's choices are reported to the platform server.
constexpr uint32_t kSkillGuideTaken = 1000006, kSkillGuideDeclined = 1000007;
constexpr uint32_t kRuleGuideTaken = 200191, kRuleGuideDeclined = 200192;

// An empty name, a missing screen and a screen without an Animator all count as not animating, so
// RunStep() shows the tip at once in these cases.
bool IsScreenAnimating(const std::string& uiName) {
    const SceneObject* const screen = uiName.empty() ? nullptr : UIManager::Current()->BasePanel().Find(uiName);
    const Animator* const animator = screen ? screen->GetComponent<Animator>() : nullptr;
    return animator && GuideOverlay::IsAnimating(*animator);
}

SceneObject* OpenInFront(std::string_view path) {
    SceneObject* const screen = UIManager::Current()->CreateUI(path);
    if (screen) UIManager::Current()->BringPanelForward(screen);
    return screen;
}

void CountStepStart(uint32_t step) {
    if (step == kFirstHallStep) {
        // The mark is set before the report below, which measures up to it.
        LessonStatistics::CountAndMark("showFirstHallGuide");
        LessonStatistics::ReportTimeBetween("clickCreateName", "showFirstHallGuide", "createNameToFirstHallGuide");
    }
    LessonStatistics::CountStep("guideSystemStep_begin", step, {{"stepID", std::to_string(step)}});
}

void CountStepEnd(uint32_t step) {
    const LessonStatistics::Facts facts = {{"stepID", std::to_string(step)}};
    LessonStatistics::CountStep("guideSystemStep_end", step, facts);
    // For step 13101 the start is looked up as "guideSystemStep_begin13101", so this prefix has to
    // stay the same as the event name in CountStepStart().
    LessonStatistics::ReportDuration("guideSystemStep_time", Format("guideSystemStep_begin{0}", step), step, facts);
}

// A step would cover the buttons of an invitation to a room. An answered invitation doesn't count, even if its popup stays
// for a moment.
bool IsInvitationOpen() {
    const NetworkManager* const network = NetworkManager::Current();
    return network && network->m_platMsgHandler().InvitePoolNotEmpty() && World::Instance().Find("PopupMessage3");
}

}  // namespace

// ---- each frame

void GuideSystem::Update() {
    // Gives up waiting for an answer after 15 seconds, so that a lost response doesn't leave the
    // guide in its requesting state.
    if (m_requestedAt && Clock::Now() - *m_requestedAt > kLongestWaitForAnswer) SetRequesting(false);
    if (m_curStep) {
        // The two watchers read a closed screen in opposite ways: for a step with EndWithUI it can
        // be the completion, for other steps it stops the whole module.
        m_curStep->EndsBy(EndWithUI) ? WatchClosing(*m_curStep) : WatchStep(*m_curStep);
    } else if (readyStep && !IsInvitationOpen() &&
               (readyStep->uiName.empty() || overlay.IsUIVisible(readyStep->uiName, readyStep->highlightButton))) {
        // readyStep is emptied before the step runs, not after. A step can end inside RunStep(),
        // and EndStep() then stores the following step in readyStep; emptying it afterwards would
        // lose that step.
        RunStep(*std::exchange(readyStep, nullptr));
    }
    timerFinishStep.Update(World::Instance().time().seconds());
    // The flag stays set until the lesson's match exists, so the attempt is repeated each frame.
    // Clearing it on success keeps the handler from being added twice.
    if (toListenPractiseGuide && ListenToPractice()) toListenPractiseGuide = false;
}

// Without closeCompleteUIName the step ends when its own screen is gone. With it, that other
// screen must first have been seen open: it may not be there yet when the step begins, and its
// absence would otherwise end the step in the first frame.
void GuideSystem::WatchClosing(const GuideStep& step) {
    if (step.closeCompleteUIName.empty()) {
        if (!overlay.IsUIVisible(step.uiName)) EndCurStep();
    } else if (overlay.IsUIVisible(step.closeCompleteUIName)) {
        m_hasSeenCloseScreen = true;
    } else if (m_hasSeenCloseScreen) {
        EndCurStep();
    }
}

// Tells a lesson by the name of its function. The names must match the entries in FindFunction().
bool GuideSystem::IsLesson(const GuideStep& step) {
    return step.specialFunc == "ListenRuleGuide" || step.specialFunc == "BeginSkillCastGuide";
}

// Stops the module if the player leaves the lesson's match, or if the match doesn't begin in time. (The platform server
// may refuse it.) Otherwise the step would never end.
void GuideSystem::WatchLesson() {
    if (Client::Current()->mCurMatch()) {
        // From now on the time limit no longer matters, and a missing match means that the player
        // has left. Before that, the 15 seconds count from RunStep().
        m_hasSeenLesson = true;
    } else if (m_hasSeenLesson || Clock::Now() - m_stepBegan > kLongestWaitForAnswer) {
        ModuleClear();
    }
}

// Stops the module if the step's screen has closed, and hides the overlay while another screen covers the button.
void GuideSystem::WatchStep(const GuideStep& step) {
    // A lesson is judged by its match alone. Under the checks below, a lesson whose row names a
    // screen would be stopped as soon as the match replaced that screen.
    if (IsLesson(step)) return WatchLesson();
    if (step.uiName.empty()) return;
    if (!overlay.IsUIVisible(step.uiName)) return ModuleClear();
    // The screen itself is known to be visible here, so this second test can only fail because of
    // the button.
    const bool isCovered = !overlay.IsUIVisible(step.uiName, step.highlightButton);
    // Acts only on a change, so that the overlay isn't hidden or shown anew in each frame.
    if (isCovered != overlay.guideHiding) {
        overlay.Hide(isCovered);
        ClientStatus::Instance().isGuideRunning = !isCovered;
    }
    // RunStep() held the tip back because the screen was still moving. It appears once the screen
    // is at rest and the button is free; clearing the flag makes this happen once.
    if (showTipAfterAnimating && !isCovered && !IsScreenAnimating(step.uiName)) {
        showTipAfterAnimating = false;
        overlay.ShowTip(step);
    }
}

// ---- running a step

void GuideSystem::RunStep(const GuideStep& step) {
    Debug::LogFormat("guideSystem RunStep:{0}", step.ID);
    CountStepStart(step.ID);
    // The step becomes current before its function is called, because ShowMatchRulePopup() reads
    // m_curStep and BeginSkillCastGuide() may end the step at once.
    SetRunning(m_curModule, &step);
    m_stepBegan = Clock::Now();
    m_hasSeenLesson = false;
    if (step.specialFunc.empty()) {
        overlay.HighlightControls(step);
        showTipAfterAnimating = IsScreenAnimating(step.uiName);
        if (!showTipAfterAnimating) overlay.ShowTip(step);
        // The timer runs only for steps with Delay3Seconds. The others stay until some other event
        // ends them.
        timerFinishStep.stop = !step.EndsBy(Delay3Seconds);
        return;
    }
    // A name that FindFunction() doesn't know is taken as the text of a script and executed.
    if (const Function function = FindFunction(step.specialFunc)) {
        (this->*function)();
    } else {
        QXChunkDefine::scripts().DoString(step.specialFunc);
    }
    // The function may already have ended the step, as BeginSkillCastGuide() does for a skipped
    // lesson. Without the comparison EndCurStep() would be called a second time.
    if (step.EndsBy(AfterFunc) && m_curStep == &step) EndCurStep();
}

// Resets what belongs to a single step. The current module and readyStep are left alone, so the
// module can go on.
void GuideSystem::StepClear() {
    overlay.StepClear();
    timerFinishStep.stop = true;
    showTipAfterAnimating = m_hasSeenCloseScreen = false;
}

// Takes the step as a parameter because OnSecondButtonClick() also ends a step that isn't the
// current one. With nullptr it only clears the state of the step.
void GuideSystem::EndStep(const GuideStep* step) {
    StepClear();
    if (!step) return;
    Debug::LogFormat("guideSystem Endstep:{0}", step->ID);
    CountStepEnd(step->ID);
    if (!step->linkID.empty()) UIManager::Current()->ShowUI(step->linkID, step->linkSubID);
    readyStep = Table().GetStep(step->nextStep);
    // The module stays current without a step. This is the state in which Update() turns to
    // readyStep.
    SetRunning(m_curModule, nullptr);
    if (!m_curModule) return;

    // A module with endStep 5 is completed by step 5, even if that step names a successor. With
    // endStep 0 it is completed by the step whose nextStep is 0.
    if (m_curModule->endStep != 0 ? step->ID == m_curModule->endStep : step->nextStep == 0) {
        // Keeps the ID, so that the request below doesn't depend on m_curModule after
        // ModuleClear().
        const uint32_t completed = m_curModule->ID;
        ModuleClear();
        // The chain broke off before the end step, for example at step 3 with nextStep 0 while
        // endStep is 5. The module is dropped without being reported as completed, and a module
        // that waits in readyModuleID gets its turn.
        ReqEndGuide(completed);
    } else if (!readyStep) {
        SetRunning(nullptr, nullptr);
        if (readyModuleID != 0) BeginGuide(std::exchange(readyModuleID, 0), isDebugging);
    }
}

void GuideSystem::OnFinishStepClick() {
    // The resume step isn't ended in the usual way. It is cleared without EndStep(), and the
    // interrupted module begins in place of a next step.
    if (m_curStep && m_curStep->ID != kResumeStep) return EndCurStep();
    StepClear();
    SetRunning(m_curModule, nullptr);
    const uint32_t interrupted = MainPlayer::Instance().GetUncompletedGuide();
    const GuideModule* const module = interrupted != 0 ? Table().GetModule(interrupted) : nullptr;
    if (!module) return;
    UIManager::Current()->ShowUI(module->linkID, module->linkSubID);
    ReqBeginGuide(interrupted, false);
}

// Skips the next step: ends it although it hasn't run, and so continues with the step after it.
void GuideSystem::OnSecondButtonClick() {
    // If step 11 is current and its nextStep is 12, EndStep() receives 12: the screen linked to 12
    // opens, and the successor of 12 becomes ready. If there is no next step, the current one ends
    // normally.
    const GuideStep* const skipped = m_curStep ? Table().GetStep(m_curStep->nextStep) : nullptr;
    EndStep(skipped ? skipped : m_curStep);
}

// ---- steps that are lessons

bool GuideSystem::ListenToPractice() {
    const auto* const match = dynamic_cast<GameMatch_Practise*>(Client::Current()->mCurMatch());
    if (!match || !match->practise_behaviour()->isGuide()) return false;
    // The button is hidden so that the player can't use it to leave in the middle of the lesson.
    if (SceneObject* const back = UIManager::Current()->BasePanel().Find("UIPractise(Clone)/ButtonBack(Clone)")) {
        back->SetActive(false);
    }
    // Here control returns from the match to the module: the behaviour's end event ends the step,
    // and the next one becomes ready.
    m_practiceOver = match->practise_behaviour()->onOver.Add([this] { EndCurStep(); });
    return true;
}

// Doesn't create a match. It only sets the flag, and Update() attaches to the match once there is
// one.
void GuideSystem::ListenRuleGuide() {
    toListenPractiseGuide = true;
}

void GuideSystem::BeginPractiseGuide() {
    toListenPractiseGuide = true;
    PractiseData* const row = ConfigManager::GetConfig<PractiseConfig>()->GetConfig(GameMatch_Practise::kTutorial);
    const uint32_t captain = MainPlayer::Instance().CaptainID();
    // Writes into the loaded row of the table, so whoever reads this row later gets the captain as
    // first entry. The row stays as it is if it has no entries or if the captain's ID is 0.
    if (row && !row->self_id.empty() && captain != 0) row->self_id.front() = captain;
}

void GuideSystem::BeginSkillCastGuide() {
    // The player declined in ShowSkillBox(). The step still has to end, or the module would stop
    // here; it ends without a match.
    if (skipSkillGuide) {
        EndCurStep();
        CallScript("jumpToUI", "UIHall", nullptr, nullptr);
        return;
    }
    LessonStatistics::SendStep(kSkillGuideTaken);
    toListenPractiseGuide = true;
    Client::Current()->CreatePractiseGame(msg::MatchType::MT_SKILLGUIDE, msg::LeagueType::LT_PRACTISE,
                                          GameMatch_Practise::kSkillGuide, 0);
}

// ---- functions that open a screen for a step

GuideSystem::Function GuideSystem::FindFunction(std::string_view name) {
    // The text in specialFunc must equal a name here exactly. A misspelled name isn't reported at
    // this point, since RunStep() hands it to the script engine.
    static constexpr std::pair<std::string_view, Function> kFunctions[] = {
        {"ShowSkillBox", &GuideSystem::ShowSkillBox},
        {"BeginSkillCastGuide", &GuideSystem::BeginSkillCastGuide},
        {"ShowLearnRuleDlg", &GuideSystem::ShowLearnRuleDlg},
        {"ListenRuleGuide", &GuideSystem::ListenRuleGuide},
        {"ShowRewardPreview", &GuideSystem::ShowRewardPreview},
        {"ShowMatchRulePopup", &GuideSystem::ShowMatchRulePopup},
        {"ShowGuideIsKnowPanel", &GuideSystem::ShowGuideIsKnowPanel},
    };
    for (const auto& [known, function] : kFunctions) {
        if (known == name) return function;
    }
    return nullptr;
}

void GuideSystem::ShowSkillBox() {
    SceneObject* const box = OpenInFront("Prefab/GUI/GuideTip_5");
    if (!box) return;
    // The button for "yes" may be missing from the XML template, but not the button for "no".
    if (SceneObject* const yes = box->Find("Button")) {
        AddClick(*yes, [this, box](SceneObject&) {
            box->Destroy();
            EndCurStep();
        });
    }
    AddClick(PartOf(*box, "Button2"), [this, box](SceneObject&) {
        box->Destroy();
        // The flag outlasts this step. BeginSkillCastGuide() reads it when its own step runs, and
        // then leaves out the match.
        skipSkillGuide = true;
        LessonStatistics::SendStep(kSkillGuideDeclined);
        EndCurStep();
    });
}

void GuideSystem::ShowLearnRuleDlg() {
    SceneObject* const dialog = OpenInFront("Prefab/GUI/UILearnRuleDlg");
    if (!dialog) return Debug::LogError("Prefab UILearnRuleDlg not found.");
    AddClick(PartOf(*dialog, "Window/ButtonOK"), [this, dialog](SceneObject&) {
        LessonStatistics::SendStep(kRuleGuideTaken);
        EndCurStep();
        dialog->Destroy();
    });
    AddClick(PartOf(*dialog, "Window/ButtonCancel"), [this, dialog](SceneObject&) {
        LessonStatistics::SendStep(kRuleGuideDeclined);
        EndCurStep();
        // EndCurStep() may have made the next step ready. It is removed, or Update() would
        // continue the module that the player has just declined.
        readyStep = nullptr;
        // The pointer is kept because SetRunning() replaces m_curModule before the ID is used. The
        // module is reported as ended although its remaining steps haven't run.
        if (const GuideModule* const declined = m_curModule) {
            SetRunning(nullptr, nullptr);
            ReqEndGuide(declined->ID);
        }
        dialog->Destroy();
    });
}

void GuideSystem::ShowLastRoleAcquire() {
    SceneObject* const popup = OpenInFront("Prefab/GUI/RoleAcquirePopupNew");
    const LuaComponent* const script = popup ? popup->GetComponent<LuaComponent>() : nullptr;
    if (!script) return;
    script->Set("noHide", true);
    // The callback holds a Ref and tests it, because the popup may already be destroyed when the
    // script calls onClose.
    script->Set("onClose", [shown = Ref<SceneObject>(popup)] {
        if (shown) shown->Destroy();
    });
    script->CallMethod("SetData", ConfigManager::GetConfig<CommonConfig>()->GetUInt("gInitalThirdRoleID"));
}

void GuideSystem::ShowRewardPreview() {
    QXChunkDefine::interfaceForLua().ShowPanel("RewardPreview", "");
}

void GuideSystem::ShowMatchRulePopup() {
    QXChunkDefine::interfaceForLua().ShowPanel("MatchRulePopup", m_curStep ? m_curStep->specialFuncParam : "");
}

void GuideSystem::ShowGuideIsKnowPanel() {
    QXChunkDefine::interfaceForLua().ShowPanel("GuideIsKnowPanel", "");
}

}  // namespace hc
