// The events that a player's actions raise, most of them at a certain time of an animation clip. eEnterState, eGoal,
// eNoGoal, eCrossOver and eCollided are never raised. In the skill tables, eEnterState stands for the start of a skill.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

enum class AnimEvent : int32_t {
    eEnterState,
    eGoal,
    eNoGoal,
    ePrepareToShoot,
    eShoot,
    ePickupBall,
    eRebound,
    ePass,
    eCatch,
    eRequireBall,
    eDunk,
    // Raised by a player who loses the ball to a steal, or by one who intercepts a pass just after it was caught.
    eStolen,
    eSteal,
    eLayup,
    eBlock,
    eCrossOver,
    eCollided,
    eIntercepted,
    eHitGround,
    eLeaveGround,
    eBallGround,
    ePlayerGround,
    eStep,
    eRunSwitchHand,
    eRequireAlleyoop,
    eAlleyoop,
    eStealGetBall,
};
HC_ENUM_NAMES(AnimEvent, eEnterState, eGoal, eNoGoal, ePrepareToShoot, eShoot, ePickupBall, eRebound, ePass, eCatch,
              eRequireBall, eDunk, eStolen, eSteal, eLayup, eBlock, eCrossOver, eCollided, eIntercepted, eHitGround,
              eLeaveGround, eBallGround, ePlayerGround, eStep, eRunSwitchHand, eRequireAlleyoop, eAlleyoop,
              eStealGetBall)

}  // namespace hc
