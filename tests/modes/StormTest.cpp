#include <gtest/gtest.h>

#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/modes/GameMatch_BlockStorm.h"
#include "matchcore/engine/modes/GameMatch_ReboundStorm.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "tests/modes/ModeMatch.h"

namespace hc {

namespace {

class BlockStorm : public ::testing::Test {
protected:
    void Block() { game.home.eventHandler->NotifyAllListeners(AnimEvent::eBlock); }
    int32_t points() const { return game.match.m_homeScore(); }

    ModeMatch<GameMatch_BlockStorm> game{core::MatchType::MT_BLOCK_STORM, true};
};

// Overrides the table's bonus for a combo of two while this object exists.
struct Bonus {
    explicit Bonus(float ratio)
        : row(ConfigManager::GetConfig<GameModeConfig>()
                  ->comboBonus.GetOrAdd(core::MatchType::MT_BLOCK_STORM)
                  .GetOrAdd(2))
        , usual(std::exchange(row, ratio)) {}
    ~Bonus() { row = usual; }
    float& row;
    const float usual;
};

}  // namespace

TEST_F(BlockStorm, ConsecutiveBlocksEarnMoreUntilAShotGoesIn) {
    std::vector<std::pair<uint32_t, int32_t>> seen;  // combo and points after each block
    for (int i = 0; i < 3; ++i) {
        Block();
        seen.emplace_back(game.mode.myCombo, points());
    }
    using Seen = decltype(seen);
    EXPECT_EQ(seen, (Seen{{1, 10}, {2, 21}, {3, 33}}));

    game.ball().onShoot(&game.ball());
    game.ball().onShootGoal(&game.ball());
    EXPECT_EQ(game.mode.myCombo, 0u);
    Block();
    EXPECT_EQ(points(), 43);
    game.ball().onShootGoal(&game.ball());  // the blocked ball goes in, but the combo continues
    EXPECT_EQ(game.mode.myCombo, 1u);
    game.ball().onDunk(&game.ball(), true);  // a dunk always ends the combo
    EXPECT_EQ(game.mode.myCombo, 0u);
}

// The points are computed in single precision, and truncated instead of rounded.
TEST_F(BlockStorm, BonusPointsAreTheSameOnEveryMachine) {
    for (const auto& [ratio, gain] :
         {std::pair(0.1F, 11), std::pair(0.15F, 11), std::pair(0.3F, 13), std::pair(0.7F, 17)}) {
        const Bonus bonus(ratio);
        const int32_t before = points();
        game.mode.myCombo = 1;
        Block();
        EXPECT_EQ(points() - before, gain) << ratio;
    }
}

TEST_F(BlockStorm, NothingCountsBeforePlay) {
    ModeMatch<GameMatch_BlockStorm> other(core::MatchType::MT_BLOCK_STORM, true);
    other.match.m_stateMachine->SetState(MatchStateType::eBegin);
    other.home.eventHandler->NotifyAllListeners(AnimEvent::eBlock);
    EXPECT_EQ(other.match.m_homeScore(), 0);
}

// The screen with the rules closes only when the person closes it.
TEST_F(BlockStorm, RulesScreenClosesOnlyWhenPlayerClosesIt) {
    ScriptedMatch other(ModeSetup(core::MatchType::MT_BLOCK_STORM, true));
    other.Play(400);
    EXPECT_EQ(other.match.curState(), MatchStateType::eShowRule);
    other.persons = {Script({{1, InputDirection::None, Command::EndShowRule}})};
    EXPECT_TRUE(other.PlayUntil(MatchStateType::ePlaying));
    EXPECT_TRUE(other.PlayUntil([&] { return other.player(1).m_bWithBall(); }));
}

// A player in the attacker's way may delay him, but not stop him.
TEST_F(BlockStorm, AttackerGoesRoundWhoStandsInHisWay) {
    game.Place(game.home, -0.78, 10.29);
    game.Place(game.away, -0.88, 9.4);
    game.away.GrabBall(&game.ball(), false);
    EXPECT_TRUE(game.PlayUntil([&] { return !game.away.m_bWithBall(); }, 60));
}

// The next ball may come while the attacker still staggers or lies on the floor after the last block. Nobody is in his
// way, so he must drive straight on.
TEST(BlockStormAttacker, DrivesStraightOnAfterABlock) {
    for (const PlayerStateType end : {PlayerStateType::eBlocked, PlayerStateType::eFallGround}) {
        for (int turnsBefore = 12; turnsBefore < 19; ++turnsBefore) {
            ModeMatch<GameMatch_BlockStorm> game(core::MatchType::MT_BLOCK_STORM, true);
            Player& attacker = game.away;
            attacker.m_StateMachine->SetState(end);
            game.Play(turnsBefore);
            game.Place(attacker, 0, 6);
            attacker.GrabBall(&game.ball(), false);
            IM::Number aside;
            EXPECT_TRUE(game.PlayUntil(
                [&] {
                    aside = IM::Math::Max(aside, IM::Math::Abs(attacker.position().x));
                    return !attacker.m_bWithBall();
                },
                160));
            EXPECT_LT(aside, N(0.2)) << EnumText(end) << " " << turnsBefore;
        }
    }
}

// If two persons play block storm, the game mode adds a computer player as the third one. The ball is removed at the
// end of each attack, so the third player must not be picking it up at that moment.
TEST(BlockStormOfThree, TheThirdPicksNoBallUp) {
    MatchSetup setup = ModeSetup(core::MatchType::MT_BLOCK_STORM, true);
    setup.away.driver = MatchSetup::Side::Driver::Persons;
    ScriptedMatch game(setup);
    game.StartPlaying();
    Player& third = game.player(2);
    game.Place(third, 0, 4);
    game.ball().ReboundingBall(third.position() + IM::Vector3{N(0), N(2), N(0.2)}, {N(0), N(-0.1), N(0)});
    EXPECT_FALSE(game.PlayUntil([&] { return third.m_bWithBall(); }, 40)) << game.log();
}

TEST(ReboundStorm, ReboundsInARowEarnMoreForOneSide) {
    ModeMatch<GameMatch_ReboundStorm> game(core::MatchType::MT_REBOUND_STORM);
    auto& mode = game.mode;
    game.match.OnReady();
    game.match.m_stateMachine->SetState(MatchStateType::ePlaying);
    const auto nextShot = [&] {
        ASSERT_TRUE(
            game.PlayUntil([&] { return mode.m_currBall() && mode.m_currBall()->m_owner() == mode.m_shooter(); }));
        mode.m_currBall()->m_special = false;
        mode.m_shooter()->DropBall();
    };
    nextShot();
    game.home.GrabBall(mode.m_currBall(), false);
    EXPECT_EQ(game.score(), Scores(20, 0));
    nextShot();
    game.home.GrabBall(mode.m_currBall(), false);
    EXPECT_EQ(game.score(), Scores(42, 0));
    nextShot();
    mode.m_currBall()->m_special = true;
    game.away.GrabBall(mode.m_currBall(), false);
    EXPECT_EQ(game.score(), Scores(42, 40));
    EXPECT_EQ(mode.homeCombo, 0u);
    EXPECT_EQ(mode.awayCombo, 1u);
    nextShot();
    mode.m_currBall()->onHitGround(mode.m_currBall());
    EXPECT_EQ(mode.awayCombo, 0u);
    EXPECT_EQ(game.score(), Scores(42, 40));

    // The ball may touch the ground twice in one update. The shooter still gets only one new ball.
    mode.m_currBall()->onHitGround(mode.m_currBall());
    nextShot();
    for (const auto& ball : game.match.mCurScene->balls) EXPECT_EQ(ball->m_owner(), nullptr);
}

// The shooter is the second player of the sorted team, but teams are sorted only after their players have got an AI.
// Here, sorting swaps the two players, so both need a new AI.
TEST(ReboundStorm, ShooterShootsEvenIfSortingMovesHim) {
    MatchSetup setup = ModeSetup(core::MatchType::MT_REBOUND_STORM);
    setup.away.roles = {1003, 1009};
    ScriptedMatch game(setup);
    ASSERT_TRUE(game.PlayUntil(MatchStateType::ePlaying));
    const auto isShot = [&] { return game.ball().m_ballState() == BallState::eUseBall_Shoot; };
    EXPECT_TRUE(game.PlayUntil(isShot, 100));
    EXPECT_EQ(game.ball().m_actor->m_id(), 1003u);
}

}  // namespace hc
