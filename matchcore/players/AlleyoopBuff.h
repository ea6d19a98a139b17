// Readiness for a lob. A big man who calls for the ball in front of the basket gets it for a moment; while he has it
// and stands right, so does his point guard with the ball, and his pass becomes a lob.
#pragma once

#include "matchcore/players/SkillBuff.h"

namespace hc {

class AlleyoopBuff : public SkillBuff {
public:
    explicit AlleyoopBuff(Player& player);

    void GameUpdate(IM::Number fdeltaTime) override;
    void OnEnterState(PlayerState* lastState, PlayerState* state) override;

    // Whether a big man's call for the ball would give it to him now.
    bool IsReadyInside() const;

private:
    Player* InsidePlayerWithBuff() const;
    bool StandsRight(const Player& player) const;

    const IM::Number m_radius;
    const IM::Number m_buffDuration;
    bool m_enterRequireBall = false;
};

// Power forwards and centres.
bool IsInsidePosition(const Player& player);

}  // namespace hc
