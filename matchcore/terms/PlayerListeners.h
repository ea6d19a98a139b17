// The listener interfaces of a player. MatchListeners.h has the rules for listeners.
#pragma once

#include <string>
#include <variant>

#include "base/ListenerList.h"
#include "matchcore/terms/AnimEvent.h"
#include "matchcore/terms/PlayerTypes.h"

namespace hc {

class Player;
class PlayerState;
class PlayerStatistics;
class SkillBuff;
class UBasketball;

class IPlayerListener : public Listener {
public:
    virtual void OnPositioned() {}
    virtual void OnRotated() {}
    virtual void OnScaled() {}
    virtual void OnStatisticsUpdated(StatisticsType type, PlayerStatistics* playerStatistics) {}
    virtual void OnInsufficientStamina() {}
    virtual void OnGrabBall(UBasketball* ball, bool bCatch) {}
    virtual void OnDropBall(UBasketball* ball) {}
    virtual void OnBuffStateChanged(SkillBuff* buff) {}
    virtual void OnEvent(PlayerEventType type, Player* player) {}
};

// Listens to a PlayerStateMachine.
class IPlayerStateListener : public Listener {
public:
    // `lastState` is the previous state in the same layer as `state`, or nullptr.
    virtual void PreEnterState(PlayerState* lastState, PlayerState* state) {}
    virtual void OnEnterState(PlayerState* lastState, PlayerState* state) {}
    virtual void OnActionDone() {}
    virtual void OnExitState(PlayerState* state) {}
    // A defender has run into the screen that this player sets.
    virtual void OnCollided(Player* collidedPlayer) {}
};

// The data of a player's action event: nothing, whether a shot was open, the name of an animation clip, or the player
// whose miss was rebounded.
using AnimEventContext = std::variant<std::monostate, bool, std::string, Player*>;

// Listens to a PlayerActionEventHandler.
class IActionEventListener : public Listener {
public:
    virtual void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) = 0;
};

}  // namespace hc
