// Small enumerations of the match: its sides, its difficulty, its ball and its basket.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

enum class TeamSide : int32_t { eNone, eHome, eAway };
HC_ENUM_NAMES(TeamSide, eNone, eHome, eAway)

// Whether a team defends or attacks.
enum class MatchRole : int32_t { eNone, eDefense, eOffense };
HC_ENUM_NAMES(MatchRole, eNone, eDefense, eOffense)

// The difficulty of a match.
enum class MatchLevel : int32_t { None, Easy, Normal, Hard };
HC_ENUM_NAMES(MatchLevel, None, Easy, Normal, Hard)

enum class BallState : int32_t {
    eNone,              // just created, or waiting for the tip-off
    eUseBall,           // held by a player
    eLoseBall,          // loose
    eRebound,           // in the air after a miss, a tip or the tip-off; players may rebound it
    eUseBall_Shoot,     // a shot or dunk under way
    eUseBall_Pass,      // a pass in flight
    eOnBasket,          // a shot that touched rim or board
    eUseBall_Alleyoop,  // a lob in flight
};
HC_ENUM_NAMES(BallState, eNone, eUseBall, eLoseBall, eRebound, eUseBall_Shoot, eUseBall_Pass, eOnBasket,
              eUseBall_Alleyoop)

enum class BallPassType : int32_t { Parabola, Ground };
HC_ENUM_NAMES(BallPassType, Parabola, Ground)

// The outcome of the last shot or dunk.
enum class BasketState : int32_t { eNone, eShootGoal, eShootNoGoal, eDunkGoal, eDunkNoGoal };
HC_ENUM_NAMES(BasketState, eNone, eShootGoal, eShootNoGoal, eDunkGoal, eDunkNoGoal)

// The height of a missed shot's rebound.
enum class ReboundType : int32_t { high, middle, low };
HC_ENUM_NAMES(ReboundType, high, middle, low)

}  // namespace hc
