// The AI in grab point. It sends its player to each new marker, after a short reaction time. When the player has a
// ball, he shoots. Above the easy level, he first runs on to the marker if he can get there before his rival. On the
// hard level he also looks for a better place to shoot from.
#pragma once

#include "matchcore/ai/AIState.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/ai/modes/ModeStates.h"

namespace hc {

class GameMatch_GrabPoint;

class AISystem_GrabPoint : public AISystem {
public:
    AISystem_GrabPoint(GameMatch_GrabPoint& match, Player& player, uint32_t aiID);

    GameMatch_GrabPoint& m_mode;

protected:
    void _BuildAIState() override;
};

class AI_GrabPoint_TracePoint : public AIState {
public:
    explicit AI_GrabPoint_TracePoint(AISystem_GrabPoint& system);
    void OnEnter(AIState* lastState) override { targetPoint = 0; }
    void Update(IM::Number fDeltaTime) override;
    void OnTick() override;

private:
    void TracePoint();

    const GameMatch_GrabPoint& m_mode;
    uint32_t targetPoint = 0;  // number of the marker that he has noticed, or 0
    MatchTimer timerTracePoint;
};

class AI_GrabPoint_Positioning : public AI_ModeWalkToShot {
public:
    explicit AI_GrabPoint_Positioning(AISystem& system)
        : AI_ModeWalkToShot(system, Type::eGrabPoint_Positioning, Type::eGrabPoint_Shoot) {}
    void ArriveAtMoveTarget() override;
};

}  // namespace hc
