// The state machine that takes a match through its phases. While a state is being entered, it may start a transition to
// another state. This inner transition is completed first. The listeners are then notified twice that the match has
// entered the other state: by the inner transition, and by the outer one.
#pragma once

#include <array>
#include <memory>

#include "base/ListenerList.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/terms/MatchListeners.h"

namespace hc {

class MatchStateMachine {
public:
    using IListener = IMatchStateListener;

    explicit MatchStateMachine(GameMatch& owner) : m_owner(owner) {}
    virtual ~MatchStateMachine() = default;
    virtual void CreateStates();

    MatchState* GetState(MatchStateType state) const;  // nullptr if there is no such state
    // Enters a state. Does nothing if it is already current, unless `bForceChange`. Returns false if there is no such
    // state.
    bool SetState(MatchStateType eNewState, bool bForceChange = false);
    void GameUpdate(IM::Number fDeltaTime);

    void AddListener(IListener* listener, int priority) { m_listeners.AddListener(listener, priority); }
    void RemoveListener(IListener* listener) { m_listeners.RemoveListener(listener); }
    const auto& states() const { return m_arStateList; }

    GameMatch& m_owner;
    MatchState* m_curState = nullptr;

protected:
    std::array<std::unique_ptr<MatchState>, static_cast<size_t>(MatchStateType::eMax)> m_arStateList;

private:
    ListenerList<IListener> m_listeners;
};

}  // namespace hc
