// Draws for prizes: the permanent lottery, and the treasure hunts, which run for a limited time.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "schema/Namespaces.h"
#include "schema/config/Goods.h"

namespace hc {

struct SnatchTreasureData {
    uint32_t id = 0;  // id of the hunt
    uint32_t type = 0;
    int64_t start_time = 0, end_time = 0;  // seconds since 1970
    std::vector<uint32_t> times_range;     // number of the first and of the last draw to which this row applies
    uint32_t awardpack = 0;
    uint32_t consume_type = 0;
    uint32_t consume_num_single = 0, discount_num_single = 0;
    uint32_t multi_times = 0, consume_num_multi = 0, discount_num_multi = 0;
    int64_t start_discount = 0, end_discount = 0;
    std::vector<uint32_t> rare_item_id;
};

class LotteryConfig : public ConfigBase {
public:
    LotteryConfig();

    const cfg::LotteryConfig* GetLottery(uint32_t type, uint32_t level) const;
    // Returns the rows of a type in the first treasure hunt that is running now, by the server's clock. nullptr if
    // there are none.
    const std::vector<SnatchTreasureData>* GetSnatchTreasureByType(uint32_t type) const;

    OrderedMap<uint32_t, std::vector<cfg::LotteryConfig>> configs;                             // by type
    OrderedMap<uint32_t, OrderedMap<uint32_t, std::vector<SnatchTreasureData>>> SnatchConfig;  // by hunt id, then type

private:
    void ReadDraws(std::string_view text);
    void ReadHunts(std::string_view text);
};

}  // namespace hc
