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
    // Takes over his run speeds.
    explicit MoveToHelper(Player& player);

    // False when he stands there already or can't move.
    bool MoveTo(const IM::Vector3& vTarget);
    void StopMove(core::MoveType nextMove = core::MoveType::eMT_Stand);
    // Points his stick to his target, while he is led there. Others look at it before his own update comes.
    void Steer();
    void Update(IM::Number deltaTime);
    void CheckArrive();

    // What the run state moves with.
    IM::Number movingSpeed() const;

    Event<> onMoveToTarget;
    bool arriveAtTarget = false;
    IM::Vector3 targetPosition;

private:
    IM::Number DefaultMovingSpeed() const;
    void WatchProgress(IM::Number distance, IM::Number deltaTime);

    Player& m_owner;
    IM::Number m_specialMovingSpeed;  // for the last step; 0 for none
    bool m_bMoveToTarget = false;
    Standstill m_standstill;  // while he runs
    IM::Number m_detourTime;  // for which he still goes round somebody
    int m_detourTurn = 0;     // to the right, in directions
    IM::Number m_speedWOB;
    IM::Number m_speedWB;
};

}  // namespace hc
