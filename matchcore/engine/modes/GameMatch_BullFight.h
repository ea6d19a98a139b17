// Bull fight: one against one, to three points. A free throw decides who attacks first, and whoever scores keeps the
// ball. When the defender wins the ball, the computer walks both players to their start positions, and play continues
// from there. If they haven't arrived after six seconds, a new attack begins anyway.
#pragma once

#include "matchcore/engine/modes/GameMatch_Special.h"

namespace hc {

class AI_BullFight_Positioning;

class GameMatch_BullFight : public GameMatch_Special {
public:
    // Length in seconds of a match against the computer. Between persons, the time in the table GameMode counts.
    static constexpr IM::Number LIMIT_TIME = IM::Number::FromInt(300);

    using GameMatch_Special::GameMatch_Special;

    void Init() override;
    std::unique_ptr<AISystem> CreateAISystem(Player* player) override;
    void CheckLineUp() const override;
    void OnGameBegin(const core::GameBeginResp& resp) override;
    void OnReady() override;
    void ResetPlayerPos() override;
    int32_t GetScore(int32_t pointType) override;
    void GameUpdate(IM::Number deltaTime) override;
    void GameOver() override;
    bool EnableSwitchRole() override { return m_needSwitchRole; }
    bool IsFinalTime(IM::Number seconds) override;
    void HandReconnect(const std::string& acc_id) override;
    Player* throwStartPlayer() override { return m_thrower; }

    bool m_inPositioning() const { return _inPositioning; }

    int32_t WIN_SCORE = 3;
    Event<> onStartPositioning;  // raised when the players start to walk to their start positions
    Event<> onEndPositioning;

private:
    Player* RandomThrowStartPlayer();
    AI_BullFight_Positioning* PositioningStateOf(const Player& player);
    void CreateBall();
    void OnBallGoal();
    void OnGrab(const UBasketball& ball);
    void OnHitGround();
    void WalkBack(Player& attacker);
    void OnArrive();
    void EndSwitchPositioning();
    void Reset();
    void ForfeitFreeThrow();
    void set_m_inPositioning(bool isWalking);
    bool IsDecided() const { return m_homeScore() >= WIN_SCORE || m_awayScore() >= WIN_SCORE; }

    // Starts a new attack two seconds after the free throw. While the players walk to their start positions, the timer
    // is set to six seconds instead, and starts a new attack if they haven't arrived by then.
    MatchTimer timerReset{IM::Number::two, [this] { Reset(); }};
    // Ends the free throw of a match between persons if the thrower doesn't shoot within this time. He may be away from
    // his phone while his opponent waits.
    MatchTimer m_freeThrowTimer{IM::Number::FromInt(24), [this] { ForfeitFreeThrow(); }};

    AI_BullFight_Positioning* homePlayerAIState = nullptr;
    AI_BullFight_Positioning* awayPlayerAIState = nullptr;
    std::vector<Subscription> m_arrivals;
    bool m_needSwitchRole = false;
    Player* m_thrower = nullptr;
    bool m_throwSuccess = false;
    bool _inPositioning = false;
};

}  // namespace hc
