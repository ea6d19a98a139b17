// The AIs of the drills' sparring partners. Each has only the few states that its drill needs, and starts from the
// first one with every try.
#pragma once

#include <functional>

#include "matchcore/ai/AIState.h"
#include "matchcore/ai/AISystem.h"

namespace hc {

// Wanders, calls for the ball, and passes it straight back.
class AISystem_PractisePass : public AISystem {
public:
    using AISystem::AISystem;

protected:
    void _BuildAIState() override;
};

// Fetches every loose ball for the shooter.
class AISystem_PractiseShoot : public AISystem {
public:
    using AISystem::AISystem;

protected:
    void _BuildAIState() override;
};

// Guards the ring. This AI also walks the pupil to where a layup begins.
class AISystem_PractiseLayupDunk : public AISystem {
public:
    using AISystem::AISystem;

protected:
    void _BuildAIState() override;
};

// Drives to the basket and lays the ball up.
class AISystem_PractiseBlock : public AISystem {
public:
    using AISystem::AISystem;

protected:
    void _BuildAIState() override;
};

// Walks to a spot and shoots.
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

    // Called in every update in which the player is near enough for a layup, or gets no further because the defender is
    // in his way.
    std::function<void()> onEnterLayupArea;

private:
    IM::Number m_nearest, m_sinceHeadway;  // smallest distance so far in metres; seconds since then
};

}  // namespace hc
