// Small enumerations around a player.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

// Who controls a player: nobody, a person or the AI.
enum class PlayerOperMode : int32_t { None, Input, AI };
HC_ENUM_NAMES(PlayerOperMode, None, Input, AI)

// Which hand holds the ball.
enum class PlayerHandWithBall : int32_t { eNone, eLeft, eRight };
HC_ENUM_NAMES(PlayerHandWithBall, eNone, eLeft, eRight)

// Events of a player that the client may announce, such as a triple-double.
enum class PlayerEventType : int32_t {
    None,
    GoodPass,
    FinalShoot,
    GoodPickAndRoll,
    Converse,
    DoubleDouble,
    TripleDouble,
    QuadrupleDouble,
    OnCastSkill,
};
HC_ENUM_NAMES(PlayerEventType, None, GoodPass, FinalShoot, GoodPickAndRoll, Converse, DoubleDouble, TripleDouble,
              QuadrupleDouble, OnCastSkill)

// The pivot foot of a player with the ball. Player::m_lock is never set to a foot, so Player::IsDribbleMove() is always
// false.
enum class Lock : int32_t { None, Left, Right };
HC_ENUM_NAMES(Lock, None, Left, Right)

// The layers of a player's state machine. He can have a state in eMovement and one in eAction at the same time. The
// layers 2 and 3 are unused.
enum class ParallalLayer : int32_t { eMovement = 0, eAction = 1, eMax = 4 };
HC_ENUM_NAMES(ParallalLayer, eMovement, eAction, eMax)

// The range from which a shot is taken.
enum class StatisticsGoalType : int32_t { eNone, eGoalNear, eGoalMiddle, eGoalFar };
HC_ENUM_NAMES(StatisticsGoalType, eNone, eGoalNear, eGoalMiddle, eGoalFar)

// The statistics of a player that listeners are notified of.
enum class StatisticsType : int32_t {
    Score,
    Assist,
    Rebound,
    Steal,
    Block,
    Ground,
    CriticalShoot,
    OpenPass,
    PickAndRoll,
    Max,
};
HC_ENUM_NAMES(StatisticsType, Score, Assist, Rebound, Steal, Block, Ground, CriticalShoot, OpenPass, PickAndRoll, Max)

}  // namespace hc
