/*
 * Tests what attackers do in the positioning state, with and without the ball. A test places the
 * players, enters the state with OnEnter, which picks a target to move to, and then lets OnTick,
 * Update or a collision bring a decision. The results are read from the recorded proposals and
 * from the move target. Decisions come at intervals, so tests that want one at once set
 * makePolicyImmediately first.
 */
#include "matchcore/ai/OffenseStates.h"

#include "matchcore/players/MoveToHelper.h"
#include "tests/ai/AITest.h"

namespace hc {
namespace {

using IM::Number;
using Type = AIStateType;

class OffenseStatesTest : public AITest {
protected:
    AI_Positioning& Positioning(Player& player) {
        return *player.m_aiMgr->GetState<AI_Positioning>(Type::ePositioning);
    }
    // Enters the state when a decision is due, and returns what the player proposes.
    Proposals Decide(Player& player) {
        Positioning(player).makePolicyImmediately = true;
        Positioning(player).OnEnter(nullptr);
        return Tick(player, Type::ePositioning);
    }
    // Returns a reference to the live target, which changes with the next move. Copy it to compare
    // it with a later one.
    const IM::Vector3& TargetOf(Player& player) { return player.m_moveHelper->targetPosition; }
};

// The defender stands 1.2 m from the holder, on the side of the basket: for a distance of 6 he is
// at -4.8. Close to the rim a layup joins the choices and the crossover drops out; at 9.5 m there
// is no shot.
TEST_F(OffenseStatesTest, WhatAGuardedHolderConsidersDependsOnWhereHeIs) {
    struct Case {
        double dist;
        Proposals proposals;
    };
    const Case cases[] = {
        {3, {"eLayup 8", "eShoot 8", "ePass 30"}},
        {6, {"eShoot 15", "ePass 30", "eCrossOver 80", "ePositioning 20", "eFakeShoot 10"}},
        {9.5, {"ePass 30", "eCrossOver 80", "ePositioning 20", "eFakeShoot 10"}},
    };
    Player& holder = attacker(2);
    GiveBall(holder, PlayerStateType::eRun);
    for (const Case& c : cases) {
        Place(defender(2), 0, 1.2 - c.dist);
        Place(holder, 0, -c.dist);
        EXPECT_EQ(Decide(holder), c.proposals) << c.dist;
    }
    // With nobody near him, he shoots, or moves to where he can shoot.
    Place(defender(2), 5, -9);
    Place(holder, 0, -6);
    EXPECT_EQ(Decide(holder), Proposals{"eShoot 100"});
    Place(holder, 0, -9.5);
    EXPECT_EQ(Decide(holder), Proposals{"ePositioning 50"});
}

TEST_F(OffenseStatesTest, ARivalInHisWayMakesHimDecideAtOnce) {
    Player& holder = attacker(2);
    GiveBall(holder, PlayerStateType::eRun);
    Place(defender(2), 0, -8.3);
    Place(holder, 0, -9.5);
    // Entered without makePolicyImmediately, so no decision is due, and the tick proposes nothing.
    // Whatever comes later is due to the collision.
    Positioning(holder).OnEnter(nullptr);
    EXPECT_EQ(Tick(holder, Type::ePositioning), Proposals{});
    // Running into a teammate doesn't count.
    Positioning(holder).OnPlayerCollided(&attacker(1));
    EXPECT_EQ(TakeProposals(holder), Proposals{});
    Positioning(holder).OnPlayerCollided(&defender(2));
    EXPECT_EQ(TakeProposals(holder).front(), "ePass 30");
}

TEST_F(OffenseStatesTest, ADribbleStaysOnTheCourt) {
    Player& holder = attacker(2);
    GiveBall(holder, PlayerStateType::eRun);
    // Positions are measured from the middle of the court here, and the target must stay 0.3 m
    // inside the sideline.
    const Number edge = match.mCurScene->mGround->mHalfSize.x - N(0.3);
    for (const double side : {-1.0, 1.0}) {
        Place(holder, side * 8.1, -9.5);
        Place(defender(2), side * 7.5, -8.5);
        for (int i = 0; i < 10; ++i) {
            const uint64_t before = draws();
            Positioning(holder).OnEnter(nullptr);
            EXPECT_EQ(draws() - before, 1u);
            EXPECT_LE(IM::Math::Abs(TargetOf(holder).x), edge);
            // Keeping the target on the court may change its direction but not its distance, which
            // stays 2 m.
            EXPECT_NEAR((TargetOf(holder) - holder.position()).magnitude().raw, N(2).raw, 20);
        }
    }
}

TEST_F(OffenseStatesTest, WithoutTheBallHeWandersInTheSectorsOfHisPosition) {
    // A centre stays close to the basket: in the three innermost rings of sectors, or just outside them.
    Player& centre = attacker(0);
    Place(centre, 0, -6);
    GiveBall(attacker(2), PlayerStateType::eRun);
    for (int i = 0; i < 20; ++i) {
        Positioning(centre).OnEnter(nullptr);
        // The rim's height is left out, since the target lies on the floor.
        EXPECT_LT((TargetOf(centre) - IM::Vector3{rim().x, Number::zero, rim().z}).magnitude(), N(4.8));
    }
    // Once the centre has arrived, each decision draws a random number while somebody has the ball.
    Tick(centre, Type::ePositioning);
    Positioning(centre).makePolicyImmediately = true;
    Positioning(centre).OnEnter(nullptr);
    // Counted from here, so that a draw made by OnEnter isn't included.
    const uint64_t before = draws();
    Positioning(centre).OnTick();
    EXPECT_EQ(draws() - before, 1u);
}

// A player turns round only if he has neither moved nor acted for over 15 seconds.
TEST_F(OffenseStatesTest, IdlePlayerTurnsRoundAfterFifteenSeconds) {
    Player& player = attacker(0);
    Place(player, 2, -6);
    player.set_forward(IM::Vector3::back);
    // Tells a turn by its effect: OnEnter gives the player a new target. The old one is copied,
    // because TargetOf returns a reference.
    const auto turnsRound = [&] {
        const IM::Vector3 before = TargetOf(player);
        Positioning(player).OnEnter(nullptr);
        return TargetOf(player) != before;
    };
    const auto pass = [&](int seconds) {
        player.m_aiMgr->standstill.Update(player, Number::FromInt(seconds));
        return turnsRound();
    };
    // The player has moved before each of these updates, so even 20 seconds don't count as
    // standing still.
    for (const double z : {-6, -5}) {
        Place(player, 2, z);
        EXPECT_FALSE(pass(20)) << z;
    }
    EXPECT_FALSE(pass(10));
    // Acting starts the wait again, and time spent acting doesn't count. After he stands again, 15
    // seconds are not yet over the limit, but 16 are.
    Perform(player, Command::RequireBall, PlayerStateType::eRequireBall);
    EXPECT_FALSE(pass(10));
    player.m_StateMachine->SetState(PlayerStateType::eStand, true);
    EXPECT_FALSE(pass(15));
    EXPECT_TRUE(pass(1));
}

TEST_F(OffenseStatesTest, NowAndThenHeCutsPastAManWhoStandsClose) {
    GiveBall(attacker(2), PlayerStateType::eRun);
    Player& cutter = attacker(1);
    // Puts the defender on the line from the rim to the cutter, at the given fraction of the way.
    // The cutter is 6.4 m from the rim, so 0.85 leaves a gap of about 1 m, and 0.1 one of about
    // 5.8 m.
    const auto cuts = [&](double defenderAt, int32_t drawn) {
        Place(cutter, 4, -5);
        Place(defender(1), 4 * defenderAt, -5 * defenderAt);
        Positioning(cutter).makePolicyImmediately = true;
        Positioning(cutter).OnEnter(nullptr);
        // Seeded after OnEnter, which could otherwise use up the number meant for the decision in
        // Tick.
        SeedNextValue(drawn);
        return std::ranges::count(Tick(cutter, Type::ePositioning), "eCutIn 100") == 1;
    };
    EXPECT_TRUE(cuts(0.85, 10));
    EXPECT_FALSE(cuts(0.85, 500));
    EXPECT_FALSE(cuts(0.1, 10));
}

TEST_F(OffenseStatesTest, HeGoesToScreenTheManWhoGuardsTheBall) {
    Player& holder = attacker(2);
    Player& screener = attacker(0);
    GiveBall(holder, PlayerStateType::eRun);
    Place(holder, 0, -9);
    Place(defender(2), 0, -7.5);
    Place(screener, 0, -5.5);
    holder.set_m_dir(0);  // towards the basket
    EXPECT_EQ(Tick(screener, Type::ePositioning), Proposals{"ePositioning 100"});
    Positioning(screener).OnEnter(nullptr);
    // He starts 2 m from the defender, and his target lies three tenths of that way further out,
    // at 6.1 m.
    EXPECT_NEAR((rim().z - TargetOf(screener).z).raw, N(5.5 + 0.3 * 2).raw, 3);
    // Now 0.6 m from the defender, he is close enough to set the screen.
    Place(screener, 0, -6.9);
    EXPECT_EQ(Tick(screener, Type::ePositioning), Proposals{"ePickAndRoll 100"});
}

TEST_F(OffenseStatesTest, WhoeverStandsStillForASecondGoesElsewhere) {
    Player& holder = attacker(2);
    GiveBall(holder, PlayerStateType::eRun);
    Place(holder, 0, -9.5);
    AI_Positioning& positioning = Positioning(holder);
    positioning.Update(Number::zero);  // he notices that he has the ball
    positioning.OnEnter(nullptr);      // he starts to run
    TakeProposals(holder);
    int updates = 0;
    // The limit ends the loop if he never proposes anything; the count below then fails the test.
    while (TakeProposals(holder).empty() && updates < 100) {
        positioning.Update(match.deltaTime);
        ++updates;
    }
    EXPECT_EQ(updates, 22);  // over 1 s, plus a first update that counts as movement
}

}  // namespace
}  // namespace hc
