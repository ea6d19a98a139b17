/*
 * Checks when talents switch buffs on and off, and what those buffs do to speed, shots, falls and
 * screens. A test builds a Scene from the role ids of both teams, places the players, fixes the
 * coming random numbers, queues actions or stick input, and runs some turns. It then reads a
 * buff's state, a measured ratio or the log from Tell(). Luck has to be seeded before the turn
 * that draws it. Talents come with the role or are added by Teach, and a talent of one player may
 * act through a feedback buff on another.
 */
#include <gtest/gtest.h>

#include <memory>

#include "matchcore/actions/Screens.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillBuffSystem.h"
#include "matchcore/players/TalentBuffs.h"
#include "tests/actions/Scene.h"

namespace hc {

namespace {

constexpr uint32_t FLINT = 1004;   // slows opponents near him
constexpr uint32_t BADGER = 1007;  // trips players who push him from behind
constexpr uint32_t DOZER = 1012;   // sets wide screens

// Gives a player a talent that his role doesn't have.
void Teach(Player& player, BuffName talent) {
    // The buff is built for the same player whose system takes it over, so both arguments must
    // name one player.
    player.m_buffSystem->AddBuff(MakeTalentBuff(player, talent));
}

// The player must already have the buff, whatever its state, because the pointer is dereferenced
// without a check. A buff that has run out can still be read here, with the state None.
SkillBuff& BuffOf(const Player& player, BuffName name) {
    return *player.m_buffSystem->GetSkillBuff(name);
}

// Returns how far the first attacker runs to the right in one turn, in units of 1/1024 m.
double Stride(Scene& scene) {
    // The stick is held for three turns, and only the third is measured, so that the start of the
    // run doesn't count. Placing the player anew gives repeated calls in one scene the same
    // starting point and direction.
    scene.persons = {Script({{3, Stick(6)}})};
    scene.Place(scene.attacker(), 0, 6, 6);
    scene.Run(2);
    const IM::Number before = scene.attacker().position().x;
    scene.Run(1);
    return (scene.attacker().position().x - before).raw;
}

}  // namespace

TEST(Talents, TailwindSpeedsUpOnlyTheBallHolder) {
    Scene scene({SPARROW}, {BEACON});
    // This has to be measured before GiveBall, since he keeps the ball for the second stride. The
    // ratio of the two is the bonus: 1.05 means 5 percent further per turn.
    const double without = Stride(scene);
    scene.GiveBall(scene.attacker());
    EXPECT_NEAR(Stride(scene) / without, 1.05, 0.01);
}

TEST(Talents, ShadowSlowsNearbyOpponents) {
    Scene scene({NEEDLE}, {FLINT});
    // The attacker starts at 6, so the defender is 1.7 m away here and 1.2 m away below, on either
    // side of the limit of 1.5 m. The run goes sideways, so the distance grows a little: from 1.2
    // m he could run 0.9 m before reaching 1.5 m.
    scene.Place(scene.defender(), 0, 7.7);  // further away than the 1.5 m in the talent's row
    const double outside = Stride(scene);
    scene.Place(scene.defender(), 0, 7.2);
    EXPECT_NEAR(Stride(scene) / outside, 0.95, 0.01);
}

TEST(Talents, BallHolderIsSlowedOnlyWithinTwoMetresOfDefender) {
    struct Case {
        double distance;
        bool hasBall;
        BuffState expected;
    };
    // The limit itself is outside: at exactly 2 m the buff is not active. The third case is as
    // close as the first and differs only in the missing ball.
    for (const Case& c : {Case{1.9, true, BuffState::Active}, Case{2, true, BuffState::InActive},
                          Case{1.9, false, BuffState::InActive}}) {
        Scene scene({NEEDLE}, {BEACON});
        Teach(scene.defender(), BuffName::ReduceBallOwnerSpeed);
        scene.Place(scene.attacker(), 0, 6);
        scene.Place(scene.defender(), 0, 6 + c.distance);
        if (c.hasBall) scene.GiveBall(scene.attacker());
        scene.Run(1);
        // The talent belongs to the defender, but its effect is read from the attacker. His
        // feedback buff has to exist even in the two cases where it is InActive, or BuffOf would
        // have nothing to return.
        EXPECT_EQ(BuffOf(scene.attacker(), BuffName::FeedBack_ReduceBallOwnerSpeed).m_state(), c.expected)
            << c.distance << " " << c.hasBall;
    }
}

TEST(Talents, WonCrossoverActivatesBuffUntilBallIsLost) {
    for (const Scene::Luck luck : {Scene::Lucky, Scene::Unlucky}) {
        Scene scene({NEEDLE}, {BEACON});
        Player& crosser = scene.attacker();
        Teach(crosser, BuffName::CrossOver);
        scene.Place(crosser, 0, 6);
        scene.Place(scene.defender(), 0, 7.5, 12);
        scene.GiveBall(crosser);
        // This one number decides the contest with a defender who stands still, so the same setup
        // gives a won crossover in the first round and a lost one in the second.
        scene.SeedLuck({luck});
        scene.Act(crosser, 7250, 1, 72500);
        scene.Run(25);
        EXPECT_EQ(crosser.m_buffSystem->IsActive(BuffName::CrossOver), luck == Scene::Lucky) << scene.Tell();
        // Dropping the ball doesn't have to end the buff at once; the check comes after one more
        // turn. In the unlucky round the buff was not active to begin with.
        crosser.DropBall();
        scene.Run(1);
        EXPECT_FALSE(crosser.m_buffSystem->IsActive(BuffName::CrossOver));
    }
}

TEST(Talents, PassReceiverGetsTemporaryShootRateBonusOnce) {
    constexpr BuffName kHelped = BuffName::FeedBack_AddShootRateByPass;
    Scene scene({NEEDLE, BEACON}, {NEEDLE, BEACON});
    SkillBuffSystem& buffs = *scene.attacker(1).m_buffSystem;
    // No row of the tables has a duration for this buff, so the test adds the buff for 2 seconds. The talent reuses
    // that duration.
    buffs.AddBuff(std::make_unique<FeedBackBuff_AddShootRateByPass>(scene.attacker(1), N(2)));
    Teach(scene.attacker(), BuffName::AddShootRateByPass);
    scene.Place(scene.attacker(), 0, 6, 6);
    scene.Place(scene.attacker(1), 4, 6, 18);
    scene.GiveBall(scene.attacker());
    scene.Act(scene.attacker(), 7300);
    scene.Run(25);
    ASSERT_TRUE(buffs.IsActive(kHelped)) << scene.Tell();
    EXPECT_FALSE(scene.attacker().m_buffSystem->IsActive(kHelped));
    // Applying the bonus to one shoot rate uses it up: the state becomes InActive although time is
    // left. Once the 2 seconds are over, which the 40 turns below cover, it becomes None.
    buffs.ApplyTalentFeedBackBUff(kHelped, SkillSpecParam::eShoot_rate, IM::PrecNumber::one);
    EXPECT_EQ(buffs.GetSkillBuff(kHelped)->m_state(), BuffState::InActive);
    scene.Run(40);
    EXPECT_EQ(buffs.GetSkillBuff(kHelped)->m_state(), BuffState::None);
}

// With the talent "Poster", a shot near the rim knocks down a defender right in front of the shooter, but not one
// beside him. Two random numbers are drawn for the defender, and three for the shot.
TEST(Talents, PosterKnocksDownOnlyDefenderInFrontOfShooter) {
    Scene scene({COMET, NEEDLE}, {NEEDLE, NEEDLE});
    scene.Place(scene.attacker(), 0, 10);
    scene.Place(scene.defender(), 0, 10.9, 12);
    // Both defenders are 0.9 m from the shooter, one straight ahead and one to the side, so only
    // the direction can tell them apart. In the log they are players 2 and 3, and 3 must not
    // appear.
    scene.Place(scene.defender(1), 0.9, 10, 18);
    scene.GiveBall(scene.attacker());
    scene.SeedLuck({Scene::Unlucky, Scene::Lucky});
    scene.Act(scene.attacker(), 7001, 20);
    scene.Run(22);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePrepareToShoot shootNear                0
    2  ball   held by 0                                0
    4  0      eShoot shootNear                         0
   20  2      eFallGround fallingbig                   5
   20  ball   eUseBall_Shoot                           5
0: near_shoot 1
)");
}

TEST(Talents, LowBridgeTripsPlayerWhoPushesFromBehind) {
    Scene scene({NEEDLE}, {BADGER});
    scene.Run(10);  // nobody is pushed in the first moments
    scene.Place(scene.attacker(), 0, 8);
    scene.Place(scene.defender(), 0, 9);
    scene.SeedLuck({Scene::Lucky});
    // The defender boxes out with his back to the attacker, who runs up from 1 m behind. The
    // attacker's push draws the single number, and he is the one who goes down in turn 14.
    scene.Act(scene.defender(), 8130, 20);
    scene.persons = {Script({{5, Stick(0)}})};
    scene.Run(60);
    EXPECT_EQ(scene.Tell(), R"(
    2  ball   eNone                                    0
   12  0      eRun run_PG                              0
   12  1      eBoxout boxoutStand                      0
   14  0      eBackDown clutchdao                      1
   52  0      eStand stand                             1
)");
}

TEST(Talents, ABarnDoorWidensAScreen) {
    // The lambda returns double, so the division below keeps its fraction. As both values are raw,
    // their unit cancels out.
    const auto radiusOf = [](uint32_t role) -> double {
        Scene scene({role}, {NEEDLE});
        scene.Act(scene.attacker(), 7510);
        scene.Run(1);
        const PlayerStateMachine& states = *scene.attacker().m_StateMachine;
        return states.GetState<PlayerState_PickAndRoll>(PlayerStateType::ePickAndRoll)->m_fInfluRadius.raw;
    };
    EXPECT_NEAR(radiusOf(DOZER) / radiusOf(BEACON), 1.3, 0.01);
}

TEST(Talents, NewAttackDeactivatesOnlyTemporaryTalents) {
    // The loop takes each id between the two names, so the ids must have no gaps: the ASSERT fails
    // for an id that yields no buff. It also protects BuffOf, which needs an existing one.
    for (auto id = static_cast<int32_t>(BuffName::BoxoutFallDown);
         id <= static_cast<int32_t>(BuffName::ShootHitFallDown); ++id) {
        const auto talent = static_cast<BuffName>(id);
        Scene scene({NEEDLE}, {BEACON});
        Teach(scene.attacker(), talent);
        ASSERT_TRUE(scene.attacker().m_buffSystem->GetSkillBuff(talent)) << id;
        // The state is set by force, so no talent needs its own situation on the court. After the
        // reset, three talents must be off and the others still active.
        BuffOf(scene.attacker(), talent).SetState(BuffState::Active);
        scene.attacker().m_buffSystem->ResetSystem();
        const bool ends = talent == BuffName::CrossOver || talent == BuffName::AddBallOwnerSpeed ||
                          talent == BuffName::ShootHitFallDown;
        EXPECT_EQ(scene.attacker().m_buffSystem->IsActive(talent), !ends) << id;
    }
}

TEST(AlleyoopBuff, CallNearBasketActivatesBuffForBothForLimitedTime) {
    Scene scene({NEEDLE, BEACON}, {NEEDLE, BEACON});
    Player& guard = scene.attacker();
    Player& centre = scene.attacker(1);
    scene.Place(guard, 0, 8);
    scene.Place(centre, 1, 11);
    scene.GiveBall(guard);
    scene.Act(centre, 7530);
    scene.Run(3);
    ASSERT_TRUE(centre.m_buffSystem->IsActive(BuffName::Alleyoop)) << scene.Tell();
    EXPECT_TRUE(guard.m_buffSystem->IsActive(BuffName::Alleyoop));
    // Taken three turns after the call. The second call is also followed by three turns, so equal
    // values mean that the time started anew. Otherwise the 28 turns in between would be missing
    // from it.
    const IM::Number fresh = BuffOf(centre, BuffName::Alleyoop).m_remaintime();

    scene.Place(guard, 0, 3);  // too far for a lob
    scene.Run(25);
    // The distance is judged for each player on his own: the guard's buff pauses while the
    // centre's stays active.
    EXPECT_EQ(BuffOf(guard, BuffName::Alleyoop).m_state(), BuffState::InActive);
    ASSERT_TRUE(centre.m_buffSystem->IsActive(BuffName::Alleyoop));

    scene.Act(centre, 7530);  // calls for a lob again, which restarts the buff's time
    scene.Run(3);
    EXPECT_EQ(BuffOf(centre, BuffName::Alleyoop).m_remaintime(), fresh);
    scene.Run(70);
    EXPECT_EQ(BuffOf(centre, BuffName::Alleyoop).m_state(), BuffState::None);
    EXPECT_EQ(BuffOf(guard, BuffName::Alleyoop).m_state(), BuffState::None);
}

}  // namespace hc
