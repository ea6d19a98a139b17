// One phase of a match, from the opening show to the end. The state machine makes one object for each and keeps it;
// entering a state again uses the same object. Every state hears every player's actions, whether it is current or not.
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
    // Marks the receiver of a pass, in every phase of the match.
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;
    virtual void GameUpdate(IM::Number fDeltaTime) {}
    virtual void OnExit() {}
    virtual bool IsCommandValid(Command command) { return true; }

    const MatchStateType m_eState;

protected:
    bool IsCurrent() const;
    // After that much match time, if this state is still the current one.
    void AfterIfCurrent(IM::Number seconds, std::function<void()> action);

    // What a phase allows its players. Computer players that begin anew forget what they had in mind.
    static void Allow(Player& player, bool actions, bool movement, bool pickup);
    static void ResetAI(Player& player);

    GameMatch& m_match;
    MatchStateMachine& m_stateMachine;
};

}  // namespace hc
