// The AIs of the drills' sparring partners. Each has only the few states that its drill needs, and begins in
// the state that the drill's GetInitialAIState() returns.
#pragma once

#include <functional>

#include "matchcore/ai/AIState.h"
#include "matchcore/ai/AISystem.h"

namespace hc {

// The partner for passing: walks around, calls for the ball, and passes it back immediately. In the tutorial part, he
// only passes when the pupil calls for the ball.
class AISystem_PractisePass : public AISystem {
public:
    using AISystem::AISystem;

protected:
    void _BuildAIState() override;
};

// The partner for shooting: fetches every loose ball, and passes it to the shooter.
class AISystem_PractiseShoot : public AISystem {
public:
    using AISystem::AISystem;

protected:
    void _BuildAIState() override;
};

// The opponent for layups and dunks: guards the ring. In the tutorial part, this AI also controls the pupil's own
// player for a while, and walks him to the area where a layup can begin.
class AISystem_PractiseLayupDunk : public AISystem {
public:
    using AISystem::AISystem;

protected:
    void _BuildAIState() override;
};

// The opponent for blocks: drives to the basket for a layup.
class AISystem_PractiseBlock : public AISystem {
public:
    using AISystem::AISystem;

protected:
    void _BuildAIState() override;
};

// The opponent for rebounds: walks to a spot and shoots.
class AISystem_PractiseRebound : public AISystem {
public:
    using AISystem::AISystem;

protected:
    void _BuildAIState() override;
};

class AI_PractiseLayupDunk_Positioning : public AIState {
public:
    explicit AI_PractiseLayupDunk_Positioning(AISystem& system)
        : AIState(system, Type::ePractiseLayupDunk_Positioning) {}
    void OnEnter(AIState* lastState) override;
    void Update(IM::Number fDeltaTime) override;

    // Called in every update in which the player is near enough for a layup, or can't come closer because the defender
    // is in his way.
    std::function<void()> onEnterLayupArea;

private:
    IM::Number m_nearest, m_sinceHeadway;  // smallest distance to the basket in metres; seconds since it was reached
};

}  // namespace hc
