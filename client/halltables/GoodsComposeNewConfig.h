// Recipes: which goods, and which price, make another.
#pragma once

#include <cstdint>
#include <string_view>

#include "base/OrderedMap.h"
#include "client/halltables/Amounts.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct GoodsComposeBaseNewConfig {
    uint32_t id = 0;  // what it makes
    Amounts needIDs, costIDs;
    uint32_t packNum = 0;  // no file fills it
};

class GoodsComposeNewConfig : public ConfigBase {
public:
    GoodsComposeNewConfig();

    // None, with an error in the log, for goods that can't be made.
    const GoodsComposeBaseNewConfig* GetBaseConfig(uint32_t id) const;

    OrderedMap<uint32_t, GoodsComposeBaseNewConfig> allConfig;

private:
    void Read(std::string_view text);
};

}  // namespace hc
