// AI states that several special modes share: waiting, walking to a better place, and shooting.
#pragma once

#include "matchcore/ai/AIState.h"
#include "matchcore/ai/AISystem.h"

namespace hc {

// Returns a point one metre aside from a player's way to `target`: on the side where his rival isn't, or on the other
// side if that leads off the court.
IM::Vector3 StepAside(const Player& player, const IM::Vector3& target);

// Stands until IsReady(), and then proposes the next state.
class AI_ModeWait : public AIState {
public:
    AI_ModeWait(AISystem& system, AIStateType type, AIStateType next) : AIState(system, type), m_next(next) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

protected:
    virtual bool IsReady() const { return true; }

private:
    const AIStateType m_next;
};

// Stands until he has a ball.
class AI_ModeWaitForBall : public AI_ModeWait {
public:
    using AI_ModeWait::AI_ModeWait;

protected:
    bool IsReady() const override;
};

// Walks to a better place for his shot, and shoots there. If he gets nowhere, because his rival wants the same place,
// he shoots from where he stands.
class AI_ModeWalkToShot : public AIState {
public:
    AI_ModeWalkToShot(AISystem& system, AIStateType type, AIStateType shot) : AIState(system, type), m_shot(shot) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void ArriveAtMoveTarget() override { m_system.SetTransaction(m_shot); }

private:
    const AIStateType m_shot;
};

// Shoots from where he is. When the shot is over, or if it never begins, the next state is proposed.
class AI_ModeShoot : public AIState {
public:
    AI_ModeShoot(AISystem& system, AIStateType type, AIStateType next) : AIState(system, type), m_next(next) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

protected:
    // Requests a shot, or another attack such as a layup.
    void Attack(Command command);

private:
    const AIStateType m_next;
};

}  // namespace hc
