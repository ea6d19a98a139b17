// The slots of a badge book: which badges fit each, what opens it, where it stands, and what its levels take.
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
    // 0, with a line in the log, for a level that it doesn't have.
    uint32_t GetGoodsId(uint32_t level) const;
    uint32_t GetDebrisNum(uint32_t level) const;
    uint32_t GetTotalDebrisNum(uint32_t level) const;  // of this level and all above

    uint32_t id = 0;
    std::string name;
    msg::BadgeCG category{};
    uint32_t requireLevel = 0;
    float layoutPosx = 0, layoutPosy = 0;
    uint32_t unlockCostGoodsId = 0, unlockCostGoodsNum = 0;
    Amounts levelGoodsId, levelDebris;  // by level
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
