// The listener interfaces of a match and its objects. By default, the functions do nothing.
//
// Views, sound and HUD only watch the match, and never change it. They derive from Onlooker, so that their exceptions
// are caught. Otherwise an exception could interrupt the match's update on one machine only, and cause a desync.
//
// Listeners that belong to the rules may change the match: some classes of the engine, and the practice modes. For most
// of its rules, however, the engine uses Event members, such as UBasketball::onShoot.
#pragma once

#include <string>

#include "base/ListenerList.h"
#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/Command.h"
#include "matchcore/terms/SkillTypes.h"

namespace hc {

class GameMatch;
class MatchState;
class Player;
class UBasket;
class UBasketball;
enum class ShootCurveType : int32_t;

class IGameMatchListener : public Listener {
public:
    virtual void OnBegin() {}
    virtual void OnPlayerBuilt(Player* player) {}
    virtual void OnMainRoleChanged(const std::string& acc_id, Player* prevMainRole, Player* curMainRole) {}
    virtual void OnScoreChanged(bool isHome, int32_t delta) {}
    virtual void OnCriticalShoot(bool isMatchOver) {}
    virtual void OnSwitchRole() {}
    virtual void OnCheckBall() {}
    virtual void OnEndCheckBall() {}
    virtual void OnSkillFailed(Player* player, Command cmd, SkillFailReason reason) {}
};

class IGameSceneListener : public Listener {
public:
    virtual void OnBallCreated(UBasketball* ball) {}
    virtual void OnBallDestroyed(UBasketball* ball) {}
};

class IGameTimeListener : public Listener {
public:
    virtual void OnToggleMatchTimeEnable(bool enable) {}
    virtual void OnToggleAttackTimeEnable(bool enable) {}
    virtual void OnSetAttackTime(IM::Number attackTime) {}
    virtual void OnMatchTimeUp() {}
    virtual void OnAttackTimeUp() {}
};

// Listens to a MatchStateMachine.
class IMatchStateListener : public Listener {
public:
    virtual void OnEnterState(MatchState* lastState, MatchState* state) {}
    virtual void OnExitState(MatchState* state) {}
};

class IBasketListener : public Listener {
public:
    virtual void OnGoal(UBasket* basket, UBasketball* ball) {}
    virtual void OnNoGoal(UBasket* basket, UBasketball* ball) {}
    virtual void OnRimCollision(UBasket* basket, UBasketball* ball) {}
};

class IBasketballListener : public Listener {
public:
    virtual void OnOwnerChanged(Player* prevOwner, Player* curOwner, bool bCatchBall) {}
    virtual void OnShootSolutionAssigned() {}
    virtual void OnPositioned() {}  // the ball was set to a position; not raised for its own movement
    virtual void OnTipoff() {}
    virtual void OnShoot() {}
    virtual void OnDunk() {}
    virtual void OnRebound() {}
    virtual void OnBlock(Player* blocker) {}
    virtual void OnPass() {}
    virtual void OnCatch() {}
    virtual void OnGrab() {}
    virtual void OnDrop() {}
    virtual void OnHitGround(int32_t bounceCount) {}
    virtual void OnLoseBall() {}
    virtual void OnLoseBallStop() {}
    virtual void OnRimCollision(const IM::Vector3& deltaVel) {}
    virtual void OnRimCircle(const IM::Vector3& velocity, ShootCurveType type) {}
    virtual void OnBackboardCollision(const IM::Vector3& deltaVel) {}
    virtual void OnReset() {}
    virtual void OnMissCatch() {}
    virtual void OnInterception() {}
    virtual void OnReboundingBall() {}
};

}  // namespace hc
