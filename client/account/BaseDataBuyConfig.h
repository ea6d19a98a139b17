// Gold for diamonds: each purchase of a day has its own price and yield, which depend on the account's level.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "client/halltables/LogOnce.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct BuyData {
    uint32_t times = 0;  // which purchase of the day
    uint32_t diamond_need = 0, value = 0;
    uint32_t level_min = 0, level_max = 0;
};

class BaseDataBuyConfig : public ConfigBase {
public:
    BaseDataBuyConfig();

    // None, with an error in the log, for a purchase without a row.
    const BuyData* GetBuyGoldDataByTimes(uint32_t times) const;
    const BuyData* GetBuyHpDataByTimes(uint32_t times) const;
    // Of the last row; 0 without rows.
    uint32_t GetBuyGoldMaxTimes() const;
    uint32_t GetBuyHpMaxTimes() const;

    std::vector<BuyData> BuyGoldDatas;
    std::vector<BuyData> BuyHpDatas;  // no file fills it

private:
    void Read(std::string_view text);

    LogOnce m_noGoldRows, m_noHpRows;
};

}  // namespace hc
