// Boosts that goods grant for a while, such as more gold. They have no effect on the play in matches.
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
        uint32_t goodsId = 0;  // the goods that grant the buff
        uint32_t coefficient = 0;
        uint32_t bevent = 0;          // the event to which the buff reacts
        std::vector<uint32_t> gmode;  // the game modes in which the buff works
        uint32_t bcontinue = 0, baddup = 0;
    };

    BuffOutFightConfig();

    // These return 0, and log an error, for an unknown buff.
    uint32_t GetType(uint32_t id) const;
    uint32_t GetSType(uint32_t id) const;

    OrderedMap<uint32_t, BuffData> configs;

private:
    void Read(std::string_view text);
    const BuffData* Find(uint32_t id) const;
};

}  // namespace hc
