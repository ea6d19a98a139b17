// AI states of a computer player who isn't defending. They include the default state, AI_Idle, and states for taking
// the ball out, for going for a loose ball, and for each way to attack.
#pragma once

#include <optional>

#include "matchcore/ai/AISystem.h"
#include "matchcore/ai/AI_SkillState.h"

namespace hc {

// Waits until the player may act.
class AI_Init : public AIState {
public:
    explicit AI_Init(AISystem& system) : AIState(system, Type::eInit) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
};

// The default state: looks at the ball and at the player, and proposes what he should do.
class AI_Idle : public AIState {
public:
    explicit AI_Idle(AISystem& system) : AIState(system, Type::eIdle) {}
    void OnEnter(AIState* lastState) override;
    void OnTick() override;

    bool makePolicyImmediately = false;  // set after a rebound: he decides immediately, instead of moving first

private:
    void ChooseAttack();
};

// Takes the ball out beyond the three-point line.
class AI_CheckBall : public AIState {
public:
    explicit AI_CheckBall(AISystem& system) : AIState(system, Type::eCheckBall) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

    // Returns the angle in degrees by which he must turn to get round a defender while he runs straight away from the
    // basket: positive to the right, negative to the left. `defenderAngle` is the angle from his running direction to
    // the defender, 0 to 360. Returns nullopt if the defender isn't in front of him.
    static std::optional<IM::Number> TurnAwayFrom(IM::Number defenderAngle);

protected:
    virtual void OnUpdate(IM::Number fDeltaTime);

private:
    bool IsBelowTheRim() const;
    IM::Vector3 GetMoveTarget() const;
    void TakeBallOut();
};

// Goes for a ball that nobody holds, and jumps when it comes down within reach.
class AI_TraceBall : public AIState {
public:
    explicit AI_TraceBall(AISystem& system);
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void ArriveAtMoveTarget() override { avoidBoxout = false; }

    bool disableBodyThrowCatch = false;  // for a tutorial: he doesn't dive, so that the user gets the ball

private:
    bool PlanRebound(const UBasketball& ball);
    void Chase(const UBasketball& ball);
    void AvoidBoxout(const UBasketball& ball);
    void OnTimerRebound();

    MatchTimer timerRebound;   // time until he jumps for the rebound
    bool avoidBoxout = false;  // he is running round the opponent who boxed him out
    IM::Vector3 avoidBoxoutTarget;
};

class AI_Shoot : public AIState {
public:
    explicit AI_Shoot(AISystem& system, AIStateType type = Type::eShoot) : AIState(system, type) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;
};

// Winds up as for a shot, but keeps the ball.
class AI_FakeShoot : public AI_Shoot {
public:
    explicit AI_FakeShoot(AISystem& system) : AI_Shoot(system, Type::eFakeShoot) {}
    void OnEnter(AIState* lastState) override;

    int32_t lastGameUpdateID = 0;  // id of the update in which he last faked a shot
};

class AI_CrossOver : public AIState {
public:
    explicit AI_CrossOver(AISystem& system) : AIState(system, Type::eCrossOver) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

private:
    struct Move {
        uint32_t skill = 0;  // skill id; 0 for any crossover
        uint32_t action = 0;
    };

    std::optional<Move> ChooseMove();
    void GoOn();
    bool CanCrossAgain() const;
    bool GiveUpBall();
};

// A cut: he runs past his defender without the ball.
class AI_CutIn : public AIState {
public:
    explicit AI_CutIn(AISystem& system) : AIState(system, Type::eCutIn) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

private:
    AIState* m_lastState = nullptr;  // the state to which he returns
};

class AI_Pass : public AIState {
public:
    explicit AI_Pass(AISystem& system);
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    // Proposes a pass to a certain player.
    static void Propose(AISystem& system, Player& receiver, IM::Number odds = AISystem::DEFAULT_ODDS,
                        bool bForce = false);

private:
    void _PassBall();
    void PreferPerson();
    Player* ChooseReceiver() const;

    Player* m_toPass = nullptr;  // the receiver; if nullptr, ChooseReceiver() finds one
    bool noPassSkill = false;
    IM::Number m_passGuaderTime;  // seconds since he decided to pass
    int32_t passMainTimes = 0;    // passes to the person on his team since PreferPerson() last skipped that person
    const IM::Number _passRate1;  // probability of a pass to a person who is new to the game
    const IM::Number _passRate2;  // probability of a pass to a person who isn't new to the game
};

class AI_Dunk : public AI_SkillState {
public:
    explicit AI_Dunk(AISystem& system) : AI_SkillState(system, Type::eDunk, Command::Dunk, State::eDunk, Type::eIdle) {}
};

class AI_Layup : public AI_SkillState {
public:
    explicit AI_Layup(AISystem& system)
        : AI_SkillState(system, Type::eLayup, Command::Layup, State::eLayup, Type::eIdle) {}
};

}  // namespace hc
