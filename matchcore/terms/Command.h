// The commands of play: what a person presses, a computer player decides, and a skill carries out. The numbers
// travel in every turn and stand in the skill tables.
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
    PickAndRoll,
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
