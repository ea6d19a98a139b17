/*
 * Applies the platform's answers and news about roles to the account: hiring, upgrades, resets,
 * expiry, role groups and the tasks of each role. Handlers that answer a request change the
 * account first and then pass the message to the screen that shows the role, so its script can
 * read the new values. Expiry works the other way round at the start: it closes such a screen
 * before it removes roles.
 */
#include <algorithm>
#include <memory>
#include <utility>

#include "base/Find.h"
#include "client/account/Goods.h"
#include "client/account/MainPlayer.h"
#include "client/account/Role.h"
#include "client/common/Texts.h"
#include "client/session/handlers/Handlers.h"
#include "client/session/handlers/TellScreens.h"
#include "client/ui/Popups.h"
#include "client/ui/UIManager.h"
#include "schema/msg/Login.h"
#include "schema/msg/PlayerShow.h"
#include "schema/msg/Roles.h"
#include "stage/objects/SceneObject.h"

namespace hc::Handlers {

namespace {

using TellScreens::CallScreen;
using TellScreens::Find;
using TellScreens::FindActive;

// The same panel can hang under either of two screens. The one under UIRole wins, and the result
// is null if neither exists.
const LuaComponent* RoleDetail() {
    const LuaComponent* const screen = Find("UIRole(Clone)/RoleDetail(Clone)");
    return screen ? screen : Find("UISquad(Clone)/RoleDetail(Clone)");
}

// Closes the screen for skills or clothes, which may show a role that is about to be removed. Returns whether one was
// open.
bool CloseScreenOfARole() {
    const LuaComponent* const skills = FindActive("UISkillManager(Clone)");
    // Looked up only if the skill screen isn't active, so at most one of the two is closed.
    const LuaComponent* const wardrobe = skills ? nullptr : FindActive("UIFashion(Clone)");
    CallScreen(skills, "OnCloseDestroy");
    CallScreen(wardrobe, "OnClose");
    return skills || wardrobe;
}

// Gives an empty text for a role whose identity is neither 2 nor 3.
std::string RemovalReason(const msg::RoleInfo& role) {
    constexpr uint32_t kFreeForATime = 2, kOnTrial = 3;
    if (role.identity == kFreeForATime) return CommonFunction::GetConstString("ROLE_FREE_TIME_OVER");
    return role.identity == kOnTrial ? CommonFunction::GetConstString("ROLE_TRIAL_TIME_OVER") : std::string();
}

// Adds a task. If there is one with the same id, replaces it.
void Store(std::vector<msg::TaskData>& tasks, const msg::TaskData& task) {
    msg::TaskData* const known = FindBy(tasks, &msg::TaskData::id, task.id);
    (known ? *known : tasks.emplace_back()) = task;
}

// Does nothing if no task has this id.
void EraseFirst(std::vector<msg::TaskData>& tasks, uint32_t id) {
    if (const auto at = std::ranges::find(tasks, id, &msg::TaskData::id); at != tasks.end()) tasks.erase(at);
}

}  // namespace

void Take(const msg::CreateStepInResp& message) {
    // A refusal ends here, so CreateStep keeps its value and no role is added.
    if (TellScreens::ShowIfRefused(message.result)) return;
    if (message.role) MainPlayer::Instance().AddInviteRoleInList(*message.role);
    MainPlayer::Instance().CreateStep = message.step;
}

// The account changes only on success, but the screen gets the message in either case and so
// learns of a failure too.
void Take(const msg::BuyCaptainResp& message) {
    MainPlayer& account = MainPlayer::Instance();
    if (message.result == 0) {
        for (const msg::GoodsProto& skill : message.skill_goods) account.AddGoods(std::make_shared<Goods>(skill));
        account.CaptainInfos.push_back(
            {.id = message.id, .skill_slot_info = message.skill_slot_info, .acc_id = account.AccountID()});
    }
    CallScreen(Find("UICaptain(Clone)"), "on_buy_resp_from_native", message);
}

void Take(const msg::InviteRoleResp& message) {
    Debug::Log("---------------------InvitePlayerRespHandler");
    if (TellScreens::ShowIfRefused(message.result)) return;
    if (message.role) MainPlayer::Instance().AddInviteRoleInList(*message.role);
    // Both screens can lead to an invitation. The sign-in screen takes precedence if both are
    // active.
    const LuaComponent* const signIn = FindActive("UINewSign(Clone)");
    CallScreen(signIn ? signIn : FindActive("VipPopup(Clone)"), "InvitePlayerResp", message);
}

void Take(const msg::EnhanceLevelResp& message) {
    if (message.result == 0 && message.role) MainPlayer::Instance().SetRoleInfo(*message.role);
    CallScreen(RoleDetail(), "EnhanceLevelFromC", message);
}

void Take(const msg::ImproveQualityResp& message) {
    if (message.result == 0) MainPlayer::Instance().SetRoleQuality(message.role_id, message.new_quality);
    CallScreen(RoleDetail(), "improveQualityFromC", message);
}

void Take(const msg::ResetRoleResp& message) {
    if (message.result == 0 && message.role) MainPlayer::Instance().SetRoleInfo(*message.role);
    CallScreen(Find("UIRole(Clone)"), "OnResetFromC", message);
}

void Take(const msg::NotifyFreeRoleTimeout& message) {
    constexpr uint32_t kHisOwn = 1;
    MainPlayer& account = MainPlayer::Instance();
    // Must come before the loop, while the roles still exist. The result also decides whether the
    // player is told: if no such screen was open, the roles disappear without a popup.
    const bool wasLooking = CloseScreenOfARole();
    for (const uint32_t id : message.role_id_list) {
        const Role* const role = account.GetRole(id);
        // Ids that the account doesn't know and roles of type 1 are skipped, so those roles stay.
        if (!role || role->RoleType() == kHisOwn) continue;
        if (wasLooking)
            CommonFunction::ShowPopupMsg(RemovalReason(*role->m_roleInfo), UIManager::Current()->goUIRoot.get());
        // Comes after the popup, whose text is read from the role. Don't use `role` below this
        // line.
        account.RemoveRole(id);
    }
    // The squad is replaced even if no role was removed. Its first member becomes captain; an
    // empty squad leaves the captain unchanged.
    account.SquadInfo = message.squad;
    if (!message.squad.empty()) account.set_CaptainID(message.squad.front().role_id);
}

void Take(const msg::UpdateFightRole& message) {
    MainPlayer::Instance().SetFightRole(message.info);
}

// The first message after a login lists the role groups that were already complete, so they don't count as new.
void Take(const msg::UpdateRoleMapAddAttr& message) {
    MainPlayer& account = MainPlayer::Instance();
    // Cleared for each message, so the list holds only the groups that the latest one added.
    account.NewMapIDList.clear();
    for (const msg::KeyValueData& group : message.info) {
        // If MapIDInfo holds 1 and 2 and a later message brings 2 and 3, only 3 is new:
        // NewMapIDList becomes {3} and MapIDInfo {1, 2, 3}. A group listed twice in one message
        // counts once, because the first pass has already stored it.
        if (std::ranges::count(account.MapIDInfo, group.id) > 0) continue;
        if (!account.InitMap) {
            account.NewMapIDList.push_back(group.id);
            TellScreens::SetGlobal("IsRefreshMap", 2);
            TellScreens::RedDot("Role");
            TellScreens::RedDot("RoleDetail");
        }
        account.MapIDInfo.push_back(group.id);
    }
    // The first message clears InitMap even if it lists no groups, so the next one already counts
    // as news.
    if (std::exchange(account.InitMap, false)) TellScreens::SetGlobal("IsRefreshMap", 0);
}

void Take(const msg::NotifyRoleTaskChange& message) {
    msg::RoleInfo* const role = MainPlayer::Instance().GetRoleInfo(message.role_id);
    if (!role) return Debug::LogWarning("RoleList is not exist!!!!");
    // Progress changes only tasks that the role already has; other ids in it are ignored.
    for (msg::TaskData& task : role->tasks) {
        if (const auto* const newer = FindBy(message.progress, &msg::TaskData::id, task.id)) task = *newer;
    }
    for (const msg::TaskData& task : message.add) Store(role->tasks, task);
    // Runs after the additions, so a task that is both added and completed in one message ends up
    // only in complete_tasks. `done` belongs to the message, so erasing from role->tasks doesn't
    // affect it.
    for (const msg::TaskData& done : message.complete) {
        Store(role->complete_tasks, done);
        EraseFirst(role->tasks, done.id);
    }
    // An id of 0 means that there is nothing to delete.
    if (message.delete_task_id != 0) EraseFirst(role->complete_tasks, message.delete_task_id);
}

}  // namespace hc::Handlers
