/*
 * Sets the banner's words, score and confetti from the current match's view whenever the component
 * is enabled. Without a view, it says that the match is over, and leaves the score's label
 * unchanged.
 */
#include "client/hud/states/MatchVerdict.h"

#include <string>
#include <utility>

#include "base/Format.h"
#include "client/common/Texts.h"
#include "client/ui/Screens.h"
#include "client/views/MatchView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "stage/widgets/Label.h"

namespace hc {

namespace {

// Returns the final score. The player's own score comes first. In a block storm, the rival has none.
std::string ScoreOf(const GameMatch& match, const Player* me) {
    int32_t mine = match.m_homeScore(), theirs = match.m_awayScore();
    if (match.matchType() == core::MatchType::MT_BLOCK_STORM) return std::to_string(mine);
    // The engine counts by home and away. At 21 for home and 18 for away, an away player reads "18
    // : 21", and a player without a role reads "21 : 18".
    if (me && me->m_team->m_side == TeamSide::eAway) std::swap(mine, theirs);
    return Format("{0} : {1}", mine, theirs);
}

}  // namespace

void MatchVerdict::OnEnabled() {
    const MatchView* const view = MatchView::Current();
    const Player* const me = view ? view->mainRole() : nullptr;
    const bool isDraw = view && view->isLevel();
    // A draw is ruled out first, so the winning team is compared only if there is one.
    const bool hasWon = !isDraw && me && me->m_team == view->GetWinTeam();
    PartOf<Label>(object(), "Sprite/Words")
        .set_text(CommonFunction::GetConstString(isDraw   ? "MATCH_DRAW"
                                                 : hasWon ? "MATCH_WON"
                                                          : "MATCH_OVER"));
    if (view) PartOf<Label>(object(), "Sprite/Line").set_text(ScoreOf(*view->match(), me));
    PartOf(object(), "Confetti").SetActive(hasWon);
}

}  // namespace hc
