// Bull fight: one against one, to three points. A free throw decides who attacks first, and whoever scores keeps the
// ball. When the defender wins it, both walk back to their begin positions, steered by the computer, and play goes on
// from there; after six seconds it begins anew whether they have arrived or not.
#pragma once

#include "matchcore/engine/modes/GameMatch_Special.h"

namespace hc {

class AI_BullFight_Positioning;

class GameMatch_BullFight : public GameMatch_Special {
public:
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
    Event<> onStartPositioning;  // the walk back to the begin positions
    Event<> onEndPositioning;

private:
    Player* RandomThrowStartPlayer();
    AI_BullFight_Positioning* WalkOf(const Player& player);
    void HangOnBall();
    void OnBallGoal();
    void OnGrab(const UBasketball& ball);
    void OnHitGround();
    void WalkBack(Player& attacker);
    void OnArrive();
    void EndSwitchPositioning();
    void Reset();
    void TakeThrowAway();
    void set_m_inPositioning(bool isWalking);
    bool IsDecided() const { return m_homeScore() >= WIN_SCORE || m_awayScore() >= WIN_SCORE; }

    // After a free throw, or in case that the walk back takes too long.
    MatchTimer timerReset{IM::Number::two, [this] { Reset(); }};
    // Of two persons one may be away from his phone, and nothing lets the other out.
    MatchTimer m_patience{IM::Number::FromInt(24), [this] { TakeThrowAway(); }};
    AI_BullFight_Positioning* homePlayerAIState = nullptr;
    AI_BullFight_Positioning* awayPlayerAIState = nullptr;
    std::vector<Subscription> m_arrivals;
    bool m_needSwitchRole = false;
    Player* m_thrower = nullptr;
    bool m_throwSuccess = false;
    bool _inPositioning = false;
};

}  // namespace hc
