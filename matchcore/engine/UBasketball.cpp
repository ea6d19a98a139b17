/*
 * Moves the ball and tells subscribers what happens to it. Players and match states call the
 * action methods, which set the state, owner and flight. GameUpdate() then moves the ball
 * accordingly: towards a pass target, with its owner, along a planned shot, or as a loose ball. A
 * finished shot hands its final position and velocity to the free flight, which is simulated from
 * _initPos and _initVel. Both kinds of flight share the clock m_fPrevTime and m_fTime, so whoever
 * changes the flight must mind what the clock holds.
 */
#include "matchcore/engine/UBasketball.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/ProfileTool.h"
#include "matchcore/actions/AlleyoopDunk.h"
#include "matchcore/actions/CatchHelper.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/terms/KeyFrameNames.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Math;
using IM::Number;
using IM::Vector3;

namespace {

// Height of the predicted landing point, used in place of the computed one.
constexpr Number kGroundHeight = Number::Parts(0, 10);

}  // namespace

UBasketball::UBasketball(GameMatch& match_) : match(match_), m_loseBallSimulator(match_.shootSimulation) {}

void UBasketball::ConnectTo(UBasket& basket) {
    // The subscriptions capture the basket by address, so it must live as long as they can fire.
    UBasket* b = &basket;
    m_subscriptions.push_back(onShootGoal.Add([b](UBasketball* ball) { b->OnGoal(ball); }));
    m_subscriptions.push_back(onRebound.Add([b](UBasketball* ball) { b->OnNoGoal(ball); }));
    m_subscriptions.push_back(onRebound.Add([this](UBasketball* ball) { match.OnRebound(ball); }));
    m_subscriptions.push_back(onRimCollision.Add([b](UBasketball* ball) { b->OnRimCollision(ball); }));
    m_subscriptions.push_back(onDunk.Add([b](UBasketball* ball, bool goal) { b->OnDunk(ball, goal); }));
}

// -------------------------------------------------------------------------------------------------- position and state

void UBasketball::set_position(const Vector3& pos) {
    _position = pos;
    m_listeners.Notify(&IListener::OnPositioned);
}

// Replaces just the height of a pass that has left its path. _position keeps the simulated value,
// so the movement of the ball isn't affected.
Vector3 UBasketball::GetSeenPosition() const {
    Vector3 hands;
    return IsOffCourse(hands) ? Vector3{_position.x, hands.y, _position.z} : _position;
}

void UBasketball::set_initPos(const Vector3& pos) {
    _initPos = pos;
    set_position(pos);
}

void UBasketball::SetInitPos(const Vector3& pos) {
    set_initPos(pos);
    set_position(pos);
}

void UBasketball::set_m_ballState(BallState state) {
    _ballState = state;
    // Outside free flight, the gravity factor shared through the match's simulation goes back to
    // its default. Code that assigns eLoseBall or eRebound directly to _ballState bypasses
    // nothing, because this setter does no more than the assignment for these two.
    if (state != BallState::eLoseBall && state != BallState::eRebound) {
        match.shootSimulation.gFixed = ShootSimulation::DEFAULT_GRAVITY_FACTOR;
    }
}

void UBasketball::set_m_owner(Player* owner) {
    // The new owner is stored before the listeners are called, so they can read him from the ball
    // and receive the previous one as an argument.
    Player* previous = std::exchange(_owner, owner);
    m_listeners.Notify(&IListener::OnOwnerChanged, previous, owner, false);
}

void UBasketball::set_m_shootSolution(const ShotFlight& flight) {
    // Assigning the same solution again must not restart a flight that is under way, nor notify
    // anyone.
    if (flight.get() == _shootSolution.get()) return;
    _shootSolution = flight;
    // A new flight starts at time 0. Removing a flight keeps the clock, because UpdateShot()
    // carries its remainder over into the free flight.
    if (flight) m_fTime = m_fPrevTime = Number::zero;
    m_listeners.Notify(&IListener::OnShootSolutionAssigned);
}

// Leaves the clock alone. ReboundingBall() sets it to 0 itself, while UpdateShot() needs the time
// that is left over from the shot.
void UBasketball::StartFreeFlight(const Vector3& pos, const Vector3& vel) {
    set_initPos(pos);
    set_initVel(vel);
    m_touchedGround = false;
}

// --------------------------------------------------------------------------------- actions of players and match states

void UBasketball::Tipoff(const Vector3& vel) {
    // The start position isn't passed in: the flight begins at whatever _initPos holds.
    set_initVel(vel);
    m_touchedGround = false;
    m_fTime = Number::zero;
    _ballState = BallState::eRebound;
    m_listeners.Notify(&IListener::OnTipoff);
}

void UBasketball::ReboundingBall(const Vector3& pos, const Vector3& vel) {
    StartFreeFlight(pos, vel);
    m_fTime = Number::zero;
    _ballState = BallState::eRebound;
    // The prediction reads both the clock and the state, so they are set before this call.
    CalcReboundPlacementPos(vel, pos);
    m_picker = nullptr;
    m_listeners.Notify(&IListener::OnReboundingBall);
}

void UBasketball::OnShoot(Player* shooter, core::Area area, bool bLayup, const ShootSolution* solution,
                          SkillInstance* skill) {
    m_castedSkill = skill;
    set_m_shootSolution(ShotFlight(solution));
    set_m_ballState(BallState::eUseBall_Shoot);
    m_pt = area == core::Area::eFar ? CoreConst::PT_3 : CoreConst::PT_2;
    m_actor = shooter;
    m_isDunk = false;
    m_isLayup = bLayup;
    m_picker = nullptr;
    Vector3 hand;
    // If the hand's position isn't available, the ball keeps its own, and the flight is planned
    // from there.
    if (shooter->GetNodeCurWorldPos(SampleNode::Ball, hand)) _position = hand;
    const UBasket& basket = *match.mCurScene->mBasket;
    // A false result ends the call without announcing the shot: state, thrower and points remain
    // set, but neither onShoot nor the listeners' OnShoot is raised.
    if (!match.shootSimulation.ReplaceFlight(match.tables->flights, basket.m_vShootTarget(), basket.m_rim.radius,
                                             m_ballRadius, _position, *match.m_random, _shootSolution)) {
        return;
    }
    // The start is written to the ball's own flight handle, not to the solution that it refers to.
    _shootSolution.m_vStartPos = _position;
    onShoot(this);
    m_listeners.Notify(&IListener::OnShoot);
}

void UBasketball::OnBeginDunk(Player* dunker) {
    set_m_ballState(BallState::eUseBall_Shoot);
    // The value of a dunk is fixed at its beginning. OnDunk() later supplies the dunker and the
    // outcome.
    m_pt = CoreConst::PT_2;
}

void UBasketball::OnDunk(bool goal, const Vector3& vel, const Vector3& pos, Player* dunker) {
    m_actor = dunker;
    StartFreeFlight(pos, vel);
    m_bGoal = goal;
    m_isLayup = false;
    // Must be set before onRebound is raised below. The basket checks it there and ignores the
    // report, so that a missed dunk isn't counted as a missed shot too.
    m_isDunk = true;
    m_picker = nullptr;
    // A miss is reported as a rebound, then as a dunk, then as a rim collision. The state changes
    // first, so subscribers already see a rebound.
    if (!goal) {
        _ballState = BallState::eRebound;
        onRebound(this);
        m_listeners.Notify(&IListener::OnRebound);
    }
    onDunk(this, goal);
    m_listeners.Notify(&IListener::OnDunk);
    if (!goal) {
        onRimCollision(this);
        m_listeners.Notify(&IListener::OnRimCollision, vel);
    }
    CalcReboundPlacementPos(vel, pos);
}

void UBasketball::OnBlock(Player* blocker) {
    // Without a solution, GameUpdate() treats the ball as being in free flight from _initPos with
    // _initVel. Both must describe the deflected ball before this method is called, and the
    // prediction below uses them too.
    set_m_shootSolution(ShotFlight());
    m_touchedGround = false;
    _ballState = BallState::eLoseBall;
    // A blocked ball becomes pickable again in OnGroundContact().
    m_pickable = false;
    onBlock(this);
    NotifyOnBlock(blocker);
    CalcReboundPlacementPos(_initVel, _initPos);
}

void UBasketball::NotifyOnBlock(Player* blocker) {
    m_listeners.Notify(&IListener::OnBlock, blocker);
}
void UBasketball::NotifyOnLoseBall() {
    m_listeners.Notify(&IListener::OnLoseBall);
}

// Ends the pass for thrower and catcher, but doesn't touch the owner or the flight. OnGrab() is
// the method that hands the ball over.
void UBasketball::OnCatch() {
    set_m_ballState(BallState::eUseBall);
    m_actor = nullptr;
    ForgetCatcher();
    m_listeners.Notify(&IListener::OnCatch);
}

void UBasketball::OnGrab(Player* grabber, bool bCatch) {
    match.m_gameTime->m_count24TimeStop = false;
    // The shot ends here, before the new owner is set, so listeners that hear of the owner no
    // longer find a flight.
    set_m_shootSolution(ShotFlight());
    m_bReachMaxHeight = false;
    set_m_owner(grabber);
    m_actor = nullptr;
    set_m_ballState(BallState::eUseBall);
    m_bounceCnt = 0;
    m_bBlockSuccess = false;
    m_bGoal = false;
    m_picker = nullptr;
    set_initVel(Vector3::zero);
    (bCatch ? onCatch : onGrab)(this);
    // The flag selects which of two notifications goes out. The changes above are the same for a
    // catch and a grab.
    m_listeners.Notify(bCatch ? &IListener::OnCatch : &IListener::OnGrab);
}

void UBasketball::OnDrop() {
    if (!_owner) {
        Debug::LogError("Basketball.OnDrop, owner is null.");
        return;
    }
    set_position(Vector3::zero);
    m_castedSkill = nullptr;
    set_m_owner(nullptr);
    BecomeLoose();
    m_listeners.Notify(&IListener::OnDrop);
}

void UBasketball::Reset() {
    set_position(Vector3::zero);
    m_castedSkill = nullptr;
    if (_owner) _owner->DropBall();
    BecomeLoose();
    m_listeners.Notify(&IListener::OnReset);
}

// Makes the ball loose, and clears its thrower, catcher and flight.
void UBasketball::BecomeLoose() {
    m_bounceCnt = 0;
    m_actor = nullptr;
    m_touchedGround = false;
    _ballState = BallState::eLoseBall;
    m_fPrevTime = m_fTime = Number::zero;
    m_picker = nullptr;
    m_interceptor = nullptr;
    ForgetCatcher();
    // Comes last because it notifies listeners, who then find the other fields already cleared.
    set_m_shootSolution(ShotFlight());
}

// Clears the catcher, who then no longer waits for a pass.
void UBasketball::ForgetCatcher() {
    if (m_catcher) m_catcher->m_bToCatch = false;
    m_catcher = nullptr;
}

void UBasketball::OnMissCatch(Player* passer, Player* target) {
    // A pass that arrives before the catcher's hands close continues to fall, and may bounce up from the floor. If it
    // then rises or falls faster than this (metres per second), it would leave the screen. So it is moved to the height
    // of the catcher's hands, and drops from there.
    constexpr Number kFastestRise = Number::FromInt(7);
    constexpr Number kFastestFall = Number::FromInt(12);
    // Position and velocity are gathered before Reset(), which moves the ball to the origin and
    // clears the catcher and interceptor that FindPassTarget() needs.
    Vector3 pos = _position;
    Vector3 vel = MatchUtils::HorizonalNormalized(target->position(), passer->position()) * m_passSpeed;
    vel.y = m_verticalVel;
    const bool isTooFast = vel.y > kFastestRise || vel.y < -kFastestFall;
    if (Vector3 hands; FindPassTarget(hands) && (isTooFast || IsOffCourse(hands))) {
        pos.y = hands.y;
        vel.y = Number::zero;
    }
    Reset();
    StartFreeFlight(pos, vel);
    _ballState = BallState::eLoseBall;
    m_listeners.Notify(&IListener::OnMissCatch);
}

void UBasketball::OnInterception(const Vector3& pos, const Vector3& vel) {
    StartFreeFlight(pos, vel);
    _ballState = BallState::eLoseBall;
    m_listeners.Notify(&IListener::OnInterception);
}

// ------------------------------------------------------------------------------------------------------------- updates

void UBasketball::GameUpdate(Number deltaTime) {
    UpdatePicker(deltaTime);
    // Passes advance step by step in PassToTarget() and don't use the flight clock, so the rest is
    // skipped. While no target is known, the ball stays where it is.
    if (_ballState == BallState::eUseBall_Alleyoop || _ballState == BallState::eUseBall_Pass) {
        Vector3 target;
        if (FindPassTarget(target)) PassToTarget(target, deltaTime);
        return;
    }
    if (_ballState != BallState::eUseBall_Shoot) m_bReachMaxHeight = false;
    // Returns before the clock advances, so a resting ball costs no simulation and its time stands
    // still.
    if (curVel == Vector3::zero && _ballState == BallState::eLoseBall) return;  // the ball is at rest
    m_fPrevTime = m_fTime;
    m_fTime += deltaTime;
    // A held ball follows its owner and keeps the clock at 0. A shot that is assigned while he
    // still has the ball therefore starts from its beginning once he lets go.
    if (_owner) {
        _position = _owner->position();
        m_fTime = Number::zero;
    } else if (_shootSolution) {
        UpdateShot();
    } else {
        UpdateLoose();
    }
}

// Clears m_picker, the player who has claimed the ball, if he doesn't get it within a second.
void UBasketball::UpdatePicker(Number deltaTime) {
    if (!m_picker) {
        // Clearing m_picker also clears the timer, at the next update. While somebody owns the
        // ball, the timer neither advances nor restarts.
        m_fPickSaverTime = Number::zero;
    } else if (!_owner) {
        m_fPickSaverTime += deltaTime;
    }
    if (m_fPickSaverTime > Number::one) m_picker = nullptr;
}

void UBasketball::UpdateShot() {
    // Works on a copy, because the subscribers called below may replace the member while its data
    // is still being read.
    const ShotFlight flight = _shootSolution;
    // An upward speed v is used up after v / g. With v = 8 and g = 10, the ball counts as past its
    // highest point after 0.8 seconds.
    m_bReachMaxHeight = m_fTime > flight->m_vInitVel.y / -Vector3::gravity.y;
    // Ends when the interval from the previous to the current time holds no further event, or as
    // soon as one has been handled.
    for (int32_t i = 0;; ++i) {
        const std::optional<ShootEvent> event = flight.GetEvent(m_fPrevTime, m_fTime, i);
        if (!event || OnFlightEvent(*event)) break;
    }
    if (const std::optional<Vector3> pos = flight.GetPosition(m_fTime)) {
        _position = *pos;
        const auto& curves = flight->m_ShootCurveList;
        // The state changes when the first curve is over and others follow. A flight with a single
        // curve doesn't get eOnBasket here.
        if (curves.size() >= 2 && m_fTime >= curves[0].GetfTime()) set_m_ballState(BallState::eOnBasket);
        return;
    }
    // The flight is over. The rest of this update counts as time of the free flight that follows.
    m_fTime -= flight->m_fTime;
    StartFreeFlight(flight->m_vFinPos, flight->m_vFinVel);
    m_bGoal = flight->m_bSuccess;
    // After a goal, the state changes once the subscribers have been called, so they still see the
    // shot. After a miss it changes first, so they already see a rebound.
    if (flight->m_bSuccess) {
        onShootGoal(this);
        _ballState = BallState::eLoseBall;
    } else {
        _ballState = BallState::eRebound;
        onRebound(this);
    }
    // Removed after the events, so subscribers can still read the flight. The clock survives this:
    // if a flight of 1.2 seconds ends at time 1.25, the free flight continues at 0.05.
    set_m_shootSolution(ShotFlight());
    tempDiff = Number::zero;
    CalcReboundPlacementPos(_initVel, _initPos);
}

// Handles an event of a flight. Returns false if the ball ignores the event: UpdateShot() then continues with the next
// one. So an update handles at most one contact.
bool UBasketball::OnFlightEvent(const ShootEvent& event) {
    const auto countSkill = [this] {
        // Without a skill or a thrower there is nobody to credit, but the goal is still logged.
        if (m_castedSkill && m_actor) m_actor->mStatistics->SkillUsageSuccess(m_castedSkill->skill->id, true);
        Debug::Log("Goal.");
    };
    switch (event.eventId) {
        // Credits just the skill. UpdateShot() announces the goal when the flight ends.
        case BallEvent::eGoal:
            countSkill();
            return true;
        case BallEvent::eRimGoal:
            onRimCollision(this);
            m_listeners.Notify(&IListener::OnRimCollision, event.vecDeltaV);
            // Here the goal is announced at the contact with the rim, ahead of the announcement at
            // the end of the flight.
            m_bGoal = true;
            onShootGoal(this);
            countSkill();
            return true;
        case BallEvent::eCollBoard:
            onBackboardCollision(this);
            m_listeners.Notify(&IListener::OnBackboardCollision, event.vecDeltaV);
            return true;
        case BallEvent::eCollRim:
            onRimCollision(this);
            m_listeners.Notify(&IListener::OnRimCollision, event.vecDeltaV);
            return true;
        case BallEvent::eCirlceRim:
            m_listeners.Notify(&IListener::OnRimCircle, event.vecDeltaV, event.curveType);
            return true;
        default:
            return false;
    }
}

void UBasketball::UpdateLoose() {
    const ProfileTool section("Basketball.GameUpdate.LoseBallSimulate");
    if (_ballState != BallState::eLoseBall && _ballState != BallState::eRebound) return;
    // A start velocity of zero means that no free flight has been set, as after OnGrab(), so the
    // position stays as it is.
    if (_initVel == Vector3::zero) return;
    const LoseBallSimResult& result = m_loseBallSimulator.DoSimulate(_initPos, _initVel, m_fPrevTime, m_fTime);
    // Copied from `result`, because a listener that calls PredictLoose() overwrites it.
    const size_t contacts = result.events.size();
    const bool isAtRest = result.bStop;
    Vector3 vel = result.vecVel;
    const auto inRange = [](Number n) { return Math::MIN_LENGTH <= n && n <= Math::MAX_LENGTH; };
    // The components are checked before others use them. If one is out of range, curVel and the
    // contacts below get a small replacement velocity.
    if (!inRange(vel.x) || !inRange(vel.y) || !inRange(vel.z)) {
        Debug::LogErrorFormat("Overflow, initPos:{0} initVel:{1} prevTime:{2} time:{3} vel:{4} pos:{5}", _initPos,
                              _initVel, m_fPrevTime, m_fTime, vel, result.vecPos);
        vel = {Number::zero, Number::one, Number::minus_one};
    }
    Vector3 pos = result.vecPos;
    // The bounded position is the one that the ball takes and that the contacts report.
    match.mCurScene->mGround->BoundInZone(pos);
    _position = pos;
    if (isAtRest) m_listeners.Notify(&IListener::OnLoseBallStop);
    // Once this is zero and the ball is loose, GameUpdate() stops simulating it.
    curVel = vel;
    // Contacts within the same update share its final position and velocity, but each one raises
    // the bounce count and notifies the subscribers.
    for (size_t i = 0; i < contacts; ++i) OnGroundContact(vel, pos);
    // The simulator can miss a contact with the ground. The contact is then reported when the ball comes to rest,
    // because otherwise nobody could ever pick it up.
    if (isAtRest && (!m_touchedGround || !m_pickable)) OnGroundContact(vel, pos);
}

// The first contact turns a rebound into a loose ball, ends the goal flag of a made shot, and lets
// a blocked ball be picked up.
void UBasketball::OnGroundContact(const Vector3& vel, const Vector3& pos) {
    m_touchedGround = true;
    ++m_bounceCnt;
    _ballState = BallState::eLoseBall;
    m_bGoal = false;
    m_pickable = true;
    onHitGround(this);
    m_listeners.Notify(&IListener::OnHitGround, m_bounceCnt);
    CalcReboundPlacementPos(vel, pos);
}

// --------------------------------------------------------------------------------------------------------- predictions

void UBasketball::CalcReboundPlacementPos(const Vector3& vel, const Vector3& pos) {
    const ProfileTool section("_CalcReboundPlacementPos");
    Number first, second;
    // Solves g/2 * t² + v * t + (y - r) = 0, the times at which the lowest point of the ball is at
    // height 0. With g = -10, v = 0 and y - r = 5, they are -1 and 1.
    MatchUtils::CalcSolutionQuadraticFunc(first, second, Number::half * Vector3::gravity.y, vel.y,
                                          pos.y - m_ballRadius);
    // A second root that isn't later than the clock already lies behind the ball, so the first one
    // is taken.
    const Number t = second > m_fTime ? second : first;
    Vector3 landing = Vector3::gravity * (Number::half * t * t) + vel * t + pos;
    // In other states, such as during a shot, the predicted point may lie outside the zone.
    if (_ballState == BallState::eLoseBall || _ballState == BallState::eRebound) {
        match.mCurScene->mGround->BoundInZone(landing);
    }
    m_reboundPlacement = {landing.x, kGroundHeight, landing.z};
}

// Starts from the current position and velocity instead of the start of the free flight, so both
// times count from now.
Vector3 UBasketball::PredictLoose(Number from, Number to) const {
    return m_loseBallSimulator.DoSimulate(_position, curVel, from, to).vecPos;
}

ShootSolution::SShootCurve UBasketball::CompleteLastCurve() const {
    const ProfileTool section("CompleteLastCurve");
    // Continues from the end of the planned shot, or from the start of the free flight if there is
    // no shot.
    const Vector3& pos = _shootSolution ? _shootSolution->m_vFinPos : _initPos;
    const Vector3& vel = _shootSolution ? _shootSolution->m_vFinVel : _initVel;
    ShootSolution::SShootCurve curve = match.shootSimulation.CalculateShootCurve(pos, vel);
    const Number a = curve.fY_a;
    const Number b = curve.fY_b;
    // Discriminant for the time at which the ball reaches the floor; the shift multiplies by 4.
    // With a = -5, b = 0 and c - r = 5 it is 100, so the root is 10.
    const Number under = b * b - (a << 2) * (curve.fY_c - m_ballRadius);
    if (under < Number::zero) return curve;  // the ball has landed already
    const Number root = Math::Sqrt(under);
    // With the numbers above, this gives -1, which is before the start of the curve. The next line
    // then takes the other solution, 1.
    curve.fTime = (root - b) * Number::half / a;
    if (curve.fTime < Number::zero) curve.fTime = (-b - root) * Number::half / a;
    return curve;
}

Vector3 UBasketball::GetPositionInAir(Number time) const {
    const ProfileTool section("Basketball.GetPositionInAir");
    // A ball at rest has the same position at whatever time is asked for.
    if ((_ballState == BallState::eNone || _ballState == BallState::eLoseBall) && curVel == Vector3::zero) {
        return _position;
    }
    if (const std::optional<Vector3> pos = _shootSolution.GetPosition(time)) return *pos;
    // The added curve has its own clock, which begins when the shot ends. For time 1.5 and a
    // flight of 1.2 seconds, the curve is asked for its position at 0.3.
    return CompleteLastCurve().GetPosition(_shootSolution ? time - _shootSolution->m_fTime : time);
}

// -------------------------------------------------------------------------------------------------------------- passes

// Sets `target` to the point where the receiver or an interceptor will catch the ball. Returns false while that point
// isn't known.
bool UBasketball::FindPassTarget(Vector3& target) const {
    if (_ballState == BallState::eUseBall_Alleyoop) {
        target = m_alleyoopPos;
        // OnPass() sets the point to zero before planning, so zero stands for a point that isn't
        // known yet.
        return target != Vector3::zero;
    }
    // An interceptor takes precedence over the catcher, and his point was fixed when the pass
    // began.
    if (m_interceptor) {
        target = m_interceptedPos;
        return true;
    }
    // The clip of the catch determines where the hands meet the ball, so there is no target until
    // an animation has been chosen.
    if (!m_catcher || m_catcher->m_catchHelper->catchAnimType == core::AnimType{}) return false;
    const PlayerState* catching = m_catcher->m_StateMachine->GetState(PlayerStateType::eCatch);
    Number eventTime;
    return m_catcher->m_catchHelper->GetCatchAnimBeginPos(catching->clipOf(m_catcher->m_catchHelper->catchAnimType),
                                                          target, eventTime);
}

void UBasketball::OnPass(Player* passer, Player* catcher, const Vector3& interceptedPos, Player* interceptor,
                         SkillInstance* skill, BallState passState) {
    // Reads a value from the skill, or uses the fallback: type 0, the passer's own speed, or
    // height 0.
    const auto parameter = [&](SkillSpecParam param, Number fallback) {
        return passer->GetSkillSpecValue(param, skill, fallback);
    };
    m_passType = static_cast<PassType>(parameter(SkillSpecParam::ePass_type, Number::zero).truncate());
    m_passSpeed = parameter(SkillSpecParam::ePass_speed, passer->m_speedPassBall);
    const Number height = parameter(SkillSpecParam::ePass_height, Number::zero);
    m_castedSkill = skill;
    m_actor = m_passer = passer;
    m_catcher = catcher;
    // The state must be set before planning, because PlanPass() treats a normal pass differently
    // from an alley-oop.
    set_m_ballState(passState);
    m_interceptor = interceptor;
    m_interceptedPos = interceptedPos;
    // Called after the fields of the pass are filled, as the helper is given the ball, and before
    // catchAnimType is read below to find the clip.
    if (passState == BallState::eUseBall_Pass) catcher->m_catchHelper->OnPass(*this);
    // Planning and the later corrections change the gravity of a pass, so each pass begins with
    // the normal value.
    m_gravity = Vector3::gravity.y;

    Vector3 start = _position;
    passer->GetNodeCurWorldPos(SampleNode::Ball, start);
    Vector3 target;
    Number catchTime;
    PlayerState_AlleyoopDunk* dunk = nullptr;
    if (passState == BallState::eUseBall_Alleyoop) {
        // Cleared first, so that a catcher without the alley-oop state leaves the point unknown,
        // and GameUpdate() doesn't move the ball towards an old one.
        m_alleyoopPos = Vector3::zero;
        dunk = catcher->m_StateMachine->GetState<PlayerState_AlleyoopDunk>(PlayerStateType::aAlleyoopDunk);
        if (dunk) m_alleyoopPos = target = dunk->PlanCatch(catchTime);
    } else if (passState == BallState::eUseBall_Pass) {
        // The key frame of the catch provides both the time and the place for which the pass is
        // planned.
        const PlayerState* catching = catcher->m_StateMachine->GetState(PlayerStateType::eCatch);
        const Name clip = catching->clipOf(catcher->m_catchHelper->catchAnimType);
        catchTime =
            catcher->GetAnimKeyFrameTime(PlayerStateType::eCatch, catcher->animMgr->GetSpecialAction(clip), kOnCatch);
        catcher->animMgr->GetWorldNodePos(SampleNode::Ball, catcher->animMgr->GetPlayInfo(clip), catchTime, target);
    } else {
        Debug::LogError("不存在的传球状态,请检查逻辑的正确性");
    }
    const Number flightTime = PlanPass(start, target, catchTime, height);
    // Passed on after planning, because PlanPass() may lengthen the flight to match the time of
    // the catch.
    if (dunk) dunk->PassTimeFromPasser = flightTime;
    set_position(start);
    m_listeners.Notify(&IListener::OnPass);
}

// Computes the vertical speed and the gravity with which a pass reaches its target, and returns its flight time.
Number UBasketball::PlanPass(const Vector3& start, const Vector3& target, Number catchTime, Number height) {
    const Number distance = MatchUtils::HorizonalDistance(target, start);
    Number flightTime = distance / m_passSpeed;
    m_passTime = Number::zero;
    // The ball would arrive before the hands are ready. A normal pass is sent flat at its full
    // speed; an alley-oop is slowed down to arrive on time. For 6 metres and a catch after 1.5
    // seconds, its speed becomes 4.
    if (flightTime <= catchTime) {
        if (_ballState == BallState::eUseBall_Pass) {
            m_verticalVel = m_gravity = Number::zero;  // a flat pass
            return flightTime;
        }
        m_passSpeed = distance / catchTime;
        flightTime = catchTime;
    }
    if (m_passType == PassType::Ground) {
        // Aims for the floor at half the flight time. From 1 above floor contact, with 0.5 seconds
        // to get there and a gravity of -10, the vertical speed is -2 + 2.5 = 0.5.
        const Number toGround = flightTime * Number::half;
        m_verticalVel = -(start.y - m_ballRadius) / toGround - Number::half * m_gravity * toGround;
    } else if (m_passType != PassType::Parabola) {
        m_verticalVel = Number::zero;
    } else if (height >= target.y && height >= start.y) {
        // Makes an arc whose top is at the given height. With start and target at 2, height 4 and
        // a flight time of 1, the speed is 8 and the gravity -16, so the ball rises by 2 in half a
        // second and falls back in the other half.
        const Number rise = height - start.y;
        m_verticalVel =
            (Number::one + Math::Sqrt(Number::one - (target.y - start.y) / rise)) / flightTime * Number::two * rise;
        m_gravity = -m_verticalVel * m_verticalVel / (Number::two * rise);
    } else {
        // Height 0 is the fallback for a pass without a configured height, so it isn't reported.
        if (height != Number::zero) {
            Debug::LogErrorFormat("配置的传球曲线高度({0})低于出手高度({1})或接球高度({2})", height, start.y, target.y);
        }
        // Keeps the gravity and solves for the start speed instead. To get from 1 to 2 in one
        // second with a gravity of -10, it is 1 + 5 = 6.
        m_verticalVel = (target.y - start.y) / flightTime - Number::half * m_gravity * flightTime;
    }
    return flightTime;
}

void UBasketball::PassToTarget(const Vector3& target, Number dt) {
    const Vector3 way = MatchUtils::Horizontal(target - _position);
    const Number length = way.magnitude();
    // The limit keeps the ball from overshooting the target. With 0.1 metres left and a step of
    // 0.05 seconds, the speed is 2, even if the pass is faster.
    const Vector3 velocity = way / length * Math::Min(length / dt, m_passSpeed);
    // The speed is updated at the end of the step, so the effect of gravity during the step is
    // added separately here.
    const Vector3 fall = Vector3{Number::zero, m_gravity, Number::zero} * Number::half * dt * dt;
    _position += Vector3{velocity.x, m_verticalVel, velocity.z} * dt + fall;
    // Looks one further step ahead, and reverses the speed before the centre of the ball would get
    // below the floor.
    if (_position.y + m_verticalVel * dt <= Number::zero && m_verticalVel <= Number::zero) {
        m_verticalVel = -m_verticalVel;  // a ground pass bounces off the floor
    }
    // From the top of an arc or the bounce of a ground pass, gravity is recomputed at each step.
    // This corrects the errors of earlier steps and follows a target that has shifted.
    if ((m_passType == PassType::Parabola && m_verticalVel <= Number::zero) ||
        (m_passType == PassType::Ground && m_verticalVel >= Number::zero)) {
        m_gravity = FineTuneGravity(target);
    }
    m_passTime += dt;
    m_verticalVel += m_gravity * dt;
}

Number UBasketball::FineTuneGravity(const Vector3& target) const {
    // Time left at the current pass speed, measured horizontally.
    const Number t = MatchUtils::HorizonalDistance(target, _position) / m_passSpeed;
    const Number square = t * t;
    // The square is tested because it is the divisor below. With practically no time left, the
    // pass gets no gravity.
    if (Number::Approximately(square, Number::zero)) return Number::zero;
    // Solves y + v * t + g/2 * t² = target height for g. To fall from 3 to 2 in 0.5 seconds with v
    // = 0, it is -1 * 2 / 0.25 = -8.
    return (target.y - _position.y - m_verticalVel * t) * Number::two / square;
}

// Whether a pass has left its path and shoots up or down. This has two causes: FineTuneGravity divides by the remaining
// time, which may be close to 0, and a ball that arrives before the hands close continues to rise or fall. `hands` is
// set to the point where the pass should be caught.
bool UBasketball::IsOffCourse(Vector3& hands) const {
    constexpr Number kFastest = Number::FromInt(16);  // metres per second; a normal pass is slower
    constexpr Number kFurthest = Number::two;
    // After this return, `hands` may not have been set, so read it when the result is true.
    if (_ballState != BallState::eUseBall_Pass || !FindPassTarget(hands)) return false;
    // The height is judged just within one ball radius of the hands. Farther away, a large
    // difference in height can be a normal part of the arc, so there the vertical speed alone
    // decides.
    const bool isThere = MatchUtils::HorizonalDistance(hands, _position) < m_ballRadius;
    return Math::Abs(m_verticalVel) > kFastest || (isThere && Math::Abs(hands.y - _position.y) > kFurthest);
}

}  // namespace hc
