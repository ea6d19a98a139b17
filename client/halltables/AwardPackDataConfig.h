// Award packs: every reward in the hall is one. A pack lists goods, each with a count or a range of counts, and with
// its chance in ten thousand.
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
