// Directions of the joystick. The input that clients send (TurnInput) contains an InputDirection, in steps of 15
// degrees. Skills are chosen by an EDirection, one of eight.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

// The direction codes that clients send. 1 is straight forward, and 2 to 23 follow clockwise in steps of 15 degrees.
// The last direction, 345 degrees, has no code, so clients send 1 for it. The names don't match the codes: Right (6) is
// only 75 degrees clockwise from forward, Back (12) only 165, and Left (18) only 255. Forward (0) even counts as no
// direction.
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

// The reference for the direction in a skill's input. "Forward" is towards the baseline (eJoyStick), towards the basket
// (eBasket), or where the player faces (ePlayer, ePassTarget). For ePassTarget, the direction is that of his pass.
enum class InputDirType : int32_t { eJoyStick, eBasket, ePlayer, ePassTarget };
HC_ENUM_NAMES(InputDirType, eJoyStick, eBasket, ePlayer, ePassTarget)

}  // namespace hc
