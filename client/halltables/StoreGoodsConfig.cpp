/*
 * Loads the offers of stores and the prices of refreshing them, each as a list per store id. Both
 * readers empty their map and then append rows in file order, an order that GetConsume relies on
 * for its fallback. GetStoreGoodsData searches the list that GetStoreGoodsDataList returns.
 */
#include "client/halltables/StoreGoodsConfig.h"

#include "base/Find.h"
#include "client/halltables/TableCells.h"

namespace hc {

StoreGoodsConfig::StoreGoodsConfig() {
    RegisterFile("StoreRefreshConsume", [this](std::string_view text) { ReadRefreshes(text); });
    RegisterFile("StoreGoods", [this](std::string_view text) { ReadGoods(text); });
}

void StoreGoodsConfig::ReadRefreshes(std::string_view text) {
    // The store id is needed just to pick the list; it is cut off when the row is stored as its
    // base type.
    struct Row : cfg::StoreRefreshConsumeConfig {
        uint32_t store = 0;
    };
    static const TableReader<Row> kColumns = {
        {"store_id", &Row::store},
        {"times", &Row::times},
        {"consume_type", &Row::consume_type},
        {"consume", &Row::consume},
    };
    StoreRefreshConsumeDatas.Clear();
    kColumns.Read(text, [this](const Row& row) { StoreRefreshConsumeDatas.GetOrAdd(row.store).push_back(row); });
}

void StoreGoodsConfig::ReadGoods(std::string_view text) {
    struct Row : StoreGoodsData {
        uint32_t store = 0;
    };
    // Wrappers apply from the outside in: a discount of "1,200.5" loses its separator before the
    // lenient reader parses it. An empty "skill_type" is skipped, so the member stays NORMAL.
    static const TableReader<Row> kColumns = {
        {"store_id", &Row::store},
        {"goods_id", &Row::store_good_id},
        {"consume_type", List(&Row::store_good_consume_type, '&')},
        {"price", List(&Row::store_good_price, '&')},
        {"weight", &Row::store_goods_weight},
        {"apply_min_level", &Row::apply_min_level},
        {"apply_max_level", &Row::apply_max_level},
        {"is_sell", &Row::is_sell},
        {"start_date", LocalDate(&Row::start_date)},
        {"limit_date", LocalDate(&Row::limit_date)},
        {"discount", AllowThousandsSeparators(Lenient(&Row::discount))},
        {"daily_limit", &Row::daily_limit},
        {"forever_limit", &Row::forever_limit},
        {"Output_description", &Row::output_description},
        {"skill_type", SkipEmpty(Strict(&Row::skill_ex_type))},
    };
    StoreDatas.Clear();
    kColumns.Read(text, [this](const Row& row) { StoreDatas.GetOrAdd(row.store).push_back(row); });
}

const cfg::StoreRefreshConsumeConfig* StoreGoodsConfig::GetConsume(uint32_t store_id, uint32_t times) const {
    CheckState();
    const auto* prices = StoreRefreshConsumeDatas.Find(store_id);
    // Guards the call of back() below, which needs at least one row.
    if (!prices || prices->empty()) return nullptr;
    const auto* price = FindBy(*prices, &cfg::StoreRefreshConsumeConfig::times, times);
    // With rows for 1, 2 and 3 times, asking for 7 gives the row for 3. The fallback is the last
    // row in the file, not the one with the highest `times`, so keep the file in ascending order.
    return price ? price : &prices->back();
}

const StoreGoodsData* StoreGoodsConfig::GetStoreGoodsData(uint32_t store_id, uint32_t goods_id) const {
    const auto* offers = GetStoreGoodsDataList(store_id);
    // The id is widened to a signed 64-bit number because the member is signed: an id above
    // 2147483647 then can't match a negative one.
    return offers ? FindBy(*offers, &StoreGoodsData::store_good_id, int64_t{goods_id}) : nullptr;
}

const std::vector<StoreGoodsData>* StoreGoodsConfig::GetStoreGoodsDataList(uint32_t store_id) const {
    CheckState();
    return StoreDatas.Find(store_id);
}

}  // namespace hc
