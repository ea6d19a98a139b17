/*
 * Tests how defenders guard, steal and defend in the post. Each test gives an attacker the ball,
 * places the players relative to the rim, and runs a single AI state by hand, through Tick or
 * Update. It then checks the proposals, the target of the move or the number of random draws.
 * Where chance decides, SeedNextValue fixes the next draw, so that both outcomes can be tested.
 */
#include "matchcore/ai/DefenseStates.h"

#include "matchcore/players/MoveToHelper.h"
#include "tests/ai/AITest.h"

namespace hc {
namespace {

using IM::Number;
using Type = AIStateType;

class DefenseStatesTest : public AITest {
protected:
    AIState& StateOf(Player& player, Type type) { return *player.m_aiMgr->GetState(type); }
    // Runs one OnTick of eDefense. The first TakeProposals throws away what is still recorded, so
    // that the result holds nothing but the proposals of this tick.
    Proposals Tick(Player& player) {
        // Clears earlier proposals.
        player.m_aiMgr->set_m_enable(false);
        player.m_aiMgr->set_m_enable(true);
        TakeProposals(player);
        StateOf(player, Type::eDefense).OnTick();
        return TakeProposals(player);
    }
};

// The ball is with another attacker, so this is about guarding a man without it. The gap to him
// shrinks as he nears the rim: 1.5 m when he is 6 m away, 1.4 m at 3.5 m, and 0.8 m at 2 m.
TEST_F(DefenseStatesTest, HeStandsBetweenHisManAndTheBasket) {
    GiveBall(attacker(2), PlayerStateType::eRun);
    const auto distToRim = [&](double attackerDist) {
        Place(attacker(1), 0, -attackerDist);
        Tick(defender(1));
        const IM::Vector3& target = defender(1).m_moveHelper->targetPosition;
        EXPECT_EQ(target.x, rim().x);
        return (rim().z - target.z).raw;
    };
    EXPECT_NEAR(distToRim(6), N(4.5).raw, 2);
    EXPECT_NEAR(distToRim(3.5), N(2.1).raw, 2);
    EXPECT_NEAR(distToRim(2), N(1.2).raw, 2);  // he can't stand inside his opponent
}

TEST_F(DefenseStatesTest, DefenderConsidersStealFromStandingHolderEveryTwoSeconds) {
    GiveBall(attacker(1));
    Place(attacker(1), 0, -4.1);
    Place(defender(1), 0, -2.5);
    EXPECT_EQ(Tick(defender(1)), (Proposals{"eSteal 5", "eDefense 95"}));
    // The first tick proposes, nine stay silent and the eleventh proposes again, so decisions are
    // ten ticks apart.
    for (int tick = 0; tick < 9; ++tick) EXPECT_EQ(Tick(defender(1)), Proposals{});
    EXPECT_EQ(Tick(defender(1)), (Proposals{"eSteal 5", "eDefense 95"}));
}

TEST_F(DefenseStatesTest, CentrePrefersPostDefenceAgainstPostUp) {
    GiveBall(attacker(0), PlayerStateType::eBackToBackForward);
    Place(attacker(0), 0, -4);
    Place(defender(0), 0, -1.8);
    EXPECT_EQ(Tick(defender(0)), (Proposals{"eDefenseBack 150", "eDefense 50"}));
    EXPECT_EQ(Tick(defender(0)), Proposals{});
}

// Defender 2 guards the man with the ball and draws nothing, while defender 1, whose man is
// without it, draws once. An extra draw would shift the numbers that all later draws get.
TEST_F(DefenseStatesTest, HelpDefenderDrawsOneRandomNumberPerTick) {
    GiveBall(attacker(2), PlayerStateType::eRun);
    for (const auto& [number, drawn] : {std::pair(1, 1u), std::pair(2, 0u)}) {
        const uint64_t before = draws();
        Tick(defender(number));
        EXPECT_EQ(draws() - before, drawn);
    }
}

TEST_F(DefenseStatesTest, AStealIsTriedFromNearBy) {
    // With this AI profile, a player underestimates the distance to his opponent by a tenth. So he tries a steal from
    // up to 1.67 m away, instead of 1.5 m.
    Player& stealer = defender(1);
    GiveBall(attacker(1));
    Place(attacker(1), 0, -5);
    AIState& steal = StateOf(stealer, Type::eSteal);
    steal.OnEnter(nullptr);
    // He is 1.7 m away, which he takes for 1.53 m: too far, so he runs at his opponent. From 3.4
    // the distance is 1.6 m, taken for 1.44 m, and he tries the steal.
    Place(stealer, 0, -3.3);
    steal.Update(Number::zero);
    EXPECT_FALSE(stealer.m_toSkillInstance);
    EXPECT_EQ(stealer.m_moveHelper->targetPosition, attacker(1).position());
    Place(stealer, 0, -3.4);
    steal.Update(Number::zero);
    // An assertion that ends the test, because the next line dereferences the instance.
    ASSERT_TRUE(stealer.m_toSkillInstance);
    EXPECT_EQ(stealer.m_toSkillInstance->skill->command(), Command::Steal);
    // The player hasn't begun the steal, so his AI returns to guarding.
    TakeProposals(stealer);
    steal.Update(Number::zero);
    EXPECT_EQ(TakeProposals(stealer), Proposals{"eDefense 100"});
}

TEST_F(DefenseStatesTest, PostDefenderKeepsDistanceOrBlocksOpponentsPath) {
    GiveBall(attacker(0), PlayerStateType::eBackToBackForward);
    Place(attacker(0), 0, -5);
    Place(defender(0), 0, -1);
    const auto target = [&] { return (rim().z - defender(0).m_moveHelper->targetPosition.z).raw; };
    AIState& back = StateOf(defender(0), Type::eDefenseBack);
    // A draw of 511 makes him keep 2 m away from the attacker, who is at 5. With 512 he goes to
    // 4.5, half a metre in front of him, and blocks once he arrives.
    SeedNextValue(511);
    back.Update(Number::zero);
    EXPECT_NEAR(target(), N(3).raw, 2);
    // The choice holds for as long as the attacker backs in, so a second Update draws nothing.
    back.Update(Number::zero);
    EXPECT_EQ(draws(), 1u);
    // The attacker stands up and backs in again.
    attacker(0).m_StateMachine->SetState(PlayerStateType::eHold, true);
    // The state has to see the attacker out of the post once, or it would keep its earlier choice.
    back.Update(Number::zero);
    attacker(0).m_StateMachine->SetState(PlayerStateType::eBackToBackForward, true);
    SeedNextValue(512);
    back.Update(Number::zero);
    EXPECT_NEAR(target(), N(4.5).raw, 2);
    back.ArriveAtMoveTarget();
    EXPECT_TRUE(defender(0).m_StateMachine->IsIn(PlayerStateType::eBackBlock));
}

// With this AI profile, a player is fooled by half of all spins.
TEST_F(DefenseStatesTest, HeGuessesTheSideOfASpinOnce) {
    // Up to 512 he guesses right, from 513 on he is fooled. In the second case the spin goes to
    // the left (-1), but he runs to a point 2 m to the right of the holder.
    struct {
        double spinsTo;
        int32_t value;
        double goesTo;
    } const cases[] = {{-1, 512, -2}, {-1, 513, 2}, {1, 512, 2}, {1, 513, -2}};
    Player& holder = attacker(0);
    GiveBall(holder);
    Place(holder, 0, -5);
    AIState& back = StateOf(defender(0), Type::eDefenseBack);
    for (const auto& [spinsTo, value, goesTo] : cases) {
        holder.moveDirection = IM::Vector3::right * N(spinsTo);
        holder.m_StateMachine->SetState(PlayerStateType::eBackTurnRun, true);
        SeedNextValue(value);
        back.Update(Number::zero);
        back.Update(Number::zero);
        // SeedNextValue also restarts the count of draws, so it is 1 in each round, although
        // Update ran twice.
        EXPECT_EQ(draws(), 1u);
        const IM::Vector3 way = back.m_moveTarget() - holder.position();
        EXPECT_NEAR(way.x.raw, N(goesTo).raw, 8) << spinsTo << " " << value;
        EXPECT_NEAR(way.z.raw, N(1.5).raw, 8);
        // Ends the spin, so that the defender guesses the side of the next spin anew.
        holder.m_StateMachine->SetState(PlayerStateType::eHold, true);
        back.Update(Number::zero);
    }
    EXPECT_EQ(TakeProposals(defender(0)), Proposals{"eDefense 100"});
}

}  // namespace
}  // namespace hc
