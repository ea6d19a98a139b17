// The ordinary match. It adds one rule for a person who plays a whole team: when one of his players has the ball, he
// controls that player. Otherwise he may switch between his players, at most twice a second.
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
    void UpdateMainRole(const UBasketball& ball);
    Player* FindNearestMate(const Player& player, const Player* except) const;

    struct Side {
        IM::Number m_switchCD;                 // seconds until a person may switch players again
        Player* m_nextSwitchTarget = nullptr;  // target of the next switch; cleared when the ball changes hands
    };

    std::array<Side, 2> m_sides;
    Subscription m_hitGround;
    const Player* m_ballOwner = nullptr;  // the ball's holder at the last update
};

}  // namespace hc
