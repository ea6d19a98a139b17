/*
 * Plays one-against-one matches turn by turn, from the free throw that decides who attacks first
 * to the end of the match. A test runs the match up to a state, then forces the next event, often
 * by calling the ball's handlers directly, and checks roles, possession, score and who steers each
 * player. Most fixture tests begin with the free throw, because the walk back that follows a
 * change of possession is only examined once play has begun. The online tests build their own
 * matches, since they vary the seed and the driver of the away side.
 */
#include <gtest/gtest.h>

#include "matchcore/ai/AISystem.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/modes/GameMatch_BullFight.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "tests/base/Seed.h"
#include "tests/modes/ModeMatch.h"

namespace hc {

namespace {

using enum MatchStateType;

class BullFight : public ::testing::Test {
protected:
    // If the condition never comes true, this records a failure but still returns the turns
    // played, because gtest's ASSERT macros can't be used in a function that returns a value.
    int TurnsUntil(const std::function<bool()>& isThere) {
        const int before = game.match.curTurnID;
        EXPECT_TRUE(game.PlayUntil(isThere));
        return game.match.curTurnID - before;
    }
    // Plays to the end of the free throw, which goes in if `isGoal`.
    void Throw(bool isGoal) {
        // A failed ASSERT leaves only this helper, so the calling test still runs on after it.
        ASSERT_TRUE(game.PlayUntil(eFreeThrowStart));
        EXPECT_EQ(game.match.throwStartPlayer(), &home);
        UBasketball& ball = game.ball();
        // The goal must be reported before the ball lands. A landing without a goal counts as a
        // miss and gives the ball to the opponent.
        if (isGoal) ball.onShootGoal(&ball);
        ball.onHitGround(&ball);
        ASSERT_TRUE(game.PlayUntil(eBegin));
    }

    ScriptedMatch game{ModeSetup(core::MatchType::MT_BULLFIGHT, true)};
    // Members are initialised in the order of declaration, so the match must stay above these
    // references. The cast throws if the setup yields a match of another mode.
    GameMatch_BullFight& mode = dynamic_cast<GameMatch_BullFight&>(game.match);
    Player& home = *game.match.m_homeTeam->GetMember(0);
    Player& away = *game.match.m_awayTeam->GetMember(0);
};

}  // namespace

TEST_F(BullFight, MadeFreeThrowAttacksFirst) {
    Throw(true);
    EXPECT_EQ(home.m_team->m_role, MatchRole::eOffense);
    EXPECT_TRUE(home.m_bWithBall());
    // The free throw decides only possession and adds no points.
    EXPECT_EQ(game.match.m_homeScore(), 0);
}

TEST_F(BullFight, MissedFreeThrowGivesTheBallAway) {
    Throw(false);
    EXPECT_EQ(away.m_team->m_role, MatchRole::eOffense);
    EXPECT_TRUE(away.m_bWithBall());
}

// In this mode, a computer's player reacts more slowly than in a normal match. Otherwise he would win too often,
// because nobody helps the person.
TEST_F(BullFight, ComputerPlayerReactsMoreSlowlyThanInNormalMatch) {
    ScriptedMatch normal(ThreeOnThree());
    const Player& rival = *normal.match.m_awayTeam->GetMember(0);
    EXPECT_GT(away.m_aiMgr->AI.delay, rival.m_aiMgr->AI.delay);
}

MatchSetup Online(uint32_t seed, MatchSetup::Side::Driver rival) {
    MatchSetup setup = ModeSetup(core::MatchType::MT_BULLFIGHT, true);
    setup.isPvP = true;
    setup.gameMode = 41;  // this mode supplies no opponents
    setup.seed = seed;
    setup.away.driver = rival;
    return setup;
}

// In an online match, a person without an opponent plays against a computer player, which reacts more slowly than in a
// normal match. Persons' players keep the usual reaction time, although the AI steers them at times.
TEST(OnlineBullFight, OnlyComputerPlayersReactMoreSlowlyThanInNormalMatch) {
    using enum MatchSetup::Side::Driver;
    ScriptedMatch normal(ThreeOnThree());
    const IM::Number usual = normal.match.m_awayTeam->GetMember(0)->m_aiMgr->AI.delay;
    for (const auto rival : {Persons, Computer}) {
        ScriptedMatch game(Online(1, rival));
        // Comparing two booleans tests both directions: a computer player must be slower than
        // usual, and a person's player must not be.
        for (const Player* player : *game.match.playerMgr)
            EXPECT_EQ(player->m_aiMgr->AI.delay > usual, player->isNPC());
    }
}

TEST(OnlineBullFight, ComputerPlayerIsNeverChosenForFreeThrow) {
    for (const uint32_t seed : Seeds(8)) {
        ScriptedMatch game(Online(seed, MatchSetup::Side::Driver::Computer));
        ASSERT_TRUE(game.PlayUntil(eFreeThrowStart));
        EXPECT_FALSE(game.match.throwStartPlayer()->isNPC()) << seed;
    }
}

TEST(BullFightOfThree, MatchStartsDespiteThirdPlayer) {
    MatchSetup setup = ModeSetup(core::MatchType::MT_BULLFIGHT, true);
    setup.home.roles.push_back(1005);
    ScriptedMatch game(setup);
    EXPECT_TRUE(game.PlayUntil(eFreeThrowStart));
    // Makes sure that the additional home player really takes part, so that the test doesn't pass
    // with an ordinary pair.
    EXPECT_EQ(game.match.playerMgr->GetPlayerCount(), 3);
    UBasketball& ball = game.ball();
    ball.onShootGoal(&ball);
    ball.onHitGround(&ball);
    EXPECT_TRUE(game.PlayUntil(ePlaying));
}

TEST(OnlineBullFight, MatchContinuesWhenFreeThrowShooterDisconnects) {
    // The shooter is already chosen during the opening, so he can disconnect before his throw as
    // well as during it.
    for (const MatchStateType moment : {eOpening, eFreeThrowStart}) {
        ScriptedMatch game(Online(FirstSeed(), MatchSetup::Side::Driver::OnePerson));
        ASSERT_TRUE(game.PlayUntil(moment));
        game.match.HandleOffline(game.match.throwStartPlayer()->m_roleInfo.acc_id);
        EXPECT_TRUE(game.PlayUntil(ePlaying)) << EnumText(moment);
    }
}

TEST(OnlineBullFight, OpponentGetsBallIfFreeThrowIsNeverTaken) {
    ScriptedMatch game(Online(FirstSeed(), MatchSetup::Side::Driver::OnePerson));
    ASSERT_TRUE(game.PlayUntil(eFreeThrowStart));
    // Remembered now, because the check after the foul needs the player who had the throw at this
    // moment.
    const Player& thrower = *game.match.throwStartPlayer();
    ASSERT_TRUE(game.PlayUntil(eFoul));
    ASSERT_TRUE(game.PlayUntil(ePlaying));
    EXPECT_TRUE(thrower.m_defenseTarget->m_bWithBall());
    // Once play has begun, each person controls his own player.
    for (const Player* player : *game.match.playerMgr) EXPECT_EQ(player->operMode(), PlayerOperMode::Input);
}

TEST_F(BullFight, EndsTwoSecondsAfterTheDecidingBasketLands) {
    Throw(true);
    ASSERT_TRUE(game.PlayUntil(ePlaying));
    game.match.set_m_homeScore(1);
    UBasketball& ball = game.ball();
    // After the made free throw, home holds the ball, so he must let go of it before it can be
    // placed above the court.
    home.DropBall();
    ball.m_actor = &home;
    ball.m_pt = 3;
    ball.SetInitPos({IM::Number::zero, N(3), N(12.8)});
    ball.set_initVel(IM::Vector3::down);
    ball.onShootGoal(&ball);
    EXPECT_EQ(game.match.curState(), eGoal);
    // Starting from 1, a basket with an m_pt of 3 must leave the score at 3, not 4.
    EXPECT_EQ(game.match.m_homeScore(), 3);
    TurnsUntil([&] { return ball.m_bounceCnt > 0; });
    // The count starts at the first bounce, not at the goal. If 41 turns are about two seconds, a
    // second has about 20 turns.
    EXPECT_NEAR(TurnsUntil([&] { return game.match.curState() == eOver; }), 41, 1);
}

// When the defender wins the ball, the AI walks both players back, even if they belong to persons. Afterwards each
// person controls his own player again.
TEST_F(BullFight, DefenderWhoWinsTheBallWalksBackFirst) {
    Throw(true);
    ASSERT_TRUE(game.PlayUntil(ePlaying));
    int walks = 0;
    const Subscription starting = mode.onStartPositioning.Add([&] { ++walks; });
    away.GrabBall(&game.ball(), false);
    // No turn has been played since the grab, so the walk, the AI control and the new roles must
    // all begin within GrabBall.
    EXPECT_EQ(walks, 1);
    EXPECT_TRUE(mode.m_inPositioning());
    EXPECT_EQ(home.operMode(), PlayerOperMode::AI);
    EXPECT_EQ(away.m_team->m_role, MatchRole::eOffense);

    // The walk times out after about 121 turns. Ending sooner, with the match still in play, shows
    // that both players arrived.
    EXPECT_LT(TurnsUntil([&] { return !mode.m_inPositioning(); }), 120);
    EXPECT_EQ(game.match.curState(), ePlaying);
    EXPECT_EQ(home.operMode(), PlayerOperMode::Input);
    EXPECT_TRUE(away.m_bWithBall());
}

TEST_F(BullFight, PlayerReconnectingDuringWalkBackGetsControlAfterIt) {
    Throw(true);
    ASSERT_TRUE(game.PlayUntil(ePlaying));
    const std::string& account = home.m_roleInfo.acc_id;
    game.match.GetAccount(account)->isOffline = true;
    away.GrabBall(&game.ball(), false);
    game.match.HandReconnect(account);
    // Reconnecting must not hand over control in the middle of the walk, but only when it ends.
    EXPECT_EQ(home.operMode(), PlayerOperMode::AI);
    TurnsUntil([&] { return !mode.m_inPositioning(); });
    EXPECT_EQ(home.operMode(), PlayerOperMode::Input);
}

TEST_F(BullFight, AttackRestartsWhenWalkBackTimesOut) {
    Throw(true);
    ASSERT_TRUE(game.PlayUntil(ePlaying));
    away.GrabBall(&game.ball(), false);
    // Home can't reach his place, so only the time limit can end the walk.
    home.m_enableMovement = false;
    EXPECT_NEAR(TurnsUntil([&] { return game.match.curState() == eBegin; }), 121, 1);
    EXPECT_TRUE(away.m_bWithBall());
}

TEST_F(BullFight, MatchEndsWhenTimeRunsOutDuringWalkBack) {
    Throw(true);
    ASSERT_TRUE(game.PlayUntil(ePlaying));
    away.GrabBall(&game.ball(), false);
    game.match.m_gameTime->remainingTime = N(1);
    ASSERT_TRUE(game.PlayUntil(eOver));
    EXPECT_FALSE(mode.m_inPositioning());
    // This is far longer than the time limit of a walk back, so one that was still pending would
    // show by restarting the attack.
    game.Play(400);
    EXPECT_EQ(game.match.curState(), eOver);
    EXPECT_FALSE(game.match.m_gameTime->m_b24TimeUp);  // so the horn doesn't sound twice
}

}  // namespace hc
