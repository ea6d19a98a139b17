/*
 * Places its object over a player's head on each update, relative to the HUD.
 */
#include "client/hud/tips/UITracePlayer.h"

#include "client/hud/HudParts.h"
#include "client/hud/IMatchUI.h"
#include "client/views/MatchView.h"
#include "client/views/players/PlayerView.h"

namespace hc {

void UITracePlayer::Reset(MatchView* matchView, PlayerView* playerView) {
    _matchView = matchView;
    _playerView = playerView;
    // Places the marker at once, so that a reused tip doesn't appear over the previous player
    // first.
    Follow();
}

void UITracePlayer::Follow() {
    // Without a view or HUD, the marker stays where it is.
    if (!_matchView || !_playerView || !_matchView->m_uiMatch) return;
    PlaceOverHead(object(), *_playerView, _matchView->m_uiMatch->transform());
}

}  // namespace hc
