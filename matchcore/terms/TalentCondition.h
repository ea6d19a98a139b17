// The events that can end a talent of TalentType. Only DropBall, SwitchRole and the events of layups are raised. They
// are bit flags, because several events can end the same talent.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

enum class TalentCondition : int32_t {
    None = 0,
    FarShoot = 1,
    MiddleShoot = 2,
    NearShoot = 4,
    MiddleLayup = 8,
    NearLayup = 16,
    MiddleDunk = 32,
    NearDunk = 64,
    Attack = 127,  // any of the attempts above
    FarShootGoal = 128,
    MiddleShootGoal = 256,
    NearShootGoal = 512,
    MiddleLayupGoal = 1024,
    NearLayupGoal = 2048,
    MiddleDunkGoal = 4096,
    NearDunkGoal = 8192,
    Goal = 16256,  // any of the goals above
    DropBall = 16384,
    SwitchRole = 32768,
};
HC_ENUM_NAMES(TalentCondition, None, FarShoot, MiddleShoot, NearShoot, MiddleLayup, NearLayup, MiddleDunk, NearDunk,
              Attack, FarShootGoal, MiddleShootGoal, NearShootGoal, MiddleLayupGoal, NearLayupGoal, MiddleDunkGoal,
              NearDunkGoal, Goal, DropBall, SwitchRole)

}  // namespace hc
