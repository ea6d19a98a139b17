// The AI in mass ball. It chooses one of the many balls and shoots. Above the easy level it prefers special balls.
#pragma once

#include <memory>
#include <vector>

#include "matchcore/ai/AISystem.h"
#include "matchcore/ai/AIUtils.h"
#include "matchcore/ai/modes/ModeStates.h"

namespace hc {

class GameMatch_MassBall;

class AISystem_MassBall : public AISystem {
public:
    AISystem_MassBall(GameMatch_MassBall& match, Player& player);

protected:
    void _BuildAIState() override;
};

class AI_MassBall_TraceBall : public AIState {
public:
    explicit AI_MassBall_TraceBall(AISystem& system) : AIState(system, Type::eMassBall_TraceBall) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnTick() override;

private:
    UBasketball* SelectTargetBall();
    UBasketball* SelectRandomBall() const;
    UBasketball* SelectBestBall();
    const AIUtils::BallDistance* FindSpecialBall(const Player& rival) const;
    void Shoot();

    std::weak_ptr<UBasketball> targetBall;                 // weak, because the ball may disappear before he reaches it
    std::vector<AIUtils::BallDistance> m_ballsByDistance;  // loose balls by their distance from him
    std::vector<AIUtils::BallDistance> m_ballsByRivalDistance;  // loose balls by their distance from his rival
};

class AI_MassBall_Positioing : public AI_ModeWalkToShot {
public:
    explicit AI_MassBall_Positioing(AISystem& system)
        : AI_ModeWalkToShot(system, Type::eMassBall_Positioning, Type::eMassBall_Shoot) {}
};

class AI_MassBall_Shoot : public AI_ModeShoot {
public:
    explicit AI_MassBall_Shoot(AISystem& system)
        : AI_ModeShoot(system, Type::eMassBall_Shoot, Type::eMassBall_TraceBall) {}
    void OnEnter(AIState* lastState) override;
};

}  // namespace hc
