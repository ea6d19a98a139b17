// What players earn outside the game: diamonds for an app store's receipt, and awards for adverts. Neither is verified
// with the store or the advert network.
#include <algorithm>

#include "base/DateTime.h"
#include "base/Find.h"
#include "base/Text.h"
#include "client/common/GlobalConst.h"
#include "schema/msg/Awards.h"
#include "schema/msg/Stores.h"
#include "standin/Tables.h"
#include "standin/platform/RequestHandlers.h"

namespace hc::standin {

namespace {

using enum msg::ErrorID;

constexpr size_t kLongestReceipt = 200;

// Returns what a receipt has paid for. The simulated phone (data/tables/Phone.xml) creates the receipts, in the form
// "scripted:PRODUCT:NUMBER".
const Recharge& OfferOf(const Tables& tables, const std::string& receipt) {
    const std::vector<std::string_view> parts = Split(receipt, ':');
    if (parts.size() != 3 || parts[0] != "scripted" || receipt.size() > kLongestReceipt)
        throw Refusal(RECHARGE_TOKEN_ERROR);
    for (const auto& [id, offer] : tables.vip.recharges) {
        if (offer.google_pid == parts[1] || offer.iap_pid == parts[1]) return offer;
    }
    throw Refusal(RECHARGE_TOKEN_ERROR);
}

// Credits a receipt. One that was credited before is confirmed again, because the first response may have been lost.
void Credit(RequestContext& context, const msg::CheckRechargeInfoReq& request, msg::CheckRechargeInfoRsp& answer) {
    answer.acc_id = context.account.info.acc_id_str;
    const std::string receipt = request.pay_token.value_or("");
    if (context.platform.store.IsCredited(receipt)) return;
    const Recharge& offer = OfferOf(context.tables, receipt);
    answer.rechargeChange = offer.diamond + offer.ext_diamond;
    context.account.Give(GlobalConst::COUPONS_ID, answer.rechargeChange);
    context.creditedReceipt = receipt;
}

// Confirms a receipt only when the diamonds are saved, because the client then deletes it. The player can spend them
// before that. If the servers stop without saving them, his client sends the receipt again.
void CheckReceipt(Platform& platform, PlayerId player, const msg::CheckRechargeInfoReq& request) {
    msg::CheckRechargeInfoRsp answer;
    try {
        platform.Change(player, [&](RequestContext& context) { Credit(context, request, answer); });
        if (platform.store.hasSaveError()) answer.result = Code(RECHARGEINFO_CHECKING);
    } catch (const Refusal& refusal) {
        answer.result = Code(refusal.code);
    }
    platform.Tell(player, msg::MsgID::CheckRechargeInfoRspID, answer);
}

// Gives the award for watching an advert. Each advert has a daily limit. AdInfo::cooldown is the time at which the
// counts of the category start again from 0.
void RewardAdvert(RequestContext& context, const msg::GetAdAwardReq& request, msg::GetAdAwardResp& answer) {
    const AdData& slot =
        OrRefuse(context.tables.adverts.GetAdDataByCategoryAndSub_category(request.category, request.sub_category),
                 FUNCTION_CLOSED);
    std::vector<msg::AdInfo>& categories = context.account.extra().adinfo;
    msg::AdInfo* seen = FindIf(categories, [&](const auto& each) { return each.category == slot.category; });
    if (!seen) {
        const auto tomorrow = static_cast<uint32_t>((Clock::UnixSeconds() / kDay + 1) * kDay);
        seen = &categories.emplace_back(msg::AdInfo{.cooldown = tomorrow, .category = slot.category});
    }
    auto* watched = FindIf(seen->ainfo, [&](const auto& each) { return each.sub_category == slot.sub_category; });
    if (!watched) watched = &seen->ainfo.emplace_back(msg::AdCountInfo{.sub_category = slot.sub_category});
    if (++watched->count > slot.ad_time) throw Refusal(INVALID_OPERATION);
    context.account.Give(OpenPack(context, slot.awardpack));
}

}  // namespace

bool ReopenAdverts(RequestContext& context) {
    const int64_t now = Clock::UnixSeconds();
    return std::erase_if(context.account.extra().adinfo, [now](const msg::AdInfo& seen) {
               return seen.cooldown <= now || seen.cooldown > now + kDay;  // the clock may have been ahead
           }) > 0;
}

void AddEarningAnswers(Platform& platform) {
    using enum msg::MsgID;
    platform.Handle<msg::CheckRechargeInfoReq>(
        CheckRechargeInfoReqID,
        [&platform](PlayerId player, const auto& request) { CheckReceipt(platform, player, request); });
    platform.Answer(GetAdAwardReqID, GetAdAwardRespID, RewardAdvert);
}

}  // namespace hc::standin
