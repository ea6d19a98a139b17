#include "client/hud/states/MatchVerdict.h"

#include "client/common/Texts.h"
#include "client/ui/Screens.h"
#include "client/views/MatchView.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/players/Player.h"
#include "stage/widgets/Label.h"

namespace hc {

void MatchVerdict::OnEnabled() {
    const MatchView* const view = MatchView::Current();
    const Player* const me = view ? view->mainRole() : nullptr;
    // The small games have no overtime. Against a computer a draw is lost; persons have both won, and none.
    const bool isDraw = view && view->match()->isPVP() && view->match()->IsDraw();
    const bool hasWon = !isDraw && me && me->m_team == view->GetWinTeam();
    PartOf<Label>(object(), "Sprite/Words")
        .set_text(CommonFunction::GetConstString(isDraw   ? "MATCH_DRAW"
                                                 : hasWon ? "MATCH_WON"
                                                          : "MATCH_OVER"));
    PartOf(object(), "Confetti").SetActive(hasWon);
}

}  // namespace hc
