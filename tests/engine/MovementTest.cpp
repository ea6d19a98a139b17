#include <gtest/gtest.h>

#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/MoveToHelper.h"
#include "matchcore/players/PlayerCollider.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/players/Stamina.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

namespace {

IM::Number Distance(const Player& a, const Player& b) {
    return (a.position() - b.position()).magnitude();
}

}  // namespace

TEST(Movement, PlayerRunsSprintsAndSlowsDownWhenStaminaIsUsedUp) {
    ScriptedMatch game;
    game.StartPlaying();
    Player& runner = game.player(0);
    game.Place(runner, -8, 3, 6);
    game.Place(game.player(1), 0, 12);
    // The stamina suffices to start a sprint, and to keep it up for half a second.
    runner.m_stamina->m_bEnableRecover = false;
    runner.m_skillSystem->m_startRushStamina = N(6);
    runner.m_skillSystem->m_rushStamina = N(20);
    runner.m_stamina->m_curStamina = N(16);
    game.persons = {Script({{5}, {10, Stick(6)}, {20, Stick(6), Command::Rush}, {5, Stick(6)}})};
    game.Play(50);
    EXPECT_EQ("\n" + game.log(), R"(
    1  match  ePlaying                                 1
    1  0      eStand stand                             1
    1  1      eStand stand                             1
    6  0      eRun run_PG                              1
   16  0      eRush rush                               1
   26  0      eRun run_PG                              1
   41  0      eStand stand                             1
)");
    EXPECT_LT(runner.m_stamina->m_curStamina, N(1));
}

// When a person takes control of a player, the current direction of the stick counts, not the one from before the
// computer controlled this player.
TEST(Movement, NewlyControlledPlayerFollowsStickAfterGoalShow) {
    ScriptedMatch game(ThreeOnThree());
    game.StartPlaying();
    Player& first = *game.match.m_homeTeam->GetMember(0);
    Player& second = *game.match.m_homeTeam->GetMember(1);
    game.match.SwitchMainrole(&second);
    game.match.SwitchMainrole(&first);
    game.match.m_stateMachine->SetState(MatchStateType::eGoalSpecial);
    game.StartPlaying();
    game.persons = {Script({{20, Stick(0)}, {20, Stick(6)}})};
    game.Play(30);
    EXPECT_EQ(first.m_curInputDir, 6);
    game.match.SwitchMainrole(&second);
    game.Play();
    EXPECT_EQ(second.m_curInputDir, 6);
}

TEST(Movement, PlayerSlidesPastAnotherInHisWay) {
    ScriptedMatch game;
    game.StartPlaying();
    Player& runner = game.player(0);
    Player& post = game.player(1);
    game.Place(runner, 0, 3);
    game.Place(post, 0, 5);
    game.persons = {Script({{60, Stick(0)}})};
    IM::Number nearest = IM::Number::max;
    for (int turn = 0; turn < 60; ++turn) {
        game.Play();
        nearest = IM::Math::Min(nearest, Distance(runner, post));
    }
    EXPECT_GT(runner.position().z, N(6)) << game.log();
    EXPECT_GT(nearest, N(0.5));
    EXPECT_EQ(post.position(), (IM::Vector3{N(0), N(0), N(5)}));
}

// A computer's defender must get past an attacker who stands on the baseline with the ball. A step to one side would
// lead off the court.
TEST(Movement, ComputerPlayerGetsPastAttackerOnBaseline) {
    for (const int side : {-1, 1}) {
        MatchSetup setup = OneOnOne();
        setup.away.driver = MatchSetup::Side::Driver::Computer;
        ScriptedMatch game(setup);
        game.StartPlaying();
        game.match.m_homeTeam->m_role = MatchRole::eOffense;
        game.match.m_awayTeam->m_role = MatchRole::eDefense;
        game.match.AssumeDefenseTarget();
        Player& man = game.player(0);
        Player& defender = game.player(1);
        man.GrabBall(&game.ball(), false);
        game.Place(man, 7.465 * side, 13.996);
        game.Place(defender, 8.02 * side, 14);
        man.m_StateMachine->SetState(PlayerStateType::eHold);
        const auto isPast = [&] { return IM::Math::Abs(defender.position().x) < N(7); };
        EXPECT_TRUE(game.PlayUntil(isPast, 200)) << Format("{0}", defender.position());
    }
}

// A defender runs to a position, but his opponent stands so close to it that the defender can't reach it. The defender
// then walks round the opponent, unless the opponent has the ball.
TEST(Movement, ObstructedDefenderWalksRoundOpponentWithoutBall) {
    for (const bool isWithBall : {false, true}) {
        ScriptedMatch game(OneOnOne());
        game.StartPlaying();
        Player& man = game.player(0);
        Player& guard = game.player(1);
        if (isWithBall) man.GrabBall(&game.ball(), false);
        guard.m_defenseTarget = &man;
        game.Place(man, 0, 5);
        game.Place(guard, 0, 5.7);
        const IM::Vector3 place = guard.position();
        IM::Number furthest;
        for (int turn = 0; turn < 200; ++turn) {
            guard.m_moveHelper->MoveTo({N(0), N(0), N(5.4)});
            game.Play();
            furthest = IM::Math::Max(furthest, (guard.position() - place).magnitude());
        }
        EXPECT_EQ(furthest < N(0.4), isWithBall) << Format("{0}", furthest);
    }
}

TEST(Movement, StepIntoPlayerIsShortenedAndTurnedSideways) {
    ScriptedMatch game;
    game.StartPlaying();
    struct Case {
        const char* what;
        double distance;  // to the other player, who stands towards the basket
        IM::Vector3 step, expected;
    };
    const IM::Vector3 ahead = {N(0), N(0), N(1)};
    const IM::Vector3 aside = {N(1), N(0), N(0)};
    for (const Case& c : {
             Case{"straight at him: a tenth of it, sideways", 0.5, ahead, {N(-0.1), N(0), N(0)}},
             Case{"past him", 0.5, aside, aside},
             Case{"away from him", 0.5, -ahead, -ahead},
             Case{"he is not that close", 0.8, ahead, ahead},
         }) {
        game.Place(game.player(0), 0, 5);
        game.Place(game.player(1), 0, 5 + c.distance);
        const IM::Vector3 left = game.player(0).m_moveCollider->AdjustDeltaMove(c.step);
        EXPECT_TRUE(IM::Vector3::Approximately(left, c.expected)) << c.what << ": " << Format("{0}", left);
    }
}

// A contact is a single contest with one random number, however long it lasts.
TEST(Movement, ASprinterWhoIsBumpedFromBehindStumbles) {
    ScriptedMatch game;
    game.StartPlaying();
    Player& runner = game.player(0);
    Player& rival = game.player(1);
    runner.m_team->m_role = MatchRole::eOffense;
    rival.m_team->m_role = MatchRole::eDefense;
    game.Place(runner, 0, 5);
    runner.GrabBall(&game.ball(), false);
    runner.m_StateMachine->SetState(PlayerStateType::eRush);
    game.Place(rival, 0, 4.5);
    const uint64_t before = game.draws();
    game.persons = {Script({{10, Stick(0), Command::Rush}})};
    game.Play(10);
    EXPECT_EQ(game.draws() - before, 1u) << game.log();
    EXPECT_TRUE(runner.m_StateMachine->IsIn(PlayerStateType::eKnocked) ||
                runner.m_StateMachine->IsIn(PlayerStateType::eFallLostBall))
        << game.log();
}

}  // namespace hc
