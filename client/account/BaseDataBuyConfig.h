// Prices for buying gold with diamonds. Price and amount depend on how many purchases the player has made that day, and
// on his level.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "client/halltables/LogOnce.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct BuyData {
    uint32_t times = 0;  // which of the day's purchases this row is for
    uint32_t diamond_need = 0, value = 0;
    uint32_t level_min = 0, level_max = 0;
};

class BaseDataBuyConfig : public ConfigBase {
public:
    BaseDataBuyConfig();

    // Returns nullptr, and logs an error, if there is no row for this purchase.
    const BuyData* GetBuyGoldDataByTimes(uint32_t times) const;
    const BuyData* GetBuyHpDataByTimes(uint32_t times) const;
    // Returns how many purchases a day are possible: `times` of the last row, or 0 without rows.
    uint32_t GetBuyGoldMaxTimes() const;
    uint32_t GetBuyHpMaxTimes() const;

    std::vector<BuyData> BuyGoldDatas;
    std::vector<BuyData> BuyHpDatas;  // always empty: no file fills it

private:
    void Read(std::string_view text);

    LogOnce m_noGoldRows, m_noHpRows;
};

}  // namespace hc
