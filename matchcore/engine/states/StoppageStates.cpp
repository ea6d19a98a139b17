/*
 * Runs the pauses after goals and fouls, the free throw that opens a bull fight, the change to
 * overtime and the end of the match. On entry a state stops the players or places them, and most
 * then wait before play goes on. The wait is counted in GameUpdate() or left to a delayed
 * callback, which may find that its state has already ended. Both goal states choose the scorer,
 * then call CountGoal() on entry and LeaveGoal() on exit. That order matters, because the points
 * go to the attacking side and LeaveGoal() may switch the roles.
 */
#include "matchcore/engine/states/StoppageStates.h"

#include "base/Debug.h"
#include "matchcore/actions/CatchHelper.h"
#include "matchcore/config/GoalShowConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/InputDispatcher.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/players/Stamina.h"

namespace hc {

// Reads m_goalOwner, so the caller must set it first. Without a scorer the points still count, but
// no statistics are written. The test for a decisive goal needs the old score, so it comes before
// the points are added.
void MatchStateScored::CountGoal() {
    const UBasketball* ball = m_match.mCurScene->mBall();
    const int32_t points = m_match.GetScore(ball ? ball->m_pt : 0);
    const GameTime& time = *m_match.m_gameTime;
    PlayerStatistics* statistics = m_goalOwner ? m_goalOwner->mStatistics.get() : nullptr;
    if (time.m_bTimeUp && statistics) {
        // A goal is decisive if it takes the scorer's side into the lead.
        const int32_t lead = m_match.m_homeScore() - m_match.m_awayScore();
        // The lead as seen by the scorer's side. If home trails 10 to 11 and scores 2, own is -1
        // and own + points is 1, so the goal is decisive. With 10 to 12 the sum is 0, a mere draw,
        // and it isn't.
        const int32_t own = m_goalOwner->m_team->m_side == TeamSide::eHome ? lead : -lead;
        if (own <= 0 && own + points > 0) {
            statistics->data.kill_goal = 1;
            m_match.Notify(&IGameMatchListener::OnCriticalShoot, true);
            m_goalOwner->Notify(&IPlayerListener::OnStatisticsUpdated, StatisticsType::CriticalShoot, statistics);
        }
    } else if (time.m_b24TimeUp && !time.m_bTimeUp) {
        // A goal after time-up without a scorer also fails the first test, so the condition above
        // has to exclude m_bTimeUp again. In overtime the goal is recorded for the scorer, but
        // listeners aren't notified here.
        if (!time.m_bOverTime) {
            m_match.Notify(&IGameMatchListener::OnCriticalShoot, false);
        } else if (statistics) {
            statistics->data.kill_goal = 1;
        }
    }
    // The side is taken from the attacking team, not from the scorer. If there is no attacking
    // team, the score stays as it is.
    if (const Team* offense = m_match.m_offenseTeam()) {
        if (offense->m_side == TeamSide::eHome) {
            m_match.set_m_homeScore(m_match.m_homeScore() + points);
        } else {
            m_match.set_m_awayScore(m_match.m_awayScore() + points);
        }
    }
    m_match.m_gameTime->StopBothClocks();
}

void MatchStateScored::LeaveGoal() {
    m_match.InitPlayerStatus();
    if (m_match.EnableSwitchRole()) m_match.m_ruler->SwitchRole();
    // MatchStateGoal::OnEnter() keeps a scorer that is already set when the ball has no m_actor,
    // so one left over from this goal could be credited with the next.
    m_goalOwner = nullptr;
}

void MatchStateGoal::OnEnter(MatchState* lastState) {
    readyForPlay = false;
    for (Player* player : *m_match.playerMgr) {
        Allow(*player, false, false, false);
        player->set_operMode(PlayerOperMode::None);
        player->m_catchHelper->enabled = false;
    }
    // The ball's m_actor takes precedence, then a scorer set before this state was entered, and
    // the ball's owner is the last resort.
    if (const UBasketball* ball = m_match.mCurScene->mBall()) {
        if (ball->m_actor) {
            m_goalOwner = ball->m_actor;
        } else if (!m_goalOwner) {
            m_goalOwner = ball->m_owner();
        }
    }
    CountGoal();
    m_fCurTime = IM::Number::zero;
}

void MatchStateGoal::GameUpdate(IM::Number fDeltaTime) {
    constexpr IM::Number kWaitTime = IM::Number::FromInt(3);
    const UBasketball* ball = m_match.mCurScene->mBall();
    if (!ball) return;
    // The time is added at the end of a turn and must exceed the limit. With turns of half a
    // second, the counter is 3 after six turns, 3.5 after the seventh, and the eighth leaves the
    // state. Without a ball, the wait stands still.
    if (m_fCurTime > kWaitTime) {
        // Tested before m_bTimeUp, so that a goal in overtime ends the match whatever the clock
        // says.
        if (m_match.m_gameTime->m_bOverTime) {
            m_match.GameOver();
            return;
        }
        if (m_match.m_gameTime->m_bTimeUp) {
            m_match.MatchTimeUp();
        } else {
            m_stateMachine.SetState(State::eBegin);
        }
        m_fCurTime = IM::Number::zero;
        return;
    }
    // Waits until the ball is loose and the scorer is back in a plain standing or running state.
    // Clearing m_goalOwner makes this happen only once per goal.
    if (m_goalOwner && ball->m_ballState() == BallState::eLoseBall) {
        PlayerStateMachine& states = *m_goalOwner->m_StateMachine;
        if (states.IsIn(PlayerStateType::eStand) || states.IsIn(PlayerStateType::eRun) ||
            states.IsIn(PlayerStateType::eRush)) {
            states.SetState(PlayerStateType::eNone);
            m_goalOwner = nullptr;
            readyForPlay = true;
        }
    }
    m_fCurTime += fDeltaTime;
}

void MatchStateGoal::OnExit() {
    LeaveGoal();
}

void MatchStateGoalSpecial::OnEnter(MatchState* lastState) {
    for (Player* player : *m_match.playerMgr) {
        Allow(*player, false, false, false);
        ResetAI(*player);
        player->m_catchHelper->enabled = false;
        if (player->m_inputDispatcher) {
            // Every player with a dispatcher gets this subscription, not only the scorer, and the
            // kind of goal isn't checked. m_inputs keeps the subscriptions until OnExit().
            m_inputs.push_back(player->m_inputDispatcher->onScreenTouched.Add([this] { MatchBegin(); }));
            player->m_inputDispatcher->set_m_enable(false);
        }
    }
    const UBasketball* ball = m_match.mCurScene->mBall();
    // Unlike MatchStateGoal, this has no fallback to the ball's owner. If m_actor is null, the
    // points count but no show is chosen.
    m_goalOwner = ball ? ball->m_actor : nullptr;
    if (m_goalOwner) {
        m_teamMates = m_goalOwner->m_team->GetTeamMates(m_goalOwner);
        if (const Player* defender = m_goalOwner->m_defenseTarget) {
            m_defenderTeamMates = defender->m_team->GetTeamMates(defender);
        }
    }
    CountGoal();
    ChooseShow();
    // AfterIfCurrent does nothing if a touch of the screen has already ended the show.
    AfterIfCurrent(waitTime, [this] {
        for (Player* player : *m_match.playerMgr) {
            player->m_StateMachine->SetState(PlayerStateType::eStand);
            player->m_StateMachine->SetState(PlayerStateType::eNone);
        }
        waitUntil = true;
        // Started from within the first callback, so the duration counts from the beginning of the
        // show and not from the goal. ChooseShow() has set it by then.
        AfterIfCurrent(duration, [this] { MatchBegin(); });
    });
}

// A scorer without team-mates draws from the list of single shows. If no animation is found,
// animationData stays null and duration keeps its value, so the state still ends.
void MatchStateGoalSpecial::ChooseShow() {
    animationData = nullptr;
    if (!m_goalOwner) return;
    const std::vector<uint32_t>& shows =
        m_goalOwner->m_team->GetMemberCount() == 1 ? m_goalOwner->gSingleShowList : m_goalOwner->gShowList;
    if (shows.empty()) return;
    // The index is used unchecked, so the upper bound must be exclusive: for three shows, only 0,
    // 1 and 2 are valid.
    const int32_t index = m_match.m_random->Range(0, static_cast<int32_t>(shows.size()));
    animationData = m_match.tables->goalShows.GetAnimDataByID(shows[static_cast<size_t>(index)]);
    if (animationData) duration = animationData->duration;
}

void MatchStateGoalSpecial::MatchBegin() {
    m_stateMachine.SetState(State::eBegin);
}

// Undoes what OnEnter() set up, whether a touch or the timer ended the show.
void MatchStateGoalSpecial::OnExit() {
    waitUntil = false;
    LeaveGoal();
    m_inputs.clear();
    for (Player* player : *m_match.playerMgr) {
        if (player->m_inputDispatcher) player->m_inputDispatcher->set_m_enable(true);
    }
    m_teamMates.clear();
    m_defenderTeamMates.clear();
}

void MatchStateFoul::OnEnter(MatchState* lastState) {
    // Remembered so that GameUpdate() can tell whether the roles were switched during the wait. If
    // home still attacks after it, SwitchRole() is called; if home already defends, a second
    // switch would give the ball back.
    m_homeTeamMatchRole = m_match.m_homeTeam->m_role;
    for (Player* player : *m_match.playerMgr) {
        player->set_m_enableAction(false);
        ResetAI(*player);
        player->ResetWithBallTime();
    }
    m_match.m_gameTime->StopBothClocks();
}

void MatchStateFoul::GameUpdate(IM::Number fDeltaTime) {
    constexpr IM::Number kWaitTime = IM::Number::FromInt(2);
    if (m_timeCounter < kWaitTime) {
        m_timeCounter += fDeltaTime;
        return;
    }
    // OnEnter() doesn't reset the counter, so without this line the next foul would have no wait.
    m_timeCounter = IM::Number::zero;
    // Switches the sides' roles, unless the mode has already done so.
    if (m_match.m_homeTeam->m_role == m_homeTeamMatchRole) m_match.m_ruler->SwitchRole();
    m_stateMachine.SetState(State::eBegin);
}

void MatchStateFreeThrowStart::OnEnter(MatchState* lastState) {
    m_thrower = m_match.throwStartPlayer();
    // OnExit() tests m_thrower too, since nothing has been changed for a null thrower.
    if (!m_thrower) return;
    Player* rival = m_thrower->m_defenseTarget;
    m_thrower->m_team->m_role = MatchRole::eOffense;
    if (rival) rival->m_team->m_role = MatchRole::eDefense;
    m_match.ResetPlayerPos();
    m_thrower->GrabBall(m_match.mCurScene->mBall(), false);
    // Saved before it is overwritten, so that OnExit() can restore it. The thrower is given the
    // ball first, and only then forbidden to pick it up. He can act but not move.
    roleForbiddenPickup = m_thrower->m_alwaysForbiddenPickup;
    m_thrower->m_alwaysForbiddenPickup = true;
    m_thrower->m_enableMovement = false;
    m_thrower->set_m_enableAction(true);
    if (rival) {
        Allow(*rival, false, false, false);
        rival->m_StateMachine->SetState(PlayerStateType::eStand, true);
    }
}

void MatchStateFreeThrowStart::OnExit() {
    if (m_thrower) {
        m_thrower->m_alwaysForbiddenPickup = roleForbiddenPickup;
        m_thrower->m_enableMovement = true;
    }
    for (Player* player : *m_match.playerMgr) player->m_StateMachine->attackRandom.Clear();
}

void MatchStateOverTime::OnEnter(MatchState* lastState) {
    constexpr IM::Number kDuration = IM::Number::Parts(2, 500) + IM::Number::Parts(2, 667);
    for (Player* player : *m_match.playerMgr) {
        Allow(*player, false, false, false);
        ResetAI(*player);
        player->set_m_dir(-1);
        player->m_toSkillInstance = nullptr;
        player->m_bToCatch = false;
        player->m_bOnGround = true;
        player->m_passTarget = nullptr;
        // Whoever holds the ball must let go before it is reset and put at the origin below.
        if (player->m_bWithBall()) player->DropBall();
        player->m_catchHelper->enabled = false;
        player->m_StateMachine->SetState(PlayerStateType::eNone);
    }
    if (UBasketball* ball = m_match.mCurScene->mBall()) {
        ball->Reset();
        ball->SetInitPos(IM::Vector3::zero);
    }
    m_match.m_gameTime->StopBothClocks();
    // Only the home team's size is looked at. With one or two members overtime starts at once,
    // with three or more after the timer. This comes last because EnterOverTime() may leave this
    // state, and the players and the ball must be reset by then.
    if (m_match.m_homeTeam->GetMemberCount() <= 2) {
        m_match.EnterOverTime();
    } else {
        m_timer = std::make_unique<MatchTimer>(kDuration, [this] { m_match.EnterOverTime(); });
    }
}

void MatchStateOverTime::GameUpdate(IM::Number fDeltaTime) {
    if (m_timer) m_timer->Update(fDeltaTime);
    // The timer's callback may have left this state during Update(). It has returned by now, so
    // the timer can be destroyed.
    if (!IsCurrent()) m_timer.reset();
}

void MatchStateOverTime::OnExit() {
    if (m_timer) m_timer->stop = true;  // not destroyed, because OnExit() may run in the timer's callback
}

void MatchStateOver::OnEnter(MatchState* lastState) {
    Debug::LogFormat("Enter MatchStateOver, HomeScore:{0} AwayScore:{1}", m_match.m_homeScore(), m_match.m_awayScore());
    endingPlaying = false;
    m_match.m_ruler->set_m_toCheckBallTeam(nullptr);
    for (Player* player : *m_match.playerMgr) {
        Allow(*player, false, false, false);
        ResetAI(*player);
        if (player->m_stamina) player->m_stamina->ResetStamina();
        player->m_catchHelper->enabled = false;
    }
    m_match.playerMgr->RefreshKings();
    m_match.RunAfter(DELAY_TIME, [this] { Over(); });
}

// May run twice, once directly and once from the delayed call. The second run finds the work done:
// the owner is tested before the drop, and the other steps set the same values again.
void MatchStateOver::Over() {
    Debug::Log("MatchStateOver.Over");
    for (size_t i = 0; i < m_match.mCurScene->balls.size(); ++i) {
        UBasketball& ball = *m_match.mCurScene->balls[i];
        if (ball.m_owner()) ball.m_owner()->DropBall();
        ball.Reset();
        ball.SetInitPos(IM::Vector3::zero);
    }
    for (Player* player : *m_match.playerMgr) player->m_StateMachine->SetState(PlayerStateType::eNone);
    // Set last, so that whoever waits for it finds the balls and players already reset.
    endingPlaying = true;
}

}  // namespace hc
