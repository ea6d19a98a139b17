// The commands of a match. Buttons and AI decisions are translated into them, and skills carry them out. Turns and the
// skill tables contain the enumerators' numbers, so don't change the numbers.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

enum class Command : int32_t {
    Null,
    Shoot,
    Layup,
    Dunk,
    Block,
    Rebound,
    CrossOver,
    Pass,
    Steal,
    CutIn,
    BodyThrowCatch,
    BackToBack,
    Boxout,
    PickAndRoll,  // sets a screen
    RequireBall,
    Defense,
    MoveStep,
    TraceBall,
    FollowingDunk,
    Alleyoop,
    Switch,
    Rush,
    Interception,
    None = 24,
    TouchScreen,
    EndShowRule,
    AlleyoopDunk,
    RequireAlleyoop,
    BoxoutTurnRound,
    ReboundingBall,
    FreeDunk,
    Shaking,
};
HC_ENUM_NAMES(Command, Null, Shoot, Layup, Dunk, Block, Rebound, CrossOver, Pass, Steal, CutIn, BodyThrowCatch,
              BackToBack, Boxout, PickAndRoll, RequireBall, Defense, MoveStep, TraceBall, FollowingDunk, Alleyoop,
              Switch, Rush, Interception, None, TouchScreen, EndShowRule, AlleyoopDunk, RequireAlleyoop,
              BoxoutTurnRound, ReboundingBall, FreeDunk, Shaking)

}  // namespace hc
