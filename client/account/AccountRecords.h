// Forward declarations of the platform's records that the account keeps. Code that reads a record includes its schema
// header.
#pragma once

#include <memory>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct ActivityInfo;
struct BadgeBook;
struct BadgeSlot;
struct BullFight;
struct ChapterProto;
struct ChatBroadcast;
struct CorpsStoreLimit;
struct EquipInfo;
struct EquipmentSlot;
struct ExtraInfo;
struct FightRole;
struct FirstBoxWinInfo;
struct GoodsProto;
struct KeyValueData;
struct LotteryInfo;
struct MailInfo;
struct NewComerInfo;
struct NewDayCome;
struct OperatingActivityInfo;
struct OutletsStoreLimit;
struct PassInfo;
struct PlatformPrivilege;
struct PlayerInfo;
struct PvpLadderInfo;
struct PvpPlusInfo;
struct PvpRegularInfo;
struct QualifyingInfo;
struct QualifyingNewInfo;
struct QualifyingNewerInfo;
struct QualifyingNewerSeasonStatsInfo;
struct QualifyingNewerSeasonStatsResp;
struct QualifyingStatsInfo;
struct RaceInfo;
struct RechargeRetGoods;
struct RoleInfo;
struct ScreamScoreInfo;
struct SectionProto;
struct ShootInfo;
struct SignInfo;
struct SkillActivatedInfo;
struct StoreGoodsInfo;
struct StoreInfo;
struct TaskInfo;
struct VipInfo;
struct WeekMatchInfo;
}  // namespace zarn::proto::msg

namespace hc {

// Points to a record of the account. If the record is missing, this is nullptr, which isn't the same as an empty
// record. A change to the record changes the account.
template <class T>
using SharedRecord = std::shared_ptr<T>;

// Hold(message.field) returns a copy of the field to keep, or nullptr if the field is optional and not set.
template <class T>
auto Hold(const T& record) {
    if constexpr (requires { record.has_value(); }) {
        return record ? std::make_shared<typename T::value_type>(*record) : nullptr;
    } else {
        return std::make_shared<T>(record);
    }
}

}  // namespace hc
