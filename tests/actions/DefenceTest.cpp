/*
 * Plays duels between one attacker and one defender, and usually compares the whole log with the
 * expected text. A log line gives the turn, the player (0 attacks, 1 defends) or the ball, the new
 * state with its animation, and how many random numbers have been drawn so far. Counters of each
 * player's statistics follow at the end. Input queued after Run(n) shows up in turn n + 2, so
 * Run(14) leads to a block in turn 16. SeedLuck fixes the next numbers only, so it has to come
 * before the turn that draws them.
 */
#include <gtest/gtest.h>

#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/LocomotionStates.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "tests/actions/Markers.h"
#include "tests/actions/Scene.h"

namespace hc {

namespace {

// The attacker has the ball in front of the basket, and the defender faces him.
struct Duel : Scene {
    // Direction 0 points towards the basket and 12 away from it, so the defender stands between
    // the attacker and the basket. A larger distance moves only the defender; the attacker's spot
    // stays the same.
    explicit Duel(uint32_t defending, double distance = 1) : Scene({NEEDLE}, {defending}) {
        Place(attacker(), 0, 8);
        Place(defender(), 0, 8 + distance, 12);
        GiveBall(attacker());
    }
};

}  // namespace

// The engine draws two random numbers for a steal: for whether it succeeds, and for whether the defender then gets the
// ball or only knocks it loose.
TEST(Defence, AStealTakesTheBall) {
    Duel scene(SPARROW);
    // The first number makes the steal succeed and the second gives the ball to the defender. Both
    // are drawn by turn 8, when the ball changes hands in the same turn as the attacker's eStolen.
    scene.SeedLuck({Scene::Lucky, Scene::Lucky});
    scene.Act(scene.defender(), 8010);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eStand standWithBallR                    0
    2  1      eSteal stealR                            0
    2  ball   held by 0                                0
    8  0      eStolen stolen                           2
    8  ball   held by 1                                2
   18  1      eHold standWithBallLR                    2
   24  0      eStand defense                           2
1: steal_times 1 valid_steal_times 1 success_steal_times 1
)");
}

// The engine draws five random numbers: two as for every successful steal, and three for the path of the loose ball.
TEST(Defence, AStealKnocksTheBallLoose) {
    Duel scene(SPARROW);
    // Only the second number differs from the test above. The attacker is robbed in turn 8 as
    // before, but the ball comes loose three turns later, in turn 11, and nobody holds it.
    scene.SeedLuck({Scene::Lucky, Scene::Unlucky});
    scene.Act(scene.defender(), 8010);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eStand standWithBallR                    0
    2  1      eSteal stealR                            0
    2  ball   held by 0                                0
    8  0      eStolen stolen                           5
   11  ball   eLoseBall                                5
   18  1      eStand stand                             5
   24  0      eStand stand                             5
1: steal_times 1 valid_steal_times 1 success_steal_times 1
)");
}

TEST(Defence, StealFromTooFarAwayDrawsNoRandomNumber) {
    Duel scene(SPARROW, 2.5);
    scene.Act(scene.defender(), 8010);
    scene.Run(40);
    // The attempt still plays to its end in turn 18 and counts in steal_times. It is not a valid
    // one, so valid_steal_times is missing and the last column stays 0.
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eStand standWithBallR                    0
    2  1      eSteal stealR                            0
    2  ball   held by 0                                0
   18  1      eStand defense                           0
1: steal_times 1
)");
}

// The blocker jumps when the shot is about to leave the hand.
TEST(Defence, AJumpShotIsBlocked) {
    Duel scene(BEACON);
    scene.Act(scene.attacker(), 7002, 20);
    scene.Run(14);
    // Nothing has been drawn up to here, so this number is the first that the block uses. The
    // count jumps from 0 to 18 when the defender leaves the ground in turn 16 and doesn't change
    // afterwards. The block is therefore settled before the ball leaves the hand in turn 21, and
    // the contact in turn 25 only carries it out.
    scene.SeedLuck({Scene::Lucky});
    scene.Act(scene.defender(), 8020);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePrepareToShoot shootMiddle              0
    2  ball   held by 0                                0
    4  0      eShoot shootMiddle                       0
   16  1      eBlock block                            18
   21  ball   eUseBall_Shoot                          18
   25  0      eBlocked blockjiangzhi                  18
   25  ball   eLoseBall                               18
   36  1      eStand stand                            18
   43  0      eStand stand                            18
0: mid_shoot 1
1: block_times 1 valid_block_times 1 success_block_times 1
)");
}

// The shooter has just called for the ball, and the animation of this call still plays on his arms. Whether the block
// succeeds must depend on the animation of the shot.
TEST(Defence, ShotRightAfterCallingForBallCanBeBlocked) {
    Duel scene(BEACON);
    scene.attacker().DropBall();
    // The ball lies about 8 m to the side of both players, so neither of them has it while the
    // call is made.
    scene.ball().set_initPos({N(-8), N(1), N(1)});
    scene.Act(scene.attacker(), 7520);
    scene.Run(3);
    scene.GiveBall(scene.attacker());
    scene.Act(scene.attacker(), 7002, 20);
    // The block follows the shot by 14 turns, as in AJumpShotIsBlocked, so the call beforehand is
    // what sets the two tests apart.
    scene.Run(14);
    scene.SeedLuck({Scene::Lucky});
    scene.Act(scene.defender(), 8020);
    // Contact comes 9 turns after the jump, as from turn 16 to 25 in the test above, so 12 turns
    // are enough to count the block.
    scene.Run(12);
    EXPECT_EQ(scene.defender().mStatistics->data.success_block_times, 1u) << scene.Tell();
}

TEST(Defence, AShotIsSnatchedOutOfTheAir) {
    Duel scene(BEACON);
    scene.Act(scene.attacker(), 7002, 20);
    scene.Run(14);
    scene.SeedLuck({Scene::Lucky});
    // With the same timing and luck as a plain block, this action differs only in what happens at
    // the contact in turn 25: the defender holds the ball instead of knocking it loose. The
    // counters are the same for both.
    scene.Act(scene.defender(), 3600);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePrepareToShoot shootMiddle              0
    2  ball   held by 0                                0
    4  0      eShoot shootMiddle                       0
   16  1      eBlock block                            18
   21  ball   eUseBall_Shoot                          18
   25  0      eBlocked blockjiangzhi                  18
   25  ball   held by 1                               18
   36  1      eStand standWithBallR                   18
   43  0      eStand defense                          18
0: mid_shoot 1
1: block_times 1 valid_block_times 1 success_block_times 1
)");
}

TEST(Defence, TooEarlyBlockDrawsNoRandomNumber) {
    Duel scene(BEACON);
    scene.Act(scene.attacker(), 7002, 20);
    // The jump comes in turn 10, but the ball leaves the hand only in turn 21. The attempt counts
    // in block_times without being valid, and draws nothing. The 3 numbers in the last column
    // belong to the shot, which is now decided in the usual way.
    scene.Run(8);
    scene.Act(scene.defender(), 8020);
    scene.Run(30);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePrepareToShoot shootMiddle              0
    2  ball   held by 0                                0
    4  0      eShoot shootMiddle                       0
   10  1      eBlock block                             0
   21  ball   eUseBall_Shoot                           3
   30  1      eStand stand                             3
   31  0      eStand stand                             3
0: mid_shoot 1
1: block_times 1
)");
}

TEST(Defence, ALayupIsBlocked) {
    // Declared before the scene, so it is installed for the whole match and removed only after the
    // scene is gone.
    Markers markers;
    Duel scene(BEACON, 3.5);
    scene.Act(scene.attacker(), 7100);
    scene.Run(14);
    scene.SeedLuck({Scene::Lucky});
    scene.Act(scene.defender(), 8020);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eLayup layupL                            0
    2  ball   held by 0                                0
   16  1      eBlock block                             6
   21  ball   eUseBall_Shoot                           6
   25  0      eBlocked blockjiangzhi                   6
   25  ball   eLoseBall                                6
   36  1      eStand stand                             6
   43  0      eStand stand                             6
0: layup_mid_shoot 1
1: block_times 1 valid_block_times 1 success_block_times 1
)");
    // The names must match in number and order, so a sphere drawn twice or in another turn order
    // fails the test too.
    EXPECT_EQ(markers.names, (std::vector<std::string>{"Ball pos when layup", "Hand pos", "Ball pos"}));
}

TEST(Defence, ADunkIsBlocked) {
    Duel scene(BEACON);
    scene.Act(scene.attacker(), 7200);
    // A dunk takes less time than a jump shot, so the block starts in turn 9. The contact follows
    // 9 turns later, in turn 18, just as for the other shots. Here the attacker falls to the
    // ground instead of going to eBlocked.
    scene.Run(7);
    scene.SeedLuck({Scene::Lucky});
    scene.Act(scene.defender(), 8020);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eDunk dunkR                              0
    2  ball   held by 0                                0
    9  1      eBlock block                             4
   18  0      eFallGround fallingbig                   4
   18  ball   eLoseBall                                4
   29  1      eStand stand                             4
0: dunk_mid_shoot 1 dunk_mid_open_shoot 1
1: block_times 1 valid_block_times 1 success_block_times 1
)");
}

// An attacker who runs into a defender in his stance bounces off, and keeps the ball.
TEST(Defence, AttackerBouncesOffDefenderInStanceAndKeepsBall) {
    Duel scene(ANVIL, 0.45);
    // The stance is held for 20 turns, from turn 2 to turn 22. At 0.45 m the players touch at
    // once, so the attacker is knocked back in turn 2, and no random number is involved.
    scene.Act(scene.defender(), 8000, 20);
    scene.persons = {Script({{10, Stick(0)}})};
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eKnocked knockedWithBallR                0
    2  1      eDefense defenseStand                    0
    2  ball   held by 0                                0
   22  1      eStand defense                           0
   23  0      eKnocked                                 0
   24  0      eHold standWithBallLR                    0
)");
}

TEST(Defence, DefenderStandsAgainAfterDisturbingAttacker) {
    Duel scene(ANVIL);
    // The state is entered directly, without an action, so the test covers only how it ends by
    // itself: in turn 15, with the defender back in his stand.
    scene.defender().m_StateMachine->SetState(PlayerStateType::eDisturb);
    scene.Run(30);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eStand standWithBallR                    0
    2  1      eDisturb disturb                         0
    2  ball   held by 0                                0
   15  1      eStand defense                           0
)");
}

TEST(Defence, PracticeDefenderFacesAttackerAndCanOnlyBlock) {
    Duel scene(ANVIL, 3);
    PlayerStateMachine& states = *scene.defender().m_StateMachine;
    // The replacement has to come before SetState, which then enters the new state. In the other
    // order, the player would stand in the state that is being replaced.
    states.ReplaceState(std::make_unique<PlayerState_PractiseLayupDunk_Stand>(states, scene.match));
    states.SetState(PlayerStateType::eStand);
    scene.Run(2);
    scene.Place(scene.attacker(), 0.6, 10.5);
    scene.Act(scene.defender(), 8010);  // ignored, because in this practice he can only block
    scene.Run(2);
    // The attacker has moved 0.6 m to the side and is 0.5 m away in depth, about 50 degrees off
    // the defender's first direction. Less than 5 degrees are left only if the defender has turned
    // after him.
    EXPECT_LT(IM::Vector3::Angle(scene.defender().forward(), scene.defender().GetDirToOther(&scene.attacker())), N(5));
    scene.Act(scene.defender(), 8020);
    scene.Run(1);
    // The steal leaves no trace, neither a state nor a steal_times counter. Only the block in turn
    // 6 gets through.
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eStand standWithBallR                    0
    2  ball   held by 0                                0
    4  1      eStand defense                           0
    6  1      eBlock block                             0
1: block_times 1
)");
}

}  // namespace hc
