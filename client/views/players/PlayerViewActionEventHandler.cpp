/*
 * Checks the current match's running flag before passing clip sounds to the shared sound player.
 */
#include "client/views/players/PlayerViewActionEventHandler.h"

#include "client/views/MatchView.h"
#include "matchcore/engine/GameMatch.h"

namespace hc {

void PlayerViewActionEventHandler::PlaySound(MatchSoundEvent sound) {
    const MatchView* const view = MatchView::Current();
    // Without a current view, the sound plays and the null view is never dereferenced.
    if (!view || view->match()->running) MatchSoundPlayer::Instance().PlaySound(sound);
}

}  // namespace hc
