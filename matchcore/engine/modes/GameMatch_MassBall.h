// Mass ball: loose balls come in waves, and two players score with as many as they can. A basket counts one, with a
// special ball two; the ball is gone with its first touch of the ground.
#pragma once

#include "matchcore/engine/modes/GameMatch_Special.h"

namespace hc {

class MassBallRefreshConfig;

class GameMatch_MassBall : public GameMatch_MiniGame {
public:
    // A computer player goes for a special ball within this distance whatever else there is,
    static constexpr IM::Number Max_Special_Ball_Dist = IM::Number::FromInt(5);
    // and else for one that is at most so much further away than the nearest other.
    static constexpr IM::Number Special_Ball_Dist_Diff_Threshold = IM::Number::two;

    explicit GameMatch_MassBall(std::unique_ptr<MatchConfig> config);

    void Init() override;
    std::unique_ptr<AISystem> CreateAISystem(Player* player) override;
    void OnGameBegin(const core::GameBeginResp& resp) override;
    void ResetPlayerPos() override;
    void OnGoal(UBasket* basket, UBasketball* ball) override;
    void GameUpdate(IM::Number deltaTime) override;
    bool EnableInitBallHolder() override { return false; }

private:
    void RefreshBalls();
    bool DropBall(bool isSpecial);

    const MassBallRefreshConfig& m_waves;
    std::unique_ptr<MatchTimer> timer;  // to the next wave; none before play
    int32_t refreshTimeNum = 0;         // which wave is next
};

}  // namespace hc
