#include "client/hud/states/MatchVerdict.h"

#include "client/common/Texts.h"
#include "client/ui/Screens.h"
#include "client/views/MatchView.h"
#include "matchcore/players/Player.h"
#include "stage/widgets/Label.h"

namespace hc {

void MatchVerdict::OnEnabled() {
    const MatchView* const view = MatchView::Current();
    const Player* const me = view ? view->mainRole() : nullptr;
    const bool isDraw = view && view->isLevel();
    const bool hasWon = !isDraw && me && me->m_team == view->GetWinTeam();
    PartOf<Label>(object(), "Sprite/Words")
        .set_text(CommonFunction::GetConstString(isDraw   ? "MATCH_DRAW"
                                                 : hasWon ? "MATCH_WON"
                                                          : "MATCH_OVER"));
    PartOf(object(), "Confetti").SetActive(hasWon);
}

}  // namespace hc
