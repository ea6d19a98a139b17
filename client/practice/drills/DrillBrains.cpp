/*
 * Supplies the states from which the drills' AI systems are assembled, and registers them in each
 * _BuildAIState(). In Update(), a state looks at the ball, the players and the drill's step, and
 * hands over to another state of the same system with SetTransaction(). The drill isn't stored
 * here: DrillOf() fetches it from the match at each query, so a state can act differently in the
 * tutorial part and after it. Chasing a loose ball and waiting for a try are base states that get
 * their successor from the constructor.
 */
#include "client/practice/drills/DrillBrains.h"

#include "client/practice/drills/DuelDrills.h"
#include "client/practice/match/AI_PractiseSkill.h"
#include "client/practice/match/MatchEngine.h"
#include "matchcore/players/MoveToHelper.h"

namespace hc {

namespace {

using enum AIStateType;
using IM::Number;
using Skill = AI_PractiseSkill;
using State = PlayerStateType;

// Weight of one outcome in a draw between two states. The calls come in pairs whose shares add up
// to 100, such as 30 and 70, so change both shares together.
constexpr Number Odds(int share) {
    return Number::FromInt(share);
}

// The match must be a GameMatch_Practise, or the cast throws std::bad_cast. Its drill must already
// be set, because the pointer is dereferenced at once.
const PractiseBehaviour& DrillOf(const GameMatch& match) {
    return *dynamic_cast<const GameMatch_Practise&>(match).practise_behaviour();
}

// Returns whether the attacker may begin. In the tutorial part, he may do so only in Step::Run.
bool MayAttack(const GameMatch& match) {
    // This cast throws std::bad_cast for a drill that isn't a DuelDrill, so the states for passing
    // and shooting must not call this function.
    const auto& drill = dynamic_cast<const DuelDrill&>(DrillOf(match));
    return !drill.in_tutorial() || drill.step() == DuelDrill::Step::Run;
}

// Tells a pass in the air from a loose ball, since neither has to have an owner. An alley-oop
// counts as a pass.
bool IsBeingPassed(const UBasketball& ball) {
    return ball.m_ballState() == BallState::eUseBall_Pass || ball.m_ballState() == BallState::eUseBall_Alleyoop;
}

// Measured along the floor, so a jump doesn't change the result.
Number DistanceToBasket(const Player& player) {
    return MatchUtils::HorizonalDistance(player.position(), BasketPoint(*player.match));
}

// Runs towards a loose ball, until the player is within `nearEnough` of it.
class AI_Drill_TraceBall : public AIState {
public:
    // The passing partner uses 0 for `nearEnough` and runs right up to the ball; the shooting
    // partner uses one half and gets no new target inside that distance.
    AI_Drill_TraceBall(AISystem& system, Type type, Type idle, Number nearEnough)
        : AIState(system, type), m_idle(idle), m_nearEnough(nearEnough) {}

    void Update(Number fDeltaTime) override {
        // Any owner ends the chase, whether it is this player or another one.
        if (m_ball()->m_owner()) return m_system.SetTransaction(m_idle);
        // The ball may be in the air or rolling, so the target is the point on the floor below it,
        // and is taken anew in every update.
        const IM::Vector3 target = MatchUtils::Horizontal(m_ball()->position());
        if (MatchUtils::HorizonalDistance(m_player.position(), target) > m_nearEnough) PlayerTryMoveToTarget(target);
    }

private:
    const Type m_idle;
    const Number m_nearEnough;
};

// Waits until the attacker has the ball and may begin.
class AI_Drill_WaitForTry : public AIState {
public:
    AI_Drill_WaitForTry(AISystem& system, Type type, Type next) : AIState(system, type), m_next(next) {}

    // The player may come here in the middle of a walk, and would otherwise continue to his old
    // target.
    void OnEnter(AIState* lastState) override { m_player.m_moveHelper->StopMove(); }

    void Update(Number fDeltaTime) override {
        if (m_player.m_bWithBall() && MayAttack(m_match)) m_system.SetTransaction(m_next);
    }

private:
    const Type m_next;
};

// ---- passing

class AI_PractisePass_Idle : public AIState {
public:
    explicit AI_PractisePass_Idle(AISystem& system)
        : AIState(system, ePractisePass_Idle), m_timer(Number::one, [this] { OnTimer(); }) {}

    // The interval from the constructor is only a placeholder; each entry draws a new one between
    // 0 and 1 second.
    void OnEnter(AIState* lastState) override {
        m_timer.SetTimer(m_match.m_random->Range(Number::zero, Number::one));
        m_player.set_m_dir(-1);
    }

    void Update(Number fDeltaTime) override {
        // A loose ball comes before everything else. The early return also keeps the timer from
        // drawing another state in the same update.
        if (!m_ball()->m_owner() && !IsBeingPassed(*m_ball())) return m_system.SetTransaction(ePractisePass_TraceBall);
        // After the tutorial part the ball is wanted at once. During it, the partner keeps the
        // ball until the pupil is in the state eRequireBall.
        const bool isWanted = !DrillOf(m_match).in_tutorial() || IsIn(*MateOf(m_player), State::eRequireBall);
        if (m_player.m_bWithBall() && isWanted) m_system.SetTransaction(ePractisePass_Pass);
        m_timer.Update(fDeltaTime);
    }

private:
    void OnTimer() {
        // While he holds the ball, only the check in Update() may end this state; a draw could
        // send him walking while the pupil is about to call.
        if (m_player.m_bWithBall()) return;
        m_system.SetTransaction(ePractisePass_Positioning, Odds(30));
        m_system.SetTransaction(ePractisePass_Idle, Odds(70));
    }

    MatchTimer m_timer;
};

// Walks between random spots. In the tutorial part the partner stops to call for the ball as soon
// as someone holds or passes it; later he calls only by chance, while a pass is in the air.
class AI_PractisePass_Positioning : public AIState {
public:
    explicit AI_PractisePass_Positioning(AISystem& system)
        : AIState(system, ePractisePass_Positioning), m_timer(Number::one, [this] { OnTimer(); }) {}

    void OnEnter(AIState* lastState) override {
        m_timer.SetTimer(m_match.m_random->Range(Number::Parts(0, 100), Number::half));
        if (!m_player.m_bIsAI()) return;  // the pupil also has this AI, but switched off
        // `lastState` can be null, so it is tested first. After a call the player resumes the walk
        // that the call interrupted, instead of choosing a new spot.
        const bool hasCalled = lastState && lastState->m_eType == ePractisePass_RequireBall;
        PlayerTryMoveToTarget(hasCalled ? m_moveTarget() : m_match.GenerateIn3PTPosition());
    }

    void Update(Number fDeltaTime) override {
        const bool isTutorial = DrillOf(m_match).in_tutorial();
        const bool isFlying = IsBeingPassed(*m_ball());
        if (m_player.m_bWithBall()) m_system.SetTransaction(isTutorial ? ePractisePass_Idle : ePractisePass_Pass);
        if (isTutorial && (isFlying || m_ball()->m_owner())) {
            m_player.m_moveHelper->StopMove();
            m_system.SetTransaction(ePractisePass_RequireBall);
        } else if (isFlying) {
            // The timer runs only here, so OnTimer() can draw a new walk or a call only during a
            // pass after the tutorial part.
            m_timer.Update(fDeltaTime);
        } else {
            // Also reached when somebody holds the ball after the tutorial part. TraceBall then
            // hands over to Idle in its first update, so no chase begins.
            m_system.SetTransaction(ePractisePass_TraceBall);
        }
    }

    // Orders the next spot first, and then draws between walking on (20) and pausing in Idle (80).
    void ArriveAtMoveTarget() override {
        PlayerTryMoveToTarget(m_match.GenerateIn3PTPosition());
        m_system.SetTransaction(ePractisePass_Positioning, Odds(20));
        m_system.SetTransaction(ePractisePass_Idle, Odds(80));
    }

private:
    void OnTimer() {
        if (m_player.m_bWithBall()) return;
        m_system.SetTransaction(ePractisePass_Positioning, Odds(70));
        m_system.SetTransaction(ePractisePass_RequireBall, Odds(30));
    }

    MatchTimer m_timer;
};

// Names Positioning as the state to return to, which recognises this one by its type and continues
// the old walk.
struct AI_PractisePass_RequireBall : Skill {
    explicit AI_PractisePass_RequireBall(AISystem& system)
        : Skill(system, ePractisePass_RequireBall, Basic(Command::RequireBall), {State::eRequireBall},
                ePractisePass_Positioning) {}
};

struct AI_PractisePass_TraceBall : AI_Drill_TraceBall {
    explicit AI_PractisePass_TraceBall(AISystem& system)
        : AI_Drill_TraceBall(system, ePractisePass_TraceBall, ePractisePass_Idle, Number::zero) {}
};

// After the tutorial part, Positioning leads here directly. In the tutorial part the way goes
// through Idle, because only Idle checks whether the pupil has called.
struct AI_PractisePass_Pass : Skill {
    explicit AI_PractisePass_Pass(AISystem& system)
        : Skill(system, ePractisePass_Pass, PassToMate, {State::ePass}, ePractisePass_Idle) {}
};

// ---- shooting

class AI_PractiseShoot_Idle : public AIState {
public:
    explicit AI_PractiseShoot_Idle(AISystem& system) : AIState(system, ePractiseShoot_Idle) {}

    void OnEnter(AIState* lastState) override { m_player.set_m_dir(-1); }

    void Update(Number fDeltaTime) override {
        const BallState ball = m_ball()->m_ballState();
        // A ball that is held, shot or passed is left alone; in any other state it counts as
        // loose. So the partner waits during a shot, and starts running once the ball's state
        // changes.
        if (ball != BallState::eUseBall && ball != BallState::eUseBall_Shoot && !IsBeingPassed(*m_ball())) {
            // TraceBall returns to Idle as soon as the ball has an owner, and Idle then decides
            // whether to pass.
            m_system.SetTransaction(ePractiseShoot_TraceBall);
        } else if (m_player.m_bWithBall() && !PlayerIsIn(State::ePickup)) {
            // The pick-up has to end before the pass begins. There is no check for the tutorial
            // part, so the shooter gets the ball back in both parts.
            m_system.SetTransaction(ePractiseShoot_Pass);
        }
    }
};

struct AI_PractiseShoot_TraceBall : AI_Drill_TraceBall {
    explicit AI_PractiseShoot_TraceBall(AISystem& system)
        : AI_Drill_TraceBall(system, ePractiseShoot_TraceBall, ePractiseShoot_Idle, Number::half) {}
};

struct AI_PractiseShoot_Pass : Skill {
    explicit AI_PractiseShoot_Pass(AISystem& system)
        : Skill(system, ePractiseShoot_Pass, PassToMate, {State::ePass}, ePractiseShoot_Idle) {}
};

// ---- layups

// Keeps the defender 2 m from the basket, on the side where he already is.
class AI_PractiseLayupDunk_Defense : public AIState {
public:
    explicit AI_PractiseLayupDunk_Defense(AISystem& system) : AIState(system, ePractiseLayupDunk_Defense) {}

    void OnEnter(AIState* lastState) override { m_player.m_moveHelper->StopMove(); }

    void Update(Number fDeltaTime) override {
        constexpr Number kLeeway = Number::Parts(0, 700);
        const IM::Vector3 basket = BasketPoint(m_match);
        // The normalized vector points from the basket to the defender. With the basket at (0, 0)
        // and the defender at (3, 4), it is (0.6, 0.8), and the post is (1.2, 1.6).
        const IM::Vector3 post = basket + MatchUtils::HorizonalNormalized(m_player.position(), basket) * Number::two;
        // Compares the new post with the current target, not with the defender's position. A shift
        // of 0.5 m keeps the old order, a shift of 0.8 m gives a new one.
        if (MatchUtils::HorizonalDistance(post, m_moveTarget()) > kLeeway) PlayerTryMoveToTarget(post);
        const Player* const rival = m_player.m_defenseTarget;
        // Cancels the walk ordered just above, so the defender moves only while his rival has the
        // ball.
        if (!rival || !rival->m_bWithBall()) return m_player.m_moveHelper->StopMove();
        if (IsWorthABlock(*rival)) m_system.SetTransaction(ePractiseLayupDunk_Block);
    }

private:
    // A layup or dunk is worth a block at any distance. A jump shot is so only within 1 m and
    // before the rival has left the ground: at 1.2 m the defender stays where he is.
    bool IsWorthABlock(const Player& rival) const {
        if (IsIn(rival, State::eLayup) || IsIn(rival, State::eDunk)) return true;
        return (IsIn(rival, State::ePrepareToShoot) || IsIn(rival, State::eShoot)) &&
               m_player.GetDistToOther(&rival) < Number::one && rival.m_bOnGround;
    }
};

struct AI_PractiseLayupDunk_Block : Skill {
    explicit AI_PractiseLayupDunk_Block(AISystem& system)
        : Skill(system, ePractiseLayupDunk_Block, Basic(Command::Block), {State::eBlock}, ePractiseLayupDunk_Defense) {}
};

// ---- blocks

struct AI_PractiseBlock_Idle : AI_Drill_WaitForTry {
    explicit AI_PractiseBlock_Idle(AISystem& system)
        : AI_Drill_WaitForTry(system, ePractiseBlock_Idle, ePractiseBlock_Positioning) {}
};

class AI_PractiseBlock_Positioning : public AIState {
public:
    explicit AI_PractiseBlock_Positioning(AISystem& system) : AIState(system, ePractiseBlock_Positioning) {}

    // The target is the basket itself, but Update() ends the drive earlier, at 1.8 m, with the
    // layup.
    void OnEnter(AIState* lastState) override { PlayerTryMoveToTarget(BasketPoint(m_match)); }

    void Update(Number fDeltaTime) override {
        constexpr Number kLayupDistance = Number::Parts(1, 800);
        if (!MayAttack(m_match)) m_system.SetTransaction(ePractiseBlock_Idle);
        if (DistanceToBasket(m_player) <= kLayupDistance) m_system.SetTransaction(ePractiseBlock_Layup);
    }
};

struct AI_PractiseBlock_Layup : Skill {
    explicit AI_PractiseBlock_Layup(AISystem& system)
        : Skill(system, ePractiseBlock_Layup, Fitting(Command::Layup), {State::eLayup}, ePractiseBlock_Idle) {}
};

// ---- rebounds

struct AI_PractiseRebound_Idle : AI_Drill_WaitForTry {
    explicit AI_PractiseRebound_Idle(AISystem& system)
        : AI_Drill_WaitForTry(system, ePractiseRebound_Idle, ePractiseRebound_Positioning) {}
};

class AI_PractiseRebound_Positioning : public AIState {
public:
    // The timer gives a pause of 0.1 seconds between the arrival and the shot.
    explicit AI_PractiseRebound_Positioning(AISystem& system)
        : AIState(system, ePractiseRebound_Positioning)
        , timer(Number::Parts(0, 100), [this] { m_system.SetTransaction(ePractiseRebound_Shoot); }) {}

    void OnEnter(AIState* lastState) override {
        // The state object serves for every try, so the time left from the last one must be
        // cleared.
        timer.Reset();
        // If no walk begins, no arrival will be reported. The player then counts as having
        // arrived, since otherwise the timer would stand still and he would never shoot.
        atMoveTarget = !PlayerTryMoveToTarget(ChooseSpot());
    }

    void Update(Number fDeltaTime) override {
        if (!MayAttack(m_match)) m_system.SetTransaction(ePractiseRebound_Idle);
        if (atMoveTarget) timer.Update(fDeltaTime);
    }

    void ArriveAtMoveTarget() override { atMoveTarget = true; }

private:
    IM::Vector3 ChooseSpot() const {
        // The tutorial part uses a fixed spot, in keeping with the fixed flight that the rebound
        // drill's GetShootSolution() prescribes there. Later the spot is random, from 4.5 to 7 m
        // from the basket.
        if (DrillOf(m_match).in_tutorial()) return {Number::FromInt(5), Number::zero, Number::FromInt(6)};
        const IM::Vector3 direction = RandomDirectionIntoCourt(m_match);
        return BasketPoint(m_match) + direction * m_match.m_random->Range(Number::Parts(4, 500), Number::FromInt(7));
    }

    MatchTimer timer;  // time from the player's arrival to his shot
    bool atMoveTarget = false;
};

// The rebound drill sets this shooter's rate to zero in AdjustShootRate(), so that there is a
// rebound to catch.
struct AI_PractiseRebound_Shoot : Skill {
    explicit AI_PractiseRebound_Shoot(AISystem& system)
        : Skill(system, ePractiseRebound_Shoot, ForcedShot, {State::ePrepareToShoot, State::eShoot},
                ePractiseRebound_Idle) {}
};

}  // namespace

// Starts a new record at the present distance; values from an earlier walk would make the patience
// run out too early.
void AI_PractiseLayupDunk_Positioning::OnEnter(AIState* lastState) {
    m_nearest = DistanceToBasket(m_player);
    m_sinceHeadway = Number::zero;
    PlayerTryMoveToTarget(BasketPoint(m_match));
}

void AI_PractiseLayupDunk_Positioning::Update(Number fDeltaTime) {
    constexpr Number kLayupArea = Number::Parts(2, 700), kHeadway = Number::Parts(0, 100);
    constexpr Number kPatience = Number::FromInt(2);
    const Number distance = DistanceToBasket(m_player);
    m_sinceHeadway += fDeltaTime;
    // Only a gain of more than 0.1 m counts as headway, so jostling against the defender doesn't
    // restart the clock. From a record of 6 m, 5.95 m changes nothing, while 5.85 m becomes the
    // record and sets the time to zero.
    if (distance < m_nearest - kHeadway) {
        m_nearest = distance;
        m_sinceHeadway = Number::zero;
    }
    // Either 2.7 m from the basket or more than 2 seconds without headway is enough. A player held
    // up at 4 m thus still reaches the next step of the drill.
    if ((distance <= kLayupArea || m_sinceHeadway > kPatience) && onEnterLayupArea) onEnterLayupArea();
}

void AISystem_PractisePass::_BuildAIState() {
    _AddState(std::make_unique<AI_PractisePass_Idle>(*this));
    _AddState(std::make_unique<AI_PractisePass_Positioning>(*this));
    _AddState(std::make_unique<AI_PractisePass_RequireBall>(*this));
    _AddState(std::make_unique<AI_PractisePass_TraceBall>(*this));
    _AddState(std::make_unique<AI_PractisePass_Pass>(*this));
}

void AISystem_PractiseShoot::_BuildAIState() {
    _AddState(std::make_unique<AI_PractiseShoot_Idle>(*this));
    _AddState(std::make_unique<AI_PractiseShoot_TraceBall>(*this));
    _AddState(std::make_unique<AI_PractiseShoot_Pass>(*this));
}

// Defense and Block alternate by themselves. Neither leads to Positioning: the layup drill
// switches the pupil's AI to it from outside, and looks it up by its type, so it must be
// registered here.
void AISystem_PractiseLayupDunk::_BuildAIState() {
    _AddState(std::make_unique<AI_PractiseLayupDunk_Defense>(*this));
    _AddState(std::make_unique<AI_PractiseLayupDunk_Block>(*this));
    _AddState(std::make_unique<AI_PractiseLayupDunk_Positioning>(*this));
}

// The states form a ring from Idle through Positioning and Layup back to Idle, where the next try
// waits for the ball.
void AISystem_PractiseBlock::_BuildAIState() {
    _AddState(std::make_unique<AI_PractiseBlock_Idle>(*this));
    _AddState(std::make_unique<AI_PractiseBlock_Positioning>(*this));
    _AddState(std::make_unique<AI_PractiseBlock_Layup>(*this));
}

void AISystem_PractiseRebound::_BuildAIState() {
    _AddState(std::make_unique<AI_PractiseRebound_Idle>(*this));
    _AddState(std::make_unique<AI_PractiseRebound_Positioning>(*this));
    _AddState(std::make_unique<AI_PractiseRebound_Shoot>(*this));
}

}  // namespace hc
