// The offers of the hall's stores, and the price of refreshing them.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "matchcore/terms/SkillTypes.h"
#include "schema/Namespaces.h"
#include "schema/config/Goods.h"

namespace hc {

struct StoreGoodsData {
    int32_t store_good_id = 0;
    // Each price is paid in the goods at the same index of `store_good_consume_type`.
    std::vector<int32_t> store_good_consume_type, store_good_price;
    int32_t store_goods_weight = 0;
    int32_t apply_min_level = 0, apply_max_level = 0;
    uint32_t is_sell = 0;
    int64_t start_date = 0, limit_date = 0;  // seconds since 1970; 0 for none
    double discount = 0;
    uint32_t daily_limit = 0, forever_limit = 0;
    std::string output_description;
    SkillExType skill_ex_type = SkillExType::NORMAL;
    int32_t store_good_grid = 0, store_good_num = 0;  // no table file sets these
};

class StoreGoodsConfig : public ConfigBase {
public:
    StoreGoodsConfig();

    // Returns the price of refreshing a store for the `times`-th time. If the table has no row for that number, returns
    // the store's last row. nullptr for an unknown store.
    const cfg::StoreRefreshConsumeConfig* GetConsume(uint32_t store_id, uint32_t times) const;
    // These return nullptr, and log nothing, if there is no such store or offer.
    const StoreGoodsData* GetStoreGoodsData(uint32_t store_id, uint32_t goods_id) const;
    const std::vector<StoreGoodsData>* GetStoreGoodsDataList(uint32_t store_id) const;

    // The key is a StoreType.
    OrderedMap<uint32_t, std::vector<cfg::StoreRefreshConsumeConfig>> StoreRefreshConsumeDatas;
    OrderedMap<uint32_t, std::vector<StoreGoodsData>> StoreDatas;

private:
    void ReadRefreshes(std::string_view text);
    void ReadGoods(std::string_view text);
};

}  // namespace hc
