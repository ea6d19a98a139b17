// Measures for how long a player makes no progress, because he stands or runs on the spot. The time restarts when he
// shoots, staggers or isn't allowed to walk.
#pragma once

#include "matchcore/fixmath/Vector3.h"

namespace hc {

class Player;

class Standstill {
public:
    void Update(const Player& player, IM::Number deltaTime);
    // Call this when he sets off: the time for which he stood there before doesn't count.
    void Restart() { m_time = IM::Number::zero; }
    bool HasLasted(IM::Number seconds) const { return m_time > seconds; }

private:
    IM::Vector3 m_place;
    IM::Number m_time;  // seconds since he came to m_place, or since Restart()
};

}  // namespace hc
