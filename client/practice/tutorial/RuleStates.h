// Two states for a sparring partner who shows the rules by playing: he shoots, and he fetches a loose ball. They lead to
// an idle state and to one that clears the ball, which the brain that takes them must bring.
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
