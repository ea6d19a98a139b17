// Two tables: the boxes that a player opens with the first wins of a day, and the strength of the glow around goods,
// which depends on their count.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "matchcore/config/ConfigBase.h"

namespace hc {

struct FirstWinBoxData {
    uint32_t id = 0, win_count = 0, award_pack_id = 0, preview_goods_id = 0;
    std::string preview_text;
};

struct FirstWinEffectLevelInfo {
    uint32_t id = 0;  // goods id
    uint32_t level = 0;
    uint32_t min = 0, max = 0;
};

class FirstBoxWinConfig : public ConfigBase {
public:
    FirstBoxWinConfig();

    std::vector<FirstWinBoxData> GetFirstBoxWinDataConfig(uint32_t win_count) const;
    const FirstWinEffectLevelInfo* GetFirstWinEffectConfig(uint32_t goodsid, uint32_t num) const;

    std::vector<FirstWinBoxData> FirstBoxWinDataConfig;
    std::vector<FirstWinEffectLevelInfo> FirstWinEffectLevelConfig;

private:
    void ReadBoxes(std::string_view text);
    void ReadEffects(std::string_view text);
};

}  // namespace hc
