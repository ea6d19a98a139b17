// The handlers for messages of the platform that need no state of their own. PlatMsgHandler decodes the body, and calls
// the overload for the message's type.
#pragma once

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
// Declarations are enough here, because the handlers take references. Code that decodes a message
// needs the full type, so PlatMsgHandler.cpp includes the schema headers itself.
struct AddOperatingActivity;
struct BadgeBookRadomResp;
struct BadgeSlotInfoUpdate;
struct BuyCaptainResp;
struct BuyStoreGoodsResp;
struct ChatBroadcast;
struct ChatLatestInfoResp;
struct CreateStepInResp;
struct DelteOperatingActivity;
struct EnhanceLevelResp;
struct FirstBoxWinInfo;
struct GetPassCardAwardResp;
struct ImproveQualityResp;
struct InviteRoleResp;
// The only message in this list that is handled at once while the account is still awaited. The
// others may be kept and handled later.
struct LogoutResp;
struct MailInfoNotify;
struct NewDayCome;
struct NewMailNotify;
struct NotifyEntertainmentConfig;
struct NotifyFreeRoleTimeout;
struct NotifyLoginPushPop;
struct NotifyOperatingActivity;
struct NotifyOperatingActivityConfig;
struct NotifyOperatingRechargeRetGoods;
struct NotifyRoleTaskChange;
struct NotifyTaskFinish;
struct OnNewDayCome;
struct PvpLadderInfo;
struct QualifyingNewInfo;
struct RefreshQualifyingNewerInfo;
struct RefreshStoreGoodsResp;
struct ResetRoleResp;
struct SweepSectionResp;
struct UpdateActivityInfo;
struct UpdateFightRole;
struct UpdateGoods;
struct UpdatePlayerData;
struct UpdateRoleMapAddAttr;
struct UpdateVipInfo;
}  // namespace zarn::proto::msg

namespace hc::Handlers {

// SessionHandlers.cpp
void Take(const msg::LogoutResp& message);

// ValueHandlers.cpp
void Take(const msg::UpdatePlayerData& message);
void Take(const msg::UpdateVipInfo& message);
void Take(const msg::GetPassCardAwardResp& message);

// GoodsHandlers.cpp
// Set `isOlder` if the platform sent the message before the account. The account then includes the new goods, and their
// number must not be added again.
void Take(const msg::UpdateGoods& message, bool isOlder = false);
// Does nothing if the platform reports a failure. Only two of the stores keep their stock in the
// account.
void Take(const msg::RefreshStoreGoodsResp& message);
// Stores the new limit of the store where the player bought something. The goods themselves don't
// come with this message.
void Take(const msg::BuyStoreGoodsResp& message);
void Take(const msg::BadgeSlotInfoUpdate& message);
// Arrives under BadgeBookRandomRespID: the id and the type are spelled differently, so a search
// for one misses the other.
void Take(const msg::BadgeBookRadomResp& message);

// RoleHandlers.cpp
void Take(const msg::CreateStepInResp& message);
void Take(const msg::BuyCaptainResp& message);
void Take(const msg::InviteRoleResp& message);
void Take(const msg::EnhanceLevelResp& message);
void Take(const msg::ImproveQualityResp& message);
void Take(const msg::ResetRoleResp& message);
void Take(const msg::NotifyFreeRoleTimeout& message);
void Take(const msg::UpdateFightRole& message);
void Take(const msg::UpdateRoleMapAddAttr& message);
void Take(const msg::NotifyRoleTaskChange& message);

// ProgressHandlers.cpp
void Take(const msg::OnNewDayCome& message);
// A separate message from OnNewDayCome, with its own id. Neither is kept if it arrives before the
// player has entered the platform.
void Take(const msg::NewDayCome& message);
void Take(const msg::SweepSectionResp& message);
// Arrives under RefreshQualifyingNewInfoID, and PvpLadderInfo under RefreshLadderInfoID. The table
// in PlatMsgHandler links the ids to the types.
void Take(const msg::QualifyingNewInfo& message);
void Take(const msg::PvpLadderInfo& message);
void Take(const msg::RefreshQualifyingNewerInfo& message);
void Take(const msg::NotifyTaskFinish& message);
void Take(const msg::FirstBoxWinInfo& message);

// ActivityHandlers.cpp
void Take(const msg::NotifyOperatingActivity& message);
// Carries the settings of the activities and their scripts, not the player's own list, which stays
// unchanged.
void Take(const msg::NotifyOperatingActivityConfig& message);
void Take(const msg::NotifyOperatingRechargeRetGoods& message);
// An activity that is already known isn't replaced but logged as an error. Changes come as
// NotifyOperatingActivity.
void Take(const msg::AddOperatingActivity& message);
void Take(const msg::DelteOperatingActivity& message);
void Take(const msg::NotifyEntertainmentConfig& message);
// Replaces the account's activityInfo as a whole, which is separate from the list of activities.
void Take(const msg::UpdateActivityInfo& message);
void Take(const msg::NotifyLoginPushPop& message);

// PostHandlers.cpp
void Take(const msg::MailInfoNotify& message);
void Take(const msg::NewMailNotify& message);
void Take(const msg::ChatBroadcast& message);
void Take(const msg::ChatLatestInfoResp& message);

}  // namespace hc::Handlers
