// The state machine of a player. He can be in two states at the same time, one in the movement layer and one in the
// action layer. SetState leaves both states and enters the new one. SetParallalState changes only the new state's own
// layer, as for a pass while running. Each state is one object, created with the player and reused.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <set>

#include "base/ListenerList.h"
#include "matchcore/terms/PlayerListeners.h"
#include "matchcore/terms/PlayerStateType.h"
#include "matchcore/terms/PseudoRandom.h"
#include "matchcore/terms/TraceType.h"

namespace hc {

class Player;
class PlayerState;
class SkillInstance;

class PlayerStateMachine {
public:
    using IListener = IPlayerStateListener;

    // The player must already have a match, because his states refer to its basket.
    explicit PlayerStateMachine(Player& owner);
    ~PlayerStateMachine();

    PlayerState* GetState(PlayerStateType state) const;  // nullptr if no state has this type
    template <class T>
    T* GetState(PlayerStateType state) const {
        return dynamic_cast<T*>(GetState(state));
    }
    // Returns the state in the action layer or, if there is none, the one in the movement layer.
    PlayerState* m_curState() const;
    PlayerState* GetCurState(ParallalLayer layer) const { return m_parallelStates[static_cast<size_t>(layer)]; }
    PlayerStateType curStateType() const;  // 0 (no enumerator) before the first state
    // Whether m_curState() has this type. During an action, this is false for the state in the movement layer.
    bool IsIn(PlayerStateType state) const;
    bool IsRunning() const;
    bool IsInParallelState() const;

    // Returns false if the state doesn't exist, or if the player is passing and still has the ball. Only the states for
    // standing and running (eStand and eRun) can interrupt such a pass.
    bool SetState(PlayerStateType state, bool bForceChange = false) { return SetState(GetState(state), bForceChange); }
    bool SetState(PlayerState* newState, bool bForceChange = false);
    // Returns false only if the state doesn't exist. Unlike SetState, this lets any action interrupt a pass.
    bool SetParallalState(PlayerStateType state, bool bForceChange = false) {
        return SetParallalState(GetState(state), bForceChange);
    }
    bool SetParallalState(PlayerState* newState, bool bForceChange = false);
    // Replaces the object for a state. The old object is kept, because it may be the current state.
    void ReplaceState(std::unique_ptr<PlayerState> state);

    void Update(IM::Number fDeltaTime);
    // Returns whether the player keeps running while he passes with `skill`.
    bool IsMatchRunPassCondition(const SkillInstance* skill) const;
    // Sets the playing speed of the running and defending clips to 1. When a running clip starts, its playing speed is
    // set to match the player's speed, but a defending clip keeps 1. This is a rule of the match, and must stay.
    void InitAnimMovementSpeed();

    void AddListener(IListener* listener, int priority) { m_listeners.AddListener(listener, priority); }
    void RemoveListener(IListener* listener) { m_listeners.RemoveListener(listener); }
    template <class... Params, class... Args>
    void Notify(void (IListener::*event)(Params...), const Args&... args) {
        m_listeners.Notify(event, args...);
    }

    Player& m_owner;
    std::function<void(PlayerState* lastState, PlayerState* newState)> onStateChanged;
    PseudoRandom attackRandom;
    std::set<uint32_t> allSkillIDs;  // ids of all skills that the player has used in this match

private:
    void Leave(PlayerState& state);
    void Enter(PlayerState* lastState, PlayerState& newState, TraceType trace);

    ListenerList<IListener> m_listeners;
    std::array<PlayerState*, static_cast<size_t>(ParallalLayer::eMax)> m_parallelStates{};
    std::array<std::unique_ptr<PlayerState>, static_cast<size_t>(PlayerStateType::eMax)> m_arStateList;
    std::vector<std::unique_ptr<PlayerState>> m_replacedStates;
};

}  // namespace hc
