// Steers a player to a target position. Each update turns his input direction towards the target, rounded down to a
// multiple of 15 degrees. The last steps are shortened, so that he doesn't run past the target. The arrival event is
// raised in every update in which the player stands on the target, not only in the first.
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

    // Starts to steer the player to a target. Returns false if he is already there, or his speed is 0.
    bool MoveTo(const IM::Vector3& vTarget);
    void StopMove(core::MoveType nextMove = core::MoveType::eMT_Stand);
    // Sets the player's input direction towards the target, if he is being steered. The match calls this for all
    // players before it updates the first, because players look at each other's directions.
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
    void DetourIfStuck(IM::Number distance, IM::Number deltaTime);

    Player& m_owner;
    IM::Number m_specialMovingSpeed;  // speed for a shortened step at the target; 0 for all other steps
    bool m_bMoveToTarget = false;
    Standstill m_standstill;  // detects that the player runs without making progress
    IM::Number m_detourTime;  // seconds left of a detour round another player
    int m_detourTurn = 0;     // turn to the right during a detour, in steps of 15 degrees
    IM::Number m_speedWOB;
    IM::Number m_speedWB;
};

}  // namespace hc
