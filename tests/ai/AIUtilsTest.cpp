/*
 * Checks the rules by which computer players weigh shots, steals, screens, rebounds and passes. A
 * test sets up positions, attributes or player states by hand and calls AIUtils directly, without
 * letting the match run. The functions return their answer, except AttackByPosition, whose
 * proposals are read back from the trace. Cases often sit on both sides of a limit, so a limit
 * that is moved in AIUtils can show up here.
 */
#include "matchcore/ai/AIUtils.h"

#include "matchcore/ai/RoadPathManager.h"
#include "matchcore/terms/AttrSymbol.h"
#include "tests/ai/AITest.h"

namespace hc {
namespace {

using core::Area;
using core::PositionType;
using IM::Number;

class AIUtilsTest : public AITest {};

TEST_F(AIUtilsTest, ACentreUnderTheBasketPrefersTheDunk) {
    Place(attacker(0), 0, -1.5);
    GiveBall(attacker(0), PlayerStateType::eStand);
    TakeProposals(attacker(0));
    AIUtils::AttackByPosition(attacker(0), Number::FromInt(100));
    // The weights split up the 100 that was passed in: 20 + 40 + 40.
    EXPECT_EQ(TakeProposals(attacker(0)), (Proposals{"eLayup 20", "eDunk 40", "eShoot 40"}));
    // Nobody shoots before the ball has been taken out.
    match.m_ruler->m_bToCheckBall = true;
    AIUtils::AttackByPosition(attacker(0), Number::FromInt(100));
    EXPECT_EQ(TakeProposals(attacker(0)), Proposals{});
}

TEST_F(AIUtilsTest, TheBestAreaIsThatOfTheBestShotsAndTheMiddleWhenAllAreEqual) {
    struct Case {
        uint32_t far, middle, near;
        Area best;
    };
    // Between equal values the middle goes before far, and far before near: 6, 5, 6 gives far, and
    // 5, 6, 6 gives middle.
    for (const auto& [far, middle, near, best] : {Case{5, 5, 5, Area::eMiddle}, Case{6, 5, 6, Area::eFar},
                                                  Case{5, 5, 6, Area::eNear}, Case{5, 6, 6, Area::eMiddle}}) {
        Player& player = attacker(0);
        player.m_dataAttrs.GetOrAdd(AttrSymbol::shoot_far) = far;
        player.m_dataAttrs.GetOrAdd(AttrSymbol::shoot_middle) = middle;
        player.m_dataAttrs.GetOrAdd(AttrSymbol::shoot_near) = near;
        EXPECT_EQ(AIUtils::GetBestShootArea(player), best);
    }
}

TEST_F(AIUtilsTest, ForwardsStealInTheMiddleOfTheCourtGuardsEverywhereCentresNever) {
    Player& holder = attacker(2);
    GiveBall(holder);
    const double ring2 = -2.9, ring3 = -4.1;
    struct Case {
        PositionType position;
        double z;
        int32_t rate;
    };
    // Rates are in steps of 1/1024, so 51 is about 5 percent.
    for (const auto& [position, z, rate] : {Case{PositionType::PT_SF, ring2, 0}, Case{PositionType::PT_SF, ring3, 51},
                                            Case{PositionType::PT_C, ring3, 0}, Case{PositionType::PT_PG, ring2, 51}}) {
        // Only the holder is moved. The defender stays in his starting row, so the rate changes
        // with the holder's place and the defender's playing position.
        Place(holder, 0, z);
        defender(1).m_position = position;
        EXPECT_EQ(AIUtils::GetStealRate(defender(1), holder).raw, rate);
    }
    // With a blocker behind him, a defender tries a steal more often.
    Place(holder, 0, ring3);
    // The blocker stands 0.8 m nearer to the basket than the holder, which doubles the rate from
    // 51 to 102.
    Place(defender(0), 0, ring3 + 0.8);
    defender(1).m_position = PositionType::PT_SF;
    EXPECT_EQ(AIUtils::GetStealRate(defender(1), holder).raw, 102);
    holder.m_StateMachine->SetState(PlayerStateType::eRun, true);
    EXPECT_EQ(AIUtils::GetStealRate(defender(1), holder).raw, 0);
}

TEST_F(AIUtilsTest, AScreenIsSetWhereTheHolderIsGoing) {
    Player& holder = attacker(2);
    Player& screener = attacker(1);
    Place(holder, 0, -7);
    Place(defender(2), 0, -6);
    GiveBall(holder);
    struct Case {
        double angle, dist;
        ScreenChance chance;
    };
    // Close by, 40 degrees is accepted but 50 is not. At 2 m the limit lies between 25 and 40
    // degrees, and at 3.1 m even 25 is refused.
    for (const auto& [angle, dist, chance] :
         {Case{40, 0.69, ScreenChance::InPosition}, Case{40, 2, ScreenChance::None}, Case{25, 2, ScreenChance::Near},
          Case{25, 3.1, ScreenChance::None}, Case{50, 0.69, ScreenChance::None}}) {
        const double radians = angle * M_PI / 180;
        // Angle and distance are taken from the defender at z -6, with 0 degrees towards the
        // basket: 25 degrees and 2 m give x 0.85 and z -4.19.
        Place(screener, dist * std::sin(radians), -6 + dist * std::cos(radians));
        holder.moveDirection = IM::Vector3::forward;
        EXPECT_EQ(AIUtils::CanPickAndRoll(screener), chance) << angle << " " << dist;
    }
}

TEST_F(AIUtilsTest, GuardGoesForReboundOnlyIfCentreIsFar) {
    ball().set_m_ballState(BallState::eRebound);
    ball().set_position(rim());
    Place(attacker(0), 0, -1);
    Place(attacker(1), 3, -9);
    Place(attacker(2), 0, -2);
    EXPECT_TRUE(AIUtils::ShouldTraceBall(&ball(), attacker(0)));
    EXPECT_FALSE(AIUtils::ShouldTraceBall(&ball(), attacker(2)));
    // The guard is nearer to the ball now, but the centre still goes for the rebound, too.
    Place(attacker(0), 0, -4);
    EXPECT_TRUE(AIUtils::ShouldTraceBall(&ball(), attacker(0)));
    EXPECT_TRUE(AIUtils::ShouldTraceBall(&ball(), attacker(2)));
}

TEST_F(AIUtilsTest, APassGoesToWhoCallsElseToTheOpenOneElseToTheNearest) {
    const Player& passer = attacker(2);
    Place(attacker(2), 0, -7);
    Place(attacker(0), 0, -5);
    Place(attacker(1), 0, -3);
    for (int i = 0; i < 3; ++i) Place(defender(i), 6, -9);
    EXPECT_EQ(AIUtils::ChoosePassTarget(passer), &attacker(0));
    // He is 0.8 m from attacker(0) but 1.2 m from attacker(1), so only the nearer teammate counts
    // as covered.
    Place(defender(0), 0, -4.2);
    EXPECT_EQ(AIUtils::ChoosePassTarget(passer), &attacker(1));
    Perform(attacker(0), Command::RequireBall, PlayerStateType::eRequireBall);
    EXPECT_EQ(AIUtils::ChoosePassTarget(passer), &attacker(0));
}

TEST_F(AIUtilsTest, TeammateOutsideThreePointLineTakesBallOut) {
    // The forward is 1 m from the centre and the guard 2 m, so the choice of the guard below is
    // not a matter of distance.
    for (int i = 0; i < 3; ++i) Place(attacker(i), i, -2);
    match.m_RoadPathManager->Update(*match.playerMgr);
    // All attackers are inside the three-point line. To take the ball out, the centre passes to a guard. The guard
    // doesn't pass.
    EXPECT_EQ(AIUtils::ChoosePassTargetCheckBall(attacker(0)), &attacker(2));
    EXPECT_EQ(AIUtils::ChoosePassTargetCheckBall(attacker(2)), nullptr);
    Place(attacker(1), 0, -9);
    // The area follows from the placement alone, without another update of the road paths.
    ASSERT_EQ(attacker(1).area, Area::eFar);
    EXPECT_EQ(AIUtils::ChoosePassTargetCheckBall(attacker(0)), &attacker(1));
    // If the player with the ball already stands outside the three-point line, he needs no pass to take it out.
    match.m_RoadPathManager->Update(*match.playerMgr);
    EXPECT_EQ(AIUtils::ChoosePassTargetCheckBall(attacker(1)), nullptr);
}

TEST_F(AIUtilsTest, ReboundHeightOfComputerPlayersIsLimited) {
    // The factors are 1 for the computer player's reach and a half for the person's reach and for
    // the ball. In the first case below, the ball is above both reaches, and the computer player's
    // counts: 3 times 1.
    const auto height = [](int npc, int player, int ball) {
        return AIUtils::GetNPCReboundBallHeight(Number::FromInt(npc), Number::FromInt(player), Number::FromInt(ball),
                                                Number::one, Number::half, Number::half);
    };
    EXPECT_EQ(height(3, 4, 5), Number::FromInt(3));  // the computer player's reach, since the ball is higher
    EXPECT_EQ(height(4, 5, 3), N(1.5));              // half the ball's height
    EXPECT_EQ(height(4, 2, 3), Number::one);         // half the person's reach, since the ball is higher
    // The shorter overload halves the lower of its two heights: 2 against 3 gives 1, and 4 against
    // 3 gives 1.5.
    EXPECT_EQ(AIUtils::GetNPCReboundBallHeight(Number::two, Number::FromInt(3), Number::half, Number::half),
              Number::one);
    EXPECT_EQ(AIUtils::GetNPCReboundBallHeight(Number::FromInt(4), Number::FromInt(3), Number::half, Number::half),
              N(1.5));
}

}  // namespace
}  // namespace hc
