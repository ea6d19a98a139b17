// A ball that nobody holds and no flight carries: it falls, and bounces on the ground. There is no rim, board or
// wall; the ball keeps itself on the court. Each call computes from the start of the loose flight again, so the
// answer depends on nothing but the start, the times and the match's gravity factor.
//
// Whether there is a contact is decided by the height at the asked time, not by the time of the contact. Rounding can
// therefore lose one, and a ball can lie still that never reported a contact: whoever owns the ball must accept
// `bStop` as one.
#pragma once

#include <string_view>
#include <vector>

#include "matchcore/fixmath/Vector3.h"

namespace hc {

class ShootSimulation;

struct LoseBallEvent {
    IM::Number fTime;                               // counted like the asked times
    std::string_view strEventName = "Coll_Ground";  // the only kind
    IM::Number fEventParam;                         // vertical speed at the contact
};

struct LoseBallSimResult {
    IM::Vector3 vecPos;
    IM::Vector3 vecVel;
    bool bStop = false;  // lies still on the ground
    std::vector<LoseBallEvent> events;
};

class LoseBallSimulator {
public:
    // The match's own calculator, whose gravity factor is read at every call.
    explicit LoseBallSimulator(const ShootSimulation& simulation) : m_simulation(simulation) {
        m_loseBallResult.events.reserve(16);
    }

    // The ball at `fTimeElapsed` seconds after its start, with the contacts since `fTimeElapsedPrev`. The result is
    // valid until the next call.
    const LoseBallSimResult& DoSimulate(const IM::Vector3& vecStartPos, const IM::Vector3& vecStartVel,
                                        IM::Number fTimeElapsedPrev, IM::Number fTimeElapsed);

private:
    const ShootSimulation& m_simulation;
    LoseBallSimResult m_loseBallResult;
};

}  // namespace hc
