/*
 * Passes each record to one of two receivers: item and property records go to UmengSdk, while card
 * and stage records become JSON for PlatformSDK's log. Each sender finds the record's type with
 * dynamic_cast, which also gives nullptr for nullptr, so one test covers both cases. The levels
 * aren't stored in the record but read from MainPlayer at the moment of sending.
 */
#include "client/platform/publisher/PlomLog.h"

#include "client/account/MainPlayer.h"
#include "client/platform/JsonText.h"
#include "client/platform/publisher/PlatformSDK.h"
#include "client/platform/reports/UmengSdk.h"
#include "schema/msg/Account.h"

namespace PlomLog {

namespace {

using SDKManager::UmengSdk;

// Each inner list of `members` must be a pair that starts with a text. Otherwise the JSON library
// builds an array, and adding the levels by name throws.
void SendToPublisher(const char* id, const char* key, const PlomLogBaseData& record, nlohmann::json members) {
    members["roleLevel"] = record.roleLevel();
    members["roleVipLevel"] = record.roleVipLevel();
    RUKGame::PlatformSDK::Instance().SendVescorLog(id, key, hc::JsonDump(members), true);
}

}  // namespace

int32_t PlomLogBaseData::roleLevel() const {
    return static_cast<int32_t>(hc::MainPlayer::Instance().Level());
}

int32_t PlomLogBaseData::roleVipLevel() const {
    const auto& vip = hc::MainPlayer::Instance().VipInfo();
    return vip ? static_cast<int32_t>(vip->level) : 0;
}

// An update type other than "0" and "1" reports nothing.
void PlomUtils::SendVescorLogRoleItemUpdate(const PlomLogBaseData* record) {
    const auto* const item = dynamic_cast<const PlomLogRoleItemUpdate*>(record);
    if (item && item->updateType == "0") UmengSdk::Instance().use(item->itemId, item->itemCount, 0);
    if (item && item->updateType == "1") UmengSdk::Instance().buy(item->itemId, item->itemCount, 0);
}

// The record only triggers the report: what is counted is the player's current VIP level, such as
// "3".
void PlomUtils::SendVescorLogRolePropUpdate(const PlomLogBaseData* record) {
    if (!dynamic_cast<const PlomLogRolePropUpdate*>(record)) return;
    UmengSdk::Instance().count("VIP", std::to_string(record->roleVipLevel()));
}

void PlomUtils::SendVescorLogRoleCardUpdate(const PlomLogBaseData* record) {
    const auto* const card = dynamic_cast<const PlomLogRoleCardUpdate*>(record);
    if (!card) return;
    SendToPublisher("14", "role-card-prop-update", *card,
                    {{"cardId", card->cardId},
                     {"cardName", card->cardName},
                     {"propKey", PlomLogRoleCardUpdate::propKey},
                     {"newValue", card->newValue},
                     {"oldValue", card->oldValue}});
}

void PlomUtils::SendVescorLogRoleStage(const PlomLogBaseData* record) {
    const auto* const stage = dynamic_cast<const PlomLogRoleStage*>(record);
    if (!stage) return;
    SendToPublisher("1002", "role-stage", *stage,
                    {{"stageId", stage->stageId}, {"stageName", stage->stageName}, {"detail", stage->detail}});
}

}  // namespace PlomLog
