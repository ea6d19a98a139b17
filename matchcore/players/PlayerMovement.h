// A player's speed in one kind of movement, such as running with the ball, and the playing speed of its clips.
#pragma once

#include "base/EnumNames.h"
#include "matchcore/fixmath/Number.h"

namespace hc {

class PlayerMovement {
public:
    enum class Type : int32_t {
        eRunWithoutBall,
        eRunWithBall,
        eRushWithoutBall,
        eRushWithBall,
        eDefense,
        eBackToBackRun,
        eMax
    };

    struct MoveAttribute {
        IM::Number m_curSpeed = IM::Number::one;   // metres per second
        IM::Number m_initSpeed = IM::Number::one;  // speed for which the clips were made, in metres per second
        IM::Number m_playSpeed = IM::Number::one;  // playing speed of the clips
        IM::Number m_TurningSpeed = IM::Number::Parts(1, 500);
    };

    MoveAttribute mAttr;
};

}  // namespace hc
