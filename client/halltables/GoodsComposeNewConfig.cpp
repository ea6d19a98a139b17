/*
 * Stores each recipe under the id of the goods it makes, with ingredients and price as separate
 * sets of amounts, and looks it up by that id.
 */
#include "client/halltables/GoodsComposeNewConfig.h"

#include "client/halltables/TableCells.h"

namespace hc {

GoodsComposeNewConfig::GoodsComposeNewConfig() {
    RegisterFile("GoodsCompose", [this](std::string_view text) { Read(text); });
}

void GoodsComposeNewConfig::Read(std::string_view text) {
    using Row = GoodsComposeBaseNewConfig;
    static const TableReader<Row> kColumns = {
        {"dest", &Row::id},
        {"src", UniquePairs(&Row::needIDs)},
        {"costing", UniquePairs(&Row::costIDs)},
    };
    // A text without rows changes nothing. If two rows make the same goods, the later one replaces
    // the earlier.
    if (HasRows(text)) kColumns.Read(text, [this](const Row& recipe) { allConfig.InsertOrAssign(recipe.id, recipe); });
}

const GoodsComposeBaseNewConfig* GoodsComposeNewConfig::GetBaseConfig(uint32_t id) const {
    return OrError(allConfig.Find(id), "【配置问题】没有找到id ：{0}对应的数据, 配置文件[GoodsCompose]", id);
}

}  // namespace hc
