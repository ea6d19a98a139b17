/*
 * Checks what happens when the states of a match and of its players change: the order in which
 * listeners hear of it, what entering a state does to score and roles, and which changes are
 * refused. Recorders are added as listeners and turn each notification into a short text, so that
 * a test can compare the whole sequence at once. The tests set fields and states directly and play
 * no turns.
 */
#include <gtest/gtest.h>

#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/SkillSystem.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

namespace {

using Heard = std::vector<std::string>;

// Serves match states and player states alike, as both have `m_eState`. A null state becomes
// "none", so a recorder can also note a change that has no last state.
template <class State>
std::string NameOf(const State* state) {
    return state ? EnumText(state->m_eState) : "none";
}

struct MatchStateRecorder : IMatchStateListener {
    void OnEnterState(MatchState* last, MatchState* state) override {
        heard.push_back("enter " + NameOf(last) + " " + NameOf(state));
    }
    void OnExitState(MatchState* state) override { heard.push_back("exit " + NameOf(state)); }
    Heard heard;
};

struct PlayerStateRecorder : IPlayerStateListener {
    void OnEnterState(PlayerState* last, PlayerState* state) override {
        heard.push_back("enter " + NameOf(last) + " " + NameOf(state));
    }
    void OnExitState(PlayerState* state) override { heard.push_back("exit " + NameOf(state)); }
    Heard heard;
};

}  // namespace

// In a match of small teams, entering the overtime state immediately sets the next one, the close-up.
TEST(MatchStates, NestedStateChangeIsNotifiedFirst) {
    ScriptedMatch game;
    game.StartPlaying();
    MatchStateRecorder recorder;
    game.match.m_stateMachine->AddListener(&recorder, 0);
    game.match.m_stateMachine->SetState(MatchStateType::eOverTime);
    // The overtime state sets the close-up while it is being entered, before the listeners hear of
    // the overtime itself. So the inner change is reported in full first. The outer report then
    // names the state that is current by now, the close-up, and not eOverTime.
    EXPECT_EQ(recorder.heard, (Heard{"exit ePlaying", "exit eOverTime", "enter eOverTime ePlayerCloseUp",
                                     "enter ePlaying ePlayerCloseUp"}));
    recorder.heard.clear();
    // Setting the state that is already current succeeds, but no listener is notified.
    EXPECT_TRUE(game.match.m_stateMachine->SetState(MatchStateType::ePlayerCloseUp));
    EXPECT_EQ(recorder.heard, Heard{});
}

TEST(MatchStates, LaterListenersSeeBothStatesIfListenerChangesState) {
    struct Switcher : IMatchStateListener {
        void OnEnterState(MatchState* last, MatchState* state) override {
            // The check for eFoul also ends the recursion: the nested change calls this listener
            // again, this time with eBegin, and nothing more happens.
            if (state->m_eState == MatchStateType::eFoul) machine->SetState(MatchStateType::eBegin);
        }
        MatchStateMachine* machine = nullptr;
    } switcher;
    ScriptedMatch game;
    game.StartPlaying();
    switcher.machine = game.match.m_stateMachine.get();
    MatchStateRecorder recorder;
    switcher.machine->AddListener(&switcher, 0);
    // The recorder must be called after the switcher. Only then does it hear the nested change to
    // eBegin before the outer change to eFoul, which still names eFoul although the match has
    // moved on.
    switcher.machine->AddListener(&recorder, 1);
    switcher.machine->SetState(MatchStateType::eFoul);
    EXPECT_EQ(recorder.heard, (Heard{"exit ePlaying", "exit eFoul", "enter eFoul eBegin", "enter ePlaying eFoul"}));
}

// After the time is up, a goal counts as decisive if it gives the scorer's team the lead.
TEST(MatchStates, GoalAfterTimeUpIsDecisiveIfItGivesLead) {
    struct Case {
        int home, away;
        bool isHome;
        int points;
        uint32_t isDecisive;
    };
    // At 50:51, two points make it 52:51 and are decisive. At 52:51 the home team leads already,
    // so its goal is not. In the last case the away team only draws level, 53:53, which is no
    // lead.
    for (const Case& c : {Case{50, 51, true, 2, 1}, Case{51, 51, true, 2, 1}, Case{52, 51, true, 2, 0},
                          Case{51, 51, false, 3, 1}, Case{53, 51, false, 2, 0}}) {
        // A new match for each case keeps the statistics of one goal out of the next.
        ScriptedMatch game;
        game.StartPlaying();
        Player& scorer = game.player(c.isHome ? 0 : 1);
        game.match.m_homeTeam->m_role = c.isHome ? MatchRole::eOffense : MatchRole::eDefense;
        game.match.m_awayTeam->m_role = c.isHome ? MatchRole::eDefense : MatchRole::eOffense;
        game.match.set_m_homeScore(c.home);
        game.match.set_m_awayScore(c.away);
        game.match.m_gameTime->m_bTimeUp = true;
        // Entering the goal state credits the goal to the ball's actor with the ball's points, so
        // both must be set before the state, like the scores and the end of time.
        game.ball().m_actor = &scorer;
        game.ball().m_pt = c.points;
        game.match.m_stateMachine->SetState(MatchStateType::eGoal);
        EXPECT_EQ(scorer.mStatistics->data.kill_goal, c.isDecisive) << c.home << " " << c.away << " " << c.points;
        EXPECT_EQ(c.isHome ? game.match.m_homeScore() : game.match.m_awayScore(),
                  (c.isHome ? c.home : c.away) + c.points);
    }
}

// The team of the player who takes the first ball attacks, even if he has no opponent of his own.
TEST(MatchStates, WhoeverTakesTheFirstBallAttacks) {
    MatchSetup setup = OneOnOne();
    setup.away.roles = {1009, 1001, 1005};
    ScriptedMatch game(setup);
    for (const int taker : {0, 1, 2, 3}) {
        // The roles are cleared for each taker. Otherwise the roles left by player 1 would already
        // be right for players 2 and 3, and the test would pass even if SwitchRole did nothing.
        game.match.m_homeTeam->m_role = game.match.m_awayTeam->m_role = MatchRole::eNone;
        game.player(taker).GrabBall(&game.ball(), false);
        game.match.m_ruler->SwitchRole();
        EXPECT_EQ(game.match.m_offenseTeam(), game.player(taker).m_team) << taker;
        EXPECT_EQ(game.match.m_defenseTeam(), game.player(taker).rivalTeam()) << taker;
    }
}

// A table may give a skill a command that doesn't exist. This command must not be mistaken for another one.
TEST(PlayerStates, AnUnknownCommandIsNeverValid) {
    ScriptedMatch game;
    game.StartPlaying();
    const PlayerState& standing = *game.player(0).m_StateMachine->m_curState();
    ASSERT_TRUE(standing.IsCommandValid(Command::Shoot));
    // These values would collide with real commands if they were used as a bit number modulo 64:
    // 64 becomes 0, and 65, 0x40000001 and -63 all become 1.
    for (const int32_t beyond : {64, 65, 0x40000001, -63}) EXPECT_FALSE(standing.IsCommandValid(Command{beyond}));
}

TEST(PlayerStates, KnockDoesntInterruptPassWhileRunning) {
    ScriptedMatch game(ThreeOnThree());
    game.StartPlaying();
    Player& passer = *game.match.m_homeTeam->GetMember(0);
    PlayerStateMachine& states = *passer.m_StateMachine;
    // The ball, the target and the skill are given to the passer before he enters the pass state,
    // since no turn is played that would set them.
    passer.GrabBall(&game.ball(), false);
    passer.m_passTarget = game.match.m_homeTeam->GetMember(1);
    passer.m_toSkillInstance = passer.m_skillSystem->GetBasicSkillsByCommand(Command::Pass)->front();
    ASSERT_TRUE(states.SetParallalState(PlayerStateType::eRun));
    ASSERT_TRUE(states.SetParallalState(PlayerStateType::ePass));
    EXPECT_TRUE(states.IsInParallelState());

    PlayerStateRecorder recorder;
    states.AddListener(&recorder, 0);
    // A refused change must leave no trace: neither of the two parallel states is left, and no
    // listener hears of an attempt.
    EXPECT_FALSE(states.SetState(PlayerStateType::eKnocked));
    EXPECT_EQ(recorder.heard, Heard{});
    EXPECT_TRUE(states.SetState(PlayerStateType::eStand));
    // One change to standing ends both parallel states. Each exit is reported, but the enter
    // notification names only eRun as the last state.
    EXPECT_EQ(recorder.heard, (Heard{"exit eRun", "exit ePass", "enter eRun eStand"}));
    EXPECT_FALSE(states.IsInParallelState());
}

}  // namespace hc
