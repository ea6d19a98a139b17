// The badges that a role can wear, with the attributes that each adds at its levels 1 to 5.
#pragma once

#include <string>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct BadgeAttrBaseConfig {
    using Attrs = OrderedMap<uint32_t, uint32_t>;  // attribute id, added value

    uint32_t id = 0;
    std::string name;
    uint32_t weight = 0;
    Attrs addAttr;  // stays empty: scripts ask for it
    OrderedMap<uint32_t, Attrs> levelAddAttr;
    std::string icon;

    // None, with an error in the log, for a level that adds nothing.
    const Attrs* GetAddAttrs(uint32_t level) const;
};

class BadgeAttrConfig : public ConfigBase {
public:
    BadgeAttrConfig();

    // None, with an error in the log, for an id without a badge.
    const BadgeAttrBaseConfig* GetBaseConfig(uint32_t badgeId) const;

    OrderedMap<uint32_t, BadgeAttrBaseConfig> allConfig;

private:
    void Read(std::string_view text);
};

}  // namespace hc
