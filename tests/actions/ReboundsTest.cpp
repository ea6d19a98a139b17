#include <gtest/gtest.h>

#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "tests/actions/Markers.h"
#include "tests/actions/Scene.h"

namespace hc {

// No random number decides this: the first player who jumps within reach gets the ball.
TEST(Rebounds, TheFirstInReachClaimsTheBall) {
    Scene scene({ANVIL}, {ANVIL});
    scene.Place(scene.attacker(), 0, 9.5);
    scene.Place(scene.defender(), 0, 11, 12);
    scene.DropMiss(0, 10);
    scene.Run(5);
    scene.Act(scene.attacker(), 8100);
    scene.Act(scene.defender(), 8100);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  ball   eRebound                                 0
    7  0      eRebound reboundF                        0
    7  1      eRebound unrebound                       0
   14  ball   held by 0                                0
   25  1      eStand defense                           0
   26  0      eHold standWithBallLR                    0
0: rebound_times 1 valid_rebound_times 1 success_rebound_times 1
1: rebound_times 1
)");
}

// The ball will come down more than 22 m from the player. Most vector functions of the match reject such a distance.
TEST(Rebounds, FailedReboundTurnsPlayerToBallFlyingFarOffCourt) {
    Scene scene({ANVIL}, {ANVIL});
    scene.Place(scene.attacker(), 8, 13);
    scene.ball().ReboundingBall({N(-8), N(1), N(1)}, {N(-11), N(5), N(-11)});
    scene.persons = {Script({{15}, {5, InputDirection::None, Command::Rebound}})};
    scene.Run(20);
    EXPECT_EQ(scene.exceptions(), 0);
    EXPECT_TRUE(scene.attacker().m_StateMachine->IsIn(PlayerStateType::eRebound)) << scene.Tell();
    EXPECT_LT(scene.attacker().forward().x, N(-0.5));
    EXPECT_LT(scene.attacker().forward().z, N(-0.5));
}

TEST(Rebounds, NobodyPutsBackABallThatFliesFarOffTheCourt) {
    Scene scene({COMET}, {ANVIL});
    scene.Place(scene.attacker(), 0, 12);
    scene.ball().ReboundingBall({N(8), N(3), N(12)}, {N(20), N(5), N(0)});
    scene.persons = {Script({{8}, {5, InputDirection::None, Command::FollowingDunk}})};
    scene.Run(20);
    EXPECT_EQ(scene.exceptions(), 0);
    EXPECT_TRUE(scene.attacker().m_StateMachine->IsIn(PlayerStateType::eStand)) << scene.Tell();
}

// The engine draws three random numbers for a tip: for its height, its distance and its direction.
TEST(Rebounds, ATipKeepsTheBallInTheAir) {
    Markers markers;
    Scene scene({ANVIL}, {NEEDLE});
    scene.Place(scene.attacker(), 0, 9.5);
    scene.DropMiss(0, 10);
    scene.Run(2);
    scene.Act(scene.attacker(), 8110);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  ball   eRebound                                 0
    4  0      eReboundingBall tipHigh                  0
   24  0      eStand stand                             3
   40  ball   eLoseBall                                3
)");
    EXPECT_EQ(markers.names, (std::vector<std::string>{"BallInitPos", "VBallPosOnRebound", "RootBallPosOnRebound"}));
}

TEST(Rebounds, BoxingOutShovesWhoeverWalksIntoHim) {
    Scene scene({NEEDLE}, {ANVIL});
    scene.Run(10);  // nobody is pushed in the first moments
    scene.Place(scene.attacker(), 0, 8);
    scene.Place(scene.defender(), 0, 9);
    scene.Act(scene.defender(), 8130, 20);
    scene.persons = {Script({{5, Stick(0)}})};
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  ball   eNone                                    0
   12  0      eRun run_PG                              0
   12  1      eBoxout boxoutStand                      0
   14  0      eBoxoutKnocked boxoutStaggerBack         0
   32  0      eStand stand                             0
)");
}

// Boxing out goes on until a turn in which no button is pressed. If a thumb rolls from one button to the next, the
// client reports a release of two turns in between (see InputReader).
TEST(Rebounds, ReboundNeedsReleaseOfBoxOutButtonFirst) {
    using enum Command;
    Scene holding({ANVIL}, {NEEDLE});
    holding.Place(holding.attacker(), 0, 9.5);
    holding.DropMiss(0, 10);
    holding.persons = {Script({{4, InputDirection::None, Boxout}, {6, InputDirection::None, Rebound}})};
    holding.Run(10);
    EXPECT_TRUE(holding.attacker().m_StateMachine->IsIn(PlayerStateType::eBoxout));

    Scene scene({ANVIL}, {NEEDLE});
    scene.Place(scene.attacker(), 0, 9.5);
    scene.DropMiss(0, 10);
    scene.persons = {Script({{4, InputDirection::None, Boxout}, {1}, {6, InputDirection::None, Rebound}})};
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  ball   eRebound                                 1
    3  0      eBoxout boxoutStand                      2
    6  0      eStand stand                             2
    8  0      eRebound reboundF                        4
   15  ball   held by 0                                4
   27  0      eHold standWithBallLR                    4
0: rebound_times 1 valid_rebound_times 1 success_rebound_times 1
)");
}

// Both players face the basket, one behind the other. Their strength and a random number decide who is pushed.
TEST(Rebounds, TwoWhoBoxOutPushEachOther) {
    Scene scene({ANVIL}, {NEEDLE});
    scene.Run(10);
    scene.Place(scene.attacker(), 0, 9);
    scene.Place(scene.defender(), 0, 8.3);
    scene.SeedLuck({Scene::Unlucky, Scene::Unlucky, Scene::Lucky});
    scene.Act(scene.attacker(), 8130, 20);
    scene.Act(scene.defender(), 8130, 20);
    scene.Run(45);
    EXPECT_EQ(scene.Tell(), R"(
    2  ball   eNone                                    0
   12  0      eBoxout boxoutStand                      2
   12  1      eBoxout boxoutStand                      2
   13  1      eBoxoutKnocked boxoutFallBack            3
   48  1      eStand stand                             3
)");
}

// A rival stands between the player and the basket. The player wins the contest, and spins round him.
TEST(Rebounds, WinnerOfBoxOutContestSpinsRoundOpponent) {
    Scene scene({ANVIL}, {NEEDLE});
    scene.Run(10);
    scene.Place(scene.attacker(), 0, 8.3);
    scene.Place(scene.defender(), 0, 9);
    scene.SeedLuck({Scene::Lucky, Scene::Lucky});
    scene.Act(scene.attacker(), 8130, 5);
    scene.Run(30);
    EXPECT_EQ(scene.Tell(), R"(
    2  ball   eNone                                    0
   12  0      eBoxoutTrunRound boxoutTurnL             3
   26  0      eStand stand                             3
)");
}

TEST(Rebounds, TheWinnerOfAPushGoesOnBoxingOut) {
    Scene scene({NEEDLE}, {ANVIL});
    scene.Run(10);
    scene.Place(scene.attacker(), 0, 9);
    scene.Place(scene.defender(), 0, 8.3);
    scene.SeedLuck({Scene::Unlucky, Scene::Unlucky, Scene::Unlucky});
    scene.Act(scene.attacker(), 8130, 5);
    Player& winner = scene.defender();
    scene.Act(winner, 8130);
    for (int turn = 0; turn < 25; ++turn) {
        // The button is held, so its skill is already waiting when the clip ends.
        winner.m_cachedSkillInstance = winner.m_skillSystem->GetFirstBasicSkill(Command::Boxout);
        scene.Run(1);
    }
    EXPECT_EQ(scene.Tell(), R"(
    2  ball   eNone                                    0
   12  0      eBoxout boxoutStand                      2
   12  1      eBoxout boxoutStand                      2
   13  0      eBoxoutKnocked boxoutFall                3
   13  1      eBoxoutCompete boxoutPushF               3
   26  1      eBoxout boxoutStand                      3
)");
}

}  // namespace hc
