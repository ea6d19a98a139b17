// Recipes: the goods and the price that it takes to make other goods.
#pragma once

#include <cstdint>
#include <string_view>

#include "base/OrderedMap.h"
#include "client/halltables/Amounts.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct GoodsComposeBaseNewConfig {
    uint32_t id = 0;  // the goods that the recipe makes
    Amounts needIDs, costIDs;
    uint32_t packNum = 0;  // no table file sets it
};

class GoodsComposeNewConfig : public ConfigBase {
public:
    GoodsComposeNewConfig();

    // Returns nullptr, and logs an error, for goods that can't be made.
    const GoodsComposeBaseNewConfig* GetBaseConfig(uint32_t id) const;

    OrderedMap<uint32_t, GoodsComposeBaseNewConfig> allConfig;

private:
    void Read(std::string_view text);
};

}  // namespace hc
