// What can be heard from a match and its objects. The engine itself hangs on the events of these objects; views,
// sound, HUD and practice listen here, and never change the match. Every operation does nothing unless it is
// overridden. Those outside the engine are Onlookers: an exception would cut the turn short on one machine alone.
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

// GameMatch::IListener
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

// GameScene::IListener
class IGameSceneListener : public Listener {
public:
    virtual void OnBallCreated(UBasketball* ball) {}
    virtual void OnBallDestroyed(UBasketball* ball) {}
};

// GameTime::IListener
class IGameTimeListener : public Listener {
public:
    virtual void OnToggleMatchTimeEnable(bool enable) {}
    virtual void OnToggleAttackTimeEnable(bool enable) {}
    virtual void OnSetAttackTime(IM::Number attackTime) {}
    virtual void OnMatchTimeUp() {}
    virtual void OnAttackTimeUp() {}
};

// MatchStateMachine::IListener
class IMatchStateListener : public Listener {
public:
    virtual void OnEnterState(MatchState* lastState, MatchState* state) {}
    virtual void OnExitState(MatchState* state) {}
};

// UBasket::IListener
class IBasketListener : public Listener {
public:
    virtual void OnGoal(UBasket* basket, UBasketball* ball) {}
    virtual void OnNoGoal(UBasket* basket, UBasketball* ball) {}
    virtual void OnRimCollision(UBasket* basket, UBasketball* ball) {}
};

// UBasketball::IListener
class IBasketballListener : public Listener {
public:
    virtual void OnOwnerChanged(Player* prevOwner, Player* curOwner, bool bCatchBall) {}
    virtual void OnShootSolutionAssigned() {}
    virtual void OnPositioned() {}  // set to a place; not the movement of each update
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
