// Boosts that goods grant outside of matches, such as more gold for a while.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

class BuffOutFightConfig : public ConfigBase {
public:
    struct BuffData {
        uint32_t type = 0, stype = 0;
        uint32_t goodsId = 0;  // what grants it
        uint32_t coefficient = 0;
        uint32_t bevent = 0;          // what it reacts to
        std::vector<uint32_t> gmode;  // in which modes
        uint32_t bcontinue = 0, baddup = 0;
    };

    BuffOutFightConfig();

    // 0, with an error in the log, for an unknown buff.
    uint32_t GetType(uint32_t id) const;
    uint32_t GetSType(uint32_t id) const;

    OrderedMap<uint32_t, BuffData> configs;

private:
    void Read(std::string_view text);
    const BuffData* Find(uint32_t id) const;
};

}  // namespace hc
