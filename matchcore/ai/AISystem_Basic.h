// The AI of the normal game. It also keeps attackers apart: if one comes close to another, he goes to a sector further
// away, and then ignores such encounters for a second.
#pragma once

#include "matchcore/ai/AISystem.h"

namespace hc {

class AISystem_Basic : public AISystem {
public:
    using AISystem::AISystem;

    void Update(IM::Number fDeltaTime) override;
    void OnSectorCollided(RoadPathSector& colSector) override;

private:
    bool m_enableColliding = true;
    IM::Number m_collideRefreshingTime;  // seconds since he last went to another sector to make room
};

}  // namespace hc
