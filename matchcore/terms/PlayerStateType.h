// The states of a player. Traces and the table StealStateRatio contain the enumerators' numbers, so don't change the
// numbers.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

// An enumerator without a number is one more than its predecessor, so a state inserted in the
// middle shifts those after it, up to the next explicit number.
enum class PlayerStateType : int32_t {
    // Starts at 1, so a value-initialized PlayerStateType (0) is not eNone and matches no
    // enumerator.
    eNone = 1,
    eStand = 8,
    eHold,
    eRun,
    eCrossOver,
    eSwitchBall,
    eRush,
    eRushTurning,
    // The explicit number keeps a gap: eRushTurning is 14, and without it eKnocked would become 15
    // instead of 20.
    eKnocked = 20,
    eFallLostBall,
    eFallGround,
    ePickup,
    eCatch,
    eIdlePose,
    eStolen,
    eCrossed,
    eBackToStand,
    eBackTurnRun,
    eBackBlock,
    eDefenseCross,
    eInterception,
    eDisturb,
    eBackCompete = 35,
    eCrossedDown,
    eBackDown,
    eInput = 39,
    eRequireBall,
    eRebound,
    ePass,
    eLayup,
    ePrepareToShoot,
    eShoot,
    eDunk,
    eGoalPose,
    eDefense,
    eSteal,
    eBlock,
    ePickAndRoll = 53,
    eBePickAndRoll,
    eBodyThrowCatch,
    eCutIn = 57,
    eBackToBack,
    eBackToBackForward,
    eBoxout,
    eBoxoutCompete,
    eBoxoutKnocked,
    eFollowingDunk,
    eAlleyoopPass = 65,
    aAlleyoopDunk,
    eBlocked,
    eBoxoutTrunRound,
    eReboundingBall,
    eLockTurn,
    // One above the highest state, here 71. Because of the gaps, it is not the number of states. A
    // state appended just before it takes 71 and moves eMax to 72.
    eMax,
};
HC_ENUM_NAMES(PlayerStateType, eNone, eStand, eHold, eRun, eCrossOver, eSwitchBall, eRush, eRushTurning, eKnocked,
              eFallLostBall, eFallGround, ePickup, eCatch, eIdlePose, eStolen, eCrossed, eBackToStand, eBackTurnRun,
              eBackBlock, eDefenseCross, eInterception, eDisturb, eBackCompete, eCrossedDown, eBackDown, eInput,
              eRequireBall, eRebound, ePass, eLayup, ePrepareToShoot, eShoot, eDunk, eGoalPose, eDefense, eSteal,
              eBlock, ePickAndRoll, eBePickAndRoll, eBodyThrowCatch, eCutIn, eBackToBack, eBackToBackForward, eBoxout,
              eBoxoutCompete, eBoxoutKnocked, eFollowingDunk, eAlleyoopPass, aAlleyoopDunk, eBlocked, eBoxoutTrunRound,
              eReboundingBall, eLockTurn, eMax)

}  // namespace hc
