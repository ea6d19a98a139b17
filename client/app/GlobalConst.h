// Values that the whole client shares. Those here come from the settings table once all tables are read; until then
// they are as written.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "stage/maths/Colour.h"

namespace hc {

struct GlobalConst {
    // The items that stand for the currencies.
    static inline uint32_t GOLD_ID = 2;
    static inline uint32_t HONOR_ID = 3;
    static inline uint32_t HP_ID = 4;
    static inline uint32_t TEAM_EXP_ID = 5;
    static inline uint32_t ROLE_EXP_ID = 6;
    static inline uint32_t PRESTIGE_ID = 7;
    static inline uint32_t REPUTATION_ID = 10;
    static inline uint32_t DIAMOND_ID = 11;

    static inline std::array<Colour, 5> QUALITY_COLOR = {
        {{0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}, {0, 0, 0, 0}}};
    static inline bool IS_GUIDE = false;
    static inline bool IS_DEBUG_START_GUIDE = false;
    static inline uint32_t IS_FASHION_OPEN = 0;
    static inline bool IS_ENABLE_TALKING_DATA = false;
    static inline uint32_t CHALLENGE_OPEN = 0;
    static inline uint32_t CHALLENGE_CLOSE = 0;
    static inline uint32_t QUALIFYING_TIMES = 0;
    static inline std::string GShOOTSEQUENCE;
    static inline uint32_t GPRACRICECD = 0;
    static inline uint32_t MAX_QUALITY_NUM = 0;
    static inline uint32_t PVP_VALID_LATENCY = 100;
    static inline std::string SHOOTCARD_DIAMOND;
};

}  // namespace hc
