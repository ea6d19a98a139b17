// All phases of a match.
#pragma once

#include "matchcore/engine/states/PlayingState.h"
#include "matchcore/engine/states/StartStates.h"
#include "matchcore/engine/states/StoppageStates.h"
