// The AI in grab zone. It fetches a ball, carries it to a zone that is worth a shot, and shoots. Which ball and which
// zone it chooses depends on the match's level.
#pragma once

#include <array>

#include "base/Event.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/ai/AIUtils.h"
#include "matchcore/ai/modes/ModeStates.h"
#include "matchcore/engine/modes/GameMatch_GrabZone.h"

namespace hc {

class AISystem_GrabZone : public AISystem {
public:
    AISystem_GrabZone(GameMatch_GrabZone& match, Player& player, uint32_t aiID);

    GameMatch_GrabZone& m_mode;

protected:
    void _BuildAIState() override;
};

class AI_GrabZone_TraceBall : public AIState {
public:
    explicit AI_GrabZone_TraceBall(AISystem& system) : AIState(system, Type::eGrabZone_TraceBall) {}
    void Update(IM::Number fDeltaTime) override;
    void OnPlayerCollided(Player* colPlayer) override;

private:
    UBasketball* SelectTargetBall();

    UBasketball* targetBall = nullptr;
    std::vector<AIUtils::BallDistance> m_ballsByDistance;       // loose balls by their distance from him
    std::vector<AIUtils::BallDistance> m_ballsByRivalDistance;  // loose balls by their distance from his rival
};

class AI_GrabZone_Positioning : public AI_ModeWalkToShot {
public:
    explicit AI_GrabZone_Positioning(AISystem_GrabZone& system)
        : AI_ModeWalkToShot(system, Type::eGrabZone_Positioning, Type::eGrabZone_Shoot), m_mode(system.m_mode) {}
    void OnEnter(AIState* lastState) override;
    void OnPlayerCollided(Player* colPlayer) override;

private:
    struct Zone {
        int32_t number;
        IM::Number distance;
    };

    IM::Vector3 SeekMoveTarget();
    // Returns nullptr if he should shoot from where he is.
    const Zone* ChooseZone(const Zone* zones, size_t count) const;

    const GameMatch_GrabZone& m_mode;
};

// One step aside, round a player who stands in the way.
class AI_GrabZone_AvoidDefender : public AIState {
public:
    explicit AI_GrabZone_AvoidDefender(AISystem& system) : AIState(system, Type::eGrabZone_AvoidDefender) {}
    void OnEnter(AIState* lastState) override;
    void ArriveAtMoveTarget() override;
};

class AI_GrabZone_Shoot : public AIState {
public:
    explicit AI_GrabZone_Shoot(AISystem_GrabZone& system)
        : AIState(system, Type::eGrabZone_Shoot), m_mode(system.m_mode) {}
    void OnEnter(AIState* lastState) override { shooted = false; }
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    int32_t shootingZone = 0;  // zone from which he took the shot that is in the air, or 0

private:
    struct ShotEvents {
        Subscription shot, goal, rebound;
    };

    void FollowShot(UBasketball& ball);
    void OnShoot(const UBasketball& ball);
    void OnShootOver(const UBasketball& ball);

    const GameMatch_GrabZone& m_mode;
    bool shooted = false;
    const UBasketball* m_awaited = nullptr;  // the ball whose release is awaited: he is about to shoot with it
    std::array<ShotEvents, GameMatch_GrabZone::BALL_COUNT> m_shots;
};

}  // namespace hc
