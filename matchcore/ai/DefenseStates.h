// What a computer player has in mind while its side defends: to guard its man and help the others, and each way to get
// the ball.
#pragma once

#include "matchcore/ai/AI_SkillState.h"

namespace hc {

// Stays between his man and the basket, and decides once for each situation whether to steal, to meet him in the post,
// or to block.
class AI_Defense : public AIState {
public:
    static constexpr IM::Number m_fDefenseDist = IM::Number::Parts(1, 500);  // between him and his man

    explicit AI_Defense(AISystem& system) : AIState(system, Type::eDefense) {}
    void Update(IM::Number fDeltaTime) override;
    void OnTick() override;

private:
    void ForgetPastDecisions(const UBasketball* ball);
    void Guard(const Player& attacker);
    // True when he took one, and nothing else is to be done in this tick.
    bool DecideOnAttacker(const Player& attacker);
    void MeetBackToBack();
    void MeetHolder(const Player& attacker);
    bool WantsToHelp(const Player* owner);
    void DecideToBlock();
    void MeetOwner(const Player& owner);
    void ProposeSteal(IM::Number rate);

    // He uses the whole time in which a block is possible.
    static constexpr IM::Number m_blockTimingRatio = IM::Number::zero;

    // One decision for each situation: taken, and good until the situation is over.
    bool m_decidedOnPrepareShoot = false;
    bool m_decidedOnBackToBack = false;
    bool m_decidedOnHold = false;
    bool m_decidedToBlock = false;
    IM::Number m_decidedOnHoldTime;              // since he decided on the holder
    bool m_bToBlock = false;                     // what he decided on the shot
    IM::Number m_devBlockTime;                   // by how much he will mistime it
    SkillInstance* m_toSkillInstance = nullptr;  // kept up until the next tick
};

// Answers his man's move in the post.
class AI_DefenseBack : public AIState {
public:
    explicit AI_DefenseBack(AISystem& system) : AIState(system, Type::eDefenseBack) {}
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;
    void ArriveAtMoveTarget() override;

private:
    void AnswerMoving(const Player& attacker);
    void AnswerCrossing(Player& attacker);
    void StayInFront(const Player& attacker);

    bool toBlockMoving = false;    // he runs into his way,
    bool toDefenseMoving = false;  // or stays in front of him
    bool toBlockCrossing = false;
};

class AI_Steal : public AIState {
public:
    explicit AI_Steal(AISystem& system) : AIState(system, Type::eSteal) {}
    void OnEnter(AIState* lastState) override { stealed = false; }
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;

    bool bypass = false;  // in a lesson: back to defence without a try

private:
    bool stealed = false;  // he has tried
};

class AI_Block : public AI_SkillState {
public:
    explicit AI_Block(AISystem& system)
        : AI_SkillState(system, Type::eBlock, Command::Block, State::eBlock, Type::eDefense) {}
    // Once decided he jumps, whatever the match makes of the brain meanwhile.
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
    // Not everybody can: no reason to warn.
    void OnEnter(AIState* lastState) override { RequestSkill(Command::BodyThrowCatch); }
    void OnExit() override {}
};

}  // namespace hc
