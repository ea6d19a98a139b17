/*
 * Applies changes to the player's goods, the stock and purchase limits of the stores, and the
 * badge books. For UpdateGoods, each change in the list goes to Delete(), Update() or Add(), which
 * alter the account and report the difference in number through ReportGoodsChange(). Take() only
 * remembers whether there was an update or a gift, and tells the screens once, after the whole
 * list. The store and badge messages overwrite what the account holds.
 */
#include <memory>

#include "client/account/BadgeSystemInfo.h"
#include "client/account/Goods.h"
#include "client/account/MainPlayer.h"
#include "client/session/handlers/Handlers.h"
#include "client/session/handlers/TellScreens.h"
#include "schema/msg/Account.h"
#include "schema/msg/Equipment.h"
#include "schema/msg/Goods.h"
#include "schema/msg/Stores.h"

namespace hc::Handlers {

namespace {

using enum msg::GoodsCategory;

// The numbers are unsigned, so the smaller is taken from the larger and the direction is told by
// the words: from 5 to 3 is reported as "delete" with 2. The plain difference would wrap around to
// a huge number.
void ReportGoodsChange(MainPlayer& account, const Goods& goods, uint32_t before, uint32_t after) {
    const bool isGain = after > before;
    account.SendGoodsLog(isGain ? "1" : "0", std::to_string(goods.GetID()), goods.GetName(),
                         isGain ? after - before : before - after, isGain ? "add" : "delete");
}

// Adds a red dot to the wardrobe's tab for each part of the body that the item covers.
void MarkNewClothing(MainPlayer& account, const Goods& item) {
    constexpr uint32_t kSuit = 6;
    for (const uint32_t part : item.GetFashionSubCategory()) {
        // Part 0 stands for the whole suit, whose tab is 6.
        const uint32_t tab = part == 0 ? kSuit : part;
        TellScreens::Script("UpdateRedDotHandler.OperateFashionTip", "Add", tab);
        // The account keeps the dots as bits: tab 3 sets the value 8. A shift by 32 or more is
        // undefined, so such a tab is told to the script only.
        if (tab < 32) account.AddRedDot(1u << tab);
        // A suit needs one dot, so the parts after it are skipped.
        if (tab == kSuit) return;
    }
}

void Delete(MainPlayer& account, const msg::GoodsProto& data) {
    const Goods* const held = account.GetGoods(data.category, data.uuid.value_or(""));
    if (!held) return;
    // Must come before DelGoods(), because `held` points to goods that belong to the account.
    // Goods that it doesn't hold are neither reported nor deleted.
    ReportGoodsChange(account, *held, held->GetNum(), 0);
    account.DelGoods(data.category, data.uuid.value_or(""));
}

// Updates the goods, and reports a change in their number to the statistics of the game's publisher. Goods that the
// account doesn't hold are reported, but not stored.
void Update(MainPlayer& account, const msg::GoodsProto& data) {
    Goods stranger;
    Goods* const held = account.GetGoods(data.category, data.uuid.value_or(""));
    Goods& goods = held ? *held : stranger;
    // Read before Init() overwrites the number.
    const uint32_t before = goods.GetNum();
    goods.Init(data);
    if (goods.GetNum() != before) ReportGoodsChange(account, goods, before, goods.GetNum());
}

// Adds the goods to the account, unless it includes them, and reports them to the statistics of the game's publisher.
// Returns whether they are a gift.
bool Add(MainPlayer& account, const msg::GoodsProto& data, bool isIncluded) {
    const auto goods = std::make_shared<Goods>(data);
    if (!isIncluded) account.AddGoods(goods);
    ReportGoodsChange(account, *goods, 0, goods->GetNum());
    if (data.category == GC_FASHION) MarkNewClothing(account, *goods);
    return data.category == GC_CONSUME && goods->GetSubCategory() == msg::GoodsSubCategory::GSC_2;
}

}  // namespace

void Take(const msg::UpdateGoods& message, bool isOlder) {
    using enum msg::GoodsUpdateType;
    Debug::Log("---------------------UpdateGoodsHandle");
    MainPlayer& account = MainPlayer::Instance();
    bool hasGift = false, hasUpdate = false;
    for (const msg::UpdateGoodsInfo& change : message.goods_list) {
        if (!change.data) continue;
        const msg::GoodsProto& data = *change.data;
        // Done before the type of the change is looked at, so it holds for every change to a skill
        // whose state is 0.
        if (data.category == GC_SKILL && account.GetSkillNewState(data.id) == 0) account.SetSkillNewState(data.id, 1);
        if (change.type == GUT_DELETE) Delete(account, data);
        if (change.type == GUT_UPDATE) Update(account, data);
        // Set even if the account doesn't hold the goods.
        hasUpdate |= change.type == GUT_UPDATE;
        if (change.type == GUT_NEW) {
            // The account is asked before Add() runs, otherwise it would find the goods just
            // added. Both conditions are needed: a message from before the account may also name
            // goods that the account lacks, and those are still added.
            hasGift |= Add(account, data, isOlder && account.GetGoods(data.category, data.uuid.value_or("")));
        }
    }
    // Raised once after the loop, so that subscribers see all the changes and not a list half
    // done.
    if (hasUpdate) CatchAndLog([&] { account.onDataChanged(MainPlayer::DataType::GOODS); });
    if (!hasGift) return;
    TellScreens::SetGlobal("NeedGetGift", true);
    TellScreens::RedDot("Package");
}

void Take(const msg::RefreshStoreGoodsResp& message) {
    if (message.result != 0) return;
    MainPlayer& account = MainPlayer::Instance();
    // The stock is replaced only if the account already has information about this store.
    if (message.store_id == msg::StoreType::ST_OUTLETS && account.SaleInfo) {
        account.SaleInfo->goods_list = message.goods_list;
    } else if (message.store_id == msg::StoreType::ST_TRAINCARD && account.TrainSaleInfo) {
        const bool isNewStock = message.oper_type != msg::StoreRefreshType::SRT_OPEN;
        // New stock starts with fresh purchase limits. Merely opening the store keeps them, or the
        // player's purchases so far would be forgotten.
        if (isNewStock && account.train_buy_limit) *account.train_buy_limit = {};
        account.TrainSaleInfo->goods_list = message.goods_list;
    }
}

void Take(const msg::BuyStoreGoodsResp& message) {
    using enum msg::StoreType;
    Debug::Log("mxdy -- BuyStoreGoodsRespHandler()");
    if (message.result != 0 || !message.limit) return;
    MainPlayer& account = MainPlayer::Instance();
    const msg::StoreType store = message.store_id;
    if (store == ST_OUTLETS) account.SaleLimit = Hold(message.limit);
    if (store == ST_ACTIVITY) account.ActivityStoreLimit = Hold(message.limit);
    // Both of these stores share one limit, so the later answer replaces the earlier one.
    if (store == ST_GV_GLOD || store == ST_GV_SILVER) account.ConvertLimit = Hold(message.limit);
    if (store == ST_TRAINCARD) account.train_buy_limit = Hold(message.limit);
}

void Take(const msg::BadgeSlotInfoUpdate& message) {
    // An empty list leaves the books as they are, and doesn't clear them.
    if (!message.books.empty()) MainPlayer::Instance().badgeSystemInfo->InitBadgeBookData(message.books);
}

void Take(const msg::BadgeBookRadomResp& message) {
    if (message.badgeBook) MainPlayer::Instance().badgeSystemInfo->SetBadgeBook(*message.badgeBook);
}

}  // namespace hc::Handlers
