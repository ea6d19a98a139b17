// Simulates a loose ball, which falls and bounces on the ground. It ignores rim, board and walls; UBasketball keeps the
// ball on the court. Each call computes the motion from its start again, so the result depends only on the start, the
// times and the match's gravity factor.
//
// The ball's height at the requested time decides whether there was a contact with the ground. Because of rounding, a
// contact can be missed, and a ball can lie still without ever having reported one. So UBasketball also treats `bStop`
// as a contact.
#pragma once

#include <string_view>
#include <vector>

#include "matchcore/fixmath/Vector3.h"

namespace hc {

class ShootSimulation;

struct LoseBallEvent {
    IM::Number fTime;                               // seconds since the start of the motion
    std::string_view strEventName = "Coll_Ground";  // the only event
    IM::Number fEventParam;                         // vertical speed at the contact
};

struct LoseBallSimResult {
    IM::Vector3 vecPos;
    IM::Vector3 vecVel;
    bool bStop = false;  // whether the ball lies still on the ground
    std::vector<LoseBallEvent> events;
};

class LoseBallSimulator {
public:
    // `simulation` belongs to the match. Its gravity factor is read at every call of DoSimulate().
    explicit LoseBallSimulator(const ShootSimulation& simulation) : m_simulation(simulation) {
        m_loseBallResult.events.reserve(16);
    }

    // Returns the ball's position and velocity `fTimeElapsed` seconds after the start, and its contacts with the ground
    // since `fTimeElapsedPrev`. The result is valid until the next call.
    const LoseBallSimResult& DoSimulate(const IM::Vector3& vecStartPos, const IM::Vector3& vecStartVel,
                                        IM::Number fTimeElapsedPrev, IM::Number fTimeElapsed);

private:
    const ShootSimulation& m_simulation;
    LoseBallSimResult m_loseBallResult;
};

}  // namespace hc
