// The phases of a match. Traces contain the enumerators' numbers, so don't change the numbers.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

enum class MatchStateType : int32_t {
    eNone,
    eOpening,
    eBegin,
    ePlaying,
    eGoal,
    eGoalSpecial,
    eFoul,
    eOver,
    eTipOff,
    eShowRule = 11,
    eFreeThrowStart = 15,
    ePlayerCloseUp,
    eOverTime,
    eMax,
};
HC_ENUM_NAMES(MatchStateType, eNone, eOpening, eBegin, ePlaying, eGoal, eGoalSpecial, eFoul, eOver, eTipOff, eShowRule,
              eFreeThrowStart, ePlayerCloseUp, eOverTime, eMax)

}  // namespace hc
