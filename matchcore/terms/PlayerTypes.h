// Small enumerations around a player.
#pragma once

#include <cstdint>

#include "base/EnumNames.h"

namespace hc {

// Player::OperMode: who drives the player.
enum class PlayerOperMode : int32_t { None, Input, AI };
HC_ENUM_NAMES(PlayerOperMode, None, Input, AI)

// Player::HandWithBall
enum class PlayerHandWithBall : int32_t { eNone, eLeft, eRight };
HC_ENUM_NAMES(PlayerHandWithBall, eNone, eLeft, eRight)

// Player::EventType: what is worth a call-out on the screen.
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

// The foot that is locked while dribbling.
enum class Lock : int32_t { None, Left, Right };
HC_ENUM_NAMES(Lock, None, Left, Right)

// A player may move in one layer and act in the other at the same time.
enum class ParallalLayer : int32_t { eMovement = 0, eAction = 1, eMax = 4 };
HC_ENUM_NAMES(ParallalLayer, eMovement, eAction, eMax)

// PlayerStatistics::GoalType: how far out a shot is taken.
enum class StatisticsGoalType : int32_t { eNone, eGoalNear, eGoalMiddle, eGoalFar };
HC_ENUM_NAMES(StatisticsGoalType, eNone, eGoalNear, eGoalMiddle, eGoalFar)

// PlayerStatistics::StatType: the numbers that the screen follows.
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
