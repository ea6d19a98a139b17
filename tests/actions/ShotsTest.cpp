/*
 * Plays jump shots, layups, dunks, put-backs and lobs, and checks their course and their outcome.
 * Many tests place the players, give one of them the ball, seed the random numbers, queue a skill
 * with Act() and play on with Run(); then they compare Tell() with a fixed text, whose last column
 * counts the random numbers drawn so far. Others repeat a shot with many seeds and set bounds for
 * the number of hits. The first turn that Run() plays bears the number 2 in these texts.
 */
#include <gtest/gtest.h>

#include <map>

#include "matchcore/actions/PrepareToShoot.h"
#include "matchcore/actions/ShootStrength.h"
#include "matchcore/config/SkillConfig.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/flights/ShootSolutionManager.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "tests/actions/Scene.h"
#include "tests/base/Seed.h"

namespace hc {

// The release draws three random numbers: one for whether the ball goes in, and two for its flight.
TEST(Shots, JumpShot) {
    Scene scene({NEEDLE}, {ANVIL});
    scene.Place(scene.attacker(), 0, 8);
    scene.GiveBall(scene.attacker());
    // This fixes the first draw, which decides about the hit. The two draws for the flight are
    // whatever the seed found for it yields.
    scene.SeedLuck({Scene::Lucky});
    // The button is held from turn 2 to turn 21, which covers the wind-up until turn 4 and the
    // jump until the release at turn 21.
    scene.Act(scene.attacker(), 7002, 20);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePrepareToShoot shootMiddle              0
    2  ball   held by 0                                0
    4  0      eShoot shootMiddle                       0
   21  ball   eUseBall_Shoot                           3
   31  0      eStand stand                             3
   48  match  eGoal                                    3
   48  ball   eLoseBall                                3
   49  0      eNone                                    3
0: mid_shoot 1 mid_open_shoot 1
)");
}

// The player begins his shot a step before the rim, runs on, and releases it at the right moment. More than half of
// these shots must go in.
TEST(Shots, WellTimedShotOnTheRunToTheRimUsuallyGoesIn) {
    int shots = 0, hits = 0;
    for (const uint32_t seed : Seeds(100)) {
        Scene scene({ANVIL}, {NEEDLE});
        Player& player = scene.attacker();
        scene.Place(player, 0, 9.9);
        scene.GiveBall(player);
        *scene.match.m_random = IM::Random(seed);
        // The script counts its own turns. He runs with the ball for 8 turns, then holds the shoot
        // button until the bar reaches its green section. Sending no command at that moment is the
        // release.
        scene.persons = {[&, turn = 0]() mutable -> TurnInput {
            const bool isGreen = player.shootStrength->GetShootOpportunity() == ShootStrength::Opportunity::Perfect;
            return {Stick(0), ++turn <= 8 || isGreen ? Command::None : Command::Shoot};
        }};
        const auto isShot = [&] { return scene.ball().m_ballState() == BallState::eUseBall_Shoot; };
        // Seeds that lead to no release within 60 turns, or to a shot that doesn't count as near,
        // are left out of the statistics.
        if (!scene.PlayUntil(isShot, 60) || scene.ball().m_shootArea != core::Area::eNear) continue;
        ASSERT_EQ(player.area, core::Area::eSpecial);
        ++shots;
        // The solution already holds the decision made at the release, so the test needn't wait
        // for the ball to arrive.
        hits += scene.ball().m_shootSolution()->m_bSuccess;
    }
    // Without this lower bound, the next check would mean little, as most seeds could have been
    // skipped. For 21 shots, that check needs at least 11 hits, because 21 / 2 is rounded down to
    // 10.
    EXPECT_GT(shots, 10);
    EXPECT_GT(hits, shots / 2);
}

// Near the rim, with a defender beside him, a player sometimes scores and sometimes misses. The cases are all types of
// shot that he can release there, even if he has begun them further away.
TEST(Shots, ContestedShotNearTheRimMayGoInOrMiss) {
    struct Case {
        uint32_t skill;
        double z;
    };
    for (const auto& [skill, z] :
         {Case{7001, 12}, {7002, 12}, {7003, 12}, {7005, 12}, {7005, 10}, {7120, 12}, {7220, 12}}) {
        int hits = 0;
        for (const uint32_t seed : Seeds(40)) {
            Scene scene({COMET}, {NEEDLE});
            scene.Place(scene.attacker(), 0, z);
            // The defender stands 1 m to the side at the same distance from the baseline, and
            // moves along with `z` from case to case.
            scene.Place(scene.defender(), 1, z, 18);
            scene.GiveBall(scene.attacker());
            *scene.match.m_random = IM::Random(seed);
            scene.Act(scene.attacker(), skill, 20);
            scene.Run(60);
            // Counts a goal by the score, so a shot that isn't finished within the 60 turns counts
            // as a miss.
            hits += scene.match.m_homeScore() > 0;
        }
        // With 40 seeds, a case passes with 11 to 39 goals. The upper bound demands at least one
        // miss, and so shows that the shot isn't a certain one.
        EXPECT_GT(hits, 10) << skill << " from " << z;
        EXPECT_LT(hits, 40) << skill << " from " << z;
    }
}

// The button is held during turn 2 only. At turn 4, where JumpShot goes on to eShoot, the player
// changes to eHold instead. He keeps the ball, no random number is drawn, and no shot is counted.
TEST(Shots, ReleasingButtonDuringWindUpOnlyFeints) {
    Scene scene({NEEDLE}, {ANVIL});
    scene.Place(scene.attacker(), 0, 8);
    scene.GiveBall(scene.attacker());
    scene.Act(scene.attacker(), 7002, 1);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePrepareToShoot shootMiddle              0
    2  ball   held by 0                                0
    4  0      eHold standWithBallLR                    0
)");
}

// Unlike a jump shot, a layup needs no held button: one turn is enough, and there is no wind-up
// state. The unlucky first draw makes it miss, so the ball touches the basket at turn 41 and can
// be rebounded from turn 46.
TEST(Shots, Layup) {
    Scene scene({NEEDLE}, {ANVIL});
    scene.Place(scene.attacker(), 1, 9);
    scene.GiveBall(scene.attacker());
    scene.SeedLuck({Scene::Unlucky});
    scene.Act(scene.attacker(), 7100);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eLayup layupL                            0
    2  ball   held by 0                                0
   21  ball   eUseBall_Shoot                           3
   31  0      eStand stand                             3
   41  ball   eOnBasket                                3
   46  ball   eRebound                                 3
0: layup_mid_shoot 1 layup_mid_open_shoot 1
)");
}

TEST(Shots, ALayupBecomesAPass) {
    Scene scene({NEEDLE, COMET}, {ANVIL, ANVIL});
    scene.Place(scene.attacker(), 1, 9);
    scene.Place(scene.attacker(1), -3, 9, 6);
    scene.GiveBall(scene.attacker());
    // His first layup can't become a pass, so it is used up here. It takes turns 2 to 4 and is
    // still counted, which is why the text ends with layup_mid_shoot 2.
    scene.TryOnce(scene.attacker(), 7100);
    // The interrupted layup has moved him, so he must go back to his starting place.
    scene.Place(scene.attacker(), 1, 9);
    scene.Act(scene.attacker(), 7100);
    scene.Run(4);
    // The pass is pressed at turn 9, after four turns of the second layup. The state changes to
    // ePass at turn 15, and the ball leaves his hands at turn 20.
    scene.Act(scene.attacker(), 7300);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eLayup layupL                            0
    2  ball   held by 0                                0
   15  0      ePass passBallLRChest                    0
   20  ball   eUseBall_Pass                            0
   24  1      eStand+eCatch runcatchball               0
   27  0      eStand stand                             0
   28  ball   held by 1                                0
   39  1      eHold standWithBallLR                    0
0: layup_mid_shoot 2
)");
}

// The ball goes straight from his hands into the basket, so the two draws for a flight aren't
// needed. MissedDunkDrawsThreeRandomNumbers shows the other outcome.
TEST(Shots, SuccessfulDunkDrawsOneRandomNumber) {
    Scene scene({COMET}, {ANVIL});
    scene.Place(scene.attacker(), 0, 9.5);
    scene.GiveBall(scene.attacker());
    scene.SeedLuck({Scene::Lucky});
    scene.Act(scene.attacker(), 9004);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eDunk dunkR                              0
    2  ball   held by 0                                0
   22  match  eGoal                                    1
   22  ball   eLoseBall                                1
   43  0      eStand stand                             1
   44  0      eNone                                    1
0: dunk_near_shoot 1
)");
    // Tell() lists attempts at dunks but not whether they succeeded, so the success is checked in
    // the data for each skill.
    EXPECT_EQ(scene.attacker().mStatistics->AssembleMatchRoleData().skill_data.at(0).success, 1u);
}

// If a player is knocked back during a dunk, he keeps the ball, but the ball's state remains eUseBall_Shoot. When a
// clock runs out, play must not wait for the end of this shot.
TEST(Shots, ExpiredClockEndsPlayAfterDunkerIsKnockedDown) {
    for (const bool isShotClock : {true, false}) {
        Scene scene({COMET}, {ANVIL});
        Player& player = scene.attacker();
        GameTime& time = *scene.match.m_gameTime;
        scene.Place(player, 0, 9.5);
        scene.GiveBall(player);
        scene.Act(player, 9004);
        scene.Run(5);
        // The knock-down must hit him in the middle of the dunk. If the dunk were already over,
        // the test would pass without reaching the case it is about.
        ASSERT_TRUE(player.m_StateMachine->IsIn(PlayerStateType::eDunk)) << scene.Tell();
        player.m_StateMachine->SetState(PlayerStateType::eKnocked);
        (isShotClock ? time.MAX_COUNT24_TIME : time.remainingTime) = N(3);
        // The shot clock is shortened through its maximum, followed by a reset, while the match
        // clock is set directly. The order matters: the reset comes after the new maximum.
        if (isShotClock) time.ResetCount24Time();
        EXPECT_TRUE(scene.PlayUntil([&] { return scene.match.curState() != MatchStateType::ePlaying; })) << isShotClock;
    }
}

// If the shot clock runs out while a player passes out of a dunk, he still releases the ball. All clients compute this
// alike, so the engine must keep this behaviour.
TEST(Shots, PassOutOfDunkIsReleasedEvenIfShotClockExpires) {
    Scene scene({COMET, ANVIL}, {ANVIL, ANVIL});
    Player& player = scene.attacker();
    GameTime& time = *scene.match.m_gameTime;
    scene.Place(player, 0, 9.5);
    scene.Place(scene.attacker(1), -5, 9);
    scene.GiveBall(player);
    // He must have one dunk behind him, since nobody can pass out of his first one.
    scene.TryOnce(player, 9004);
    scene.Place(player, 0, 9.5);
    scene.Act(player, 9004);
    scene.Run(3);
    ASSERT_TRUE(player.m_StateMachine->IsIn(PlayerStateType::eDunk)) << scene.Tell();
    scene.persons = {Script({{3, InputDirection::None, Command::Pass}})};
    // Waits until the dunk has turned into a pass but the ball is still on its way out of his
    // hands. The shot clock is cut short just after this, so that it runs out between the two.
    ASSERT_TRUE(scene.PlayUntil([&] { return player.m_StateMachine->IsIn(PlayerStateType::ePass); }, 30))
        << scene.Tell();
    time.MAX_COUNT24_TIME = N(0.01);
    time.ResetCount24Time();
    EXPECT_TRUE(scene.PlayUntil([&] { return scene.match.curState() != MatchStateType::ePlaying; }, 30));
    // The end of play alone wouldn't prove the release, so this checks that the ball has really
    // left him.
    EXPECT_FALSE(player.m_bWithBall()) << scene.Tell();
}

TEST(Shots, LayupsAndDunksEndAtTheRimWhereverHeLookedBefore) {
    for (const uint32_t skill : {7100u, 9004u}) {
        for (const int facing : {0, 5, 12, 17}) {
            Scene scene({COMET}, {ANVIL});
            Player& player = scene.attacker();
            scene.Place(player, 0, 9.5, facing);
            scene.GiveBall(player);
            scene.Act(player, skill);
            // Plays single turns so that the loop stops in the turn in which the ball leaves his
            // hands, and the checks below measure his position at that moment. The limit of 40
            // turns keeps the loop finite if he holds on to the ball.
            for (int turn = 0; turn < 40 && player.m_bWithBall(); ++turn) scene.Run(1);
            const IM::Vector3 toRim = scene.match.mCurScene->mBasket->m_vShootTarget() - player.position();
            EXPECT_LT(IM::Vector3::Angle(player.forward(), player.dirToBasket), N(30)) << skill << " " << facing;
            // The rim must still lie ahead of him along z, by less than 0.7 m. A negative value
            // would mean that he has gone past it.
            EXPECT_GT(toRim.z, N(0)) << skill << " " << facing;
            EXPECT_LT(toRim.z, N(0.7)) << skill << " " << facing;
        }
    }
}

// The miss is decided by the first draw, and the other two follow in the same turn. The ball goes
// directly from his hands to eRebound at turn 22, without the state eUseBall_Shoot that a layup or
// jump shot passes through.
TEST(Shots, MissedDunkDrawsThreeRandomNumbers) {
    Scene scene({NEEDLE}, {ANVIL});
    scene.Place(scene.attacker(), 0, 9.5);
    scene.Place(scene.defender(), 0, 10.5, 12);
    scene.GiveBall(scene.attacker());
    scene.SeedLuck({Scene::Unlucky});
    scene.Act(scene.attacker(), 7200);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eDunk dunkR                              0
    2  ball   held by 0                                0
   22  ball   eRebound                                 3
   43  0      eStand stand                             3
0: dunk_near_shoot 1 dunk_near_open_shoot 1
)");
}

// The player starts without the ball. He jumps at turn 2, catches the falling ball at turn 15 and
// dunks it at turn 20, with a single draw at the goal. The statistics listed by Tell() count this
// as a successful rebound and not as a dunk.
TEST(Shots, PutBack) {
    Scene scene({COMET}, {ANVIL});
    scene.Place(scene.attacker(), 0, 9.5);
    scene.DropMiss(0, 11);
    scene.SeedLuck({Scene::Lucky});
    scene.Act(scene.attacker(), 7540);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eFollowingDunk followDunk2               0
    2  ball   eRebound                                 0
   15  ball   held by 0                                0
   20  match  eGoal                                    1
   20  ball   eLoseBall                                1
   35  0      eStand stand                             1
   36  0      eNone                                    1
0: success_rebound_times 1
)");
}

// Nobody is near the receiver, so the lob isn't contested. The only random number is drawn for the dunk.
TEST(Shots, AlleyOop) {
    Scene scene({NEEDLE, ANVIL}, {NEEDLE, NEEDLE});
    scene.Place(scene.attacker(), 0, 5);
    scene.Place(scene.attacker(1), 2, 10);
    scene.GiveBall(scene.attacker());
    scene.SeedLuck({Scene::Lucky});
    // The passer must know his receiver before the skill is used. The lob leaves his hands at turn
    // 7, and in the same turn the receiver enters the state for the dunk.
    scene.attacker().m_alleyTarget = &scene.attacker(1);
    scene.Act(scene.attacker(), 7350);
    scene.Run(80);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eAlleyoopPass passAlleyOopF              0
    2  ball   held by 0                                0
    7  1      aAlleyoopDunk stand                      0
    7  ball   eUseBall_Alleyoop                        0
   10  1      aAlleyoopDunk dunkAlleyOopL              0
   13  0      eStand passAlleyOopF                     0
   22  0      eStand stand                             0
   23  ball   held by 1                                0
   29  match  eGoal                                    1
   29  ball   eLoseBall                                1
   44  1      eStand stand                             1
   45  1      eNone                                    1
)");
}

// After a dunk from a lob, the scorer can use his buttons as soon as he has landed. If he cuts his goal show short,
// play must go on for everybody.
TEST(Shots, TapAfterAlleyOopEndsGoalShowAndPlayContinues) {
    Scene scene({NEEDLE, ANVIL}, {NEEDLE, NEEDLE});
    scene.match.set_m_awayScore(1);
    Player& finisher = scene.attacker(1);
    finisher.gShowList = {4701};
    scene.Place(scene.attacker(), 0, 5);
    scene.Place(finisher, 2, 10);
    scene.GiveBall(scene.attacker());
    scene.SeedLuck({Scene::Lucky});
    scene.attacker().m_alleyTarget = &finisher;
    scene.Act(scene.attacker(), 7350);
    // Turn 46 is the last one played here. In AlleyOop, with the same positions and the same luck,
    // the goal falls at turn 29 and the scorer has landed by turn 44.
    scene.Run(45);
    ASSERT_EQ(scene.match.curState(), MatchStateType::eGoalSpecial) << scene.Tell();
    // Scripts are assigned by position, so the empty one for the passer puts the tap into the
    // hands of player 1, the finisher.
    scene.persons = {Script({}), Script({{1, InputDirection::None, Command::TouchScreen}})};
    scene.Play(2);
    EXPECT_EQ(scene.match.curState(), MatchStateType::eBegin);
    ASSERT_TRUE(scene.PlayUntil(MatchStateType::ePlaying));
    scene.Play(20);
    // A scorer is left in eNone after his goal, as the last line of AlleyOop shows. Once play goes
    // on, nobody may still be in that state.
    for (const Player* player : *scene.match.playerMgr) {
        EXPECT_FALSE(player->m_StateMachine->IsIn(PlayerStateType::eNone)) << player->index;
    }
}

// With a rival near the receiver, one random number is drawn at turn 7, when the lob leaves the
// passer's hands. AlleyOop has no draw there. The unlucky number spoils the dunk: the receiver
// plays passAlleyOopMiss, catches the ball at turn 19 and keeps it. As he doesn't dunk, no second
// number is drawn.
TEST(Shots, ARivalBelowTheRimSpoilsAnAlleyOop) {
    Scene scene({NEEDLE, ANVIL}, {NEEDLE, ANVIL});
    scene.Place(scene.attacker(), 0, 5);
    scene.Place(scene.attacker(1), 2, 10);
    scene.Place(scene.defender(1), 1.5, 11, 12);
    scene.GiveBall(scene.attacker());
    scene.SeedLuck({Scene::Unlucky});
    scene.attacker().m_alleyTarget = &scene.attacker(1);
    scene.Act(scene.attacker(), 7350);
    scene.Run(80);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eAlleyoopPass passAlleyOopF              0
    2  ball   held by 0                                0
    7  1      aAlleyoopDunk stand                      1
    7  ball   eUseBall_Alleyoop                        1
    9  1      aAlleyoopDunk passAlleyOopMiss           1
   13  0      eStand passAlleyOopF                     1
   19  ball   held by 1                                1
   22  0      eStand stand                             1
   33  1      eStand standWithBallR                    1
)");
}

// The ball goes in whenever the random draw at the release has decided so, and only then, from every sector of the
// court. Each release draws three random numbers.
TEST(Shots, BallGoesInExactlyWhenDecidedAtRelease) {
    constexpr int kShots = 10;
    std::map<int32_t, std::pair<double, double>> places;  // a position in each sector
    {
        // This scene isn't played. It provides the rim's position and the tables needed to find
        // the sectors.
        const Scene scene({NEEDLE}, {ANVIL});
        const IM::Vector3& rim = scene.match.mCurScene->mBasket->m_vShootTarget();
        for (double x = -8; x <= 8; x += 0.25) {
            for (double z = 2; z <= 13.5; z += 0.25) {
                // Later points replace earlier ones, so each sector keeps the last point of the
                // grid that lies in it. The steps of 0.25 are exact in binary, so both loops reach
                // their end values.
                places[scene.match.tables->flights.CalcSectorIdx(rim, {N(x), N(0), N(z)})] = {x, z};
            }
        }
    }
    // Makes sure that the grid is fine enough to hit every sector, since a sector without a point
    // would silently go untested.
    ASSERT_EQ(places.size(), 36u);
    int hits = 0;
    for (const auto& [sector, place] : places) {
        // The seed combines both counters, for example 307 for shot 7 in sector 3. As there are
        // fewer than 100 shots per sector, no two shots share a seed, and the trace of a failure
        // tells which one to replay.
        for (int shot = 1; shot <= kShots; ++shot) {
            SCOPED_TRACE(Format("sector {0}, shot {1}", sector, shot));
            Scene scene({NEEDLE}, {ANVIL});
            const UBasketball& ball = scene.ball();
            scene.Place(scene.attacker(), place.first, place.second);
            scene.GiveBall(scene.attacker());
            *scene.match.m_random = IM::Random(sector * 100 + shot);
            // Act() holds the button for one turn, which is a mere feint in
            // ReleasingButtonDuringWindUpOnlyFeints. With this flag, the shot is released all the
            // same.
            scene.attacker().m_bForceShoot = true;
            scene.Act(scene.attacker(), 7002);
            scene.Run(1);
            ASSERT_TRUE(scene.PlayUntil([&] { return ball.m_ballState() == BallState::eUseBall_Shoot; }, 40));
            ASSERT_EQ(scene.draws(), 3u);
            // The decision must be read now, because the solution is gone when the shot is over.
            // The next line waits for exactly that.
            const bool isHit = ball.m_shootSolution()->m_bSuccess;
            ASSERT_TRUE(scene.PlayUntil([&] { return !ball.m_shootSolution(); }, 100));
            ASSERT_EQ(scene.match.m_homeScore() > 0, isHit);
            ASSERT_EQ(ball.m_ballState(), isHit ? BallState::eLoseBall : BallState::eRebound);
            hits += isHit ? 1 : 0;
        }
    }
    // Of the 360 shots, 51 to 299 must go in. This shows that both outcomes were tested, whatever
    // the exact hit rate is.
    EXPECT_GT(hits, 5 * kShots);
    EXPECT_LT(hits, 30 * kShots);
}

TEST(Shots, InPracticeAShotCannotBeCalledOff) {
    Scene scene({NEEDLE}, {ANVIL});
    PlayerStateMachine& states = *scene.attacker().m_StateMachine;
    // Replaces the state for the wind-up before the button is pressed. The button is held until
    // turn 5 only, long before the release at turn 21, and the text agrees with JumpShot up to
    // turn 31, where this test stops.
    states.ReplaceState(std::make_unique<PlayerState_PrepareToShoot_ForceShoot>(states, scene.match));
    scene.Place(scene.attacker(), 0, 8);
    scene.GiveBall(scene.attacker());
    scene.Act(scene.attacker(), 7002, 4);
    scene.Run(30);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePrepareToShoot shootMiddle              0
    2  ball   held by 0                                0
    4  0      eShoot shootMiddle                       0
   21  ball   eUseBall_Shoot                           3
   31  0      eStand stand                             3
0: mid_shoot 1 mid_open_shoot 1
)");
}

// A shot of the subtype NORMAL has no wind-up. The game's tables have no such shot, but could have one.
TEST(Shots, ShotOfSubtypeNormalHasNoWindUp) {
    Scene scene({NEEDLE}, {ANVIL});
    // Works on a copy, so the tables that other tests use stay unchanged.
    SkillAttr fancy = *scene.match.tables->skills.GetSkill(7002);
    fancy.subtype = SkillSubType::NORMAL;
    SkillInstance skill(fancy, 1);
    scene.Place(scene.attacker(), 0, 8);
    scene.GiveBall(scene.attacker());
    // Act() looks skills up by their id and would find the one from the tables, so the changed
    // skill is handed over directly. The shot starts in eShoot at turn 2 rather than turn 4, but
    // the release is still at turn 21, as in JumpShot.
    scene.attacker().m_toSkillInstance = &skill;
    scene.Run(30);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eShoot shootMiddle                       0
    2  ball   held by 0                                0
   21  ball   eUseBall_Shoot                           3
   31  0      eStand stand                             3
0: mid_shoot 1 mid_open_shoot 1
)");
}

TEST(Shots, PassOutOfLayupWorksOnlyInItsTimeWindow) {
    struct Case {
        int wait;
        bool isPassed;
        bool hasPickedUp = false;  // the animation of picking up the ball still plays on his arms
        bool isFirst = false;      // his first layup, out of which nobody can pass
    };
    // A press after 5 idle turns is in time, and one after 15 is too late. If he has just picked
    // up the ball, the window is earlier: a press after 1 turn works, but after 5 it doesn't. The
    // last case repeats the first without an earlier layup, and no pass results.
    for (const Case& c : {Case{5, true}, {15, false}, {1, true, true}, {5, false, true}, {5, false, false, true}}) {
        Scene scene({NEEDLE, COMET}, {ANVIL, ANVIL});
        scene.Place(scene.attacker(), 1, 9);
        scene.Place(scene.attacker(1), -3, 9, 6);
        scene.GiveBall(scene.attacker());
        if (!c.isFirst) scene.TryOnce(scene.attacker(), 7100);
        if (c.hasPickedUp) scene.PickUpOnTheRun(scene.attacker());
        scene.Place(scene.attacker(), 1, 9);
        scene.Act(scene.attacker(), 7100);
        // The script must be set after PickUpOnTheRun(), which clears `persons` when it is done.
        // He idles for `wait` turns and then presses the pass button for one turn.
        scene.persons = {Script({{c.wait}, {1, InputDirection::None, Command::Pass}})};
        scene.Run(30);
        EXPECT_EQ(scene.attacker(1).m_bWithBall(), c.isPassed) << scene.Tell();
    }
}

}  // namespace hc
