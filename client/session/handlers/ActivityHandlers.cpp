/*
 * Applies the platform's messages about activities to the player's account and to the configs that
 * the screens read. Entries in the account's lists are found by their id, so a message changes,
 * adds or removes one entry and leaves the others alone. A message whose optional part is absent
 * changes nothing.
 */
#include <algorithm>
#include <vector>

#include "base/Find.h"
#include "client/account/LoginPushPopConfig.h"
#include "client/account/MainPlayer.h"
#include "client/halltables/ActiveConfig.h"
#include "client/halltables/EntertainmentCConfig.h"
#include "client/session/handlers/Handlers.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Account.h"
#include "schema/msg/Activities.h"
#include "schema/msg/Notices.h"

namespace hc::Handlers {

namespace {

using Activity = msg::OperatingActivityInfo;

}  // namespace

// Replaces the whole entry. An activity that isn't in the list is dropped here, because only
// AddOperatingActivity adds one.
void Take(const msg::NotifyOperatingActivity& message) {
    if (!message.info) return;
    auto& list = MainPlayer::Instance().activeList;
    if (Activity* const known = FindBy(list, &Activity::activity_id, message.info->activity_id)) *known = *message.info;
}

void Take(const msg::NotifyOperatingRechargeRetGoods& message) {
    if (!message.ret_goods) return;
    auto& list = MainPlayer::Instance().rechargeList;
    // The list doesn't exist until the first entry arrives.
    if (!list) list = Hold(std::vector<msg::RechargeRetGoods>());
    // An entry with a known id is overwritten, and one with a new id goes to the end.
    msg::RechargeRetGoods* const known = FindBy(*list, &msg::RechargeRetGoods::id, message.ret_goods->id);
    (known ? *known : list->emplace_back()) = *message.ret_goods;
}

void Take(const msg::NotifyOperatingActivityConfig& message) {
    ActiveConfig::Instance().InitActivesConfig(message.activity);
    ActiveConfig::Instance().InitActivesScriptConfig(message.script);
}

void Take(const msg::AddOperatingActivity& message) {
    if (!message.info) return;
    const uint32_t id = message.info->activity_id;
    Debug::LogFormat("添加的新任务：ID:{0}", id);
    std::vector<Activity>& list = MainPlayer::Instance().activeList;
    // A second entry with the same id would never be updated or deleted, since both look for the
    // first match.
    if (FindBy(list, &Activity::activity_id, id)) return Debug::LogErrorFormat("存在相同的活动，活动id:{0}", id);
    list.push_back(*message.info);
}

void Take(const msg::DelteOperatingActivity& message) {
    std::vector<Activity>& list = MainPlayer::Instance().activeList;
    // An unknown id is no error. The other activities keep their order.
    if (const auto at = std::ranges::find(list, message.id, &Activity::activity_id); at != list.end()) list.erase(at);
}

void Take(const msg::NotifyEntertainmentConfig& message) {
    ConfigManager::GetConfig<EntertainmentCConfig>()->InitConfig(message.entertainment);
}

void Take(const msg::UpdateActivityInfo& message) {
    if (!message.info) return;
    MainPlayer::Instance().activityInfo = Hold(message.info);
}

void Take(const msg::NotifyLoginPushPop& message) {
    // Stored before the config is told, because OnListChanged() gets no list as an argument.
    // Without the config, the list is only stored.
    MainPlayer::Instance().loginPushPopList = message.ui_id;
    if (const auto* pictures = ConfigManager::Instance().TryGetConfig<LoginPushPopConfig>()) pictures->OnListChanged();
}

}  // namespace hc::Handlers
