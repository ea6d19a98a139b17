// What comes from outside the game: diamonds for a store's receipt, and awards for adverts. No store and no advert
// network is asked whether it is true.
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

// As data/tables/Phone.xml makes them out: "scripted:PRODUCT:NUMBER".
const Recharge& OfferOf(const Tables& tables, const std::string& receipt) {
    const std::vector<std::string_view> parts = Split(receipt, ':');
    if (parts.size() != 3 || parts[0] != "scripted" || receipt.size() > kLongestReceipt)
        throw Refusal(RECHARGE_TOKEN_ERROR);
    for (const auto& [id, offer] : tables.vip.recharges) {
        if (offer.google_pid == parts[1] || offer.iap_pid == parts[1]) return offer;
    }
    throw Refusal(RECHARGE_TOKEN_ERROR);
}

// A receipt that was credited before is confirmed again: its owner may never have heard the first answer.
void Credit(RequestContext& context, const msg::CheckRechargeInfoReq& request, msg::CheckRechargeInfoRsp& answer) {
    answer.acc_id = context.account.info.acc_id_str;
    const std::string receipt = request.pay_token.value_or("");
    if (context.platform.store.IsCredited(receipt)) return;
    const Recharge& offer = OfferOf(context.tables, receipt);
    answer.rechargeChange = offer.diamond + offer.ext_diamond;
    context.account.Give(GlobalConst::COUPONS_ID, answer.rechargeChange);
    context.creditedReceipt = receipt;
}

// A category's `cooldown` is the moment at which its slots open again.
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
    platform.Answer(CheckRechargeInfoReqID, CheckRechargeInfoRspID, Credit);
    platform.Answer(GetAdAwardReqID, GetAdAwardRespID, RewardAdvert);
}

}  // namespace hc::standin
