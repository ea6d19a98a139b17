/*
 * Each lookup starts at `_matchView`, which must be set first: it leads to the match, and from
 * there to the engine's state for this view's phase.
 */
#include "client/hud/states/MatchStateView.h"

#include "base/Debug.h"
#include "client/views/MatchView.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/states/StoppageStates.h"
#include "matchcore/players/Player.h"

namespace hc {

GameMatch& MatchStateView::match() const {
    return *_matchView->match();
}

MatchState& MatchStateView::FindEngineState() const {
    return *match().m_stateMachine->GetState(m_state);
}

void MatchStateView::TakeCrownOff() const {
    const Player* const best = _matchView->mvpPlayer;
    // There may be no best player yet, or no view of him.
    if (PlayerView* const view = best ? _matchView->GetPlayerView(best->index) : nullptr) view->SetCrownState(false);
}

void MatchStateView::LogScorer() const {
    // In a phase whose state isn't a `MatchStateScored`, the cast throws `std::bad_cast`.
    if (const Player* const scorer = engineState<MatchStateScored>().m_goalOwner)
        Debug::LogFormat("Goal of {0}", *scorer);
}

}  // namespace hc
