// The chests that open as tasks add up to points of activity, in a day and in a week.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "matchcore/config/ConfigBase.h"

namespace hc {

struct ActivityData {
    uint32_t type = 0, id = 0;
    uint32_t activity = 0;  // the points that it takes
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
