/*
 * Plays the attacker's moves, such as crossovers, cuts, screens and post-ups, against defenders
 * who follow a script or stand still. Most outcomes depend on two things: which way the defender
 * leans, and the random numbers fixed by SeedLuck. The entries of persons belong to the players in
 * order, attackers first, and hold stick directions for a number of turns: 0 is towards the
 * basket, 6 right, 12 back and 18 left. The expected logs show when each state begins and, in the
 * last column, how many numbers have been drawn, which reveals whether chance was involved at all.
 */
#include <gtest/gtest.h>

#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/Stamina.h"
#include "tests/actions/Scene.h"

namespace hc {

namespace {

// The attacker has the ball in front of the basket, and the defender faces him.
struct Attack : Scene {
    // The defender's role is fixed, and a test chooses only the attacker's role and the gap.
    // Post-ups use 1.2 m, so that the attacker reaches his defender within a few turns.
    explicit Attack(uint32_t attacking = NEEDLE, double distance = 1.5) : Scene({attacking}, {ANVIL}) {
        Place(attacker(), 0, 6);
        Place(defender(), 0, 6 + distance, 12);
        GiveBall(attacker());
    }
};

}  // namespace

// The crossover goes to the attacker's left. A defender who moves to the attacker's right is beaten, and may fall.
TEST(Moves, ACrossoverBeatsWhoeverLeansTheWrongWay) {
    Attack scene;
    scene.SeedLuck({Scene::Unlucky});
    scene.Act(scene.attacker(), 7250, 1, 72500);
    // The empty script leaves the attacker to his queued action. The defender runs to the
    // attacker's right for 60 turns, interrupted from turn 6 to 27 while he stumbles.
    scene.persons = {Script({}), Script({{60, Stick(6)}})};
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eCrossOver crossLeftR                    0
    2  1      eRun run_C                               0
    2  ball   held by 0                                0
    6  1      eCrossed spasticityL                     1
   18  0      eStand standWithBallL                    1
   27  1      eStand defense                           1
   28  1      eRun run_C                               1
0: cross_times 1 success_cross_times 1
)");
}

TEST(Moves, DefenderWhoMovesToCrossoverSideFollowsAttacker) {
    Attack scene;
    scene.SeedLuck({Scene::Unlucky});
    scene.Act(scene.attacker(), 7250, 1, 72500);
    // The same as above except for the direction: 18 takes the defender to the side where the
    // crossover goes. He ends up in eDefenseCross instead of eCrossed, and success_cross_times is
    // missing from the counters.
    scene.persons = {Script({}), Script({{60, Stick(18)}})};
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eCrossOver crossLeftR                    0
    2  1      eRun run_C                               0
    2  ball   held by 0                                0
    6  1      eDefenseCross defencseCrossR             1
   18  0      eStand standWithBallL                    1
   21  1      eStand defense                           1
   22  1      eRun run_C                               1
0: cross_times 1
)");
}

TEST(Moves, RandomContestDecidesCrossoverAgainstStillDefender) {
    Attack scene;
    // Without a lean, the first number decides the contest, here for the attacker, and a second is
    // drawn for how the beaten defender reacts. He is beaten in turn 12, not in turn 6 as when he
    // leans the wrong way.
    scene.SeedLuck({Scene::Lucky, Scene::Unlucky});
    scene.Act(scene.attacker(), 7250, 1, 72500);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eCrossOver crossLeftR                    0
    2  ball   held by 0                                0
   12  1      eCrossed spasticityL                     2
   18  0      eStand standWithBallL                    2
   33  1      eStand defense                           2
0: cross_times 1 success_cross_times 1
)");
}

TEST(Moves, DefenderFollowsAttackerAfterFailedCut) {
    Attack scene;
    scene.attacker().DropBall();
    // Both numbers are drawn in turn 2, as soon as the cut begins. The defender therefore starts
    // to follow in the same turn, and both players stand again in turn 17.
    scene.SeedLuck({Scene::Unlucky, Scene::Unlucky});
    scene.Act(scene.attacker(), 7400);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eCutIn driveL                            2
    2  1      eDefenseCross defencseCrossR             2
    2  ball   eLoseBall                                2
   17  0      eStand stand                             2
   17  1      eStand stand                             2
)");
}

TEST(Moves, WhoRunsIntoAScreenFalls) {
    Scene scene({ANVIL, NEEDLE}, {NEEDLE, NEEDLE});
    scene.Place(scene.attacker(), 0, 6);
    scene.Place(scene.defender(), 0, 9, 12);
    scene.GiveBall(scene.attacker(1));
    scene.SeedLuck({Scene::Unlucky});
    scene.Act(scene.attacker(), 7510, 30);
    // The third script is that of the first defender, because the two attackers come first. He
    // starts at 9 and runs back towards the screen at 6, which he hits in turn 9. That contact
    // draws the only number, and he stays down until turn 52.
    scene.persons = {Script({}), Script({}), Script({{30, Stick(12)}})};
    scene.Run(60);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePickAndRoll screenStand                 0
    2  1      eStand standWithBallR                    0
    2  2      eRun run_PG                              0
    2  ball   held by 1                                0
    9  0      ePickAndRoll pickandrollL                1
    9  2      eBePickAndRoll fall                      1
   31  0      ePickAndRoll                             1
   32  0      eStand stand                             1
   51  2      eBePickAndRoll                           1
   52  2      eStand defense                           1
0: pick_and_role_times 1
)");
}

// The attacker backs in, leans on his defender, wins the contest, and pushes him towards the basket.
TEST(Moves, AttackerLeansOnDefenderInPostUp) {
    Attack scene(ANVIL, 1.2);
    scene.SeedLuck({Scene::Lucky});
    scene.Act(scene.attacker(), 7500, 80);
    // Stick and action both last 80 turns, so the post-up ends in turn 82. The contest starts on
    // contact in turn 7 with 2 numbers, and 3 more are drawn while the push goes on.
    scene.persons = {Script({{80, Stick(0)}})};
    scene.Run(100);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eBackToBackForward clutchRunR            0
    2  ball   held by 0                                0
    7  0      eBackCompete clutchAdvanceR              2
    7  1      eBackBlock clutchBlockR                  2
   82  0      eBackToStand backToStandR                5
   82  1      eStand defense                           5
   94  0      eStand standWithBallR                    5
)");
}

// While a player leans on a defender, his stamina doesn't recover. If he ends the lean with a shot, his stamina
// recovers only after his next post-up or screen.
TEST(Moves, ShotFromPostUpStopsStaminaRecoveryUntilNextPostUp) {
    Attack scene(ANVIL, 1.2);
    Player& shooter = scene.attacker();
    // Each call sets the stamina to 50 and plays 40 more turns, so it changes the match as well as
    // asking about it. Its place among the other steps matters.
    const auto breathes = [&] {
        const IM::Number before = shooter.m_stamina->m_curStamina = N(50);
        scene.Run(40);
        return shooter.m_stamina->m_curStamina > before;
    };
    scene.SeedLuck({Scene::Lucky});
    scene.Act(shooter, 7500, 20);
    scene.persons = {Script({{20, Stick(0)}})};
    scene.Run(20);
    // The shot must start out of the lean. If the players were not in contact yet, the checks
    // below would say nothing about this case.
    ASSERT_TRUE(shooter.m_StateMachine->IsIn(PlayerStateType::eBackCompete));
    scene.Act(shooter, 7003, 20);
    scene.Run(30);
    EXPECT_FALSE(shooter.m_bWithBall());
    EXPECT_FALSE(breathes());
    scene.GiveBall(shooter);
    // This post-up is held for 5 turns only and has ended by the time the stamina is measured, as
    // a lean would itself keep it from recovering.
    scene.Act(shooter, 7500, 5);
    scene.Run(30);
    EXPECT_TRUE(breathes()) << scene.Tell();
}

TEST(Moves, PostUpStartsFromHoldWhenStickMovesInSameTurn) {
    Attack scene(ANVIL, 1.2);
    scene.attacker().m_StateMachine->SetState(PlayerStateType::eHold);
    scene.Act(scene.attacker(), 7500);
    // The stick already points forward in the turn in which the post-up is asked for. One turn
    // later he must be in the post-up, and not running because of the stick.
    scene.persons = {Script({{5, Stick(0)}})};
    scene.Run(1);
    EXPECT_TRUE(scene.attacker().m_StateMachine->IsIn(PlayerStateType::eBackToBack)) << scene.Tell();
}

// The attacker spins out of the post to one side. A defender who leans the other way stumbles.
TEST(Moves, SpinOutOfPostUpBeatsDefenderWhoLeansOtherWay) {
    Attack scene(ANVIL, 1.2);
    scene.SeedLuck({Scene::Lucky});
    scene.Act(scene.attacker(), 7500, 25);
    // The attacker pushes for 25 turns and then turns right. The defender waits 10 turns and then
    // leans left for 60, so his script ends in turn 72. His stick moves him only after the post-up
    // ends in turn 27. He stumbles in turn 39 with the count still at 2, so the lean alone decides
    // this, not chance.
    scene.persons = {Script({{25, Stick(0)}, {20, Stick(6)}}), Script({{10}, {60, Stick(18)}})};
    scene.Run(80);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eBackToBackForward clutchRunR            0
    2  ball   held by 0                                0
    7  0      eBackCompete clutchAdvanceR              2
    7  1      eBackBlock clutchBlockR                  2
   27  0      eBackToStand backToStandR                2
   27  1      eStand defense                           2
   28  0      eBackTurnRun backTurnRunRR               2
   28  1      eRun run_C                               2
   39  1      eCrossed spasticityR                     2
   51  0      eStand standWithBallR                    2
   61  1      eStand defense                           2
   62  1      eRun run_C                               2
   72  1      eStand defense                           2
)");
}

TEST(Moves, SpinAlsoEndsIfPlayerHasNoBall) {
    Scene scene({NEEDLE}, {ANVIL});
    // Entered directly, as a player without the ball would not get here through a post-up. The
    // spin above lasts from turn 28 to 51, so 40 turns leave enough time for it to end.
    scene.attacker().m_StateMachine->SetState(PlayerStateType::eBackTurnRun);
    scene.Run(40);
    EXPECT_TRUE(scene.attacker().m_StateMachine->IsIn(PlayerStateType::eStand)) << scene.Tell();
}

// After his crossover, the attacker runs into the defender, who is stronger, and loses the ball.
TEST(Moves, AttackerWhoHitsDefenderAfterCrossoverLosesBall) {
    Attack scene;
    // Luck is the only input that differs from DefenderWhoMovesToCrossoverSideFollowsAttacker,
    // where the attacker keeps the ball. Here a second number is drawn at the collision in turn
    // 20, and he falls. The ball comes loose in turn 23, and the defender, who is still running,
    // reaches for it in turn 25 and holds it from turn 29, which counts as his floor_ball.
    scene.SeedLuck({Scene::Lucky, Scene::Lucky});
    scene.Act(scene.attacker(), 7250, 1, 72500);
    scene.persons = {Script({}), Script({{60, Stick(18)}})};
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eCrossOver crossLeftR                    0
    2  1      eRun run_C                               0
    2  ball   held by 0                                0
    6  1      eDefenseCross defencseCrossR             1
   18  0      eStand standWithBallL                    1
   20  0      eFallLostBall fallLostBall               2
   21  1      eStand defense                           2
   22  1      eRun run_C                               2
   23  ball   eLoseBall                                2
   25  1      eRun+ePickup pickuphigh                  2
   29  ball   held by 1                                2
   34  1      eRun pickuphigh                          2
   44  1      eRun runWithBallL_C                      2
0: cross_times 1
1: floor_ball 1
)");
}

}  // namespace hc
