// MainPlayer: goods, the tabs of the bag, and records of purchases in stores.
#include "client/account/MainPlayer.h"

#include <algorithm>
#include <array>
#include <span>
#include <utility>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Find.h"
#include "client/account/Goods.h"
#include "client/account/Role.h"
#include "client/common/GlobalConst.h"
#include "client/halltables/GoodsConfig.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Account.h"
#include "schema/msg/Enums.h"
#include "schema/msg/Items.h"
#include "schema/msg/Stores.h"

namespace hc {

namespace {

using Category = msg::GoodsCategory;
using enum msg::GoodsCategory;

// The categories that a search for GC_TOTAL (all categories) covers, in this order. Only GetGoods() and GetGoodsCount()
// include the last category, the icon frames.
constexpr std::array kSearched = {GC_ROLE,    GC_SKILL,    GC_FAVORITE, GC_CONSUME, GC_EQUIPMENT,
                                  GC_FASHION, GC_EXERCISE, GC_MATERIAL, GC_BADGE,   GC_ICONFRAME};
// Cuts off the last entry by position, so GC_ICONFRAME must stay last in kSearched. A category
// added after it would be left out in its place.
constexpr auto kSearchedButFrames = std::span(kSearched).first<kSearched.size() - 1>();

// Decides which goods Store() also puts in AllGoodsList, from which the tabs of the bag are built.
bool IsInTheBag(Category category) {
    return category == GC_FAVORITE || category == GC_CONSUME || category == GC_EQUIPMENT || category == GC_BADGE;
}

bool IsConsumable(const Goods& goods, std::initializer_list<int> kinds) {
    return goods.GetCategory() == GC_CONSUME &&
           std::ranges::count(kinds, static_cast<int>(goods.GetSubCategory())) != 0;
}

// Returns a sort key. The best goods have the smallest key.
auto BestFirst(const Goods& goods) {
    // Negation puts high quality and high level first, and widening to 64 bits beforehand keeps
    // unsigned values from wrapping. Quality 4 at level 1 gives (-4, -1) and so precedes quality 3
    // at level 9 with (-3, -9). Ties go to the smaller id.
    return std::tuple(-static_cast<int64_t>(goods.GetQuality()), -int64_t{goods.GetLevel()}, goods.GetID());
}

// Takes the entries out, sorts them and inserts them again in the new order. Each key stays with
// its item, so the keys are not renumbered, and items of equal rank keep their earlier order.
template <class Rank>
MainPlayer::NumberedGoods& Sort(MainPlayer::NumberedGoods& goods, Rank rank) {
    std::vector<std::pair<uint64_t, std::shared_ptr<Goods>>> entries(goods.begin(), goods.end());
    std::ranges::stable_sort(entries, {}, [&](const auto& entry) { return rank(*entry.second); });
    goods.Clear();
    for (auto& [key, item] : entries) goods.InsertOrAssign(key, std::move(item));
    return goods;
}

}  // namespace

// Gives null for GC_TOTAL and for categories without a list, so callers with an unchecked category
// must test the result. GC_RESOURCE stands for AllGoodsList, which also holds the goods of the
// bag.
MainPlayer::GoodsMap* MainPlayer::MapOf(Category category) {
    switch (category) {
        case GC_RESOURCE:
            return &AllGoodsList;
        case GC_SKILL:
            return &SkillGoodsList;
        case GC_FAVORITE:
            return &FavoriteGoodsList;
        case GC_CONSUME:
            return &ConsumeGoodsList;
        case GC_EQUIPMENT:
            return &EquipmentGoodsList;
        case GC_FASHION:
            return &FashionGoodsList;
        case GC_EXERCISE:
            return &TrainingList;
        case GC_MATERIAL:
            return &MaterialList;
        case GC_ROLE:
            return &RoleGoodsList;
        case GC_BADGE:
            return &BadgeGoodsList;
        case GC_ICONFRAME:
            return &IconFrameGoodsList;
        case GC_GOAL_SHOW:
            return &GoalShowGoodsList;
        default:
            return nullptr;
    }
}

// A search for GC_TOTAL does not look in AllGoodsList, so an item held only there is found by
// asking for GC_RESOURCE. The pointer does not own the item: don't keep it beyond a DelGoods().
Goods* MainPlayer::GetGoods(Category category, const std::string& uuid) const {
    if (category == GC_TOTAL) {
        for (const Category each : kSearched) {
            if (Goods* goods = GetGoods(each, uuid)) return goods;
        }
    }
    const GoodsMap* map = MapOf(category);
    const auto* goods = map ? map->Find(uuid) : nullptr;
    return goods ? goods->get() : nullptr;
}

std::vector<Goods*> MainPlayer::GetGoodsList(Category category, uint32_t goodsID) const {
    std::vector<Goods*> found;
    // Dereferences the map unchecked, which holds because each category in kSearched has one and a
    // single category is tested before the call.
    const auto collect = [&](Category from) {
        for (const auto& [uuid, goods] : *MapOf(from)) {
            if (goods->GetID() == goodsID) found.push_back(goods.get());
        }
    };
    if (category == GC_TOTAL) {
        std::ranges::for_each(kSearchedButFrames, collect);
    } else if (category != GC_RESOURCE && category != GC_ICONFRAME && MapOf(category)) {
        collect(category);
    }
    return found;
}

Goods* MainPlayer::FirstWithID(const GoodsMap& map, uint32_t goodsID) {
    const auto* entry = FindIf(map, [goodsID](const auto& each) { return each.second->GetID() == goodsID; });
    return entry ? entry->second.get() : nullptr;
}

uint32_t MainPlayer::GetGoodsCount(uint32_t goodsID) const {
    const GlobalConst& ids = GlobalConst::Instance();
    const std::pair<uint32_t, uint32_t> currencies[] = {
        {ids.COUPONS_ID, _diamondBuy},     {ids.GOLD_ID, _gold},
        {ids.DIAMOND_ID, _diamondFree},    {ids.HONOR_ID, _goldCoin},
        {ids.PRESTIGE_ID, _prestige},      {ids.HONOR2_ID, _silverCoin},
        {ids.CONTRIBUTION, _contribution}, {ids.REPUTATION_ID, _reputation},
        {ids.STREETMEDAL, _medal},         {ids.GV_GOLD, _goldCoin},
        {ids.GV_SRLVER, _silverCoin},      {ids.PASSCARD, _pass_card},
    };
    // A currency's id is answered from its field, and the goods lists are not searched.
    for (const auto& [id, amount] : currencies) {
        if (id == goodsID) return amount;
    }

    uint32_t count = 0;
    const auto add = [&](Category category) {
        for (const auto& [uuid, goods] : *MapOf(category)) {
            // The goods of the bag are in AllGoodsList as well as in their own list, so the pass
            // over AllGoodsList skips them. A stack of 5 consumables counts 5 in its own list and
            // nothing here; without the check the result would be 10.
            const bool isMirrored = category == GC_RESOURCE && goods->GetCategory() != GC_RESOURCE;
            if (goods->GetID() == goodsID && !isMirrored) count += goods->GetNum();
        }
    };
    std::ranges::for_each(kSearched, add);
    add(GC_RESOURCE);
    return count;
}

bool MainPlayer::isCanWorldChat() const {
    const uint32_t trumpet = ConfigManager::GetConfig<CommonConfig>()->GetUInt("gTrumpetGoodsID");
    // An id of 0 is treated as a missing setting, and chat is refused.
    if (trumpet == 0) {
        Debug::LogError("没有找到Common表对应的配置：gTrumpetGoodsID");
        return false;
    }
    const bool hasOne = GetGoodsCount(trumpet) != 0;
    if (!hasOne)
        Debug::LogError("gTrumpetGoodsID 对应的道具出现了内部错误，服务器扣除道具失败！（玩家背包没有找到该道具）");
    return hasOne;
}

// Both lists share one object, so a new amount set through one shows in the other. This takes no
// lock itself; callers that may touch FashionGoodsList hold m_countdownLock.
void MainPlayer::Store(GoodsMap& map, const std::shared_ptr<Goods>& goods) {
    map.InsertOrAssign(goods->GetUUID(), goods);
    if (!IsInTheBag(goods->GetCategory())) return;
    AllGoodsList.InsertOrAssign(goods->GetUUID(), goods);
    OnAllGoodsListChanged();
}

void MainPlayer::AddGoods(std::shared_ptr<Goods> goods) {
    if (!goods) throw ArgumentError("AddGoods was given no goods.");
    const Category category = goods->GetCategory();
    GoodsMap* map = MapOf(category);
    if (!map) {
        return Debug::LogErrorFormat("Error goods category, ID: {0} GoodsCategory:{1}({2}) [数据来源于服务器]",
                                     goods->GetID(), category, static_cast<int32_t>(category));
    }
    // These items skip the stacking, the lock and the announcement below; one with a known uuid
    // replaces the held item.
    if (category == GC_RESOURCE) return Store(*map, goods);

    // Goods without a row in the table are kept, too, but don't stack.
    if (const auto* held = map->Find(goods->GetUUID())) {
        const GoodsAttrConfig* row = ConfigManager::GetConfig<GoodsConfig>()->GetgoodsAttrConfig(goods->GetID());
        // The sum is capped at the size of a stack: 95 held plus 10 new with a stack_num of 99
        // gives 99. A stack_num of 0 leaves the amount unchanged.
        if (row && row->stack_num != 0) (*held)->SetNum(std::min((*held)->GetNum() + goods->GetNum(), row->stack_num));
        return;
    }
    {
        // The block ends the lock before Announce(), so a listener that adds or deletes goods
        // doesn't ask for m_countdownLock while this call still holds it.
        const std::lock_guard guard(m_countdownLock);
        Store(*map, goods);
    }
    Announce(onDataChanged, DataType::GOODS);
}

void MainPlayer::DelGoods(Category category, const std::string& uuid) {
    if (category == GC_TOTAL) {
        // If no list has the uuid, the category stays GC_TOTAL, MapOf() gives null and the
        // function returns without an announcement.
        const auto* holder = FindIf(kSearchedButFrames, [&](Category each) { return MapOf(each)->Contains(uuid); });
        if (holder) category = *holder;
    }
    GoodsMap* map = MapOf(category);
    if (!map) return;
    {
        // A copy, since `uuid` may refer to the item's own id, which is destroyed with the item.
        const std::string key = uuid;
        const std::lock_guard guard(m_countdownLock);
        // The tabs are marked only if AllGoodsList lost an item. Clothing, for instance, is not
        // stored there by its own category, so the second Erase() finds nothing and the tabs stay
        // valid.
        if (map->Erase(key) && (map == &AllGoodsList || AllGoodsList.Erase(key))) OnAllGoodsListChanged();
        // Takes the clothing off every role: it may have expired while a role wears it.
        if (map == &FashionGoodsList) {
            for (const auto& role : RoleList) RemoveSlotInfo(role->ID(), key);
        }
    }
    Announce(onDataChanged, DataType::GOODS);
}

void MainPlayer::OnAllGoodsListChanged() {
    m_goodsTab.isChanged = m_giftTab.isChanged = m_badgeTab.isChanged = true;
}

const MainPlayer::GoodsMap& MainPlayer::Refreshed(Tab& tab, bool (*belongs)(const Goods&)) {
    // Reads and clears the mark in one step, so a tab is rebuilt at most once per change, and only
    // when a screen asks for it. The returned map is the tab's own cache, and a later refresh
    // rewrites it.
    if (!std::exchange(tab.isChanged, false)) return tab.goods;
    tab.goods.Clear();
    for (const auto& [uuid, goods] : AllGoodsList) {
        if (belongs(*goods)) tab.goods.InsertOrAssign(uuid, goods);
    }
    return tab.goods;
}

const MainPlayer::GoodsMap& MainPlayer::NewGoodsTabData() {
    return Refreshed(m_goodsTab, [](const Goods& goods) {
        const Category category = goods.GetCategory();
        // Together with the gift tab's 2 and 9, these numbers decide where a consumable appears;
        // one of another sub-category, such as 1, appears in neither tab.
        return category == GC_FAVORITE || category == GC_EQUIPMENT || IsConsumable(goods, {3, 4, 5, 6, 7, 8, 10, 11});
    });
}

const MainPlayer::GoodsMap& MainPlayer::NewGiftTabData() {
    return Refreshed(m_giftTab, [](const Goods& goods) { return IsConsumable(goods, {2, 9}); });
}

const MainPlayer::GoodsMap& MainPlayer::NewBadgeTabData() {
    return Refreshed(m_badgeTab, [](const Goods& goods) { return goods.GetCategory() == GC_BADGE; });
}

MainPlayer::NumberedGoods& MainPlayer::SortGoodsDesc(NumberedGoods& goodsList) {
    return Sort(goodsList, BestFirst);
}

MainPlayer::NumberedGoods& MainPlayer::SortGoodsDescExpPriority(NumberedGoods& goodsList) {
    // False sorts before true, so goods for which IsInjectExp() holds come first, and each of the
    // two groups is ordered by BestFirst().
    return Sort(goodsList, [](const Goods& goods) { return std::pair(!goods.IsInjectExp(), BestFirst(goods)); });
}

// Not an exact mirror of SortGoodsDesc(): quality and level rise here, but ties go to the smaller
// id in both.
MainPlayer::NumberedGoods& MainPlayer::SortGoodsAsc(NumberedGoods& goodsList) {
    return Sort(goodsList,
                [](const Goods& goods) { return std::tuple(goods.GetQuality(), goods.GetLevel(), goods.GetID()); });
}

// The result points into SaleInfo's own list, so it is valid only while that record and its list
// stay unchanged.
msg::StoreGoodsInfo* MainPlayer::getSellGoodsInfoByID(uint32_t id) const {
    return SaleInfo ? FindBy(SaleInfo->goods_list, &msg::StoreGoodsInfo::id, id) : nullptr;
}

// Changes only goods that FillStores() has recorded; an unknown id is logged and not added.
void MainPlayer::SetVipExpGoodsBuyTimes(uint32_t goodsId, uint32_t BuyTims) {
    uint32_t* times = VipExpGoodsBuyInfo.Find(goodsId);
    if (!times) return Debug::LogErrorFormat("SetVipExpGoodsBuyTimes failed to set goodsId={0}", goodsId);
    *times = BuyTims;
}

// Returns the member itself, not a copy, so that AddExChangeStoreRecord() can write through it.
// Everything but roles and fashion shares one list.
std::vector<msg::KeyValueData>& MainPlayer::GetExchangeStoreRecord(Category category) {
    if (category == GC_ROLE) return exchangeItemRole;
    return category == GC_FASHION ? exchangeItemFashion : exchangeItemNormal;
}

// Adds to the earlier amount: 2 recorded and 3 more give 5. The first exchange of an id creates
// its record.
void MainPlayer::AddExChangeStoreRecord(Category category, uint32_t id, uint32_t addValue) {
    std::vector<msg::KeyValueData>& records = GetExchangeStoreRecord(category);
    if (msg::KeyValueData* record = FindBy(records, &msg::KeyValueData::id, id)) {
        record->value += addValue;
    } else {
        records.push_back({.id = id, .value = addValue});
    }
}

}  // namespace hc
