// How fast a player moves in one way of moving, and how fast its clips are played for it.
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
        IM::Number m_curSpeed = IM::Number::one;   // metres a second
        IM::Number m_initSpeed = IM::Number::one;  // the pace at which the clips were made
        IM::Number m_playSpeed = IM::Number::one;  // of the clips
        IM::Number m_TurningSpeed = IM::Number::Parts(1, 500);
    };

    MoveAttribute mAttr;
};

}  // namespace hc
