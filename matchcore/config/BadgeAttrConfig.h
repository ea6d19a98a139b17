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
    Attrs addAttr;  // always empty; only for scripts
    OrderedMap<uint32_t, Attrs> levelAddAttr;
    std::string icon;

    // Returns the attributes that a level adds. Returns nullptr, and logs an error, if it adds none.
    const Attrs* GetAddAttrs(uint32_t level) const;
};

class BadgeAttrConfig : public ConfigBase {
public:
    BadgeAttrConfig();

    // Returns nullptr, and logs an error, for an unknown id.
    const BadgeAttrBaseConfig* GetBaseConfig(uint32_t badgeId) const;

    OrderedMap<uint32_t, BadgeAttrBaseConfig> allConfig;

private:
    void Read(std::string_view text);
};

}  // namespace hc
