/*
 * Picks ten fields of the account's role record into a msg::RoleInfoCore and lets
 * Converter::ToCore() turn that into the engine's type; the pointer overload adds only the null
 * case.
 */
#include "client/account/ConvertRoleInfo.h"

#include "base/Debug.h"
#include "schema/Converter.h"
#include "schema/msg/Players.h"
#include "schema/msg/Roles.h"

namespace hc {

core::RoleInfoCore GameUtils::ConvertRoleInfo(const msg::RoleInfo& roleInfo) {
    // Designated initializers must keep the order in which msg::RoleInfoCore declares its members.
    // A member left out here silently gets its default.
    return core::conv::Converter::ToCore(msg::RoleInfoCore{
        .id = roleInfo.id,
        .skill_slot_info = roleInfo.skill_slot_info,
        .fashion_slot_info = roleInfo.fashion_slot_info,
        .index = roleInfo.index,
        .acc_id = roleInfo.acc_id,
        .badge_book_id = roleInfo.badge_book_id,
        .is_show_fashion = roleInfo.is_show_fashion,
        .grade = roleInfo.grade,
        .goal_show_slot_info = roleInfo.goal_show_slot_info,
        .ext_attrs = roleInfo.ext_attrs,
    });
}

std::optional<core::RoleInfoCore> GameUtils::ConvertRoleInfo(const msg::RoleInfo* roleInfo) {
    if (roleInfo) return ConvertRoleInfo(*roleInfo);
    Debug::LogError("ConvertRoleInfo: The input roleInfo is null.");
    return std::nullopt;
}

}  // namespace hc
