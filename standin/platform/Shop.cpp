// What players buy: clothes, which roles then wear, and random prizes in the lottery.
#include <algorithm>

#include "client/account/FashionShopConfigItem.h"
#include "schema/msg/Equipment.h"
#include "schema/msg/Goods.h"
#include "schema/msg/Stores.h"
#include "standin/Tables.h"
#include "standin/platform/RequestHandlers.h"

namespace hc::standin {

namespace {

using enum msg::ErrorID;

// ---- clothes

uint32_t Choice(const std::vector<uint32_t>& list, uint32_t place) {
    // The index comes from the client's request. Each list is checked by itself, because nothing
    // here ensures that the lists of an offer are equally long.
    if (place >= list.size()) throw Refusal(INVALID_OPERATION);
    return list[place];
}

// Sells a piece of clothing. If the player has it for a limited time, he pays the price of a renewal.
void BuyClothing(RequestContext& context, uint32_t goods, uint32_t choice) {
    // An unknown goods ID gets the same refusal as an offer that hasn't started yet.
    const FashionShopConfigItem& offer = *OrRefuse(context.tables.fashionShop.configs.Find(goods), STORE_GOODS_UNOPEN);
    const int64_t now = Clock::UnixSeconds();
    if (now < offer._startTime) throw Refusal(STORE_GOODS_UNOPEN);
    // An offer runs from `_startTime` inclusive to `_limitTime` exclusive, in Unix seconds. A
    // `_limitTime` of 0 means that it has no end.
    if (offer._limitTime != 0 && now >= offer._limitTime) throw Refusal(STORE_GOODS_OUT_DATE);
    const msg::GoodsProto* held = context.account.FindItem(goods);
    // A `time_left` of 0 marks a permanent piece, so there is nothing to renew.
    if (held && held->time_left == 0) throw Refusal(GOODS_REACH_MAX);

    // Renewal goes before discount: whoever holds the piece pays `_renewCostNum` even while
    // `_isDiscount` is 1. The same `choice` then indexes durations, currencies and prices, so
    // entry n of each list belongs together.
    const auto& prices = held ? offer._renewCostNum : offer._isDiscount == 1 ? offer._discountCost : offer._costNum;
    const uint32_t minutes = Choice(held ? offer._renewTimeDur : offer._timeDur, choice);
    // All three lists are checked before `Take` runs, so a bad choice is refused before anything
    // is paid.
    context.account.Take(Choice(held ? offer._renewCostType : offer._costType, choice), Choice(prices, choice));
    // The tables give minutes, but seconds are passed on: 1440 becomes 86400.
    context.account.GiveClothing(goods, minutes * 60);
}

void Buy(RequestContext& context, const msg::BuyStoreGoods& request, msg::BuyStoreGoodsResp& answer) {
    answer.store_id = request.store_id;
    answer.info = request.info;
    if (request.store_id != msg::StoreType::ST_FASHION) throw Refusal(FUNCTION_CLOSED);
    // Here `pos` holds the goods ID and `type` the index of the chosen duration. The first refusal
    // ends the loop, so later wishes aren't tried.
    for (const msg::BuyStoreGoodsInfo& wish : request.info) BuyClothing(context, wish.pos, wish.type);
}

// Puts a piece of clothing on a role. It may cover several parts of the body, and each part has a slot. Other clothing
// that covers one of these parts is taken off.
void PutOn(RequestContext& context, msg::RoleInfo& role, msg::GoodsProto& clothing) {
    const GoodsAttrConfig& row = OrRefuse(context.tables.goods.goodsAttrConfig.Find(clothing.id), ERROR_CONFIGURATION);
    const RoleBaseData& wearer = OrRefuse(context.tables.roles.roleBaseDatas.Find(role.id), ERROR_CONFIGURATION);
    // Gender 0 fits every role. This check comes before the first `TakeOff`, so a refused piece
    // leaves all slots as they were.
    if (row.gender != 0 && row.gender != static_cast<uint32_t>(wearer.gender)) throw Refusal(GENDER_NOT_MATCH);
    // The piece may already be worn, by this role or another. Without this step, it could end up
    // in the slots of two roles.
    context.account.TakeOff(clothing);
    for (const uint32_t part : row.parts()) {
        // The slot is searched anew for each part, since the steps below change the list and would
        // invalidate an iterator kept from an earlier round.
        const auto slot = std::ranges::find(role.fashion_slot_info, part, &msg::FashionSlotProto::id);
        if (slot != role.fashion_slot_info.end())
            context.account.TakeOff(*context.account.FindItem(slot->fashion_uuid));
        // The entry is appended, not overwritten. So this relies on `TakeOff` having removed the
        // old entry for the part; otherwise the part would have two.
        role.fashion_slot_info.push_back({.id = part, .fashion_uuid = *clothing.uuid, .goods_id = clothing.id});
    }
    clothing.is_equip = 1;
}

void Dress(RequestContext& context, uint32_t roleId, const msg::FashionOperationInfo& operation) {
    msg::RoleInfo& role = OrRefuse(context.account.FindRole(roleId), NOT_OWNED_ROLE);
    msg::GoodsProto& clothing = OrRefuse(context.account.FindItem(operation.uuid), NOT_OWN_THIS_FASHION);
    // A UUID can name any item the player owns, so other goods are refused here like a piece he
    // doesn't have.
    if (clothing.category != msg::GoodsCategory::GC_FASHION) throw Refusal(NOT_OWN_THIS_FASHION);
    switch (static_cast<msg::FashionOperationType>(operation.type)) {
        case msg::FashionOperationType::FOT_EQUIP:
            return PutOn(context, role, clothing);
        case msg::FashionOperationType::FOT_UNEQUIP:
            return context.account.TakeOff(clothing);
        default:
            throw Refusal(INVALID_OPERATION);
    }
}

// Dresses and undresses a role. Each operation has its own result.
void AnswerDressing(Platform& platform, PlayerId player, const msg::FashionOperation& request) {
    constexpr size_t kMostOperations = 32;
    // Checked before the loop, so a request that is too long changes nothing.
    if (request.info.size() > kMostOperations) throw ArgumentError("The request has too many operations.");
    msg::FashionOperationResp answer;
    for (const msg::FashionOperationInfo& operation : request.info) {
        // The entry is added before the attempt, so that the handler below can write the refusal
        // into `back()`.
        answer.resp_info.push_back({.type = operation.type, .uuid = operation.uuid, .role_id = request.role_id});
        try {
            // Each operation gets its own `Change`, so a refused one doesn't keep the next from
            // running. Only a `Refusal` becomes a result; any other exception leaves the function
            // before the answer is sent.
            platform.Change(player, [&](RequestContext& context) { Dress(context, request.role_id, operation); });
        } catch (const Refusal& refusal) {
            answer.resp_info.back().result = Code(refusal.code);
        }
    }
    platform.Tell(player, msg::MsgID::FashionOperationRespID, answer);
}

// ---- prizes

msg::KeyValueData WithRandomCount(Platform& platform, const cfg::AwardConfig& award) {
    // The count lies between `award_value` and `award_max_value`, both included: 5 and 8 give a
    // range of 3 and thus 5 to 8. A maximum below the value, such as 0, counts as equal to it; the
    // unsigned subtraction would otherwise wrap around.
    const uint32_t range = std::max(award.award_max_value, award.award_value) - award.award_value;
    return {.id = award.award_id, .value = award.award_value + platform.RandomBelow(size_t{range} + 1)};
}

bool OwnsPermanently(Account& account, uint32_t goods) {
    const msg::GoodsProto* held = account.FindItem(goods);
    return held && held->category == msg::GoodsCategory::GC_FASHION && held->time_left == 0;
}

// Draws one of the pack's awards at random, with `award_prob` as the weight. Excludes clothes that the player already
// owns permanently.
msg::KeyValueData DrawPrize(RequestContext& context, const cfg::AwardPackConfig& pack) {
    // A copy, because the pack belongs to the shared tables and must keep its awards for other
    // draws.
    std::vector<cfg::AwardConfig> awards = pack.awards;
    std::erase_if(awards, [&](const auto& award) { return OwnsPermanently(context.account, award.award_id); });
    size_t weights = 0;
    for (const cfg::AwardConfig& award : awards) weights += award.award_prob;
    size_t lot = weights == 0 ? 0 : context.platform.RandomBelow(weights);
    for (const cfg::AwardConfig& award : awards) {
        // With weights 20, 30 and 50, a lot of 45 isn't below 20 and becomes 25, which is below
        // 30, so the second award wins.
        if (lot < award.award_prob) return WithRandomCount(context.platform, award);
        lot -= award.award_prob;
    }
    // Reached only if the weights add up to 0, for example when the player permanently owns every
    // award of the pack.
    throw Refusal(ERROR_CONFIGURATION);
}

void DrawLottery(RequestContext& context, const msg::BuyLotteryReq& request, msg::BuyLotteryResp& answer) {
    answer.type = request.type;
    const auto& lottery =
        OrRefuse(context.tables.lottery.GetLottery(request.type, context.account.info.level), FUNCTION_CLOSED);
    // A count of 0 passes too and is treated as a single draw.
    if (request.count > 1) throw Refusal(INVALID_NUM);
    if (request.is_free != 0) throw Refusal(NOT_ENOUGH_LOTTERY_TIMES);
    context.account.Take(lottery.consume_id, lottery.consume_num_single);
    msg::LotteryInfo& draws = *context.account.extra().lottery;
    ++(request.type == 1 ? draws.total_times1 : draws.total_times2);
    answer.count = 1;
    answer.prizes = OpenPack(context, lottery.normal_award_pack);
    context.account.Give(answer.prizes);
}

}  // namespace

// Only picks the awards; the caller must give them to the account.
Account::Awards OpenPack(RequestContext& context, uint32_t packId) {
    // The type of packs that give exactly one award. In all other packs, each award has its own probability, so the
    // player may get several awards or none.
    constexpr uint32_t kOneOfAll = 2;
    const cfg::AwardPackConfig& pack = OrRefuse(context.tables.packs.awardPackConfig.Find(packId), ERROR_CONFIGURATION);
    if (pack.pack_type == kOneOfAll) return {DrawPrize(context, pack)};
    Account::Awards awards;
    for (const cfg::AwardConfig& award : pack.awards) {
        // An award with a probability of `kCertain` always passes, since the random number stays
        // below it. One with 0 never does.
        if (context.platform.RandomBelow(AwardPackDataConfig::kCertain) >= award.award_prob) continue;
        awards.push_back(WithRandomCount(context.platform, award));
    }
    return awards;
}

void AddShopAnswers(Platform& platform) {
    using enum msg::MsgID;
    platform.Answer(BuyStoreGoodsID, BuyStoreGoodsRespID, Buy);
    platform.Answer(BuyLotteryReqID, BuyLotteryRespID, DrawLottery);
    // Dressing isn't registered with `Answer` like the others, because it makes several changes
    // and sends its response itself.
    platform.Handle<msg::FashionOperation>(FashionOperationID, [&platform](PlayerId player, const auto& request) {
        AnswerDressing(platform, player, request);
    });
}

}  // namespace hc::standin
