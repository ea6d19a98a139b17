// A small account as the platform sends it, with every sub-record that the client expects. Its ids are those of the
// game's tables.
#pragma once

#include <string>

#include "schema/msg/Account.h"

namespace hc::sample {

// The crate, shirt and badge ids are goods, while the first three are roles, so they go to Item
// and RoleOf respectively.
constexpr uint32_t kNeedle = 1001, kJuniper = 1005, kBeacon = 1010;
constexpr uint32_t kNotes = 4011, kCrate = 4021, kShirt = 5021, kHawkBadge = 6001;

inline msg::GoodsProto Item(std::string uuid, uint32_t id, msg::GoodsCategory category, uint32_t num = 1) {
    msg::GoodsProto item;
    item.uuid = std::move(uuid);
    item.id = id;
    item.category = category;
    item.num = num;
    return item;
}

inline msg::RoleInfo RoleOf(uint32_t id, uint32_t level) {
    msg::RoleInfo role;
    role.id = id;
    role.level = level;
    return role;
}

inline msg::PlayerInfo Account(const std::string& id) {
    msg::PlayerInfo info;
    info.acc_id_str = id;
    info.name = "Club of " + id;
    info.level = 7;
    info.gold = 500;
    // The same id also appears in extra.roles below, with level 9. Change both places together, or
    // the account names a captain it doesn't own.
    info.main_role_id = info.captain = kJuniper;
    info.week_award.emplace();
    info.new_comer_trial_info.emplace();
    info.op_activity.emplace();
    info.corps_info.emplace();
    info.qualifying_newer.emplace();
    info.vip.emplace();
    info.exchange_store_record.emplace();

    msg::ExtraInfo& extra = info.extra_info.emplace();
    extra.tasks.emplace();
    extra.store_info.resize(7);
    // The ids descend, 1010, 1005, 1001, and the captain stands in the middle. So neither the
    // first entry nor the lowest id is the captain.
    extra.roles = {RoleOf(kBeacon, 4), RoleOf(kJuniper, 9), RoleOf(kNeedle, 2)};
    extra.goods.resize(1);
    return info;
}

}  // namespace hc::sample
