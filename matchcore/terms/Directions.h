// Directions of the joystick. A turn contains an InputDirection, one of 24 that are 15 degrees apart. Skills are chosen
// by an EDirection, one of eight.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

// Numbers 0 to 23 go clockwise from Forward. Only the quarters and the last one have names.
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
