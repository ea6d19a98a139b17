/*
 * Shows a tip from the local player's grab of a special ball until his drop, which must arrive
 * while the ball still names its owner.
 */
#include "client/views/modes/MatchView_MassBall.h"

#include "client/hud/tips/MatchTipView.h"
#include "matchcore/engine/UBasketball.h"

namespace hc {

void MatchView_MassBall::OnGrabBall(UBasketball* ball, bool bCatch) {
    if (ball->m_special && ball->m_owner() == mainRole()) tipView()->ShowOpportunity();
}

void MatchView_MassBall::OnDropBall(UBasketball* ball) {
    if (ball->m_special && ball->m_owner() == mainRole()) tipView()->HideOpportunity();
}

}  // namespace hc
