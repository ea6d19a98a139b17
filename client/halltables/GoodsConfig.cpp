/*
 * Loads goods and the contents of packs, and serves lookups by id or category. ReadGoods fills
 * three maps in one pass: the goods themselves, the suit attributes parsed from their text cells,
 * and an index of icon frames that points into the first map. Pack rows take a different path, in
 * which several cells in a row build up one yield before it joins the row. Lookups that miss log a
 * message, except CanComposite, which can be used to ask without logging.
 */
#include "client/halltables/GoodsConfig.h"

#include "base/Debug.h"
#include "client/halltables/TableCells.h"
#include "schema/msg/Enums.h"

namespace hc {

namespace {

using Yield = cfg::GenerateNewGoodsArgConfig;

// Opening a pack yields other goods. Five columns describe one yield: reading the first column resets `yield`, and
// reading the last one adds it to the row.
struct UseRow : cfg::GoodsUseConfig {
    // Holds the yield being read between cells. It is left behind when ReadUses stores the row,
    // since the map takes only the GoodsUseConfig part.
    Yield yield;
};

// Makes the reader for one of the five columns, chosen by `member`. The cells of a yield must come
// with `type` first and `num_max` last, since these two open and close it.
CellReader<UseRow> YieldCell(uint32_t Yield::*member) {
    return [member](UseRow& row, std::string_view cell) {
        // Without this reset, a value from the previous yield could carry over into the next one.
        if (member == &Yield::type) row.yield = {};
        ReadLenient(cell, row.yield.*member);
        // A yield with id 0 counts as an unused slot and isn't added, so a row can fill fewer
        // slots than it has columns for.
        if (member == &Yield::num_max && row.yield.id != 0) row.args.push_back(row.yield);
    };
}

// Reads the attributes of each of a suit's bonuses (SuitAddnAttrData). "1:10&2:20|1:30" has two attributes in the first
// bonus, 10 for attribute 1 and 20 for attribute 2, and one attribute in the second bonus.
OrderedMap<uint32_t, Amounts> ReadSuitSteps(std::string_view cell) {
    OrderedMap<uint32_t, Amounts> steps;
    for (const std::string_view segment : Split(cell, '|')) {
        // The key is the number of bonuses so far plus one, so the first segment gets 1. The entry
        // is made before its pairs are parsed: in "x|1:30" bonus 1 exists but is empty, and 30
        // still belongs to bonus 2.
        Amounts& step = steps.GetOrAdd(static_cast<uint32_t>(steps.size() + 1));
        for (const std::string_view pair : Split(segment, '&')) {
            const auto parts = Split(pair, ':');
            // A pair without ':' is skipped. If an attribute appears twice in a bonus, the later
            // value counts.
            if (parts.size() > 1) step.InsertOrAssign(ParseStrict<uint32_t>(parts[0]), ParseStrict<uint32_t>(parts[1]));
        }
    }
    return steps;
}

// Parses the suit's text cells once, at load, so that lookups get ready maps.
SuitAddnAttrData SuitOf(const GoodsAttrConfig& goods) {
    return {goods.id, goods.suit_id, goods.parts(), ReadSuitSteps(goods.suit_addn_attr),
            ReadSuitSteps(goods.suit_multi_attr)};
}

}  // namespace

// Parses a list of numbers such as "2&4", and skips everything that isn't a number.
std::vector<uint32_t> GoodsAttrConfig::parts() const {
    std::vector<uint32_t> numbers;
    for (const std::string_view piece : Split(sub_category, '&')) {
        if (const auto number = ParseNumber<uint32_t>(piece)) numbers.push_back(*number);
    }
    return numbers;
}

GoodsConfig::GoodsConfig() {
    RegisterFile("GoodsUse", [this](std::string_view text) { ReadUses(text); });
    RegisterFile("Goods", [this](std::string_view text) { ReadGoods(text); });
}

void GoodsConfig::ReadUses(std::string_view text) {
    if (!HasRows(text)) return;
    // This reader can't be static like those of other tables, because its yield columns depend on
    // the text being read.
    TableReader<UseRow>{{"id", &UseRow::id}, {"pack_num", &UseRow::pack_num}}
        .Containing(text, "new_type", YieldCell(&Yield::type))
        .Containing(text, "new_id", YieldCell(&Yield::id))
        .Containing(text, "odds", YieldCell(&Yield::odds))
        .Containing(text, "num_min", YieldCell(&Yield::num_min))
        .Containing(text, "num_max", YieldCell(&Yield::num_max))
        .Read(text, [this](const UseRow& use) { goodsUseConfig.InsertOrAssign(use.id, use); });
}

void GoodsConfig::ReadGoods(std::string_view text) {
    using Row = GoodsAttrConfig;
    TableReader<Row> columns = {
        {"id", &Row::id},
        {"name", &Row::nameKey},
        {"icon", &Row::icon},
        {"purpose", &Row::purposeKey},
        {"intro", &Row::introKey},
        {"category", &Row::category},
        {"sub_category", &Row::sub_category},
        {"gender", &Row::gender},
        {"suit_id", &Row::suit_id},
        {"suit_addn_attr", &Row::suit_addn_attr},
        {"suit_multi_attr", &Row::suit_multi_attr},
        {"quality", &Row::quality},
        {"can_use", &Row::can_use},
        {"use_result_id", &Row::use_result_id},
        {"stack_num", &Row::stack_num},
        {"can_sell", &Row::can_sell},
        {"sell_id", &Row::sell_id},
        {"sell_price", &Row::sell_price},
        {"access_way_type", &Row::access_way_type},
        {"access_way", &Row::access_way},
        {"show_special_effect", &Row::show_special_effect},
        {"somatotype", &Row::somatotype},
        {"min_use_level", &Row::min_use_level},
        {"time_limit", &Row::time_limit},
    };
    columns.Containing(text, "ConstStringValue1", &Row::valueKey1)
        .Containing(text, "ConstStringValue2", &Row::valueKey2)
        .Containing(text, "ConstStringValue3", &Row::valueKey3);
    if (!HasRows(text)) return;
    columns.Read(text, [this](const Row& row) {
        // The first row with an id wins. A repeated id is dropped whole and reaches none of the
        // three maps, unlike in ReadUses, where the last row wins.
        const auto [goods, isNew] = goodsAttrConfig.InsertIfAbsent(row.id, row);
        if (!isNew) return;
        // Goods with `suit_id` 0 belong to no suit and get no entry, so GetSuitAttrConfig logs an
        // error and returns nullptr for them.
        if (goods.suit_id != 0) suitAttrConfig.InsertIfAbsent(goods.id, SuitOf(goods));
        // The index stores the address of the entry in `goodsAttrConfig`, not a copy. That entry
        // must stay in place for as long as the index is used.
        if (goods.category == uint32_t(msg::GoodsCategory::GC_ICONFRAME))
            iconFrameConfig.InsertIfAbsent(goods.id, &goods);
    });
}

const GoodsAttrConfig* GoodsConfig::GetgoodsAttrConfig(uint32_t good_id) const {
    CheckState();
    return OrWarn(goodsAttrConfig.Find(good_id), "【配置问题】没有找到good_id : {0}对应的数据, 配置文件[GoodsAttr]",
                  good_id);
}

// Finds icon frames only: an id of goods in another category is treated as unknown, even though
// GetgoodsAttrConfig knows it.
const GoodsAttrConfig* GoodsConfig::GetHeadIconGoods(uint32_t goodsId) const {
    const auto* frame =
        OrError(iconFrameConfig.Find(goodsId), "【配置问题】配置文件[GoodsAttr]错误或读取错误, GoodsID:{0}", goodsId);
    // The map's values are pointers themselves, so the lookup gives a pointer to a pointer, which
    // is null on a miss and must be checked before it is followed.
    return frame ? *frame : nullptr;
}

const cfg::GoodsUseConfig* GoodsConfig::GetGoodsUseConfig(uint32_t id) const {
    CheckState();
    return OrError(goodsUseConfig.Find(id), "【配置问题】没有找到id : {0}对应的数据, from 配置文件[GoodsUse]", id);
}

const SuitAddnAttrData* GoodsConfig::GetSuitAttrConfig(uint32_t goods_id) const {
    CheckState();
    return OrError(suitAttrConfig.Find(goods_id), "【配置问题】没有找到goods_id : {0}对应的数据, 配置文件[GoodsAttr]",
                   goods_id);
}

const cfg::GoodsCompositeConfig* GoodsConfig::GetComposite(uint32_t id) const {
    CheckState();
    return OrError(goodsCompositeConfig.Find(id), "【配置问题】没有找到id : {0}对应的数据, 配置文件[GoodsComposite]",
                   id);
}

bool GoodsConfig::CanComposite(uint32_t id) const {
    CheckState();
    return goodsCompositeConfig.Contains(id);
}

// Goes through all goods on each call and returns copies, which the caller may keep or change
// without effect on the table. An empty result is logged as an error.
OrderedMap<uint32_t, GoodsAttrConfig> GoodsConfig::GetGoodsDicByCategory(uint32_t category) const {
    CheckState();
    OrderedMap<uint32_t, GoodsAttrConfig> found;
    for (const auto& [id, goods] : goodsAttrConfig) {
        if (goods.category == category) found.InsertIfAbsent(id, goods);
    }
    if (found.empty()) Debug::LogError("【配置问题】获取的cgGoods中没有元素, 配置文件[GoodsAttr]");
    return found;
}

}  // namespace hc
