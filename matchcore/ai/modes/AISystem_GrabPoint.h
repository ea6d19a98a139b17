// A computer player in grab point: he runs for every new marker, once he has noticed it, and shoots when he has won a
// ball; better players first think of the marker, and of a better place to shoot from.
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
    uint32_t targetPoint = 0;  // the marker that he has noticed, by its number
    MatchTimer timerTracePoint;
};

class AI_GrabPoint_Positioning : public AI_ModeWalkToShot {
public:
    explicit AI_GrabPoint_Positioning(AISystem& system)
        : AI_ModeWalkToShot(system, Type::eGrabPoint_Positioning, Type::eGrabPoint_Shoot) {}
    void ArriveAtMoveTarget() override;
};

}  // namespace hc
