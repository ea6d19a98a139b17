// The table of adverts that the hall offers for a reward. Each row is an advertising slot, with its award pack and its
// daily limit.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct AdData {
    uint32_t id = 0;
    uint32_t category = 0;
    uint32_t sub_category = 0;
    uint32_t cooldown_time = 0;
    uint32_t ad_time = 0;  // number of views per day that are rewarded
    uint32_t ad_type = 0;
    uint32_t awardpack = 0;
    std::string adid_google, adid_huawei, adid_pangle;  // ids of the slot in the advertising networks
};

class AdConfig : public ConfigBase {
public:
    AdConfig();

    const AdData* GetAdData(uint32_t id) const { return AdLists.Find(id); }
    const AdData* GetAdDataByCategoryAndSub_category(uint32_t category, uint32_t sub_category) const;
    std::vector<const AdData*> getAdDataByCategory(uint32_t category) const;

    OrderedMap<uint32_t, AdData> AdLists;

private:
    void Read(std::string_view text);
};

}  // namespace hc
