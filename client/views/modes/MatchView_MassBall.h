// The view of the mode with many balls, some of which count more. It shows a tip while the local player holds one of
// those.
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
