// AI states for guarding an opponent, for helping the other defenders, and for each way to win the ball. Attackers also
// use the states for rebounds and loose balls.
#pragma once

#include "matchcore/ai/AI_SkillState.h"

namespace hc {

// Stays between his man and the basket, and decides whether to steal, to meet him in the post, or to block.
class AI_Defense : public AIState {
public:
    static constexpr IM::Number m_fDefenseDist = IM::Number::Parts(1, 500);  // metres between him and his opponent

    explicit AI_Defense(AISystem& system) : AIState(system, Type::eDefense) {}
    void Update(IM::Number fDeltaTime) override;
    void OnTick() override;

private:
    void ForgetPastDecisions(const UBasketball* ball);
    void Guard(const Player& attacker);
    // Returns true if he has decided something. OnTick() then has nothing else to do.
    bool DecideOnAttacker(const Player& attacker);
    void DecideOnBackToBack();
    void DecideOnHold(const Player& attacker);
    bool WantsToHelp(const Player* owner);
    void DecideToBlock();
    void ReactToAttack(const Player& owner);
    void ProposeSteal(IM::Number rate);

    // Share of a shot's block window that he lets pass before he blocks: none.
    static constexpr IM::Number m_blockTimingRatio = IM::Number::zero;

    // Whether he has already decided about a situation. Each is reset when its situation is over, and m_decidedOnHold
    // also after two seconds.
    bool m_decidedOnPrepareShoot = false;
    bool m_decidedOnBackToBack = false;
    bool m_decidedOnHold = false;
    bool m_decidedToBlock = false;
    IM::Number m_decidedOnHoldTime;              // seconds since he decided what to do about the holder
    bool m_bToBlock = false;                     // he has decided to block the shot
    IM::Number m_devBlockTime;                   // by how much he blocks too early, as a share of the block window
    SkillInstance* m_toSkillInstance = nullptr;  // requested in every update until the next OnTick()
};

// Reacts to an opponent who posts up.
class AI_DefenseBack : public AIState {
public:
    explicit AI_DefenseBack(AISystem& system) : AIState(system, Type::eDefenseBack) {}
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;
    void ArriveAtMoveTarget() override;

private:
    void ReactToBackingIn(const Player& attacker);
    void ReactToSpin(Player& attacker);
    void StayInFront(const Player& attacker);

    bool toBlockMoving = false;    // he is moving into the path of an opponent who backs in, and will lean against him
    bool toDefenseMoving = false;  // he stays in front of an opponent who backs in, but keeps his distance
    bool toBlockCrossing = false;
};

class AI_Steal : public AIState {
public:
    explicit AI_Steal(AISystem& system) : AIState(system, Type::eSteal) {}
    void OnEnter(AIState* lastState) override { stealed = false; }
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    bool bypass = false;  // for a tutorial: he returns to defending without trying to steal

private:
    bool stealed = false;  // he has tried to steal
};

class AI_Block : public AI_SkillState {
public:
    explicit AI_Block(AISystem& system)
        : AI_SkillState(system, Type::eBlock, Command::Block, State::eBlock, Type::eDefense) {}
    // Keeps the pending skill: once he has decided to block, he jumps, even if the match changes his AI state
    // meanwhile.
    void OnExit() override {}
};

class AI_Rebound : public AI_SkillState {
public:
    explicit AI_Rebound(AISystem& system)
        : AI_SkillState(system, Type::eRebound, Command::Rebound, State::eRebound, Type::eIdle) {}
};

class AI_Boxout : public AI_SkillState {
public:
    explicit AI_Boxout(AISystem& system)
        : AI_SkillState(system, Type::eBoxout, Command::Boxout, State::eBoxout, Type::eIdle) {}
};

class AI_BodyThrowCatch : public AI_SkillState {
public:
    explicit AI_BodyThrowCatch(AISystem& system)
        : AI_SkillState(system, Type::eBodyThrowCatch, Command::BodyThrowCatch, State::eBodyThrowCatch, Type::eIdle) {}
    // Doesn't warn if the player lacks the skill, since only some players have it.
    void OnEnter(AIState* lastState) override { RequestSkill(Command::BodyThrowCatch); }
    void OnExit() override {}
};

}  // namespace hc
