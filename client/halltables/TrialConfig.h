// A newcomer's first week: for each day a few challenges, which give points towards one big award.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "client/halltables/LogOnce.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct TrialData {
    uint32_t index = 0, id = 0;
    std::string icon, activity, title;
    uint32_t score = 0;
    int16_t showProgress = 1;
    uint32_t award_id = 0;
    std::vector<uint32_t> link;
};

class TrialConfig : public ConfigBase {
public:
    TrialConfig();

    // These log a message and return nullptr if there is no such trial. `index` counts from 1.
    const std::vector<TrialData>* GetTrialListByDay(uint32_t day) const;
    const TrialData* GetTrialDataByIndex(uint32_t day, int32_t index) const;
    uint32_t GetTotalScore() const;  // sum over the first seven days in the file

    OrderedMap<uint32_t, std::vector<TrialData>> trialConfig;

private:
    void Read(std::string_view text);

    LogOnce m_badIndex;
};

}  // namespace hc
