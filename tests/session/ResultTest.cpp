#include <gtest/gtest.h>

#include "client/session/match/ResultHelperEx.h"
#include "headless/HeadlessMatch.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"

namespace hc {

// Servers expect the opponents' points multiplied a second time by the value of a basket: 4 for a two-pointer, 9 for a
// three-pointer.
TEST(CareerResult, ReportsOpponentsPointsMultipliedByBasketValue) {
    MatchSetup setup;
    setup.home.roles = setup.away.roles = {1001};
    HeadlessMatch game(setup);
    GameMatch& match = game.match();
    match.set_m_homeScore(20);
    core::MatchRoleData& box = match.m_awayTeam->GetMember(0)->mStatistics->data;
    box.near_score = 1;
    box.mid_score = 2;
    box.far_score = 1;
    const msg::EndCareerReq career = ResultHelperEx::AssembleCareerReq(match);
    EXPECT_EQ(career.score_home, 20u);
    EXPECT_EQ(career.opposite_score_near, 2u * 2);
    EXPECT_EQ(career.opposite_score_middle, 2u * 4);
    EXPECT_EQ(career.opposite_score_shoot_far, 3u * 3);
}

}  // namespace hc
