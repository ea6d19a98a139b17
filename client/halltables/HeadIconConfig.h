// The portraits from which a player chooses his own.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct HeadIconData {
    // False when review mode hides it, or it belongs to another login channel.
    bool IsShow() const;

    uint32_t ID = 0, Weight = 0, GoodsID = 0, Type = 0;
    uint32_t ShowCondition = 0;  // a channel; 0 for all
    uint32_t OpenAppraisal = 0;
    bool canused = false;  // no file fills it
};

class HeadIconConfig : public ConfigBase {
public:
    HeadIconConfig();

    // Those that are shown. None, with an error in the log, for a table without rows.
    std::optional<std::vector<HeadIconData>> GetHeadIconConfig() const;

    OrderedMap<uint32_t, HeadIconData> HeadIconDatas;

private:
    void Read(std::string_view text);
};

}  // namespace hc
