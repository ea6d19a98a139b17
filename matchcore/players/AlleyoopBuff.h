// The alley-oop buff. A power forward or centre gets it for a short time when he calls for the ball at near or middle
// range. While he stands near the basket and in front of it, the buff is also active for his team's point guard, as
// long as the point guard has the ball at middle range. The point guard's pass then becomes a lob.
#pragma once

#include "matchcore/players/SkillBuff.h"

namespace hc {

class AlleyoopBuff : public SkillBuff {
public:
    explicit AlleyoopBuff(Player& player);

    void GameUpdate(IM::Number fdeltaTime) override;
    void OnEnterState(PlayerState* lastState, PlayerState* state) override;

    // Whether the player would get the buff if he called for the ball now. Call this only for a power forward or
    // centre.
    bool CanActivate() const;

private:
    Player* InsidePlayerWithBuff() const;
    bool IsInAlleyoopArea(const Player& player) const;

    const IM::Number m_radius;
    const IM::Number m_buffDuration;
    bool m_enterRequireBall = false;
};

// Whether the player is a power forward or a centre.
bool IsInsidePosition(const Player& player);

}  // namespace hc
