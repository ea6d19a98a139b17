// Registers the tables of goods, recipes, stores and lotteries for reflection, so that scripts can use them.
#include "client/halltables/AwardPackDataConfig.h"
#include "client/halltables/BuffOutFightConfig.h"
#include "client/halltables/DescribeTable.h"
#include "client/halltables/FashionMakerConfig.h"
#include "client/halltables/GoodsComposeNewConfig.h"
#include "client/halltables/GoodsConfig.h"
#include "client/halltables/LotteryConfig.h"
#include "client/halltables/StoreGoodsConfig.h"
#include "client/halltables/VipPrivilegeConfig.h"
#include "client/script/LuaTool.h"

namespace hc {

namespace {

// Turns a lookup method into a plain function that gives scripts a list of Lua tables. The method
// is a template argument, so each lookup gets a function of its own, such as
// TablesOf<&FashionMakerConfig::GetStuffByID>, which can in turn be a template argument of
// Function.
template <auto lookUp>
std::vector<LuaTable> TablesOf(const FashionMakerConfig& table, uint32_t id) {
    return LuaTool::ObjectsToLuaTables((table.*lookUp)(id));
}

// Setter of a text property such as "name". It sets the text's key, whereas the property's getter returns the text in
// the player's language.
template <std::string GoodsAttrConfig::*key>
void SetKey(GoodsAttrConfig& goods, const std::string& value) {
    // The member to write is fixed at compile time, so Property can take each instantiation as a
    // function of just the object and the value.
    goods.*key = value;
}

void DescribeGoods() {
    // The six texts are properties instead of members, because the row holds their keys and a
    // getter has to find the text. A script that writes a key to "name" and then reads "name" gets
    // the text of that key, not the key itself. Each getter must stay paired with its own key:
    // ConstStringValue1 with valueKey1, ConstringValue2 with valueKey2 and ConstStringValue3 with
    // valueKey3.
    DescribeRow<GoodsAttrConfig>("GoodsAttrConfig")
        .HC_MEMBERS(GoodsAttrConfig, id, icon, category, sub_category, gender, suit_id, suit_addn_attr, suit_multi_attr,
                    quality, can_use, use_result_id, stack_num, can_sell, sell_id, sell_price, can_composite,
                    access_way_type, access_way, show_special_effect, somatotype, min_use_level, time_limit, ability,
                    min_qualifying_grade)
        .Property<&GoodsAttrConfig::name, &SetKey<&GoodsAttrConfig::nameKey>>("name")
        .Property<&GoodsAttrConfig::purpose, &SetKey<&GoodsAttrConfig::purposeKey>>("purpose")
        .Property<&GoodsAttrConfig::intro, &SetKey<&GoodsAttrConfig::introKey>>("intro")
        .Property<&GoodsAttrConfig::ConstStringValue1, &SetKey<&GoodsAttrConfig::valueKey1>>("ConstStringValue1")
        .Property<&GoodsAttrConfig::ConstringValue2, &SetKey<&GoodsAttrConfig::valueKey2>>("ConstringValue2")
        .Property<&GoodsAttrConfig::ConstStringValue3, &SetKey<&GoodsAttrConfig::valueKey3>>("ConstStringValue3");
    DescribeRow<SuitAddnAttrData>("SuitAddnAttrData")
        .HC_MEMBERS(SuitAddnAttrData, goodsID, suitID, parts, addn_attr, multi_attr);
    // The string is the name that scripts call, and the names in braces belong to the parameters,
    // in their order. If a C++ method is renamed, its string has to stay as it is, or scripts that
    // call it would break.
    DescribeTable<GoodsConfig>("GoodsConfig")
        .HC_MEMBERS(GoodsConfig, goodsAttrConfig, goodsUseConfig, goodsCompositeConfig, suitAttrConfig, iconFrameConfig)
        .Function<&GoodsConfig::GetgoodsAttrConfig>("GetgoodsAttrConfig", {"good_id"})
        .Function<&GoodsConfig::GetGoodsUseConfig>("GetGoodsUseConfig", {"id"})
        .Function<&GoodsConfig::GetSuitAttrConfig>("GetSuitAttrConfig", {"goods_id"})
        .Function<&GoodsConfig::GetGoodsDicByCategory>("GetGoodsDicByCategory", {"category"})
        .Function<&GoodsConfig::GetHeadIconGoods>("GetHeadIconGoods", {"goodsId"})
        .Function<&GoodsConfig::CanComposite>("CanComposite", {"id"})
        .Function<&GoodsConfig::GetComposite>("GetComposite", {"id"});
    DescribeRow<GoodsComposeBaseNewConfig>("GoodsComposeBaseNewConfig")
        .HC_MEMBERS(GoodsComposeBaseNewConfig, id, needIDs, packNum, costIDs);
    DescribeTable<GoodsComposeNewConfig>("GoodsComposeNewConfig")
        .HC_MEMBERS(GoodsComposeNewConfig, allConfig)
        .Function<&GoodsComposeNewConfig::GetBaseConfig>("GetBaseConfig", {"id"});
    DescribeTable<AwardPackDataConfig>("AwardPackDataConfig")
        .HC_MEMBERS(AwardPackDataConfig, awardPackConfig)
        .Function<&AwardPackDataConfig::GetAwardPackByID>("GetAwardPackByID", {"award_id"})
        .Function<&AwardPackDataConfig::GetAwardPackDatasByID>("GetAwardPackDatasByID", {"award_id"});
    // The registered name carries the outer class, because BuffData is a nested type.
    // FashionMakerConfig.Share below follows the same pattern.
    DescribeRow<BuffOutFightConfig::BuffData>("BuffOutFightConfig.BuffData")
        .HC_MEMBERS(BuffOutFightConfig::BuffData, type, stype, goodsId, coefficient, bevent, gmode, bcontinue, baddup);
    DescribeTable<BuffOutFightConfig>("BuffOutFightConfig")
        .HC_MEMBERS(BuffOutFightConfig, configs)
        .Function<&BuffOutFightConfig::GetType>("GetType", {"id"})
        .Function<&BuffOutFightConfig::GetSType>("GetSType", {"id"});
}

void DescribeStores() {
    // An enum has no members to list, so it goes straight to ClassInfo instead of through
    // DescribeRow.
    ClassInfo::DescribeEnum<SkillExType>("SkillExType");
    // GetData is a lambda whose first parameter stands for the offer on which a script calls it.
    // It converts the whole offer into one Lua table, so a script need not read the members one by
    // one.
    DescribeRow<StoreGoodsData>("StoreGoodsData")
        .HC_MEMBERS(StoreGoodsData, store_good_grid, store_good_id, store_good_num, store_good_consume_type,
                    store_good_price, store_goods_weight, apply_min_level, apply_max_level, is_sell, start_date,
                    limit_date, discount, daily_limit, forever_limit, output_description, skill_ex_type)
        .Function("GetData", [](const StoreGoodsData& offer) { return LuaTool::GetLuaTable(LuaValue(offer)); });
    // GetStoreGoodsData needs both ids, the store first, whereas GetStoreGoodsDataList takes the
    // store alone.
    DescribeTable<StoreGoodsConfig>("StoreGoodsConfig")
        .HC_MEMBERS(StoreGoodsConfig, StoreDatas, StoreRefreshConsumeDatas)
        .Function<&StoreGoodsConfig::GetConsume>("GetConsume", {"store_id", "times"})
        .Function<&StoreGoodsConfig::GetStoreGoodsData>("GetStoreGoodsData", {"store_id", "goods_id"})
        .Function<&StoreGoodsConfig::GetStoreGoodsDataList>("GetStoreGoodsDataList", {"store_id"});
    DescribeRow<SnatchTreasureData>("SnatchTreasureData")
        .HC_MEMBERS(SnatchTreasureData, id, type, start_time, end_time, times_range, awardpack, consume_type,
                    consume_num_single, discount_num_single, multi_times, consume_num_multi, discount_num_multi,
                    start_discount, end_discount, rare_item_id);
    DescribeTable<LotteryConfig>("LotteryConfig")
        .HC_MEMBERS(LotteryConfig, SnatchConfig)
        .Function<&LotteryConfig::GetLottery>("GetLottery", {"type", "level"})
        .Function<&LotteryConfig::GetSnatchTreasureByType>("GetSnatchTreasureByType", {"type"});
    // Three lookups go through TablesOf, so scripts receive Lua tables from them, while
    // GetDecomposeAwardByID is bound as it is. The wrapped ones keep the names of their methods,
    // so scripts do not notice the wrapper.
    DescribeTable<FashionMakerConfig>("FashionMakerConfig")
        .HC_MEMBERS(FashionMakerConfig, fashionMakeConfig)
        .Function<&FashionMakerConfig::GetDecomposeAwardByID>("GetDecomposeAwardByID", {"id"})
        .Function<&TablesOf<&FashionMakerConfig::GetStuffByID>>("GetStuffByID", {"id"})
        .Function<&TablesOf<&FashionMakerConfig::GetMakeCostByID>>("GetMakeCostByID", {"id"})
        .Function<&TablesOf<&FashionMakerConfig::GetDecomposeCostByID>>("GetDecomposeCostByID", {"id"});
    DescribeRow<FashionMakerConfig::Share>("FashionMakerConfig.Share")
        .HC_MEMBERS(FashionMakerConfig::Share, key, value);
}

void DescribePurchases() {
    DescribeRow<VipData>("VipData").HC_MEMBERS(VipData, consume, mail_id, ori_gift_price, gift_price, gift, append_sign,
                                               weeklyAward, vipExclusives);
    DescribeRow<VipExclusive>("VipExclusive").HC_MEMBERS(VipExclusive, priv_id, desc, icon);
    // No field or method is listed for VipState, so this call registers the bare type under its
    // name.
    DescribeRow<VipState>("VipState");
    DescribeRow<Recharge>("Recharge")
        .HC_MEMBERS(Recharge, id, name, recharge, recharge_usd, channel_id, diamond, ext_diamond, first_intro, intro,
                    recommend, icon, des, ios_pid, r_life, start_discount, end_discount, discount, discount_cost,
                    iap_pid, apple_pid, google_pid)
        .HC_FUNCTIONS(Recharge, GetPid);
    // GetExclusive goes through a lambda, because its rows have to become Lua tables and a level
    // can be without a result. The other lookups are bound directly.
    DescribeTable<VipPrivilegeConfig>("VipPrivilegeConfig")
        .HC_MEMBERS(VipPrivilegeConfig, Vipdatas, vipExclusives, recharges, maxVip)
        .Function<&VipPrivilegeConfig::GetVipData>("GetVipData", {"level"})
        .Function<&VipPrivilegeConfig::GetVipLevel>("GetVipLevel", {"exp"})
        .Function<&VipPrivilegeConfig::GetAppendSignTimes>("GetAppendSignTimes", {"level"})
        .Function("GetExclusive",
                  [](const VipPrivilegeConfig& table, uint32_t level) {
                      const auto privileges = table.GetExclusive(level);
                      // A missing result stays a missing value and does not become an empty list,
                      // so the two remain distinct. Without the test, the dereference would be
                      // undefined behavior when there is no result.
                      return privileges ? std::optional(LuaTool::ObjectsToLuaTables(*privileges)) : std::nullopt;
                  },
                  {"level"})
        .Function<&VipPrivilegeConfig::GetWeeklyAward>("GetWeeklyAward", {"level"});
}

}  // namespace

// No class is registered by two of these groups. A new class belongs in one of them, or in a new
// function that is called here as well.
void DescribeGoodsTables() {
    DescribeGoods();
    DescribeStores();
    DescribePurchases();
}

}  // namespace hc
