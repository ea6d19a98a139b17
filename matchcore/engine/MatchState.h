// A phase of a match, such as the opening show, live play or the end. The state machine creates one object for each
// phase, and uses it again whenever the phase returns. Every state receives the action events of all players, even
// while another state is current.
#pragma once

#include <functional>

#include "matchcore/fixmath/Number.h"
#include "matchcore/terms/Command.h"
#include "matchcore/terms/MatchStateType.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

class GameMatch;
class MatchStateMachine;

class MatchState : public IActionEventListener {
public:
    using State = MatchStateType;

    MatchState(MatchStateMachine& owner, MatchStateType state);

    virtual void OnEnter(MatchState* lastState) {}
    // When a player passes, sets m_bToCatch of the receiver. Does so in every phase of the match, not only while this
    // state is current.
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;
    virtual void GameUpdate(IM::Number fDeltaTime) {}
    virtual void OnExit() {}
    virtual bool IsCommandValid(Command command) { return true; }

    const MatchStateType m_eState;

protected:
    bool IsCurrent() const;
    // Runs `action` after `seconds` of match time, if this state is then the current one.
    void AfterIfCurrent(IM::Number seconds, std::function<void()> action);

    // Sets what a player may do in this phase.
    static void Allow(Player& player, bool actions, bool movement, bool pickup);
    // Restarts the AI of a player whom the computer controls. Does nothing to other players.
    static void ResetAI(Player& player);

    GameMatch& m_match;
    MatchStateMachine& m_stateMachine;
};

}  // namespace hc
