// Talents that change one action, such as a crossover. Talents that last for some time or affect other players are
// buffs (players/TalentBuffs.h). The numbers are ids in the table Talent. 1022 and 1025 each have two names.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

enum class TalentType : int32_t {
    None = 0,
    BaseLine3PT = 1014,
    GrabAttackRebound = 1017,
    MiddleShootUngoal = 1019,
    CrossDown = 1020,
    BackDown = 1021,
    BackBlockDown = 1022,
    OpenShootRate = 1022,
    EnlargePRRange = 1023,
    GenderRaltedDefense = 1024,
    DecreaseSurrounding = 1025,
    EnlargeBlockRange = 1025,
};
HC_ENUM_NAMES(TalentType, None, BaseLine3PT, GrabAttackRebound, MiddleShootUngoal, CrossDown, BackDown, BackBlockDown,
              OpenShootRate, EnlargePRRange, GenderRaltedDefense, DecreaseSurrounding, EnlargeBlockRange)

}  // namespace hc
