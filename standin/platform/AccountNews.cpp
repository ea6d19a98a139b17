/*
 * Compares two states of one account and sends the differences over a line: first counters, then
 * goods, then roles and the squad. Changed counters share one message, as do changed goods, and
 * neither message is sent when it would be empty. Both accounts are only read, so `before` must be
 * a copy taken ahead of the change: the same object passed twice would yield no news.
 */
#include "standin/platform/AccountNews.h"

#include "base/Find.h"
#include "schema/msg/Goods.h"
#include "schema/msg/PlayerShow.h"
#include "schema/msg/Roles.h"
#include "standin/accounts/Account.h"

namespace hc::standin {

namespace {

void SendCounters(Line& line, const Account& before, const Account& after) {
    msg::UpdatePlayerData news;
    for (const Counter& counter : Account::kCounters) {
        // The new total is sent, not the difference: a counter that falls from 100 to 70 is sent
        // as 70.
        const uint32_t amount = after.info.*counter.amount;
        if (amount == before.info.*counter.amount) continue;
        news.player_data.push_back({.name = static_cast<uint32_t>(counter.type),
                                    .value_type = msg::DataInfo::ValueType::VT_INT32,
                                    .value_int = static_cast<int32_t>(amount)});
    }
    if (!news.player_data.empty()) line.Send(msg::MsgID::UpdatePlayerDataID, news);
}

void SendGoods(Line& line, const Account& before, const Account& after) {
    using enum msg::GoodsUpdateType;
    const auto had = before.items(), has = after.items();
    msg::UpdateGoods news{.acc_id = after.info.acc_id_str};
    for (const msg::GoodsProto* item : had) {
        if (!FindBy(has, &msg::GoodsProto::uuid, item->uuid)) news.goods_list.push_back({GUT_DELETE, *item});
    }
    for (const msg::GoodsProto* item : has) {
        // The lists hold pointers, so FindBy returns a pointer to a pointer. Items are matched by
        // uuid, and comparing their encoded forms catches a change in any encoded field.
        const auto* old = FindBy(had, &msg::GoodsProto::uuid, item->uuid);
        if (old && Encode(**old) == Encode(*item)) continue;
        news.goods_list.push_back({old ? GUT_UPDATE : GUT_NEW, Account::ForClient(*item)});
    }
    if (!news.goods_list.empty()) line.Send(msg::MsgID::UpdateGoodsID, news);
}

void SendRoles(Line& line, const Account& before, const Account& after) {
    // Only the roles in `after` are visited, so a removed role causes no message, and neither does
    // a change that leaves the quality as it was.
    for (const msg::RoleInfo& role : after.extra().roles) {
        const msg::RoleInfo* const old = FindBy(before.extra().roles, &msg::RoleInfo::id, role.id);
        if (!old) {
            line.Send(msg::MsgID::InviteRoleRespID,
                      msg::InviteRoleResp{.role = role, .main_role_id = after.info.main_role_id});
        } else if (old->quality != role.quality) {
            // This response is sent as well, because ImproveQualityResp has only the new quality, and not the new
            // attributes.
            line.Send(msg::MsgID::EnhanceLevelRespID, msg::EnhanceLevelResp{.role = role, .ability = role.ability});
        }
    }
    // A new captain brings two team-mates. All later changes are the client's own, and their responses have the squad.
    if (before.extra().squad.empty() && !after.extra().squad.empty()) {
        line.Send(msg::MsgID::UpdateFightRoleID, msg::UpdateFightRole{.info = after.extra().squad});
    }
}

}  // namespace

void SendAccountNews(Line& line, const Account& before, const Account& after) {
    SendCounters(line, before, after);
    SendGoods(line, before, after);
    SendRoles(line, before, after);
}

}  // namespace hc::standin
