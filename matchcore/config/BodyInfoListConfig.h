// The bodies of the player models: type, head, skin colour and figure.
#pragma once

#include <string>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct BodyInfo {
    uint32_t body_id = 0;
    std::string type_id;
    std::string head_id;
    uint32_t complexion = 0;
    uint32_t figure = 0;
};

class BodyInfoListConfig : public ConfigBase {
public:
    BodyInfoListConfig();

    // Returns nullptr for an unknown id.
    const BodyInfo* GetConfig(uint32_t bodyId) const;

    OrderedMap<uint32_t, BodyInfo> configs;

private:
    void Read(std::string_view text);
};

}  // namespace hc
