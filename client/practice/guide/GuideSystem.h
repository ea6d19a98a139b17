// Leads a newcomer through the hall. A screen that opens asks whether a guide should begin; the platform is asked in
// turn, and remembers what was begun and what was done. A module's steps then run one by one:
//
//     ready (until its screen is seen) -> running (until its click, its time or its screen's end) -> the next
//
// Modules of a group count only together: they end on the client alone, and are reported when their goal is achieved.
// GuideSystem.cpp has modules and groups, GuideSystemSteps.cpp the steps and the functions that one can call.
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

    // ---- life
    void Init();
    void Update();
    void OnLevelWasLoaded(int level);
    // Drops what runs, without a word to the platform.
    void ModuleClear();
    // Drops also what this account has asked for and achieved.
    void OnLeavingGame();
    // The program quits.
    void CloseHandle();

    const GuideModule* curModule() const { return m_curModule; }
    const GuideStep* curStep() const { return m_curStep; }
    bool requestingBeingGuide() const { return m_requestedAt.has_value(); }

    // ---- modules
    void ReqBeginGuide(const std::string& uiName);
    // False when nothing will begin. With `debug` no condition is asked.
    bool ReqBeginGuide(uint32_t id, bool debug);
    bool SendBeginGuideReq(uint32_t id, bool debug);
    void ReqEndGuide(uint32_t id);
    void BeginGuideHandler(const PackPtr& pack);
    void EndGuideHandler(const PackPtr& pack);
    // It is called once, with the pause time of the step at which the next module begins.
    void RegisterPauseTimeFunc(const LuaFunction& func) { luaFunction = func; }

    // ---- groups
    // Counts the whole group as done; returns the module that follows it, or 0.
    uint32_t SendAchieveConditionModulesBegin(uint32_t moduleId);
    void SendAchieveConditionModulesEnd(uint32_t moduleId);
    // False while one of them has not achieved its goal.
    bool SendAcheModuleIds();

    // ---- what a step, or a script, can call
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
    void RepeatLostEnds();
    void BeginGuide(uint32_t moduleID, bool debug);
    void EndGuide(uint32_t moduleID, const Awards& awards);
    void SetRunning(const GuideModule* module, const GuideStep* step);
    void SetRequesting(bool isRequesting);

    bool IsAcheModule(uint32_t id) const;
    bool isSameTypeForAcheModule(uint32_t id) const;
    bool LastModuleIsAche(const GuideModule& module) const;

    void WatchStep(const GuideStep& step);
    void WatchClosing(const GuideStep& step);
    // A step that is a match has no screen; its end is the lesson's.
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
    uint32_t readyModuleID = 0;  // begun by the platform while another ran
    std::optional<Clock::Duration> m_requestedAt;
    bool isDebugging = false;
    bool checkUncompleted = true;  // the next screen that asks looks for an interrupted module first
    bool initialized = false;

    std::vector<const GuideModule*> acheModules;  // ended here, and not yet on the platform
    std::vector<uint32_t> acheCompletedModules;   // done as a group: the answers for them mean nothing
    std::vector<uint32_t> m_unconfirmedEnds;      // told to the platform, which hasn't answered yet

    GameUtils::Timer4View timerFinishStep;
    bool m_hasSeenCloseScreen = false;
    bool m_hasSeenLesson = false;
    Clock::Duration m_stepBegan{};
    bool showTipAfterAnimating = false;
    bool toListenPractiseGuide = false;
    bool skipSkillGuide = false;  // he has declined that lesson
    LuaFunction luaFunction;
    std::vector<Subscription> m_answers;
    Subscription m_practiceOver;
};

}  // namespace hc
