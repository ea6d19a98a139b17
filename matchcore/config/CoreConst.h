// Constants of the match engine, and a few values that are set at run time for the whole process: from the tables
// Common and match_common, and from a server's response.
#pragma once

#include <cstdint>
#include <string_view>

#include "matchcore/fixmath/Number.h"

namespace hc {

struct CoreConst {
    static constexpr int32_t PT_2 = 2;
    static constexpr int32_t PT_3 = 3;

    // A shot isn't open if an opponent is closer than OPEN_SHOOT_CYCLE_RADIUS, or if he is closer than
    // OPEN_SHOOT_FAN_RADIUS and at most OPEN_SHOOT_FAN_ANGLE from the direction to the basket. In metres and degrees.
    static constexpr IM::Number OPEN_SHOOT_CYCLE_RADIUS = IM::Number::FromInt(1);
    static constexpr IM::Number OPEN_SHOOT_FAN_RADIUS = IM::Number::FromInt(3);
    static constexpr IM::Number OPEN_SHOOT_FAN_ANGLE = IM::Number::FromInt(80);
    // In a post-up, the players touch if the defender is at most this angle (in degrees) from the direction to the
    // basket, and at most this distance (in metres) from the attacker.
    static constexpr IM::Number BACK_TO_BACK_FAN_ANGLE = IM::Number::FromInt(80);
    static constexpr IM::Number BACK_TO_BACK_FAN_RADIUS = IM::Number::FromInt(1);
    static constexpr IM::Number CHARACTER_SKIN_WIDTH = IM::Number::Parts(0, 1);  // metres added to a player's radius
    static constexpr IM::Number ANGLE_PER_DIR = IM::Number::FromInt(15);         // degrees between two input directions
    static constexpr IM::Number CROSS_FADE_LENGTH = IM::Number::Parts(0, 300);   // default blend time in seconds
    static constexpr std::string_view MIXING_TAG = "_mixing";

    static inline bool IsAppraisalServer = false;  // true on a server for app store reviewers: some rows are hidden
    static inline float OUTLINE_WIDTH = 0.01f;     // width of the outline of player models
    static inline float OUTLINE_THRESHOLD = 0.01f;
    static inline uint32_t ALL_HEDGING_ID = 100;
    static inline IM::Number MATCHED_KEY_BLOCK_RATE_ADJUST = IM::Number::one;
};

}  // namespace hc
