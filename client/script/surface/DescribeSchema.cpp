// Registers the schema's enumerations for scripts. The schema's records needn't be registered (bind/Records.h).
#include "base/ClassInfo.h"
#include "client/script/DescribeScript.h"
#include "schema/Namespaces.h"
#include "schema/ids/ErrorID.h"
#include "schema/ids/MsgID.h"
#include "schema/msg/AccountValues.h"
#include "schema/msg/Enums.h"

// Adjacent string literals join, so "zarn.proto.msg." and GenderType give
// "zarn.proto.msg.GenderType". The macro brings its own semicolon, which is why the list in
// DescribeSchema ends without one.
#define HC_MESSAGE_ENUM(package, name) ClassInfo::DescribeEnum<msg::name>(package #name);

namespace hc {

void DescribeSchema() {
    // DataType is registered apart from the list because the macro would turn DataInfo::DataType
    // into text with colons, not a dot.
    HC_FOR_EACH(HC_MESSAGE_ENUM, "zarn.proto.msg.", BadgeSlotStatus, BadgeCG, ChatChannelType, EquipmentType,
                EquipmentOperationType, EquipmentSlotID, ErrorID, FashionOperationType, FightStatus, GenderType,
                GoodsCategory, GoodsQuality, PositionType, RankType, RankSubType, StoreType, TaskType, TattooType,
                TeamType, vipOperType, MatchType, LeagueType, RoomActionType, PASSCARD_TYPE, MsgID)
    ClassInfo::DescribeEnum<msg::DataInfo::DataType>("zarn.proto.msg.DataInfo.DataType");
}

}  // namespace hc
