// The table of award packs, from which most rewards in the hall come. A pack is a list of goods, each with a count or a
// range of counts, and with a probability in units of 1/10,000. If `pack_type` is 2, exactly one of the goods is given,
// and the probabilities are relative weights.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"
#include "schema/Namespaces.h"
#include "schema/config/Goods.h"

namespace hc {

class AwardPackDataConfig : public ConfigBase {
public:
    static constexpr uint32_t kCertain = 10000;

    AwardPackDataConfig();

    // These return nullptr, and log an error, for an id without a pack.
    const cfg::AwardPackConfig* GetAwardPackByID(uint32_t award_id) const;
    const std::vector<cfg::AwardConfig>* GetAwardPackDatasByID(uint32_t award_id) const;

    OrderedMap<uint32_t, cfg::AwardPackConfig> awardPackConfig;

private:
    void Read(std::string_view text);
};

}  // namespace hc
