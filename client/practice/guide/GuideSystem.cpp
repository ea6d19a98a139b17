/*
 * Chooses which guide module may begin and keeps the client's record of modules in step with the
 * platform server. A request passes the local condition checks and goes out as a begin message.
 * The answer comes back through BeginGuideHandler(), and BeginGuide() then readies the first step
 * or ends the module at once. Ends take the same route through ReqEndGuide(), EndGuideHandler()
 * and EndGuide(), which requests the next module of the chain. Three lists hold the modules that
 * are still between client and server, so handlers look an id up there before they treat an answer
 * as an ordinary one. Init() must run first, because it registers both handlers.
 */
#include "client/practice/guide/GuideSystem.h"

#include "base/Debug.h"
#include "base/ParseNumber.h"
#include "client/account/MainPlayer.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/net/Links.h"
#include "client/practice/LessonStatistics.h"
#include "client/practice/guide/ConditionValidator.h"
#include "client/script/LuaComponent.h"
#include "client/script/LuaScriptMgr.h"
#include "client/ui/CatchAndLog.h"
#include "client/ui/Popups.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Newcomer.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

constexpr float kTimedStepSeconds = 3;
// EndGuide() doesn't request a next module with this id, even where the table names it as the
// successor.
constexpr uint32_t kNeverChained = 10019;
constexpr bool kAnyOf = true, kAllOf = false;

bool MayStart(const GuideModule& module) {
    return ConditionValidator::Instance().Validate(module.conditionTypes, module.conditionParams, kAllOf);
}

// A module without skip conditions is not skipped, whatever Validate() returns for an empty list.
// The caller chooses the strictness: a new request needs all conditions to match, while
// ResumeGuide() and BeginGuide() need just one.
bool IsSkipped(const GuideModule& module, bool matchAnyOne) {
    return !module.skipConditions.empty() &&
           ConditionValidator::Instance().Validate(module.skipConditions, module.skipConditionParams, matchAnyOne);
}

bool IsAchieved(const GuideModule& module) {
    return ConditionValidator::Instance().Validate(module.achieveConditions, module.achieveConditionParams, kAnyOf);
}

bool SendBegin(uint32_t id, bool debug) {
    return Links::Instance().SendToPlatform(msg::MsgID::BeginGuideReqID,
                                            msg::BeginGuideModuleReq{.module_id = id, .debug = debug});
}

bool SendEnd(uint32_t id) {
    return Links::Instance().SendToPlatform(msg::MsgID::EndGuideReqID, msg::EndGuideModuleReq{.module_id = id});
}

// Shows a popup for each award. Each popup opens the next one when it closes.
void ShowAwardsAcquire(const GuideSystem::Awards& awards) {
    UIManager& screens = *UIManager::Current();
    std::vector<const LuaComponent*> popups;
    for (const msg::KeyValueData& award : awards) {
        Debug::LogFormat("ShowAwardsAcquire:{0},{1}", award.id, award.value);
        SceneObject* const popup = screens.CreateUI("Prefab/GUI/RoleAcquirePopupNew");
        const LuaComponent* const script = popup ? popup->GetComponent<LuaComponent>() : nullptr;
        // An award whose popup can't be made is left out of the list, so the chain built below has
        // no gap.
        if (!script) continue;
        script->CallMethod("SetData", award.id, static_cast<uint32_t>(awards.size()));
        screens.BringPanelForward(popup);
        popups.push_back(script);
    }
    // Only the first popup stays visible. With three popups, 1 and 2 are hidden, 0 gets 1 as its
    // next panel, and 1 gets 2.
    for (size_t i = 1; i < popups.size(); ++i) {
        popups[i]->object().SetActive(false);
        popups[i - 1]->CallMethod("SetNextPanel", &popups[i]->object());
    }
}

}  // namespace

const GuideConfig& GuideSystem::Table() {
    return *ConfigManager::GetConfig<GuideConfig>();
}

GuideSystem::GuideSystem() : timerFinishStep(kTimedStepSeconds, [this] { EndCurStep(); }) {
    timerFinishStep.stop = true;
    overlay.onFinishClick = [this] { OnFinishStepClick(); };
    overlay.onSecondButtonClick = [this] { OnSecondButtonClick(); };
}

void GuideSystem::Init() {
    // A second call must not register the handlers again, or each answer would be handled twice.
    if (std::exchange(initialized, true)) return;
    overlay.LoadTemplates();
    MsgHandler& platform = Links::Instance().platHandler;
    m_answers.push_back(platform.RegisterHandler(msg::MsgID::BeginGuideRespID,
                                                 [this](const PackPtr& pack) { BeginGuideHandler(pack); }));
    m_answers.push_back(
        platform.RegisterHandler(msg::MsgID::EndGuideRespID, [this](const PackPtr& pack) { EndGuideHandler(pack); }));
}

void GuideSystem::OnLevelWasLoaded(int level) {
    if (initialized) StepClear();
}

// Clears what is running or ready, but keeps the lists of modules that the server hasn't
// confirmed. Setting checkUncompleted makes the next request for a screen look for the interrupted
// module first.
void GuideSystem::ModuleClear() {
    checkUncompleted = true;
    StepClear();
    SetRunning(nullptr, nullptr);
    readyStep = nullptr;
    readyModuleID = 0;
}

void GuideSystem::OnLeavingGame() {
    ModuleClear();
    SetRequesting(false);
    // These lists belong to the account. If they were kept, ends from this account would be
    // reported for the next one that logs in.
    acheModules.clear();
    acheCompletedModules.clear();
    m_unconfirmedEnds.clear();
    toListenPractiseGuide = skipSkillGuide = false;
}

void GuideSystem::CloseHandle() {
    if (!m_curStep) return;
    const auto isThisStep = [this](const std::string& id) { return ParseOr<uint32_t>(id) == m_curStep->ID; };
    // Quitting during one of the steps in skipModuleSteps counts as finishing the module. With
    // {"12", "13"} in that list, quitting at step 13 reports the end, and quitting at step 11
    // doesn't.
    if (m_curModule && std::ranges::any_of(m_curModule->skipModuleSteps, isThisStep)) SendEnd(m_curModule->ID);
    LessonStatistics::SendStep(m_curStep->ID);
}

void GuideSystem::SetRunning(const GuideModule* module, const GuideStep* step) {
    m_curModule = module;
    m_curStep = step;
    // A module can be set without a step, while its first step is still waiting. The flag stays
    // false then, and also during a lesson.
    ClientStatus::Instance().isGuideRunning = step && !IsLesson(*step);
}

void GuideSystem::SetRequesting(bool isRequesting) {
    m_requestedAt = isRequesting ? std::optional(Clock::Now()) : std::nullopt;
}

// ---- beginning a module

void GuideSystem::ReqBeginGuide(const std::string& uiName) {
    if (!GlobalConst::Instance().IS_GUIDE) return;
    CatchAndLog([&] {
        // Must come before the search below: resending marks these modules as completed again, so
        // that the loop doesn't begin them a second time.
        ResendUnconfirmedEnds();
        const MainPlayer& account = MainPlayer::Instance();
        const uint32_t interrupted = std::exchange(checkUncompleted, false) ? account.GetUncompletedGuide() : 0;
        // An interrupted module takes precedence over the screen's own modules. They aren't tried
        // in this call, even if nothing could be resumed.
        if (interrupted != 0) return ResumeGuide(interrupted);
        const auto* const modules = Table().GetModules(uiName);
        if (!modules) return;
        for (const GuideModule* module : *modules) {
            if (!account.IsGuideCompleted(module->ID) && ReqBeginGuide(module->ID, false)) return;
        }
    });
}

void GuideSystem::ResumeGuide(uint32_t id) {
    const GuideModule* const module = Table().GetModule(id);
    if (!module) return;
    // A restartStep of 0 means that there is no step to resume from. Such a module is requested
    // only if a skip condition holds, and BeginGuide() ends a resumed module of this kind without
    // running a step.
    if (module->restartStep == 0) {
        if (!IsSkipped(*module, kAnyOf)) return;
        Debug::LogFormat("Skip guide: {0}", id);
    }
    ReqBeginGuide(id, false);
}

bool GuideSystem::ReqBeginGuide(uint32_t id, bool debug) {
    Debug::LogFormat("Request to begin guide module {0}", id);
    // While a module runs, only its successor may be requested. This lets EndGuide() ask for the
    // next module before the old one is cleared.
    if (m_curModule && id != m_curModule->nextModule) {
        Debug::LogFormat("Request to begin guide module {0} but a guide is running ID: {1}", id, m_curModule->ID);
        return false;
    }
    if (!debug) {
        MainPlayer& account = MainPlayer::Instance();
        if (account.IsGuideCompleted(id)) {
            Debug::LogFormat("Request to begin guide module {0} but this guide is completed.", id);
            return false;
        }
        const GuideModule* const module = Table().GetModule(id);
        if (!module) {
            Debug::LogFormat("Guide module {0} not found.", id);
            return false;
        }
        // If the group's goal is already achieved, the whole group is reported without running,
        // and the request goes on with the module that follows it.
        if (acheModules.empty() && IsAchieved(*module)) {
            id = SendAchieveConditionModulesBegin(id);
            // Nothing follows the group. Returning true stops the caller from trying the screen's
            // other modules.
            if (id == 0) return true;
            account.SetGuideUnCompleted(id);
        }
        if (IsSkipped(*module, kAllOf)) {
            Debug::LogFormat("Guide module {0} need to be skipped.", id);
            isDebugging = false;
            // The server still has to record the module, so its beginning is sent. BeginGuide()
            // can then end it, because where all skip conditions hold, one does. Returning false
            // lets the caller try another module meanwhile.
            SendBeginGuideReq(id, false);
            return false;
        }
        if (!MayStart(*module)) return false;
    }
    isDebugging = debug;
    return SendBeginGuideReq(id, debug);
}

bool GuideSystem::SendBeginGuideReq(uint32_t id, bool debug) {
    // Modules that have ended only on the client must be reported before a module of another type
    // begins. If they have type 2, a request for type 2 goes straight out, but one for type 3
    // first sends their ends, and fails if one of them hasn't achieved its goal.
    if (!acheModules.empty() && !isSameTypeForAcheModule(id) && !SendAcheModuleIds()) return false;
    if (!SendBegin(id, debug)) return false;
    Debug::LogFormat("Send begin guide req {0}", id);
    CommonFunction::ShowWaitMask();
    SetRequesting(true);
    return true;
}

void GuideSystem::BeginGuideHandler(const PackPtr& pack) {
    if (!pack) return;
    SetRequesting(false);
    CommonFunction::HideWaitMask();
    const auto answer = pack->Deserialize<msg::BeginGuideModuleResp>();
    const uint32_t id = answer.module_id;
    // Modules of a group achieved in advance never run: the answer to their beginning triggers the
    // report of their end. This comes before the check of the result, so it happens even if the
    // server refused the beginning.
    if (std::ranges::count(acheCompletedModules, id) > 0) return SendAchieveConditionModulesEnd(id);
    if (answer.result != 0) {
        CommonFunction::ShowErrorMsg(static_cast<msg::ErrorID>(answer.result));
        return;
    }
    Debug::LogFormat("Begin guide {0} from server.", id);
    isDebugging = answer.debug == 1;
    if (!m_curModule) {
        BeginGuide(id, isDebugging);
    } else if (m_curModule->ID == id) {
        Debug::LogFormat("Guide module: {0} is already running. Ignore this time.", id);
    } else {
        Debug::LogFormat("Guide module: {0} is still running. Wait it end.", m_curModule->ID);
        readyModuleID = id;
    }
}

void GuideSystem::BeginGuide(uint32_t moduleID, bool debug) {
    CallScript("AntiAddiction.CloseMsg");
    const GuideModule* const module = Table().GetModule(moduleID);
    if (!module) return;
    // A module that waits only for one that has ended just on the client starts from its first
    // step, even if the account lists it as uncompleted.
    const bool isResumed = moduleID == MainPlayer::Instance().GetUncompletedGuide() && !LastModuleIsAche(*module);
    if (isResumed && module->restartStep == 0) return ReqEndGuide(moduleID);
    // A resumed module skips this check, because it may have been requested from a screen other
    // than its own.
    if (!isResumed && !overlay.IsUIVisible(module->uiName)) {
        return Debug::LogFormat("Begin guide, UI not visible, ID: {0} UI: {1}", moduleID, module->uiName);
    }
    if (!debug) {
        if (!module->skipConditions.empty()) Debug::LogFormat("Validate skip condition for guide {0}", moduleID);
        if (IsSkipped(*module, kAnyOf)) {
            Debug::LogFormat("Skip guide: {0}", moduleID);
            // The server has already begun the module, so skipping it means reporting its end, not
            // just returning.
            return ReqEndGuide(moduleID);
        }
        if (!MayStart(*module)) return;
    }
    readyStep = Table().GetStep(isResumed ? module->restartStep : module->firstStep);
    if (!readyStep) return;
    // Only the module changes here. The current step stays as it was, and the new one waits in
    // readyStep.
    SetRunning(module, m_curStep);
    // The function is taken out before it is called, so it runs once, and a function registered
    // during the call is kept for the next module.
    std::exchange(luaFunction, {}).Call(readyStep->pauseTime);
}

// ---- ending a module

void GuideSystem::ReqEndGuide(uint32_t id) {
    MainPlayer& account = MainPlayer::Instance();
    if (account.IsGuideCompleted(id)) Debug::LogErrorFormat("Can not request to end a completed guide. ID: {0}", id);
    Debug::LogFormat("Send end guide req, ID: {0}", id);
    if (Table().isSpecialModule(id)) {
        // A special module ends on the client alone, without awards or a message. It is listed
        // once, until the server confirms its end.
        if (!IsAcheModule(id)) acheModules.push_back(Table().GetModule(id));
        EndGuide(id, {});
        return;
    }
    // Noted before sending, so that an end that couldn't be sent is tried again by
    // ResendUnconfirmedEnds().
    if (std::ranges::count(m_unconfirmedEnds, id) == 0) m_unconfirmedEnds.push_back(id);
    // Marked without waiting for the answer. EndGuideHandler() takes the mark back if the server
    // refuses.
    if (SendEnd(id)) account.SetGuideCompleted(id);
}

// After a reconnection, the account's data is read again, and may lack a guide module that has already ended. Reports
// the end of such modules again.
void GuideSystem::ResendUnconfirmedEnds() {
    // Loops over a copy, because ReqEndGuide() can change the list.
    for (const uint32_t id : std::vector(m_unconfirmedEnds)) {
        if (!MainPlayer::Instance().IsGuideCompleted(id)) ReqEndGuide(id);
    }
}

void GuideSystem::EndGuideHandler(const PackPtr& pack) {
    if (!pack) return;
    Debug::Log("EndGuideHandler");
    const auto answer = pack->Deserialize<msg::EndGuideModuleResp>();
    const uint32_t id = answer.module_id;
    std::erase(m_unconfirmedEnds, id);
    // The end of a group achieved in advance is silent: no awards, no error message and no next
    // module.
    if (std::erase(acheCompletedModules, id) > 0) return;
    if (answer.result != 0) {
        if (MainPlayer::Instance().IsGuideCompleted(id)) MainPlayer::Instance().SetGuideUnCompleted(id);
        CommonFunction::ShowErrorMsg(static_cast<msg::ErrorID>(answer.result));
    } else if (Table().isSpecialModule(id)) {
        // EndGuide() already ran for this module when it ended on the client. Running it again
        // would request the next module twice.
        std::erase(acheModules, Table().GetModule(id));
    } else {
        EndGuide(id, answer.awards);
    }
}

void GuideSystem::EndGuide(uint32_t moduleID, const Awards& awards) {
    Debug::LogFormat("End guide {0}", moduleID);
    MainPlayer::Instance().SetGuideCompleted(moduleID);
    ShowAwardsAcquire(awards);
    const GuideModule* const module = Table().GetModule(moduleID);
    // Passing isDebugging on lets a chain that began in debug mode continue without condition
    // checks.
    if (module && module->nextModule != 0 && module->nextModule != kNeverChained)
        ReqBeginGuide(module->nextModule, isDebugging);
}

// ---- groups

uint32_t GuideSystem::SendAchieveConditionModulesBegin(uint32_t moduleId) {
    uint32_t next = 0;
    for (const GuideModule* module : Table().GetSameTypeModules(moduleId, next)) {
        // Listed before sending, so that BeginGuideHandler() recognises the answer. For a group of
        // 5, 6 and 7 followed by 8, three beginnings are sent and 8 is returned.
        acheCompletedModules.push_back(module->ID);
        MainPlayer::Instance().SetGuideCompleted(module->ID);
        SendBegin(module->ID, false);
    }
    return next;
}

void GuideSystem::SendAchieveConditionModulesEnd(uint32_t moduleId) {
    // Sent directly, because ReqEndGuide() would only put a special module into acheModules.
    SendEnd(moduleId);
}

bool GuideSystem::SendAcheModuleIds() {
    for (const GuideModule* module : acheModules) {
        if (!IsAchieved(*module)) return false;
        // The module stays in acheModules until EndGuideHandler() gets the answer, so another call
        // before then sends its end again.
        SendEnd(module->ID);
    }
    return true;
}

bool GuideSystem::IsAcheModule(uint32_t id) const {
    return std::ranges::count(acheModules, id, &GuideModule::ID) > 0;
}

bool GuideSystem::isSameTypeForAcheModule(uint32_t id) const {
    const GuideModule* const module = Table().GetModule(id);
    return module && std::ranges::count(acheModules, module->resetModuleType, &GuideModule::resetModuleType) > 0;
}

// Returns whether the module's only condition is the end of another module, which has ended on the client but not yet
// on the platform server.
bool GuideSystem::LastModuleIsAche(const GuideModule& module) const {
    // The list must hold exactly this one condition. With the parameter "31", the result is true
    // while module 31 is in acheModules; a second condition makes it false.
    return module.conditionTypes == std::vector{ConditionType::GuideModuleComplete} &&
           !module.conditionParams.empty() && IsAcheModule(ParseOr<uint32_t>(module.conditionParams.front()));
}

}  // namespace hc
