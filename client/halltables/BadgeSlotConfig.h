// The slots of a badge book: the category of badges that fits each slot, the level and the price that unlock it, its
// position, and the cost of its levels.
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
    // These return the id and the count of the goods that a level costs. For a level that the slot doesn't have, they
    // log a warning and return 0.
    uint32_t GetGoodsId(uint32_t level) const;
    uint32_t GetDebrisNum(uint32_t level) const;
    // Returns the count for this level and all higher levels together.
    uint32_t GetTotalDebrisNum(uint32_t level) const;

    uint32_t id = 0;
    std::string name;
    msg::BadgeCG category{};
    uint32_t requireLevel = 0;
    float layoutPosx = 0, layoutPosy = 0;
    uint32_t unlockCostGoodsId = 0, unlockCostGoodsNum = 0;
    Amounts levelGoodsId, levelDebris;  // price of each level: the goods' id, and their count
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
