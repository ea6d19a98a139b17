/*
 * Holds the rules by which an account gains, spends and loses things. Goods ids are the common
 * currency: CounterOf decides whether an id stands for a number in PlayerInfo, and otherwise Give
 * turns it into a role, a piece of clothing or a counted item. Take checks the balance and removes
 * items that reach zero. Time works on demand: PassTime restores stamina and drops expired items
 * when it is called, and ForClient converts stored times in a copy for the client.
 */
#include "standin/accounts/Account.h"

#include <algorithm>
#include <cmath>

#include "base/Find.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/account/Goods.h"
#include "client/common/GlobalConst.h"
#include "standin/Tables.h"
#include "standin/accounts/AccountStore.h"

namespace hc::standin {

namespace {

using enum msg::ErrorID;
using Type = msg::DataInfo::DataType;
using Info = msg::PlayerInfo;

// The upper limit of every amount, since clients read amounts as signed numbers.
constexpr uint64_t kMostOfAnything = 2'000'000'000;

void Add(uint32_t& amount, uint32_t more) {
    // The sum is made in 64 bits, so it can't wrap before the limit applies: 1,999,999,990 plus 50
    // gives 2,000,000,000.
    amount = static_cast<uint32_t>(std::min(uint64_t{amount} + more, kMostOfAnything));
}

uint32_t Now() {
    return static_cast<uint32_t>(Clock::UnixSeconds());
}

bool HasExpired(const msg::GoodsProto& item) {
    // A time_left of 0 means that the item never expires. Otherwise it counts from time_start: an
    // item with start 1000 and 60 seconds has expired from 1060 on.
    return item.time_left != 0 && uint64_t{item.time_start} + item.time_left <= Now();
}

}  // namespace

// Each row ties a field of PlayerInfo to its data type, the error when there is too little of it,
// and its goods id. The id comes from the named setting, or is fixed if the setting is null. The
// row for the level names neither.
const std::vector<Counter> Account::kCounters = {
    {&Info::gold, Type::GOLD, NOT_ENOUGH_MONEY, "gGoldGoodsID"},
    {&Info::diamond_free, Type::DIAMOND_FREE, NOT_ENOUGH_DIAMOND, "gDiamondGoodsID"},
    {&Info::honor, Type::GV_GOLD, NOT_ENOUGH_HONOR, "gHonorGoodsID"},
    {&Info::prestige, Type::PRESTIGE, NOT_ENOUGH_PRESTIGE, "gPrestigeGoodsID"},
    {&Info::reputation, Type::REPUTATION, NOT_ENOUGH_REPUTATION, "gReputationID"},
    {&Info::hp, Type::HP, NOT_ENOUGH_HP, "gHpGoodsID"},
    {&Info::exp, Type::EXP, NOT_ENOUGH_STUFF, "gTeamExpGoodsID"},
    {&Info::level, Type::LEVEL, NOT_ENOUGH_LEVEL},
    {&Info::honor2, Type::GV_SILVER, NOT_ENOUGH_HONOR2, nullptr, GlobalConst::HONOR2_ID},
    {&Info::contribution, Type::CONTRIBUTION, NOT_ENOUGH_CONTRIBUTION, nullptr, GlobalConst::CONTRIBUTION},
    {&Info::medal, Type::MEDAL, NOT_ENOUGH_MEDAL, nullptr, GlobalConst::STREETMEDAL},
    {&Info::pass_card, Type::PASSCARD, NOT_ENOUGH_STUFF, nullptr, GlobalConst::PASSCARD},
    {&Info::coupons, Type::COUPONS, NOT_ENOUGH_COUPONS, nullptr, GlobalConst::COUPONS_ID},
};

Account Account::New(const Tables& tables, PlayerId player, std::string openId) {
    Account account(tables, {});
    Info& info = account.info;
    info.acc_name = std::move(openId);
    info.acc_id = player;
    info.acc_id_str = std::to_string(player);
    info.zone_id = static_cast<uint32_t>(AreaOf(player));
    info.level = info.valid = info.create_step = info.login_day = 1;
    info.create_time = Now();
    if (const TeamLevelData* level = tables.teamLevels.TeamLevelDatas.Find(1)) info.hp = level->max_hp;

    // Creates the optional records up front, so that they are present in every new account.
    info.vip.emplace();
    info.guide_info.emplace();
    info.new_comer_info.emplace();
    info.new_comer_trial_info.emplace();
    info.activity_info.emplace();
    info.op_activity.emplace();
    info.corps_info.emplace().store_limit.emplace();
    info.week_award.emplace();
    info.exchange_store_record.emplace();
    info.qualifying_newer.emplace();

    msg::ExtraInfo& extra = info.extra_info.emplace();
    extra.tasks.emplace().sign_info.emplace();
    extra.store_info.resize(static_cast<size_t>(msg::StoreType::ST_OTHER));
    extra.lottery.emplace();
    extra.hp_restore_time = Now();

    // Comes last, because Give relies on what is set above: the level, the lists in extra_info,
    // and the account id that new roles copy.
    for (const auto& [goods, count] : tables.GoodsOfSetting("gNewAccountGoods")) account.Give(goods, count);
    return account;
}

// ---- time

void Account::PassTime() {
    RestoreStamina();
    for (msg::GoodsList& list : extra().goods) {
        for (msg::GoodsProto& item : list.item) {
            if (!HasExpired(item)) continue;
            // Roles refer to clothing by uuid, so their slots must be cleared before the item
            // goes. The item itself is only marked with 0 here, since erasing it would disturb the
            // loop.
            TakeOff(item);
            item.num = 0;
        }
    }
    RemoveEmptyItems();
}

void Account::RestoreStamina() {
    const TeamLevelData* level = m_tables->teamLevels.TeamLevelDatas.Find(info.level);
    const uint32_t pause = m_tables->common.GetUInt("gHpRestoreTime");
    uint32_t& since = extra().hp_restore_time;
    // Also keeps the division below from dividing by zero.
    if (!level || pause == 0) return;
    since = std::min(since, Now());  // the clock may have been ahead
    const uint32_t points = (Now() - since) / pause;
    // Advances only by the time that became whole points. With a pause of 300 and 700 seconds
    // gone, the player gets 2 points, and the remaining 100 seconds count towards the next. This
    // happens at full stamina too, so waiting there saves nothing up.
    since += points * pause;
    // Stamina above the maximum, for example from a new level, is left as it is.
    if (info.hp < level->max_hp) info.hp = std::min(info.hp + points, level->max_hp);
}

// Turns the stored duration into the time that remains. An item with start 1000 and duration 600
// has 400 seconds left at 1200. Clothing without a limit is stored with 0 but sent as kForever.
// The parameter is a copy, so the account keeps its own values.
msg::GoodsProto Account::ForClient(msg::GoodsProto item) {
    if (item.time_left == 0) {
        if (item.category == msg::GoodsCategory::GC_FASHION) item.time_left = Goods::kForever;
    } else if (!HasExpired(item)) {
        item.time_left = item.time_start + item.time_left - Now();
    }
    return item;
}

msg::PlayerInfo Account::ForClient() const {
    Info record = info;
    for (msg::GoodsList& list : record.extra_info->goods) {
        for (msg::GoodsProto& item : list.item) item = ForClient(item);
    }
    return record;
}

// ---- money and goods

const Counter* Account::CounterOf(uint32_t goods) const {
    return FindIf(kCounters, [&](const Counter& counter) {
        // Id 0 never matches, so a setting that reads as 0 can't make goods 0 a currency.
        return goods != 0 && goods == (counter.setting ? m_tables->common.GetUInt(counter.setting) : counter.goods);
    });
}

// GiveRole adds no item, so this doesn't count roles.
uint32_t Account::CountOf(uint32_t goods) const {
    if (const Counter* counter = CounterOf(goods)) return info.*counter->amount;
    const auto all = items();
    const auto* item = FindBy(all, &msg::GoodsProto::id, goods);
    return item ? (*item)->num : 0;
}

void Account::Give(uint32_t goods, uint32_t count) {
    if (count == 0) return;
    if (const Counter* counter = CounterOf(goods)) {
        Add(info.*counter->amount, count);
        // The counter may have been experience, which can be enough for a new level.
        return RaiseLevel();
    }
    const GoodsAttrConfig* row = m_tables->goods.goodsAttrConfig.Find(goods);
    // Goods without a row are taken for a role, and GiveRole refuses the id if there is no such
    // role either. For roles and clothing the count makes no difference.
    const auto category = row ? static_cast<msg::GoodsCategory>(row->category) : msg::GoodsCategory::GC_ROLE;
    if (category == msg::GoodsCategory::GC_ROLE) {
        GiveRole(goods);
    } else if (category == msg::GoodsCategory::GC_FASHION) {
        GiveClothing(goods, 0);
    } else {
        msg::GoodsProto* held = FindItem(goods);
        // A new item starts at 0, so adding the count is right in both cases.
        Add((held ? *held : AddItem(goods, category)).num, count);
    }
}

void Account::Give(const Awards& awards) {
    for (const msg::KeyValueData& award : awards) Give(award.id, award.value);
}

void Account::Take(uint32_t goods, uint32_t count) {
    // Bought diamonds (`coupons`) pay for what the free ones don't cover.
    if (goods == m_tables->common.GetUInt("gDiamondGoodsID") && count > info.diamond_free) {
        // For a price of 100 with 30 free and 200 bought diamonds, 70 bought ones go here, and the
        // 30 free ones below.
        const uint32_t bought = std::min(count - info.diamond_free, info.coupons);
        info.coupons -= bought;
        count -= bought;
    }
    if (count == 0) return;
    const Counter* counter = CounterOf(goods);
    // Must precede the subtraction: the amounts are unsigned and would wrap, and for goods that
    // aren't a counter it ensures that FindItem finds something.
    if (CountOf(goods) < count) throw Refusal(counter ? counter->lack : NOT_ENOUGH_STUFF);
    (counter ? info.*counter->amount : FindItem(goods)->num) -= count;
    RemoveEmptyItems();
}

// Raises the level as far as the experience allows, and subtracts the experience that each new level needs.
void Account::RaiseLevel() {
    const auto& levels = m_tables->teamLevels.TeamLevelDatas;
    // Ends at the last level of the table, where further experience just adds up. If levels 1 and
    // 2 need 100 and 150, a player at level 1 with 270 reaches level 3 and keeps 20.
    for (const TeamLevelData* level; (level = levels.Find(info.level)) && levels.Contains(info.level + 1);) {
        if (info.exp < level->exp) return;
        info.exp -= level->exp;
        Add(info.hp, levels.Find(++info.level)->add_hp);
    }
}

// The pointers lead into the account's own lists, so don't use them after items have been added or
// removed.
std::vector<const msg::GoodsProto*> Account::items() const {
    std::vector<const msg::GoodsProto*> all;
    for (const msg::GoodsList& list : extra().goods) {
        for (const msg::GoodsProto& item : list.item) all.push_back(&item);
    }
    return all;
}

msg::GoodsProto* Account::FindItem(uint32_t goods) {
    return FindItem(std::to_string(goods));
}

msg::GoodsProto* Account::FindItem(std::string_view uuid) {
    for (msg::GoodsList& list : extra().goods) {
        if (msg::GoodsProto* item = FindBy(list.item, &msg::GoodsProto::uuid, uuid)) return item;
    }
    return nullptr;
}

// Adds an item with the quantity (`num`) 0. Call this only if the account has no item with this goods id yet. Then the
// goods id is unique in the account, and also serves as the item's uuid.
msg::GoodsProto& Account::AddItem(uint32_t goods, msg::GoodsCategory category) {
    msg::GoodsList* list = FindBy(extra().goods, &msg::GoodsList::category, category);
    // The list of a category is made when its first item arrives. Adding lists or items can move
    // others in memory, so references to items shouldn't be kept across this call.
    if (!list) list = &extra().goods.emplace_back(msg::GoodsList{.category = category});
    return list->item.emplace_back(
        msg::GoodsProto{.uuid = std::to_string(goods), .id = goods, .category = category, .level = 1});
}

void Account::RemoveEmptyItems() {
    for (msg::GoodsList& list : extra().goods) std::erase_if(list.item, [](const auto& item) { return item.num == 0; });
}

// 0 seconds means forever. For clothing already held, 0 removes the limit, and a limit that exists
// grows: 3600 and 1800 give 5400, still counted from the old start. Clothing held forever stays
// so.
void Account::GiveClothing(uint32_t goods, uint32_t seconds) {
    if (msg::GoodsProto* held = FindItem(goods)) {
        if (seconds == 0) held->time_left = 0;
        if (held->time_left != 0) Add(held->time_left, seconds);
        return;
    }
    msg::GoodsProto& clothing = AddItem(goods, msg::GoodsCategory::GC_FASHION);
    clothing.num = clothing.is_used = 1;
    clothing.time_start = Now();
    clothing.time_left = seconds;
}

void Account::TakeOff(msg::GoodsProto& clothing) {
    clothing.is_equip = 0;
    for (msg::RoleInfo& role : extra().roles) {
        // Looks through all roles, so that no slot keeps the uuid of an item that is gone.
        std::erase_if(role.fashion_slot_info, [&](const auto& slot) { return slot.fashion_uuid == clothing.uuid; });
    }
}

// ---- roles

msg::RoleInfo* Account::FindRole(uint32_t role) {
    return FindBy(extra().roles, &msg::RoleInfo::id, role);
}

msg::RoleInfo& Account::GiveRole(uint32_t id) {
    if (msg::RoleInfo* held = FindRole(id)) return *held;
    // Checked before the role is added, so that an unknown id leaves no unfinished role in the
    // account.
    OrRefuse(m_tables->roles.roleBaseDatas.Find(id), ERROR_CONFIGURATION);
    msg::RoleInfo& role = extra().roles.emplace_back();
    role.id = id;
    role.acc_id = info.acc_id_str;
    role.level = role.is_show_fashion = 1;
    role.identity = 1;  // owned permanently
    // The new role is already in the list, so the first one gets 1.
    role.invite_order = static_cast<uint32_t>(extra().roles.size());
    const std::string shows = m_tables->common.GetString("gInitalGoalShows");
    for (const std::string_view show : Split(shows, '&')) {
        // Slots count from 1 in the order of the setting: two entries fill slots 1 and 2.
        const auto slot = static_cast<uint32_t>(role.goal_show_slot_info.size() + 1);
        role.goal_show_slot_info.push_back({.id = slot, .goal_show_id = ParseOr<uint32_t>(show)});
    }
    // Needs the id and level set above.
    Recompute(role);
    return role;
}

// The account holds one item per skill, which is reused if it exists. A slot is appended on every
// call, even if the role already has the skill, so call this once for each skill of a role.
void Account::Teach(msg::RoleInfo& role, uint32_t skill) {
    msg::GoodsProto* held = FindItem(skill);
    msg::GoodsProto& item = held ? *held : AddItem(skill, msg::GoodsCategory::GC_SKILL);
    item.num = item.is_equip = 1;
    role.skill_slot_info.push_back({.id = static_cast<uint32_t>(role.skill_slot_info.size() + 1),
                                    .is_unlock = 1,
                                    .skill_uuid = *item.uuid,
                                    .skill_id = skill,
                                    .skill_level = item.level});
}

// Computes the role's attributes. Only its main attributes grow with level and quality.
void Account::Recompute(msg::RoleInfo& role) const {
    const RoleBaseData& row = OrRefuse(m_tables->roles.roleBaseDatas.Find(role.id), ERROR_CONFIGURATION);
    const RoleLevel* level = m_tables->roleLevels.configs.Find(role.level);
    const double quality = 1 + role.quality * m_tables->common.GetUInt("gQualityPercent") / 100.0;
    // A level without a row counts as factor 1. With gQualityPercent at 10, quality 2 gives 1.2,
    // and a level factor of 1.5 makes it 1.8, so a main attribute of 100 becomes 180.
    const double factor = (level ? level->factor : 1.0) * quality;
    const auto grown = [&](uint32_t value) { return static_cast<uint32_t>(std::lround(value * factor)); };
    role.ability = grown(static_cast<uint32_t>(row.ability));
    // Rebuilt from the table's base values, never from the previous results, so repeated calls
    // don't add up.
    role.ext_attrs.clear();
    for (const auto& [attribute, value] : row.attrs) {
        role.ext_attrs.push_back({.id = attribute, .value = row.IsMainAttrsContain(attribute) ? grown(value) : value});
    }
}

}  // namespace hc::standin
