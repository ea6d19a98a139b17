// The slots of a badge book: which badges fit each slot, what unlocks it, its position, and what its levels cost.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "client/halltables/Amounts.h"
#include "matchcore/config/ConfigBase.h"
#include "schema/Namespaces.h"
#include "schema/msg/Enums.h"

namespace hc {

struct BadgeSlotBaseConfig {
    // These return 0, and log a warning, for a level that the slot doesn't have.
    uint32_t GetGoodsId(uint32_t level) const;
    uint32_t GetDebrisNum(uint32_t level) const;
    uint32_t GetTotalDebrisNum(uint32_t level) const;  // sum for this level and all higher ones

    uint32_t id = 0;
    std::string name;
    msg::BadgeCG category{};
    uint32_t requireLevel = 0;
    float layoutPosx = 0, layoutPosy = 0;
    uint32_t unlockCostGoodsId = 0, unlockCostGoodsNum = 0;
    Amounts levelGoodsId, levelDebris;  // by level: the goods' id; their count
};

class BadgeSlotConfig : public ConfigBase {
public:
    BadgeSlotConfig();

    const BadgeSlotBaseConfig* GetConfig(uint32_t slotId) const { return GetAllConfigs().Find(slotId); }
    const OrderedMap<uint32_t, BadgeSlotBaseConfig>& GetAllConfigs() const;

    OrderedMap<uint32_t, BadgeSlotBaseConfig> configs;

private:
    void Read(std::string_view text);
};

}  // namespace hc
