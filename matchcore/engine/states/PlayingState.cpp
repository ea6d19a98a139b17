#include "matchcore/engine/states/PlayingState.h"

#include <algorithm>

#include "matchcore/ai/RoadPathManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchStateMachine.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace hc {

namespace {

void EnableActions(const Team* team, bool enable) {
    if (!team) return;
    for (Player* player : *team) player->set_m_enableAction(enable);
}

}  // namespace

MatchStatePlaying::MatchStatePlaying(MatchStateMachine& owner)
    : MatchState(owner, State::ePlaying)
    , m_matchTimeUp(m_match.m_gameTime->OnGameTimeUp.Add([this] { OnMatchTimeUp(); }))
    , m_attackTimeUp(m_match.m_gameTime->OnCount24TimeUp.Add([this] { OnAttackTimeUp(); })) {
    m_finalHitBalls.reserve(8);
}

void MatchStatePlaying::OnEnter(MatchState* lastState) {
    for (Player* player : *m_match.playerMgr) {
        Allow(*player, true, true, true);
        player->ResetWithBallTime();
    }
    // The defending side may have won the ball before play began: by stealing it after the tip-off, or by intercepting
    // a pass. In that case the side attacks, even if its player has already passed the ball on.
    const UBasketball* ball = m_match.mCurScene->mBall();
    const Player* attacker = ball ? ball->m_owner() : nullptr;
    if (ball && ball->m_ballState() == BallState::eUseBall_Pass) attacker = ball->m_passer;
    const bool isDefenders = attacker && attacker->m_team->m_role == MatchRole::eDefense;
    if (isDefenders && m_match.EnableSwitchRole()) m_match.m_ruler->SwitchRole();
    GameTime& time = *m_match.m_gameTime;
    time.set_m_count24Time(time.remainingTime);
    time.m_gameMatchCountStop = false;
    time.m_count24TimeStop = false;
}

void MatchStatePlaying::GameUpdate(IM::Number fDeltaTime) {
    m_match.m_RoadPathManager->Update(*m_match.playerMgr);
    if (const UBasketball* ball = m_match.mCurScene->mBall()) {
        if (m_match.m_ruler->m_bToCheckBall) UpdateCheckBall(*ball);
        UpdateMainRole(*ball);
    }
    _OnTimeUp();
}

// The side that won the ball must first take it out beyond the three-point line. While one of its players holds the
// ball inside that line, the side can pass, but not shoot, lay up or dunk.
void MatchStatePlaying::UpdateCheckBall(const UBasketball& ball) {
    const Player* owner = ball.m_owner();
    if (!owner) {
        EnableActions(m_match.m_offenseTeam(), true);
        return;
    }
    const bool isInside = m_match.mCurScene->mGround->In3PointRange(owner->position().xz());
    EnableActions(owner->m_team, !isInside);
    if (!isInside) m_match.m_ruler->set_m_toCheckBallTeam(nullptr);
}

// Gives persons control of the player who has the ball, or to whom it is being passed.
void MatchStatePlaying::UpdateMainRole(const UBasketball& ball) {
    switch (ball.m_ballState()) {
        case BallState::eUseBall_Pass:
        case BallState::eUseBall_Alleyoop:
            if (Player* interceptor = ball.m_interceptor) {
                m_match.SwitchMainrole(interceptor);
                m_match.SwitchMainrole(interceptor->m_defenseTarget);
            } else {
                m_match.SwitchMainrole(ball.m_catcher);
            }
            break;
        case BallState::eUseBall:
            m_match.SwitchMainrole(ball.m_owner());
            break;
        default:
            break;
    }
}

void MatchStatePlaying::_OnTimeUp() {
    if (m_match.m_gameTime->m_bTimeUp) {
        if (IsFinalHitOver()) m_match.MatchTimeUp();
    } else if (m_match.m_gameTime->m_b24TimeUp && IsFinalHitOver()) {
        m_stateMachine.SetState(State::eFoul);
    }
}

void MatchStatePlaying::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    if (!IsCurrent()) return;
    PlayerStatistics& statistics = *sender->mStatistics;
    GameTime& time = *m_match.m_gameTime;
    GameRuler& ruler = *m_match.m_ruler;
    switch (animEvent) {
        case AnimEvent::eRebound:
            statistics.set_success_rebound_times(statistics.data.success_rebound_times + 1);
            OnBallWon(*sender);
            break;
        case AnimEvent::ePickupBall:
        case AnimEvent::eStealGetBall:
            OnBallWon(*sender);
            break;
        case AnimEvent::eCatch:
            if (const UBasketball* ball = m_match.mCurScene->mBall()) ruler.SetAssist(ball->m_passer, ball->m_catcher);
            break;
        case AnimEvent::eSteal:
            if (sender->m_bWithBall() && time.m_game24CountEnable()) time.ResetCount24Time();
            statistics.set_success_steal_times(statistics.data.success_steal_times + 1);
            break;
        case AnimEvent::eBlock:
            statistics.set_success_block_times(statistics.data.success_block_times + 1);
            break;
        case AnimEvent::eIntercepted:
            if (ruler.m_bToCheckBall && sender->m_team->m_role == MatchRole::eDefense) {
                EnableActions(ruler.m_toCheckBallTeam(), true);
                ruler.set_m_toCheckBallTeam(nullptr);
            }
            break;
        default:
            break;
    }
}

// Handles a change of possession. Does nothing if the winner's side already attacks, or the shot clock has run out.
void MatchStatePlaying::OnBallWon(Player& winner) {
    const MatchRole role = winner.m_team->m_role;
    if (role == MatchRole::eOffense || m_match.m_gameTime->m_b24TimeUp) return;
    if (m_match.EnableSwitchRole()) m_match.m_ruler->SwitchRole();
    for (Player* player : *m_match.playerMgr) player->set_m_enableAction(true);
    if (role == MatchRole::eDefense && m_match.EnableCheckBall()) {
        m_match.m_ruler->set_m_toCheckBallTeam(m_match.m_offenseTeam());
    }
    if (m_match.m_gameTime->m_game24CountEnable()) m_match.m_gameTime->ResetCount24Time();
}

void MatchStatePlaying::OnMatchTimeUp() {
    m_match.m_gameTime->StopBothClocks();
    ListFinalHitBalls();
    for (Player* player : *m_match.playerMgr) {
        player->set_m_enableAction(false);
        player->m_enablePickupDetector = false;
    }
}

void MatchStatePlaying::OnAttackTimeUp() {
    if (!m_match.m_gameTime->m_bTimeUp) ListFinalHitBalls();
}

void MatchStatePlaying::ListFinalHitBalls() {
    m_finalHitBalls.clear();
    for (const auto& ball : m_match.mCurScene->balls) {
        switch (ball->m_ballState()) {
            case BallState::eUseBall_Shoot:
            case BallState::eOnBasket:
            case BallState::eRebound:
            case BallState::eUseBall_Pass:
            case BallState::eUseBall_Alleyoop:
                m_finalHitBalls.push_back(ball);
                break;
            default:
                break;
        }
    }
}

bool MatchStatePlaying::IsFinalHitOver() const {
    return std::none_of(m_finalHitBalls.begin(), m_finalHitBalls.end(), [](const auto& ball) {
        // During a dunk, the player still holds the ball, though the ball's state is already eUseBall_Shoot. The shot
        // isn't over while he dunks, or passes instead. If he is in any other state, he was knocked out of his dunk,
        // and the shot is over.
        const PlayerStateMachine* holder = ball->m_owner() ? ball->m_owner()->m_StateMachine.get() : nullptr;
        if (holder && !holder->IsIn(PlayerStateType::eDunk) && !holder->IsIn(PlayerStateType::ePass)) return false;
        return ball->m_ballState() == BallState::eUseBall_Shoot || ball->m_ballState() == BallState::eOnBasket;
    });
}

void MatchStatePlaying::OnExit() {
    m_match.m_gameTime->m_count24TimeStop = true;
    m_match.m_ruler->ResetAssist();
}

}  // namespace hc
