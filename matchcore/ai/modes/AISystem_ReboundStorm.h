// The AI in rebound storm. The shooter shoots whenever he has a ball. The rebounders wait under the basket, and time
// their jumps so that a person who jumps at the right time can beat them.
#pragma once

#include "matchcore/ai/AIState.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/config/ActionTuningConfigs.h"

namespace hc {

class GameMatch_ReboundStorm;

class AISystem_ReboundStorm : public AISystem {
public:
    AISystem_ReboundStorm(GameMatch_ReboundStorm& match, Player& player, bool isShooter);

    GameMatch_ReboundStorm& m_mode;

protected:
    void _BuildAIState() override;
};

class AI_ReboundStorm_Positioning : public AIState {
public:
    explicit AI_ReboundStorm_Positioning(AISystem_ReboundStorm& system);
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

private:
    void Follow(UBasketball& ball);
    void OnRebound(const UBasketball& ball);
    void OnGrab(const UBasketball& ball);
    void DoRebound();

    const GameMatch_ReboundStorm& m_mode;
    const ReboundAttrConfig::ReboundAttr* npcReboundAttr = nullptr;     // settings for his own playing position
    const ReboundAttrConfig::ReboundAttr* playerReboundAttr = nullptr;  // settings for the rival's playing position
    const UBasketball* targetBall = nullptr;                            // the ball to whose events he has subscribed
    Subscription m_rebound;
    Subscription m_grab;
    MatchTimer timerRebound;  // time until he jumps
};

class AI_ReboundStorm_Rebound : public AIState {
public:
    explicit AI_ReboundStorm_Rebound(AISystem& system) : AIState(system, Type::eReboundStorm_Rebound) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;
};

}  // namespace hc
