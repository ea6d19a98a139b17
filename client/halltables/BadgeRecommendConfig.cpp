/*
 * Loads one row of badge recommendations per role into a map by the role's id, which GetConfig
 * searches through GetAllConfigs.
 */
#include "client/halltables/BadgeRecommendConfig.h"

#include "matchcore/config/TableReader.h"

namespace hc {

BadgeRecommendConfig::BadgeRecommendConfig() {
    RegisterFile("BadgeRecommend", [this](std::string_view text) { Read(text); });
}

void BadgeRecommendConfig::Read(std::string_view text) {
    using Row = BadgeRecommendBaseConfig;
    static const TableReader<Row> kColumns = {
        {"Player_id", &Row::playerId}, {"Level1", &Row::level1}, {"Level2", &Row::level2},
        {"Level3", &Row::level3},      {"Level4", &Row::level4}, {"Level5", &Row::level5},
    };
    // If a role has several rows, the last one wins. A text without rows leaves the map as it was.
    if (HasRows(text)) kColumns.Read(text, [this](const Row& row) { configs.InsertOrAssign(row.playerId, row); });
}

const OrderedMap<uint32_t, BadgeRecommendBaseConfig>& BadgeRecommendConfig::GetAllConfigs() const {
    CheckState();
    return configs;
}

}  // namespace hc
