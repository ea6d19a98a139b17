/*
 * Loads the badge slots and answers what their levels cost. ReadLevel splits each level's cell
 * into two maps with the same keys, goods and count, and the getters of the slot look the level up
 * there.
 */
#include "client/halltables/BadgeSlotConfig.h"

#include "base/Errors.h"
#include "base/Format.h"
#include "client/halltables/TableCells.h"

namespace hc {

namespace {

constexpr int kLevels = 5;

// For level 3, the cell "1001:20" stores goods 1001 and count 20, both under key 3. A cell that
// can't be split at the colon, or has a part that isn't a number, is an error.
void ReadLevel(BadgeSlotBaseConfig& slot, int level, std::string_view cell) {
    std::string_view goods, count;
    if (!SplitPair(cell, ':', goods, count)) throw FormatError(Format("\"{0}\" is not \"goods:count\".", cell));
    slot.levelGoodsId.InsertOrAssign(static_cast<uint32_t>(level), ParseStrict<uint32_t>(goods));
    slot.levelDebris.InsertOrAssign(static_cast<uint32_t>(level), ParseStrict<uint32_t>(count));
}

uint32_t AtLevel(const Amounts& values, uint32_t level) {
    return ValueOr(OrWarn(values.Find(level), "涂鸦配置中没有此等级-----》{0}", level));
}

}  // namespace

uint32_t BadgeSlotBaseConfig::GetGoodsId(uint32_t level) const {
    return AtLevel(levelGoodsId, level);
}

uint32_t BadgeSlotBaseConfig::GetDebrisNum(uint32_t level) const {
    return AtLevel(levelDebris, level);
}

uint32_t BadgeSlotBaseConfig::GetTotalDebrisNum(uint32_t level) const {
    uint32_t total = 0;
    for (const auto& [each, count] : levelDebris) {
        // The level itself is included. If levels 1 to 5 cost 10, 20, 30, 40 and 50, the total for
        // level 4 is 40 + 50 = 90. Above the highest level it is 0, without a warning.
        if (each >= level) total += count;
    }
    return total;
}

BadgeSlotConfig::BadgeSlotConfig() {
    RegisterFile("BadgeSlot", [this](std::string_view text) { Read(text); });
}

void BadgeSlotConfig::Read(std::string_view text) {
    using Row = BadgeSlotBaseConfig;
    TableReader<Row> columns = {
        {"id", &Row::id},
        {"name", &Row::name},
        {"category", &Row::category},
        {"requireLevel", &Row::requireLevel},
        {"layoutPosX", &Row::layoutPosx},
        {"layoutPosY", &Row::layoutPosy},
        {"unlockCostGoodsID", &Row::unlockCostGoodsId},
        {"unlockCostGoodsNum", &Row::unlockCostGoodsNum},
    };
    // Adds the level columns to the fixed ones, so it must come before Read.
    columns.Numbered("level_", kLevels, ReadLevel);
    if (HasRows(text)) columns.Read(text, [this](const Row& slot) { configs.InsertOrAssign(slot.id, slot); });
}

const OrderedMap<uint32_t, BadgeSlotBaseConfig>& BadgeSlotConfig::GetAllConfigs() const {
    CheckState();
    return configs;
}

}  // namespace hc
