// One ball in play, with its holder and its last thrower. Each game update moves the ball. A shot follows the flight
// that was chosen when the ball left the hand. A pass is steered towards its receiver. A loose ball bounces freely.
//
// The engine subscribes to the ball's Event members, such as onShoot. Views implement IListener. When something happens
// to the ball, the engine's subscribers are called first, and then the listeners.
#pragma once

#include <vector>

#include "base/Event.h"
#include "base/ListenerList.h"
#include "matchcore/flights/LoseBallSimulator.h"
#include "matchcore/flights/ShotFlight.h"
#include "matchcore/terms/MatchListeners.h"
#include "matchcore/terms/MatchTypes.h"
#include "matchcore/terms/MiddleAnimation.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"

namespace hc {

class SkillInstance;

class UBasketball {
public:
    using IListener = IBasketballListener;
    using PassType = BallPassType;

    explicit UBasketball(GameMatch& match);
    // Subscribes the basket and the match to the ball's shots and rebounds.
    void ConnectTo(UBasket& basket);

    // ---- updates
    void GameUpdate(IM::Number deltaTime);

    // ---- position and state
    const IM::Vector3& position() const { return _position; }
    void set_position(const IM::Vector3& pos);
    // Returns the position to which players and cameras should react. A pass that arrives before the catcher's hands
    // close may shoot up or down. This function then returns the height of the hands instead of the ball's.
    IM::Vector3 GetSeenPosition() const;
    // Position and velocity at the start of the current free flight.
    const IM::Vector3& initPos() const { return _initPos; }
    void set_initPos(const IM::Vector3& pos);
    const IM::Vector3& initVel() const { return _initVel; }
    void set_initVel(const IM::Vector3& vel) { _initVel = curVel = vel; }
    void SetInitPos(const IM::Vector3& pos);
    BallState m_ballState() const { return _ballState; }
    void set_m_ballState(BallState state);
    Player* m_owner() const { return _owner; }
    void set_m_owner(Player* owner);
    const ShotFlight& m_shootSolution() const { return _shootSolution; }
    void set_m_shootSolution(const ShotFlight& flight);

    // ---- actions of players and match states
    void Tipoff(const IM::Vector3& vel);
    void ReboundingBall(const IM::Vector3& pos, const IM::Vector3& vel);
    void OnShoot(Player* shooter, core::Area area, bool bLayup, const ShootSolution* solution, SkillInstance* skill);
    void OnBeginDunk(Player* dunker);
    void OnDunk(bool goal, const IM::Vector3& vel, const IM::Vector3& pos, Player* dunker);
    void OnBlock(Player* blocker);
    void OnPass(Player* passer, Player* catcher, const IM::Vector3& interceptedPos, Player* interceptor,
                SkillInstance* skill, BallState passState);
    void OnCatch();
    void OnGrab(Player* grabber, bool bCatch);  // called only by Player::GrabBall
    void OnDrop();                              // called only by Player::DropBall
    void Reset();
    void OnMissCatch(Player* passer, Player* target);
    void OnInterception(const IM::Vector3& pos, const IM::Vector3& vel);
    void NotifyOnLoseBall();
    void NotifyOnBlock(Player* blocker);

    // ---- predictions
    // Returns the ball's position in its current flight. `time` is in seconds since that flight began.
    IM::Vector3 GetPositionInAir(IM::Number time) const;
    // Returns where a loose ball will be `to` seconds from now. `from` doesn't affect the result.
    IM::Vector3 PredictLoose(IM::Number from, IM::Number to) const;
    // Finds the point where a pass or a lob in the air will be caught. Returns false while it isn't known.
    bool FindPassTarget(IM::Vector3& target) const;
    // Returns the ball's free flight down to the floor: the current one or, during a shot, the one after the shot.
    ShootSolution::SShootCurve CompleteLastCurve() const;

    void AddListener(IListener* listener, int priority) { m_listeners.AddListener(listener, priority); }
    void RemoveListener(IListener* listener) { m_listeners.RemoveListener(listener); }
    // Keeps a subscription to this ball's events until the ball is destroyed. The subscriber must outlive the ball.
    void Keep(Subscription subscription) { m_subscriptions.push_back(std::move(subscription)); }

    Event<UBasketball*> onHitGround, onBackboardCollision, onRimCollision, onRebound, onShoot, onShootGoal, onBlock,
        onLost, onIntercepted, onGrab, onCatch;
    Event<UBasketball*, bool> onDunk;

    GameMatch& match;
    uint32_t m_id = 0;
    bool m_special = false;
    core::Area m_shootArea = core::Area::eInvalid;
    Player* m_actor = nullptr;  // last player to shoot or pass the ball; nullptr while it is held
    SkillInstance* m_castedSkill = nullptr;
    int32_t m_pt = 2;  // points of the shot: CoreConst::PT_2 or PT_3
    bool m_bGoal = false;
    bool m_isLayup = false;
    bool m_isDunk = false;
    bool m_bBlockSuccess = false;
    bool m_pickable = true;  // false after a block, and in mass ball after a goal, until the ball touches the ground
    int32_t m_bounceCnt = 0;
    Player* m_picker = nullptr;  // player who has claimed the ball, and is about to pick it up
    bool m_bReachMaxHeight = false;
    IM::Vector3 m_reboundPlacement;  // where the ball will come down
    IM::Vector3 curVel;
    IM::Number m_fTime;  // seconds since the current flight began
    IM::Number m_fPrevTime;
    IM::Number m_ballRadius = kBallRadius;
    IM::Number tempDiff;
    MiddleAnimation middleAnimation;

    // Data of the current pass.
    PassType m_passType = PassType::Parabola;
    Player* m_passer = nullptr;
    Player* m_catcher = nullptr;
    Player* m_interceptor = nullptr;
    IM::Vector3 m_interceptedPos;
    IM::Vector3 m_alleyoopPos;  // where a lob is caught
    IM::Number m_verticalVel;
    IM::Number m_gravity;
    IM::Number m_passSpeed;
    IM::Number m_passTime;

private:
    void UpdatePicker(IM::Number deltaTime);
    void UpdateShot();
    bool OnFlightEvent(const ShootEvent& event);
    void UpdateLoose();
    void OnGroundContact(const IM::Vector3& vel, const IM::Vector3& pos);
    void StartFreeFlight(const IM::Vector3& pos, const IM::Vector3& vel);
    void BecomeLoose();
    void ForgetCatcher();
    void CalcReboundPlacementPos(const IM::Vector3& vel, const IM::Vector3& pos);
    IM::Number PlanPass(const IM::Vector3& start, const IM::Vector3& target, IM::Number catchTime, IM::Number height);
    void PassToTarget(const IM::Vector3& target, IM::Number dt);
    IM::Number FineTuneGravity(const IM::Vector3& target) const;
    bool IsOffCourse(IM::Vector3& hands) const;

    ListenerList<IListener> m_listeners;
    BallState _ballState = BallState::eNone;
    Player* _owner = nullptr;
    ShotFlight _shootSolution;
    IM::Vector3 _position;
    IM::Vector3 _initPos;
    IM::Vector3 _initVel;
    IM::Number m_fPickSaverTime;                    // seconds since m_picker claimed the ball
    mutable LoseBallSimulator m_loseBallSimulator;  // mutable, because it stores its last result
    std::vector<Subscription> m_subscriptions;
    bool m_touchedGround = false;  // whether the ball has touched the ground in its current free flight
};

}  // namespace hc
