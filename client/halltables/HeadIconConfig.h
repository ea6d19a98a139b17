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
    // Returns false if the icon belongs to another login channel, or if it is hidden because the server is for app
    // store reviewers.
    bool IsShow() const;

    uint32_t ID = 0, Weight = 0, GoodsID = 0, Type = 0;
    uint32_t ShowCondition = 0;  // the login channel that has the icon; 0 for all
    uint32_t OpenAppraisal = 0;
    bool canused = false;  // no table file sets it
};

class HeadIconConfig : public ConfigBase {
public:
    HeadIconConfig();

    // Returns the icons that are shown. Returns nullopt, and logs an error, if the table has no rows.
    std::optional<std::vector<HeadIconData>> GetHeadIconConfig() const;

    OrderedMap<uint32_t, HeadIconData> HeadIconDatas;

private:
    void Read(std::string_view text);
};

}  // namespace hc
