// The crests from which a club chooses.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "matchcore/config/ConfigBase.h"

namespace hc {

struct CorpsIconInfo {
    uint32_t id = 0;
    std::string icon;
};

class CorpsIconInfoConfig : public ConfigBase {
public:
    CorpsIconInfoConfig();

    // The result points into CorpsIconInfos, so adding rows can invalidate it.
    const CorpsIconInfo* GetCorpsIconInfoByID(uint32_t id) const;

    // Read appends each row without checking for a repeated id.
    std::vector<CorpsIconInfo> CorpsIconInfos;

private:
    void Read(std::string_view text);
};

}  // namespace hc
