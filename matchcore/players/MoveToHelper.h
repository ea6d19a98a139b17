// Steers a player to a target position. Each update it turns him to that one of 24 directions which is closest to the
// way that is left, and it shortens the last step to end on the target. The arrival event is raised in every update in
// which he stands there, also long after he has arrived.
#pragma once

#include "base/Event.h"
#include "matchcore/ai/Standstill.h"
#include "matchcore/fixmath/Vector3.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"

namespace hc {

class Player;

class MoveToHelper {
public:
    // Copies the player's running speeds, so they must be set before.
    explicit MoveToHelper(Player& player);

    // Returns false if he is already there, or his speed is 0.
    bool MoveTo(const IM::Vector3& vTarget);
    void StopMove(core::MoveType nextMove = core::MoveType::eMT_Stand);
    // Sets his input direction towards the target, while he is steered. The match calls this for all players before it
    // updates the first, because players look at each other's directions.
    void Steer();
    void Update(IM::Number deltaTime);
    void CheckArrive();

    // Returns the speed for the run state, in metres per second.
    IM::Number movingSpeed() const;

    Event<> onMoveToTarget;
    bool arriveAtTarget = false;
    IM::Vector3 targetPosition;

private:
    IM::Number DefaultMovingSpeed() const;
    void WatchProgress(IM::Number distance, IM::Number deltaTime);

    Player& m_owner;
    IM::Number m_specialMovingSpeed;  // speed of the last step, which ends on the target; 0 during all others
    bool m_bMoveToTarget = false;
    Standstill m_standstill;  // notices when he runs without getting anywhere
    IM::Number m_detourTime;  // seconds left of a detour round another player
    int m_detourTurn = 0;     // the detour's turn to the right, in steps of 15 degrees
    IM::Number m_speedWOB;
    IM::Number m_speedWB;
};

}  // namespace hc
