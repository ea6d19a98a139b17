// The chests that a player opens by doing tasks. Each needs a number of activity points, collected in one day or one
// week.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "matchcore/config/ConfigBase.h"

namespace hc {

struct ActivityData {
    uint32_t type = 0, id = 0;
    uint32_t activity = 0;  // activity points that open the chest
    std::vector<uint32_t> level;
    uint32_t awards = 0;
    std::string icon;
};

class ActivityConfig : public ConfigBase {
public:
    ActivityConfig();

    const ActivityData* GetActivityData(uint32_t type, uint32_t id) const;

    std::vector<ActivityData> activityConfig;

private:
    void Read(std::string_view text);
};

}  // namespace hc
