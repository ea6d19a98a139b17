// The buff for an alley-oop. A big man gets it for a short time when he calls for the ball near the basket. While he
// has it and stands in front of the basket, it is also active for a point guard who holds the ball at middle range. The
// point guard's pass then becomes a lob.
#pragma once

#include "matchcore/players/SkillBuff.h"

namespace hc {

class AlleyoopBuff : public SkillBuff {
public:
    explicit AlleyoopBuff(Player& player);

    void GameUpdate(IM::Number fdeltaTime) override;
    void OnEnterState(PlayerState* lastState, PlayerState* state) override;

    // Whether a call for the ball would now give him the buff, provided that he is a big man.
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
