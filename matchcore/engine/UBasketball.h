// One ball in play. It knows its holder and its last thrower, and moves itself once in every game update, in one of
// three ways: along the flight that was chosen when a shot left the hand; steered towards the receiver of a pass; or
// bouncing freely. The engine subscribes to its events, and views and UI are listeners; events are raised before
// listeners are called.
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
    // Lets the basket and the match hear of shots and rebounds.
    void HangOn(UBasket& basket);

    // ---- each update
    void GameUpdate(IM::Number deltaTime);

    // ---- place and state
    const IM::Vector3& position() const { return _position; }
    void set_position(const IM::Vector3& pos);
    // Where whoever looks at it believes it to be. A pass that comes to the hands before they close is flung up or down
    // until they do; he sees it at their height.
    IM::Vector3 GetSeenPosition() const;
    // Where, and how fast, the current free flight began.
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

    // ---- what players and match states do with it
    void Tipoff(const IM::Vector3& vel);
    void ReboundingBall(const IM::Vector3& pos, const IM::Vector3& vel);
    void OnShoot(Player* shooter, core::Area area, bool bLayup, const ShootSolution* solution, SkillInstance* skill);
    void OnBeginDunk(Player* dunker);
    void OnDunk(bool goal, const IM::Vector3& vel, const IM::Vector3& pos, Player* dunker);
    void OnBlock(Player* blocker);
    void OnPass(Player* passer, Player* catcher, const IM::Vector3& interceptedPos, Player* interceptor,
                SkillInstance* skill, BallState passState);
    void OnCatch();
    void OnGrab(Player* grabber, bool bCatch);  // only from Player::GrabBall
    void OnDrop();                              // only from Player::DropBall
    void Reset();
    void OnMissCatch(Player* passer, Player* target);
    void OnInterception(const IM::Vector3& pos, const IM::Vector3& vel);
    void NotifyOnLoseBall();
    void NotifyOnBlock(Player* blocker);

    // ---- where it will be
    // At a time of its flight clock.
    IM::Vector3 GetPositionInAir(IM::Number time) const;
    // A loose ball between two times from now.
    IM::Vector3 PredictLoose(IM::Number from, IM::Number to) const;
    // Where a pass or a lob in the air is bound for. False while nobody can say.
    bool FindPassTarget(IM::Vector3& target) const;
    // The free fall from the end of the current flight down to the floor.
    ShootSolution::SShootCurve CompleteLastCurve() const;

    void AddListener(IListener* listener, int priority) { m_listeners.AddListener(listener, priority); }
    void RemoveListener(IListener* listener) { m_listeners.RemoveListener(listener); }
    // Takes over a subscription of somebody who outlives the ball, and keeps it until then.
    void Keep(Subscription subscription) { m_subscriptions.push_back(std::move(subscription)); }

    Event<UBasketball*> onHitGround, onBackboardCollision, onRimCollision, onRebound, onShoot, onShootGoal, onBlock,
        onLost, onIntercepted, onGrab, onCatch;
    Event<UBasketball*, bool> onDunk;

    GameMatch& match;
    uint32_t m_id = 0;
    bool m_special = false;
    core::Area m_shootArea = core::Area::eInvalid;
    Player* m_actor = nullptr;  // who launched it; none while held
    SkillInstance* m_castedSkill = nullptr;
    int32_t m_pt = 2;  // points of the shot: CoreConst::PT_2 or PT_3
    bool m_bGoal = false;
    bool m_isLayup = false;
    bool m_isDunk = false;
    bool m_bBlockSuccess = false;
    bool m_pickable = true;  // a blocked ball can't be picked up before it touched the ground
    int32_t m_bounceCnt = 0;
    Player* m_picker = nullptr;  // who is about to pick it up
    bool m_bReachMaxHeight = false;
    IM::Vector3 m_reboundPlacement;  // where it will come down
    IM::Vector3 curVel;
    IM::Number m_fTime;  // flight clock
    IM::Number m_fPrevTime;
    IM::Number m_ballRadius = kBallRadius;
    IM::Number tempDiff;
    MiddleAnimation middleAnimation;

    // The current pass.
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
    bool IsFlung(IM::Vector3& hands) const;

    ListenerList<IListener> m_listeners;
    BallState _ballState = BallState::eNone;
    Player* _owner = nullptr;
    ShotFlight _shootSolution;
    IM::Vector3 _position;
    IM::Vector3 _initPos;
    IM::Vector3 _initVel;
    IM::Number m_fPickSaverTime;                    // age of the picker's claim
    mutable LoseBallSimulator m_loseBallSimulator;  // keeps its last result
    std::vector<Subscription> m_subscriptions;
    bool m_touchedGround = false;  // in this free flight
};

}  // namespace hc
