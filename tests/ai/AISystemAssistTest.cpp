/*
 * Checks how the assistant acts for a person's player: how it defends, runs to the ball and runs
 * to steal it. Each test places the players, hands over a command or a proposal and steps only the
 * assistant, then reads its state, direction and move target. The shared player is defender(1),
 * whose opponent is attacker(1). Some results show only one update after their cause, so the
 * number and order of updates matter.
 */
#include "matchcore/ai/AISystem_Assist.h"

#include "matchcore/players/MoveToHelper.h"
#include "tests/ai/AITest.h"

namespace hc {
namespace {

using IM::Number;

class AISystemAssistTest : public AITest {
protected:
    // AITest sets up computer players, so this one is handed to a person before each test.
    AISystemAssistTest() { player.set_operMode(PlayerOperMode::Input); }

    // Gives the assistant this command, unless it is None, and runs one update. Returns the assistant's state
    // afterwards.
    AIStateType Update(Command command) {
        // None is not passed on, so a test that wants to give None itself calls set_curCommand.
        if (command != Command::None) assist().set_curCommand(command);
        assist().Update(match.deltaTime);
        return assist().m_curState()->m_eType;
    }
    AISystem_Assist& assist() { return *player.m_aiAssist; }

    Player& player = defender(1);
};

TEST_F(AISystemAssistTest, ItDefendsAsLongAsTheButtonIsHeld) {
    Place(attacker(1), 0, -7);
    Place(player, 3, -5);
    EXPECT_FALSE(assist().m_enable());
    EXPECT_EQ(Update(Command::Defense), AIStateType::eAssistDefense);
    // The first update only enters the state, and the second one sets a direction. The guard
    // distance at 7 m is 2 m, so his spot is at z -5, straight to the left of where he stands.
    EXPECT_EQ(player.m_dir(), -1);
    EXPECT_EQ(Update(Command::Defense), AIStateType::eAssistDefense);
    EXPECT_EQ(player.m_dir(), 18);  // to the left, in front of his opponent
    EXPECT_EQ(Update(Command::Defense), AIStateType::eAssistDefense);
    EXPECT_EQ(Update(Command::None), AIStateType::eAssistInit);
    EXPECT_FALSE(assist().m_enable());
}

TEST_F(AISystemAssistTest, DefenderKeepsMoreDistanceFurtherFromBasket) {
    EXPECT_EQ(AI_Assist_Defense::GuardDistance(Number::FromInt(7)), Number::two);
    EXPECT_EQ(AI_Assist_Defense::GuardDistance(Number::one), Number::half);
}

TEST_F(AISystemAssistTest, ItRunsToTheBallUntilAnotherCommandComes) {
    ball().set_position(player.position() + IM::Vector3{N(2), Number::zero, N(-0.3)});
    EXPECT_EQ(Update(Command::TraceBall), AIStateType::eAssistTraceBall);
    EXPECT_EQ(Update(Command::None), AIStateType::eAssistTraceBall);
    EXPECT_EQ(player.m_dir(), 6);
    EXPECT_TRUE(assist().IsDelayAction(Command::None, Command::Pass));
    // An update without a new command did not end the run, but an explicit None does.
    assist().set_curCommand(Command::None);
    EXPECT_EQ(Update(Command::None), AIStateType::eAssistInit);
    EXPECT_FALSE(assist().IsDelayAction(Command::None, Command::Pass));
}

// The computer may take over a player while his button is held, for example when his connection is lost, or when the
// person switches to a teammate. The assistant must then not disturb the computer.
TEST_F(AISystemAssistTest, ItDoesNotGetInTheWayOfTheComputerThatTakesOver) {
    ball().set_position(player.position());
    ASSERT_EQ(Update(Command::TraceBall), AIStateType::eAssistTraceBall);
    player.set_operMode(PlayerOperMode::AI);
    // The ball lies at his feet, so a run of the assistant would end at once and mark him as
    // arrived. The computer's target lies one step ahead and must stay unreached.
    ASSERT_TRUE(player.m_moveHelper->MoveTo(player.position() + IM::Vector3::forward));
    Update(Command::None);
    EXPECT_FALSE(player.m_moveHelper->arriveAtTarget) << "The ball is here, but he was to go on.";
}

// When a person loses control of a player, for example after a basket, the assistant stops defending for him.
TEST_F(AISystemAssistTest, AssistedDefenceStopsWhenPersonLosesControl) {
    for (const PlayerOperMode mode : {PlayerOperMode::None, PlayerOperMode::AI}) {
        player.set_operMode(PlayerOperMode::Input);
        ASSERT_EQ(Update(Command::Defense), AIStateType::eAssistDefense);
        player.set_operMode(mode);
        // The change of mode does not switch the state by itself; the next update does.
        EXPECT_EQ(assist().m_curState()->m_eType, AIStateType::eAssistDefense);
        EXPECT_EQ(Update(Command::None), AIStateType::eAssistInit);
    }
}

TEST_F(AISystemAssistTest, IdleAssistantDrawsRandomNumberOnlyWhileEnabled) {
    assist().set_m_enable(true);
    const uint64_t before = draws();
    Update(Command::None);
    EXPECT_EQ(draws() - before, 1u);
    assist().Disable();
    Update(Command::None);
    EXPECT_EQ(draws() - before, 1u);
}

TEST_F(AISystemAssistTest, RunToStealEndsOnlyWhenOpponentLosesBall) {
    GiveBall(attacker(1));
    Place(attacker(1), 0, -6);
    Place(player, 2, -6);
    ball().set_position(attacker(1).position());
    assist().set_m_enable(true);
    assist().SetTransaction(AIStateType::eAssistSteal, AISystem::CERTAIN_PASS_ODDS);
    ASSERT_EQ(Update(Command::None), AIStateType::eAssistSteal);
    EXPECT_EQ(player.m_moveHelper->targetPosition, attacker(1).position());
    EXPECT_EQ(Update(Command::Defense), AIStateType::eAssistSteal);
    attacker(1).DropBall();
    EXPECT_EQ(Update(Command::None), AIStateType::eAssistInit);
    EXPECT_FALSE(assist().m_enable());
}

TEST_F(AISystemAssistTest, ItDoesNotWalkToAStealFromAfar) {
    GiveBall(attacker(1));
    Place(attacker(1), 0, -6);
    // The test above starts its run from 2 m, so the limit lies between 2 m and 3.1 m.
    Place(player, 3.1, -6);
    ball().set_position(attacker(1).position());
    const IM::Vector3 before = player.m_moveHelper->targetPosition;
    // The assistant starts out disabled, so without this the last check would hold even if OnEnter
    // did nothing.
    assist().set_m_enable(true);
    assist().GetState(AIStateType::eAssistSteal)->OnEnter(nullptr);
    EXPECT_EQ(player.m_moveHelper->targetPosition, before);
    EXPECT_FALSE(assist().m_enable());
}

}  // namespace
}  // namespace hc
