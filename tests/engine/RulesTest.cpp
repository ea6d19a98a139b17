// Tests the rules of the half court one by one. Nobody moves, and the test decides who does what with the ball.
#include <gtest/gtest.h>

#include "matchcore/config/CoreConst.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

namespace {

using enum MatchStateType;

// Both sides have the same two roles, a point guard and a centre, so neither team differs from the
// other in its players.
MatchSetup TwoOnTwo(core::LeagueType league = core::LeagueType::LT_REGULAR) {
    MatchSetup setup = OneOnOne();
    setup.league = league;
    setup.home.roles = setup.away.roles = {1001, 1009};
    return setup;
}

// A match in the middle of the home team's attack.
struct Attack : ScriptedMatch {
    // The references declared at the end of the struct are bound before this body runs, so it can
    // already use them. The roles are set after StartPlaying(), because the start of play itself
    // decides which team attacks.
    explicit Attack(const MatchSetup& setup = TwoOnTwo()) : ScriptedMatch(setup) {
        StartPlaying();
        match.m_homeTeam->m_role = MatchRole::eOffense;
        match.m_awayTeam->m_role = MatchRole::eDefense;
        // Both attackers stand about 9 m from the basket, behind the three-point line, and each
        // defender stands 5 m in front of one of them, inside the line.
        Place(attacker, -2, 4);
        Place(mate, 2, 4);
        Place(defender, -2, 9);
        Place(otherDefender, 2, 9);
    }

    // Gives the player the ball and then reports how he got it. The report comes second, so
    // listeners find him already holding the ball.
    void Take(Player& player, AnimEvent how) {
        player.GrabBall(&ball(), how == AnimEvent::eCatch);
        player.eventHandler->NotifyAllListeners(how);
    }
    void PassTo(Player& catcher, Player& passer) {
        // The ball must know the passer and the catcher before the catch is reported, because an
        // assist depends on who passed to whom.
        ball().m_passer = &passer;
        ball().m_catcher = &catcher;
        Take(catcher, AnimEvent::eCatch);
    }
    // Makes the player shoot. The shot lasts until the test changes the state of the ball.
    void Shoot(Player& shooter) {
        // The shooter need not have the ball: if he has it he drops it first, otherwise the shot
        // simply starts in his name.
        if (shooter.m_bWithBall()) shooter.DropBall();
        // Notes the place he shoots from, which later decides the area in the box score. The
        // points for the team don't come from here but from the ball's own value, which this
        // method leaves alone.
        shooter.mStatistics->ReadyToCountShoot();
        ball().m_actor = &shooter;
        ball().set_m_ballState(BallState::eUseBall_Shoot);
    }
    void Score(Player& shooter) {
        Shoot(shooter);
        // Reports the basket at once, without a flight of the ball, so no random number or
        // defender can spoil it.
        ball().onShootGoal(&ball());
    }
    // Turns seconds into whole updates, rounded to the nearest. With updates of 51 raw units, 3
    // seconds are 60.2 updates, so 60 are played. Tests that check a limit therefore leave some
    // room on either side of it.
    void PlayFor(double seconds) { Play((N(seconds) / match.deltaTime).round()); }

    GameTime& time = *match.m_gameTime;
    // Members are sorted by position with the centre first, so member 0 is the centre and member 1
    // the point guard, whatever the order of the roles in the setup.
    Player& attacker = *match.m_homeTeam->GetMember(0);
    Player& mate = *match.m_homeTeam->GetMember(1);
    Player& defender = *match.m_awayTeam->GetMember(0);
    Player& otherDefender = *match.m_awayTeam->GetMember(1);
};

}  // namespace

// ---------------------------------------------------------------------------------------------------------- possession

TEST(Rules, NewAttackersMustTakeBallBehindThreePointLine) {
    Attack game;
    // Lets the shot clock run down first, because otherwise nobody could tell whether the rebound
    // resets it.
    game.PlayFor(3);
    game.Take(game.defender, AnimEvent::eRebound);
    EXPECT_EQ(game.match.m_offenseTeam(), game.defender.m_team);
    EXPECT_EQ(game.time.m_count24Time(), game.time.MAX_COUNT24_TIME);
    // The attack changes sides as soon as the rebound is reported, but the duty to take the ball
    // out is only seen after a turn has been played. Until it is fulfilled, neither player of the
    // new attacking team may act, while their opponents may.
    game.Play();
    EXPECT_EQ(game.match.m_ruler->m_toCheckBallTeam(), game.defender.m_team);
    EXPECT_FALSE(game.defender.m_enableAction());
    EXPECT_FALSE(game.otherDefender.m_enableAction());
    EXPECT_TRUE(game.attacker.m_enableAction());

    // This place is about 11 m from the basket and so well behind the line. Again it takes a turn
    // until the rules notice.
    game.Place(game.defender, -5, 3);
    game.Play();
    EXPECT_EQ(game.match.m_ruler->m_toCheckBallTeam(), nullptr);
    EXPECT_TRUE(game.defender.m_enableAction());
    EXPECT_TRUE(game.otherDefender.m_enableAction());
}

// The ball may change hands before play begins: at the tip-off within a single turn, and before a later attack by an
// interception. The team of the player who gets it last attacks.
TEST(Rules, WhoHoldsTheBallWhenPlayBeginsAttacks) {
    for (const MatchStateType phase : {eTipOff, eBegin}) {
        for (const bool isMate : {true, false}) {
            Attack game;
            // Goes back to a phase before play, so the roles that the constructor has set must not
            // decide who attacks.
            game.match.m_stateMachine->SetState(phase);
            Player& second = isMate ? game.mate : game.defender;
            game.Take(game.attacker, AnimEvent::eRebound);
            // No turn is played between the two grabs, so the match can't rely on seeing each
            // holder in an update of its own.
            game.Take(second, AnimEvent::eRebound);
            ASSERT_TRUE(game.PlayUntil(ePlaying));
            EXPECT_EQ(game.match.m_offenseTeam(), second.m_team) << EnumName(phase) << isMate;
        }
    }
}

// A player who gets the ball before play begins may already have passed it. His team attacks all the same.
TEST(Rules, TeamThatPassesAsPlayBeginsAttacks) {
    Attack game;
    game.match.m_stateMachine->SetState(eBegin);
    // Waits until the phase is nearly over, so that the pass is still in the air when play begins.
    // If the length of this phase changes, this time has to change with it; the check of the
    // ball's state below fails if the moment is missed.
    game.PlayFor(3.5);
    game.Take(game.defender, AnimEvent::ePickupBall);
    // Every one of the four players gets an empty script first, and then the one with the ball
    // gets his own. The scripts are found by the index of the player.
    game.persons.assign(4, Script({}));
    game.persons[static_cast<size_t>(game.defender.index)] = Script({{3, InputDirection::None, Command::Pass}});
    ASSERT_TRUE(game.PlayUntil(ePlaying));
    ASSERT_EQ(game.ball().m_ballState(), BallState::eUseBall_Pass);
    ASSERT_TRUE(game.PlayUntil([&] { return game.otherDefender.m_bWithBall(); }, 50));
    EXPECT_EQ(game.match.m_offenseTeam(), game.otherDefender.m_team);
}

// Buttons are evaluated even while play is stopped, which draws random numbers. All clients do this alike.
TEST(Rules, ButtonsAreStillEvaluatedAfterWhistle) {
    for (const MatchStateType phase : {eFoul, eBegin, eOver}) {
        Attack game;
        game.Take(game.attacker, AnimEvent::ePickupBall);
        game.match.m_stateMachine->SetState(phase);
        const uint64_t before = game.draws();
        // All four press the button, the one with the ball and the three without it. If a change
        // skipped these buttons in one phase, every later random number of the match would be a
        // different one.
        game.persons.assign(4, Script({{2, InputDirection::None, Command::Shoot}}));
        game.Play(2);
        EXPECT_GT(game.draws(), before) << EnumName(phase);
    }
}

TEST(Rules, OffensiveReboundDoesntResetShotClock) {
    Attack game;
    game.PlayFor(3);
    const IM::Number shotClock = game.time.m_count24Time();
    game.Take(game.mate, AnimEvent::eRebound);
    EXPECT_EQ(game.mate.mStatistics->data.success_rebound_times, 1u);
    EXPECT_EQ(game.match.m_offenseTeam(), game.mate.m_team);
    EXPECT_EQ(game.match.m_ruler->m_toCheckBallTeam(), nullptr);
    // No turn has been played since the clock was read, so the two values must be exactly equal.
    EXPECT_EQ(game.time.m_count24Time(), shotClock);
}

TEST(Rules, APassIsAnAssistWhenItsCatcherScoresWithinFiveSeconds) {
    struct Case {
        double seconds;
        bool catcherScores;
        uint32_t assists;
    };
    // The first two cases lie on either side of the limit: with updates of 51 raw units, 4.9
    // seconds become 98 updates or 4998 units, and 5.1 seconds become 102 updates or 5202, while
    // five seconds are 5120. In the third the passer scores himself, and he gets no assist for his
    // own basket.
    for (const Case& c : {Case{4.9, true, 1}, Case{5.1, true, 0}, Case{1, false, 0}}) {
        Attack game;
        game.PassTo(game.mate, game.attacker);
        game.PlayFor(c.seconds);
        game.Score(c.catcherScores ? game.mate : game.attacker);
        // The shot comes from behind the line, but the ball is worth two points unless a test sets
        // its value.
        EXPECT_EQ(game.match.m_homeScore(), 2);
        EXPECT_EQ(game.attacker.mStatistics->data.secondary_attack, c.assists) << c.seconds;
    }
}

TEST(Rules, SwitchedDefendersGoBackToTheirMenWhenTheyMeet) {
    Attack game;
    game.defender.m_defenseTarget = &game.mate;
    game.otherDefender.m_defenseTarget = &game.attacker;
    game.defender.m_defTargetSwitched = game.otherDefender.m_defTargetSwitched = true;
    // The first defender stands at x = -2, so the two are 4.4 m apart here and 4.3 m apart below.
    // The distance at which they swap back lies in between.
    game.Place(game.otherDefender, 2.4, 9);
    // The defenders are checked when the ball hits the ground, so the test reports such a contact
    // itself instead of playing a turn.
    game.ball().onHitGround(&game.ball());
    EXPECT_EQ(game.defender.m_defenseTarget, &game.mate);
    game.Place(game.otherDefender, 2.3, 9);
    game.ball().onHitGround(&game.ball());
    EXPECT_EQ(game.defender.m_defenseTarget, &game.attacker);
    EXPECT_FALSE(game.otherDefender.m_defTargetSwitched);
}

// -------------------------------------------------------------------------------------------------------------- clocks

TEST(Rules, AShotThatOutlastsTheShotClockIsAFoulUnlessItTouchesTheRim) {
    for (const bool touchesRim : {true, false}) {
        Attack game;
        game.Shoot(game.attacker);
        // Leaves a tenth of a second on the shot clock, so that it runs out while the ball is
        // still in the air.
        game.time.set_m_count24Time(N(0.1));
        game.PlayFor(1);
        // The clock has run out, but the whistle has to wait as long as the shot lasts.
        ASSERT_TRUE(game.time.m_b24TimeUp);
        EXPECT_EQ(game.match.curState(), ePlaying);

        // The contact must be reported before the ball changes its state, because that change ends
        // the shot and the next turn decides about the foul.
        if (touchesRim) game.ball().onRimCollision(&game.ball());
        game.ball().set_m_ballState(BallState::eRebound);
        game.Play();
        EXPECT_EQ(game.match.curState(), touchesRim ? ePlaying : eFoul);
        if (touchesRim) continue;
        ASSERT_TRUE(game.PlayUntil(eBegin));
        // After the foul the ball goes to the other team, and its first member has it when the
        // next attack is set up.
        EXPECT_TRUE(game.defender.m_bWithBall());
    }
}

TEST(Rules, LastShotCountsAndDrawLeadsToOvertimeExceptInCareer) {
    for (const auto& [league, afterwards] :
         {std::pair(core::LeagueType::LT_REGULAR, ePlayerCloseUp), std::pair(core::LeagueType::LT_CAREER, eOver)}) {
        Attack game(TwoOnTwo(league));
        // With two points for the opponents, the basket below makes it 2:2.
        game.match.set_m_awayScore(2);
        game.Shoot(game.attacker);
        game.time.remainingTime = N(0.1);
        game.PlayFor(1);
        ASSERT_TRUE(game.time.m_bTimeUp);
        // Once time is up, the teammate of the shooter can't act any more, although the match goes
        // on until the shot is decided.
        EXPECT_FALSE(game.mate.m_enableAction());

        game.Score(game.attacker);
        ASSERT_EQ(game.match.curState(), eGoal);
        // Waits for any state after the goal instead of the expected one, so a wrong state is
        // reported by the next line and not by a timeout.
        ASSERT_TRUE(game.PlayUntil([&] { return game.match.curState() != eGoal; }));
        EXPECT_EQ(game.match.curState(), afterwards);
        EXPECT_EQ(game.time.m_bOverTime, afterwards != eOver);
    }
}

TEST(Rules, OvertimeEndsWithTheFirstBasketOrAtItsLimit) {
    // With a basket overtime ends some 3 seconds later, and without one it ends at the limit of 10
    // seconds.
    for (const auto& [scores, seconds] : {std::pair(true, 3), std::pair(false, 10)}) {
        Attack game;
        game.time.overTimeLimit = N(10);
        game.time.EnterOverTime();
        if (scores) game.Score(game.attacker);
        // Stops 0.2 seconds before the expected end and then goes 0.2 seconds past it, which pins
        // the end down to a short span.
        game.PlayFor(seconds - 0.2);
        EXPECT_NE(game.match.curState(), eOver);
        game.PlayFor(0.4);
        EXPECT_EQ(game.match.curState(), eOver);
        // The remaining time stands at the full length of a match even though overtime has been
        // played, so it doesn't tell how much of overtime is left.
        EXPECT_EQ(game.time.remainingTime, game.time.matchTime());
    }
}

TEST(Rules, DuelEndsIfPlayerStaysOfflineTooLong) {
    MatchSetup setup = TwoOnTwo();
    setup.type = core::MatchType::MT_1V1PLUS;
    setup.isPvP = true;
    Attack game(setup);
    game.time.offlineTimeLimit = N(4);
    const std::string& gone = game.defender.m_roleInfo.acc_id;
    game.match.HandleOffline(gone);
    game.PlayFor(3);
    // Coming back has to clear the time spent offline. Without that, 3 + 3.8 = 6.8 seconds would
    // exceed the limit of 4 and end the match too early. With it, the limit is only passed after
    // 3.8 + 0.4 = 4.2 seconds.
    game.match.HandReconnect(gone);
    game.match.HandleOffline(gone);
    game.PlayFor(3.8);
    EXPECT_NE(game.match.curState(), eOver);
    game.PlayFor(0.4);
    EXPECT_EQ(game.match.curState(), eOver);
    EXPECT_EQ(game.match.GetExitType(&game.defender), core::ExitMatchType::EMT_OFFLINE_END);
    EXPECT_EQ(game.match.GetExitType(&game.attacker), core::ExitMatchType::EMT_END);
}

// ------------------------------------------------------------------------------------------------------------- baskets

// In the game's table, these baskets earn a goal show: one that regains the lead, the third and later ones in a row,
// put-back dunks and alley-oop dunks.
TEST(Rules, OnlySomeBasketsEarnAShow) {
    struct Case {
        const char* what;
        int32_t home, away, inARow;
        bool hasShow, isOverTime;
        MatchStateType expected;
    };
    // Each basket adds two points to the home score, so 10:11 becomes 12:11 and regains the lead,
    // while 10:12 only becomes 12:12. The number in a row is the count before this basket, so 2
    // makes it the third. The last case would also be a third in a row, but overtime suppresses
    // the show.
    for (const Case& c : {
             Case{"takes the lead back", 10, 11, 0, true, false, eGoalSpecial},
             Case{"draws level", 10, 12, 0, true, false, eGoal},
             Case{"first basket, which the table has switched off", 0, 0, 0, true, false, eGoal},
             Case{"second in a row", 4, 0, 1, true, false, eGoal},
             Case{"third in a row", 4, 0, 2, true, false, eGoalSpecial},
             Case{"has no show", 10, 11, 0, false, false, eGoal},
             Case{"in overtime", 10, 10, 2, true, true, eGoal},
         }) {
        SCOPED_TRACE(c.what);
        Attack game;
        game.match.set_m_homeScore(c.home);
        game.match.set_m_awayScore(c.away);
        // This and the scores have to be in place before the basket, since the basket itself
        // decides whether a show follows.
        game.attacker.mStatistics->continueGoal = c.inARow;
        if (c.hasShow) game.attacker.gShowList = {4701};
        game.time.m_bOverTime = c.isOverTime;
        game.Score(game.attacker);
        EXPECT_EQ(game.match.curState(), c.expected);
        EXPECT_EQ(game.match.m_homeScore(), c.home + 2);
        EXPECT_EQ(game.attacker.mStatistics->data.goalshow_times, c.expected == eGoalSpecial ? 1u : 0u);
    }
}

// ---------------------------------------------------------------------------------------------------------- box scores

TEST(BoxScore, CountsBasketsByAreaAndTypeOfShot) {
    Attack game;
    PlayerStatistics& statistics = *game.attacker.mStatistics;
    // Counts one basket from the given place. The player is moved on before AddUpShoot(), so a box
    // score that used his position at that moment would put each basket into the same area.
    const auto count = [&](double z, bool isLayup, bool isDunk, double x = 0) {
        game.Place(game.attacker, x, z);
        statistics.ReadyToCountShoot();
        game.Place(game.attacker, 0, 12);  // where he lands doesn't matter
        game.ball().m_isLayup = isLayup;
        game.ball().m_isDunk = isDunk;
        statistics.AddUpShoot();
    };
    // The basket is at z = 12.8, so these shots come from 8.8 m, 5.8 m and 2.8 m: far, middle and
    // near. They are worth 3 + 2 + 2 = 7 points.
    count(4, false, false);
    count(7, true, false);
    count(10, false, true);
    EXPECT_EQ(statistics.data.far_score, 1u);
    EXPECT_EQ(statistics.data.layup_mid_score, 1u);
    EXPECT_EQ(statistics.data.dunk_near_score, 1u);
    EXPECT_EQ(statistics.total_score(), 7u);

    // Makes the area under the basket wider than the backboard. A shot from beside the board then comes from the area
    // `eSpecialPass`, which no box score counts.
    game.match.mCurScene->mGround->mSpecialHalfSize.z = N(2.4);
    count(13.6, false, false, 1.8);
    EXPECT_EQ(statistics.total_score(), 7u);
    // The basket from the uncounted area adds no points to the box score, but it still belongs to
    // the run of baskets.
    EXPECT_EQ(statistics.continueGoal, 4);
    game.Shoot(game.attacker);
    game.ball().onDunk(&game.ball(), false);
    // A dunk that is reported with false ends the run.
    EXPECT_EQ(statistics.continueGoal, 0);
}

// A player has shot a three-pointer, and jumps to put the ball back. The ball goes in before he reaches it, and he gets
// the same three points as his team.
TEST(BoxScore, ThreePointerCountsThreeDespitePutBackAttempt) {
    Attack game;
    game.Shoot(game.attacker);
    // The team's score and the player's box score must both follow this value, not the place noted
    // last, which is near the basket and would give two points.
    game.ball().m_pt = CoreConst::PT_3;
    game.Place(game.attacker, 0, 10);
    game.attacker.mStatistics->ReadyToCountShoot();  // as the put-back begins
    game.ball().onShootGoal(&game.ball());
    EXPECT_EQ(game.match.m_homeScore(), 3);
    EXPECT_EQ(game.attacker.mStatistics->total_score(), 3u);
}

TEST(BoxScore, DoubleDoubleIsAnnouncedOnceAndIgnoresSteals) {
    // Collects the announcements in order and leaves out events of type None. It is declared
    // before the match, so it outlives the match that keeps a pointer to it.
    struct Announcements : IPlayerListener {
        void OnEvent(PlayerEventType type, Player*) override {
            if (type != PlayerEventType::None) heard.push_back(type);
        }
        std::vector<PlayerEventType> heard;
    } announcements;
    Attack game;
    game.attacker.AddListener(&announcements, 0);
    PlayerStatistics& statistics = *game.attacker.mStatistics;
    // If steals counted, the ten rebounds alone would complete a double-double here, and the check
    // with nine assists would fail.
    statistics.set_success_steal_times(10);
    statistics.set_success_rebound_times(10);
    statistics.set_secondary_attack(9);
    EXPECT_FALSE(statistics.GetIsDoubleDouble());
    statistics.set_secondary_attack(10);
    EXPECT_TRUE(statistics.GetIsDoubleDouble());
    statistics.set_secondary_attack(11);
    statistics.set_success_block_times(10);
    // The eleventh assist announces nothing new, and the tenth block adds a third category, so
    // there are exactly two announcements.
    EXPECT_EQ(announcements.heard, (std::vector{PlayerEventType::DoubleDouble, PlayerEventType::TripleDouble}));
}

TEST(BoxScore, LeadersInStatisticGetTitleUnlessValueIsZero) {
    Attack game;
    game.attacker.mStatistics->set_success_rebound_times(4);
    game.mate.mStatistics->set_success_rebound_times(2);
    game.defender.mStatistics->set_success_rebound_times(4);
    // Ends the match directly, without playing a turn, so the statistics set above stay as they
    // are.
    game.match.GameOver();
    for (const Player* player : *game.match.playerMgr) {
        // Two players share the lead with four rebounds each, and both get the title. Nobody has
        // scored, so all share zero points and none of them gets the title for scoring.
        const bool leads = player == &game.attacker || player == &game.defender;
        EXPECT_EQ(player->mStatistics->data.rebound_king, leads ? 1u : 0u) << player->index;
        EXPECT_EQ(player->mStatistics->data.score_king, 0u);
    }
}

}  // namespace hc
