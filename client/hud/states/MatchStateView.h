// Base class of the views of match phases. Each has the match's view, and the phase that it shows.
#pragma once

#include "client/views/IMatchStateView.h"

namespace hc {

class GameMatch;
class MatchState;

class MatchStateView : public IMatchStateView {
public:
    void set_matchView(MatchView* matchView) override { _matchView = matchView; }
    MatchStateType state() const override { return m_state; }
    void Update(float deltaTime) override {}

protected:
    explicit MatchStateView(MatchStateType state) : m_state(state) {}

    GameMatch& match() const;
    // Returns the engine's state object for this phase.
    template <class T>
    T& engineState() const {
        return dynamic_cast<T&>(FindEngineState());
    }
    void TakeCrownOff() const;
    void LogScorer() const;  // call this only in the phases eGoal and eGoalSpecial

    MatchView* _matchView = nullptr;

private:
    MatchState& FindEngineState() const;

    const MatchStateType m_state;
};

}  // namespace hc
