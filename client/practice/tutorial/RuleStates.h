// Two AI states for a sparring partner who demonstrates the rules: he shoots, and he fetches a loose ball. They lead to
// ePractiseRule_Idle and ePractiseRule_CheckBall, so an AI that uses them must have these states, too. Kept for code
// outside this repository: here, only a test uses them.
#pragma once

#include "client/practice/match/AI_PractiseSkill.h"

namespace hc {

class AI_PractiseRule_Shoot : public AI_PractiseSkill {
public:
    explicit AI_PractiseRule_Shoot(AISystem& system);
};

class AI_PractiseRule_TraceBall : public AIState {
public:
    explicit AI_PractiseRule_TraceBall(AISystem& system) : AIState(system, Type::ePractiseRule_TraceBall) {}
    void Update(IM::Number fDeltaTime) override;
};

}  // namespace hc
