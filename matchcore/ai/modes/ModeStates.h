// States of mind that computer players of several special modes have: to wait, to walk to a better place, to shoot.
#pragma once

#include "matchcore/ai/AIState.h"
#include "matchcore/ai/AISystem.h"

namespace hc {

// A metre aside from a player's way, to where his rival isn't; to the other side when that leads off the court.
IM::Vector3 StepAside(const Player& player, const IM::Vector3& target);

// Stands, and goes on as soon as he is ready.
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

// Walks to where he shoots best. When he gets nowhere, because his rival wants the same spot, it is good enough here.
class AI_ModeWalkToShot : public AIState {
public:
    AI_ModeWalkToShot(AISystem& system, AIStateType type, AIStateType shot) : AIState(system, type), m_shot(shot) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void ArriveAtMoveTarget() override { m_system.SetTransaction(m_shot); }

private:
    const AIStateType m_shot;
};

// Shoots from where he is. When that is over, or never begins, he goes on.
class AI_ModeShoot : public AIState {
public:
    AI_ModeShoot(AISystem& system, AIStateType type, AIStateType next) : AIState(system, type), m_next(next) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

protected:
    // A shot, or another attack in its place.
    void Attack(Command command);

private:
    const AIStateType m_next;
};

}  // namespace hc
