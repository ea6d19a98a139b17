// The ordinary match. It adds one thing to the rules: a person who plays a whole team controls whoever has the ball,
// and may hand control on to a team-mate, at most twice a second.
#pragma once

#include <array>

#include "matchcore/engine/GameMatch.h"

namespace hc {

class GameMatch_Normal : public GameMatch {
public:
    using GameMatch::GameMatch;

    void OnGameBegin(const core::GameBeginResp& resp) override;
    void GameUpdate(IM::Number deltaTime) override;
    void OnRebound(UBasketball* ball) override { ResumeDefenseTarget(); }
    void MatchTimeUp() override;
    void OnSwitch(Player* player) override;

private:
    void FollowBall(const UBasketball& ball);
    Player* FindNearestMate(const Player& player, const Player* except) const;

    struct Side {
        IM::Number m_switchCD;                 // until control may be handed on again
        Player* m_nextSwitchTarget = nullptr;  // who comes next, as long as the ball stays where it is
    };

    std::array<Side, 2> m_sides;
    Subscription m_hitGround;
    const Player* m_ballOwner = nullptr;  // at the last update
};

}  // namespace hc
