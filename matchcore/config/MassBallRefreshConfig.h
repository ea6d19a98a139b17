// The waves in which the mass-ball mode drops new balls, in order.
#pragma once

#include <vector>

#include "matchcore/config/ConfigBase.h"
#include "matchcore/fixmath/Number.h"

namespace hc {

struct MassBallRefreshInfo {
    IM::Number interval;
    uint32_t special = 0;  // number of special balls
    uint32_t normal = 0;
};

class MassBallRefreshConfig : public ConfigBase {
public:
    MassBallRefreshConfig();

    int32_t GetRefreshInfoCount() const { return static_cast<int32_t>(refresh_infos.size()); }
    // Throws RangeError for an index without a wave.
    const MassBallRefreshInfo& GetRefreshInfo(int32_t index) const;

    std::vector<MassBallRefreshInfo> refresh_infos;

private:
    void Read(std::string_view text);
};

}  // namespace hc
