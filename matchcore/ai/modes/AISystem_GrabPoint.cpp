#include "matchcore/ai/modes/AISystem_GrabPoint.h"

#include "matchcore/ai/AIUtils.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/modes/GameMatch_GrabPoint.h"
#include "matchcore/players/Player.h"

namespace hc {

using IM::Number;

namespace {

class AI_GrabPoint_Init : public AI_ModeWait {
public:
    explicit AI_GrabPoint_Init(AISystem& system)
        : AI_ModeWait(system, Type::eGrabPoint_Init, Type::eGrabPoint_TracePoint) {}
};

class AI_GrabPoint_Shoot : public AI_ModeShoot {
public:
    explicit AI_GrabPoint_Shoot(AISystem& system)
        : AI_ModeShoot(system, Type::eGrabPoint_Shoot, Type::eGrabPoint_TracePoint) {}
};

}  // namespace

AISystem_GrabPoint::AISystem_GrabPoint(GameMatch_GrabPoint& match, Player& player, uint32_t aiID)
    : AISystem(match, player, AIStateType::eGrabPoint_Init, aiID), m_mode(match) {}

void AISystem_GrabPoint::_BuildAIState() {
    _AddState(std::make_unique<AI_GrabPoint_Init>(*this));
    _AddState(std::make_unique<AI_GrabPoint_TracePoint>(*this));
    _AddState(std::make_unique<AI_GrabPoint_Positioning>(*this));
    _AddState(std::make_unique<AI_GrabPoint_Shoot>(*this));
}

AI_GrabPoint_TracePoint::AI_GrabPoint_TracePoint(AISystem_GrabPoint& system)
    : AIState(system, Type::eGrabPoint_TracePoint)
    , m_mode(system.m_mode)
    , timerTracePoint(GameMatch_GrabPoint::TRACE_POINT_DELAY, [this] { TracePoint(); }) {
    timerTracePoint.stop = true;
}

void AI_GrabPoint_TracePoint::Update(Number fDeltaTime) {
    if (m_match.curState() != MatchStateType::ePlaying) return;
    AIState::Update(fDeltaTime);
    // The marker that he had noticed has been taken, so he forgets it. This doesn't stop him: he runs on to its old
    // position until TracePoint() sends him to the next marker.
    if (targetPoint != (m_mode.curPoint ? m_mode.curPoint->number : 0)) {
        targetPoint = 0;
        timerTracePoint.stop = true;
    }
    timerTracePoint.Update(fDeltaTime);
}

void AI_GrabPoint_TracePoint::OnTick() {
    constexpr Number kPatience = Number::FromInt(3);
    if (!m_mode.curPoint) return;
    if (targetPoint != m_mode.curPoint->number) {
        targetPoint = m_mode.curPoint->number;
        timerTracePoint.SetTimer(GameMatch_GrabPoint::TRACE_POINT_DELAY);
        timerTracePoint.stop = false;
    }
    if (!m_player.m_bWithBall()) return;
    // He may have used up his dribble before this AI took him over. Then he can't run for the marker, and shoots after
    // he has stood still for a while.
    const bool isStuck = m_system.standstill.HasLasted(kPatience);
    if (m_match.level() != MatchLevel::Easy && !isStuck) {
        const Player* rival = m_player.rivalTeam()->GetMember(0);
        if (AIUtils::CanArriveBefore(m_player, *rival, m_mode.curPoint->position)) return;
        if (m_match.level() == MatchLevel::Hard) {
            AIUtils::PositionAndShoot(m_player, Type::eGrabPoint_Positioning, Type::eGrabPoint_Shoot);
            return;
        }
    }
    m_system.SetTransaction(Type::eGrabPoint_Shoot);
}

void AI_GrabPoint_TracePoint::TracePoint() {
    timerTracePoint.stop = true;
    if (m_mode.curPoint) PlayerTryMoveToTarget(m_mode.curPoint->position);
}

void AI_GrabPoint_Positioning::ArriveAtMoveTarget() {
    if (m_player.m_bWithBall()) AI_ModeWalkToShot::ArriveAtMoveTarget();
}

}  // namespace hc
