// Directions of the joystick. A turn contains an InputDirection, in steps of 15 degrees. Skills are chosen by an
// EDirection, one of eight.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

// The codes in a turn. 1 is straight forward, and 2 to 23 follow clockwise in steps of 15 degrees. 0 counts as no
// direction, although it is named Forward; the other names are one step off, too.
enum class InputDirection : int32_t {
    Forward = 0,
    Right = 6,
    Back = 12,
    Left = 18,
    ForwardL_1 = 23,
    Null = 24,  // not set; counts as no direction
    None = 25,  // no direction
    Max = 26,
};
HC_ENUM_NAMES(InputDirection, Forward, Right, Back, Left, ForwardL_1, Null, None, Max)

constexpr bool IsRealDirection(InputDirection dir) {
    return dir >= InputDirection::Forward && dir <= InputDirection::ForwardL_1;
}

enum class EDirection : int32_t {
    eNull,
    eForward,
    eForwardRight,
    eRight,
    eBackRight,
    eBack,
    eBackLeft,
    eLeft,
    eForwardLeft,
    eNone,
};
HC_ENUM_NAMES(EDirection, eNull, eForward, eForwardRight, eRight, eBackRight, eBack, eBackLeft, eLeft, eForwardLeft,
              eNone)

// What the direction in a skill's input is relative to; eJoyStick stands for the court.
enum class InputDirType : int32_t { eJoyStick, eBasket, ePlayer, ePassTarget };
HC_ENUM_NAMES(InputDirType, eJoyStick, eBasket, ePlayer, ePassTarget)

}  // namespace hc
