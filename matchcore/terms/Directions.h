// Directions of the joystick. The input that clients send (TurnInput) contains an InputDirection, in steps of 15
// degrees. Skills are chosen by an EDirection, of which only forward, back, left and right are used.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

// The direction codes that clients send. The codes 1 to 23 mean 0 to 330 degrees clockwise from forward, in steps of 15
// degrees. 345 degrees has no code, so clients send 1 instead. The names are misleading: Forward (0) counts as no
// direction, Right (6) is 75 degrees, Back (12) is 165 degrees, and Left (18) is 255 degrees.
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

// What "forward" means for the direction in a skill's input: towards the baseline (eJoyStick), towards the basket
// (eBasket), or where the player faces (ePlayer, ePassTarget). The direction itself is the stick's, but for ePassTarget
// it is the direction to the receiver of the pass.
enum class InputDirType : int32_t { eJoyStick, eBasket, ePlayer, ePassTarget };
HC_ENUM_NAMES(InputDirType, eJoyStick, eBasket, ePlayer, ePassTarget)

}  // namespace hc
