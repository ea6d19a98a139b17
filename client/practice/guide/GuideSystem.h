// Runs the guides that lead a new player through the hall, the game's main menu. Scripts call ReqBeginGuide() when a
// screen opens. If a guide should begin on this screen, the function sends a request to the platform server, which
// stores the modules that were begun and completed. A module's steps run one after the other:
//
//     ready (until its screen is visible) -> running (until a click, a delay or the end of its screen) -> next step
//
// Modules of a group are completed only together: each of them first ends on the client alone, and all are reported to
// the platform server when the group's goal is achieved. GuideSystem.cpp has modules and groups, GuideSystemSteps.cpp
// the steps and the functions that a step can call.
#pragma once

#include <optional>

#include "base/Clock.h"
#include "base/Singleton.h"
#include "client/common/Timer4View.h"
#include "client/net/Pack.h"
#include "client/practice/guide/GuideOverlay.h"
#include "client/script/LuaValue.h"
#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct KeyValueData;
}

namespace hc {

class GuideSystem : public Singleton<GuideSystem> {
public:
    using Awards = std::vector<msg::KeyValueData>;

    GuideSystem();

    // ---- life cycle
    void Init();
    void Update();
    void OnLevelWasLoaded(int level);
    // Stops the running module without a message to the platform server.
    void ModuleClear();
    // Call this when the player logs out. Stops the running module, and clears the account's requests.
    void OnLeavingGame();
    // Call this when the program quits. Reports the running step.
    void CloseHandle();

    const GuideModule* curModule() const { return m_curModule; }
    const GuideStep* curStep() const { return m_curStep; }
    bool requestingBeingGuide() const { return m_requestedAt.has_value(); }

    // ---- modules
    void ReqBeginGuide(const std::string& uiName);
    // Asks the platform server to begin a module, if the module's conditions hold. `debug` skips the conditions.
    // Returns false if the caller may try another module instead.
    bool ReqBeginGuide(uint32_t id, bool debug);
    bool SendBeginGuideReq(uint32_t id, bool debug);
    void ReqEndGuide(uint32_t id);
    void BeginGuideHandler(const PackPtr& pack);
    void EndGuideHandler(const PackPtr& pack);
    // Sets a function that is called once, when the next module begins or is resumed. Its argument is the pause time of
    // the step with which the module begins.
    void RegisterPauseTimeFunc(const LuaFunction& func) { luaFunction = func; }

    // ---- groups
    // Marks all modules of the module's group as completed, and reports their beginning to the platform server. Returns
    // the id of the module that follows the group, or 0.
    uint32_t SendAchieveConditionModulesBegin(uint32_t moduleId);
    // Reports the end of one of these modules. Call this when the platform server has confirmed the module's beginning.
    void SendAchieveConditionModulesEnd(uint32_t moduleId);
    // Reports the modules that have ended only on the client to the platform server, one after the other. Stops and
    // returns false at the first module that hasn't achieved its goal.
    bool SendAcheModuleIds();

    // ---- functions that steps and scripts can call
    void BeginPractiseGuide();
    void BeginSkillCastGuide();
    void ShowLastRoleAcquire();
    void ShowSkillBox();
    void ShowLearnRuleDlg();
    void ListenRuleGuide();
    void ShowRewardPreview();
    void ShowMatchRulePopup();
    void ShowGuideIsKnowPanel();
    static bool IsStepFunction(std::string_view name) { return FindFunction(name) != nullptr; }

    GuideOverlay overlay;

private:
    using Function = void (GuideSystem::*)();
    static Function FindFunction(std::string_view name);
    static const GuideConfig& Table();

    void ResumeGuide(uint32_t id);
    void ResendUnconfirmedEnds();
    void BeginGuide(uint32_t moduleID, bool debug);
    void EndGuide(uint32_t moduleID, const Awards& awards);
    void SetRunning(const GuideModule* module, const GuideStep* step);
    void SetRequesting(bool isRequesting);

    bool IsAcheModule(uint32_t id) const;
    bool isSameTypeForAcheModule(uint32_t id) const;
    bool LastModuleIsAche(const GuideModule& module) const;

    void WatchStep(const GuideStep& step);
    void WatchClosing(const GuideStep& step);
    // Returns whether the step is a lesson: the player practises in a match, instead of following hints on a screen.
    // The step ends when the lesson is over.
    static bool IsLesson(const GuideStep& step);
    void WatchLesson();
    void RunStep(const GuideStep& step);
    void EndStep(const GuideStep* step);
    void EndCurStep() { EndStep(m_curStep); }
    void StepClear();
    void OnFinishStepClick();
    void OnSecondButtonClick();
    bool ListenToPractice();

    const GuideModule* m_curModule = nullptr;
    const GuideStep* m_curStep = nullptr;
    const GuideStep* readyStep = nullptr;
    uint32_t readyModuleID = 0;  // module that the platform server started while another one was running
    std::optional<Clock::Duration> m_requestedAt;
    bool isDebugging = false;
    bool checkUncompleted = true;  // whether the next request first looks for an interrupted module
    bool initialized = false;

    // Modules that have ended on the client, but not yet on the platform server.
    std::vector<const GuideModule*> acheModules;
    // The modules of a group, if the group's goal was achieved before they began. They don't run: only their beginning
    // and end are reported to the platform server.
    std::vector<uint32_t> acheCompletedModules;
    // Modules whose end was reported to the platform server, which hasn't responded yet.
    std::vector<uint32_t> m_unconfirmedEnds;

    GameUtils::Timer4View timerFinishStep;
    bool m_hasSeenCloseScreen = false;
    bool m_hasSeenLesson = false;
    Clock::Duration m_stepBegan{};
    bool showTipAfterAnimating = false;
    bool toListenPractiseGuide = false;
    bool skipSkillGuide = false;  // whether the player has declined the skill lesson
    LuaFunction luaFunction;
    std::vector<Subscription> m_answers;
    Subscription m_practiceOver;
};

}  // namespace hc
