// Mass ball: loose balls come in waves, and two players score with as many as they can. A goal scores one point, or two
// with a special ball. If the ball bounces in off the rim or the board, the goal scores twice as much. After a goal,
// the ball disappears when it touches the ground.
#pragma once

#include "matchcore/engine/modes/GameMatch_Special.h"

namespace hc {

class MassBallRefreshConfig;

class GameMatch_MassBall : public GameMatch_MiniGame {
public:
    // Above the easy level, a computer player prefers a special ball within this distance (metres) to a normal one.
    static constexpr IM::Number Max_Special_Ball_Dist = IM::Number::FromInt(5);
    // Above the easy level, a computer player prefers a distant special ball if the nearest normal ball is at most this
    // many metres nearer.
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
    std::unique_ptr<MatchTimer> timer;  // runs until the next wave; nullptr before play
    int32_t refreshTimeNum = 0;         // index of the next wave
};

}  // namespace hc
