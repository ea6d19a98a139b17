// MainPlayer: small services for the hall, such as adverts, prices, the publisher's services and red dots.
#include "client/account/MainPlayer.h"

#include "base/Debug.h"
#include "base/Find.h"
#include "base/Format.h"
#include "client/account/IPublisher.h"
#include "client/common/GlobalConst.h"
#include "client/halltables/AdConfig.h"
#include "client/halltables/VipPrivilegeConfig.h"
#include "client/net/Links.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/ids/MsgID.h"
#include "schema/msg/Chat.h"
#include "schema/msg/Enums.h"
#include "schema/msg/Notices.h"

namespace hc {

namespace {

// Answers the hall's questions about adverts and prices, passes purchases and logs to the
// publisher, and clears red dots and chat lines. For adverts, the configured slots of a category
// are filtered by OpenAdSlots against the watch counts in AdItemInfos, and GetNextAd and
// GetCanRewardCount both read that filtered list. Calls to the publisher go through ToPublisher,
// except where a result has to come back. Red dots are reported to the platform before their bits
// are cleared here.
std::vector<const AdData*> AdSlots(uint32_t category) {
    return ConfigManager::GetConfig<AdConfig>()->getAdDataByCategory(category);
}

}  // namespace

uint32_t MainPlayer::GetAdCoolDownTime(uint32_t category) const {
    const uint32_t* time = AdCoolTimes.Find(category);
    // 0 also stands for a category that has no stored time.
    return time ? *time : 0;
}

uint32_t MainPlayer::GetAdWatchTime(uint32_t category, uint32_t subcategory) const {
    const auto* item = FindIf(AdItemInfos, [=](const AdItemData& each) { return each.Is(category, subcategory); });
    return item ? item->count : 0;
}

// Overwrites the count of an existing pair and appends only a new one, so these calls never give a
// pair a second entry that GetAdWatchTime might miss.
void MainPlayer::SetAdWatchTime(uint32_t category, uint32_t subcategory, uint32_t time) {
    if (auto* item = FindIf(AdItemInfos, [=](const AdItemData& each) { return each.Is(category, subcategory); })) {
        item->count = time;
    } else {
        AdItemInfos.push_back({category, subcategory, time});
    }
}

// A slot stays open while its watch count is below ad_time: with ad_time 3 it remains after 2
// views and drops out after the third. The pointers lead to configuration rows that the caller
// doesn't own.
std::vector<const AdData*> MainPlayer::OpenAdSlots(uint32_t category) const {
    std::vector<const AdData*> slots = AdSlots(category);
    std::erase_if(slots,
                  [&](const AdData* slot) { return GetAdWatchTime(category, slot->sub_category) >= slot->ad_time; });
    return slots;
}

uint32_t MainPlayer::GetNextAd(uint32_t category) const {
    const std::vector<const AdData*> open = OpenAdSlots(category);
    // The filter keeps the configured order, so the first open slot is the next advert. 0 means
    // that none is open.
    return open.empty() ? 0 : open[0]->sub_category;
}

uint32_t MainPlayer::GetCanRewardCount(uint32_t category) const {
    // Counts slots, not views: a slot with ad_time 3 and one view so far adds 1, not 2.
    return static_cast<uint32_t>(OpenAdSlots(category).size());
}

uint32_t MainPlayer::GetTotalRewardCount(uint32_t category) const {
    return static_cast<uint32_t>(AdSlots(category).size());
}

void MainPlayer::Pay(uint32_t id) {
    ToPublisher([&](IPublisher& store) { store.Pay(id); });
}

void MainPlayer::getItemsInfo() {
    // Asks only while no prices are held; once payItemsInfo has entries, further calls do nothing.
    if (payItemsInfo.empty()) ToPublisher([](IPublisher& store) { store.getItemsInfo(); });
}

void MainPlayer::consumeItems() {
    ToPublisher([](IPublisher& store) { store.consumeItems(); });
}

void MainPlayer::SetFirstRechargeState(uint32_t state) {
    if (_vipInfo) _vipInfo->first_recharge = state;
}

// Goes from the recharge id to the offer, from the offer to the product id of the current store,
// and from there to the price in payItemsInfo. The text is empty when the offer is unknown or no
// price is held for the product, for example before getItemsInfo has brought any.
std::string MainPlayer::getPayItemPrice(uint32_t rechargeId) const {
    Debug::LogFormat("getPayItemPrice {0}", rechargeId);
    const Recharge* offer = ConfigManager::GetConfig<VipPrivilegeConfig>()->recharges.Find(rechargeId);
    if (!offer) return {};
    const SDKDefine::ShowPat store = GlobalConst::Instance().showPat;
    std::string product;
    // The same offer has a different product id in each store, and payItemsInfo is searched by
    // that id, not by rechargeId.
    if (store == SDKDefine::ShowPat::HUAWEI) product = offer->iap_pid;
    if (store == SDKDefine::ShowPat::GOOGLE) product = offer->google_pid;
    const std::string* price = payItemsInfo.Find(product);
    return price ? *price : "";
}

void MainPlayer::ConfirmBuy() {
    // Takes the purchase from the three BuyItem fields, so they must be set before this is called.
    ToPublisher([&](IPublisher& store) { store.ConfirmBuy(BuyItemId, BuyItemNum, BuyItemCost); });
}

void MainPlayer::ConfirmCommonBuy(const std::string& item, int32_t itemNumber, double priceInVirtualCurrency) {
    // Packs the purchase into one text with & between the parts, in the order item, number, price;
    // item A bought twice begins with A&2&.
    const std::string purchase = Format("{0}&{1}&{2}", item, itemNumber, priceInVirtualCurrency);
    ToPublisher([&](IPublisher& books) { books.SetStatistics(PublisherStatistic::CommonBuy, purchase); });
}

void MainPlayer::SendGoodsLog(const std::string& updateType, const std::string& itemId, const std::string& itemName,
                              uint32_t itemCount, const std::string& custom) {
    ToPublisher([&](IPublisher& books) { books.SendGoodsLog(updateType, itemId, itemName, itemCount, custom); });
}

void MainPlayer::SendPlayerLog(const std::string& propKey, const std::string& propValue,
                               const std::string& rangeAbility) {
    ToPublisher([&](IPublisher& books) { books.SendPlayerLog(propKey, propValue, rangeAbility); });
}

void MainPlayer::SendGiftExchangeCode(const std::string& giftCode, const std::string& url,
                                      const std::string& extendParams) {
    // Masks the code, because anyone who reads it in the log can redeem it.
    Debug::LogFormat("##SendGiftExchangeCode giftCode={0}", std::string(giftCode.size(), '*'));
    // The publisher gets the real code; only the log line has asterisks, one for each character.
    ToPublisher([&](IPublisher& desk) { desk.SendGiftExchangeCode(giftCode, url, extendParams); });
}

void MainPlayer::AddCreateNewRoleLog(bool isLogin) {
    ToPublisher([&](IPublisher& books) { books.AddCreateNewRoleLog(isLogin); });
}

void MainPlayer::OpenPlayerPlat() {
    Debug::Log("OpenPlayerPlat called");
    ToPublisher([](IPublisher& desk) { desk.OpenPlayerPlat(); });
}

bool MainPlayer::EnterServiceQuestion() {
    // Tests the publisher directly because the caller needs the answer; without a publisher it is
    // false.
    return publisher && publisher->EnterServiceQuestion();
}

// Takes a mask in which position p is bit p - 1, so 5 means positions 1 and 3. Nothing is sent
// when GetRedDot says no for the mask.
void MainPlayer::DisRedDot(uint32_t bits) {
    if (!GetRedDot(bits)) return;
    for (int32_t pos = 1; pos <= int32_t(msg::RedHotPos::RHP_FASHION_BACK); ++pos) {
        if (!(bits & (1u << (pos - 1)))) continue;
        // A message carries a single position, so each bit of the mask needs its own.
        Links::Instance().SendToPlatform(msg::MsgID::RedHotDisappearID,
                                         msg::RedHotDisappear{.pos = msg::RedHotPos(pos)});
    }
    // Clears the given bits and keeps the others: 7 with a mask of 5 leaves 2. It follows the
    // loop, so the platform has been sent its messages by then.
    _redDotInfo &= ~bits;
}

void MainPlayer::RemoveWorldMsgList(const std::string& acc_id) {
    // A line without sender info can't be matched to an account and stays in the list; the test
    // also protects the read of acc_id.
    std::erase_if(WorldChatList,
                  [&](const msg::ChatBroadcast& line) { return line.info && line.info->acc_id == acc_id; });
}

}  // namespace hc
