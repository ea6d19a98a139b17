/*
 * Plays two roles with one set of states, and the starting state decides which role a player has.
 * The shooter alternates between waiting for a ball and shooting it. A rebounder waits for the
 * first ball, stands under the basket, and jumps when a timer runs out. The ball's rebound event
 * starts that timer, and a grab by anyone else stops it.
 */
#include "matchcore/ai/modes/AISystem_ReboundStorm.h"

#include "base/Debug.h"
#include "matchcore/ai/AIUtils.h"
#include "matchcore/ai/modes/ModeStates.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/engine/modes/GameMatch_ReboundStorm.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using Mode = GameMatch_ReboundStorm;

namespace {

class AI_ReboundStorm_ShooterIdle : public AI_ModeWaitForBall {
public:
    explicit AI_ReboundStorm_ShooterIdle(AISystem& system)
        : AI_ModeWaitForBall(system, Type::eReboundStorm_ShooterIdle, Type::eReboundStorm_Shoot) {}
};

class AI_ReboundStorm_Shoot : public AI_ModeShoot {
public:
    explicit AI_ReboundStorm_Shoot(AISystem& system)
        : AI_ModeShoot(system, Type::eReboundStorm_Shoot, Type::eReboundStorm_ShooterIdle) {}
};

// Waits until the first ball is in play.
class AI_ReboundStorm_Idle : public AI_ModeWait {
public:
    explicit AI_ReboundStorm_Idle(AISystem_ReboundStorm& system)
        : AI_ModeWait(system, Type::eReboundStorm_Idle, Type::eReboundStorm_Positioning), m_mode(system.m_mode) {}

protected:
    // Positioning follows the current ball, so there is nothing to do before one exists.
    bool IsReady() const override { return m_mode.m_currBall() != nullptr; }

private:
    const Mode& m_mode;
};

// Returns nullptr, after logging an error, if the table has no entry for the playing position.
// OnRebound() then sets no timer, so he doesn't jump.
const ReboundAttrConfig::ReboundAttr* ReboundAttrOf(const Player& player) {
    const auto* attr = player.match->tables->rebounds.GetReboundAttr(player.m_position);
    if (!attr) Debug::LogError("Rebound height config error.");
    return attr;
}

}  // namespace

AISystem_ReboundStorm::AISystem_ReboundStorm(Mode& match, Player& player, bool isShooter)
    : AISystem(match, player, isShooter ? AIStateType::eReboundStorm_ShooterIdle : AIStateType::eReboundStorm_Idle,
               isShooter ? player.AIID : 0)
    , m_mode(match) {}

// All five states are built for both roles. The roles stay apart because no transition leads from
// the shooter's two states to the rebounder's three, or back.
void AISystem_ReboundStorm::_BuildAIState() {
    _AddState(std::make_unique<AI_ReboundStorm_ShooterIdle>(*this));
    _AddState(std::make_unique<AI_ReboundStorm_Shoot>(*this));
    _AddState(std::make_unique<AI_ReboundStorm_Idle>(*this));
    _AddState(std::make_unique<AI_ReboundStorm_Positioning>(*this));
    _AddState(std::make_unique<AI_ReboundStorm_Rebound>(*this));
}

// -------------------------------------------------------------------------------------------- waiting below the basket

AI_ReboundStorm_Positioning::AI_ReboundStorm_Positioning(AISystem_ReboundStorm& system)
    : AIState(system, Type::eReboundStorm_Positioning)
    , m_mode(system.m_mode)
    , timerRebound(Number::zero, [this] { DoRebound(); }) {
    // The timer starts with zero time, so if it ran, a jump would be due before any ball had
    // rebounded.
    timerRebound.stop = true;
}

void AI_ReboundStorm_Positioning::OnEnter(AIState* lastState) {
    npcReboundAttr = ReboundAttrOf(m_player);
    playerReboundAttr = ReboundAttrOf(*m_player.rivalTeam()->GetMember(0));
}

void AI_ReboundStorm_Positioning::Update(Number fDeltaTime) {
    UBasketball* ball = m_mode.m_currBall();
    // Subscribes once for each new ball and not on every Update().
    if (ball && ball != targetBall) Follow(*ball);
    // Once the ball rebounds, he gets no new move order and waits for his jump.
    if (!ball || ball->m_ballState() != BallState::eRebound) {
        PlayerTryMoveToTarget(MatchUtils::Horizontal(m_basket.m_vShootTarget()));
    }
    AIState::Update(fDeltaTime);
    // The timer advances only here. If a rebound is reported while he is in another state, the
    // countdown begins when he is back in this one.
    timerRebound.Update(fDeltaTime);
}

// Subscribes to the ball's events. They also arrive while he is in another AI state.
void AI_ReboundStorm_Positioning::Follow(UBasketball& ball) {
    // Assigning the new subscriptions replaces those of the previous ball, so its events no longer
    // reach him.
    targetBall = &ball;
    m_rebound = ball.onRebound.Add([this](UBasketball* b) { OnRebound(*b); });
    m_grab = ball.onGrab.Add([this](UBasketball* b) { OnGrab(*b); });
}

void AI_ReboundStorm_Positioning::OnRebound(const UBasketball& ball) {
    if (!npcReboundAttr || !playerReboundAttr) return;
    const ShootSolution::SShootCurve curve = ball.CompleteLastCurve();
    // The height at which he meets the ball is worked out from the reach of both players and the
    // peak of the flight, each with its own scale.
    const Number height = AIUtils::GetNPCReboundBallHeight(npcReboundAttr->maxHeight, playerReboundAttr->maxHeight,
                                                           curve.GetHighestPosition().y, Mode::npcHeightScale,
                                                           Mode::playerHeightScale, Mode::ballHeightScale);
    Number rising;
    Number falling;
    // The ball passes this height twice. He aims at the second time, on its way down.
    curve.GetTimeByHeight(height, rising, falling);
    if (falling < -Number::deviation) Debug::LogError("Ball fly time error.");
    // He must leave the ground earlier by the time that his reach takes. If the ball comes down to
    // the height in 1.2 seconds and the reach takes 0.4, he waits 0.8. If it comes down in 0.3,
    // the result would be negative, so it becomes zero and he jumps as soon as the timer is next
    // updated.
    timerRebound.SetTimer(IM::Math::Max(Number::zero, falling - AIUtils::TimeOfReach(m_player)));
    timerRebound.stop = false;
}

void AI_ReboundStorm_Positioning::OnGrab(const UBasketball& ball) {
    // Somebody else has the ball, so a jump that is still pending would be pointless.
    if (ball.m_owner() != &m_player) timerRebound.stop = true;
}

void AI_ReboundStorm_Positioning::DoRebound() {
    // Stopped first, so that one rebound leads to only one jump.
    timerRebound.stop = true;
    m_system.SetTransaction(Type::eReboundStorm_Rebound);
}

// ------------------------------------------------------------------------------------------------------------- jumping

void AI_ReboundStorm_Rebound::OnEnter(AIState* lastState) {
    SkillInstance* rebound = m_player.m_skillSystem->GetFirstBasicSkill(Command::Rebound);
    // Without a rebound skill nothing is requested. He then isn't in the rebound state, and
    // Update() sends him back to Positioning.
    if (rebound) m_player.m_toSkillInstance = rebound;
}

void AI_ReboundStorm_Rebound::Update(Number fDeltaTime) {
    if (!PlayerIsIn(State::eRebound)) m_system.SetTransaction(Type::eReboundStorm_Positioning);
}

void AI_ReboundStorm_Rebound::OnExit() {
    // Clears the request, so that it can't carry over into the next state.
    m_player.m_toSkillInstance = nullptr;
}

}  // namespace hc
