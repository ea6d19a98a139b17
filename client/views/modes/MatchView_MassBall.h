// The view of the mode with many balls, some of which are worth more than others. It shows a tip while the local player
// holds such a special ball.
#pragma once

#include "client/views/modes/MatchView_MiniGame.h"

namespace hc {

class MatchView_MassBall : public MatchView_MiniGame {
public:
    using MatchView_MiniGame::MatchView_MiniGame;

    void OnGrabBall(UBasketball* ball, bool bCatch) override;
    void OnDropBall(UBasketball* ball) override;
};

}  // namespace hc
