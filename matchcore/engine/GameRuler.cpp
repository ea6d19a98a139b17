/*
 * Keeps the roles of the teams, the duty to clear the ball and the pair of players who may earn an
 * assist, and tells the match's listeners when roles or the duty change. SetAssist() records a
 * pass and starts a timer that Update() drives; its end clears the pair that GameMatch::OnGoal()
 * compares with the scorer. Position limits are applied from outside through
 * ConstrainMovementOnBegin(), which reads the team roles, so these must be set first.
 */
#include "matchcore/engine/GameRuler.h"

#include "base/Debug.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTracer.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace hc {

namespace {

constexpr IM::Number ASSIST_TIME = IM::Number::FromInt(5);
constexpr IM::Number F_KEEP_DIST_DEFENSE = IM::Number::half;
constexpr IM::Number F_KEEP_DIST_OFFENSE = IM::Number::half;

}  // namespace

void GameRuler::Update(IM::Number deltaTime) {
    if (m_timer) m_timer->Update(deltaTime);
}

void GameRuler::set_m_toCheckBallTeam(Team* team) {
    // Setting the same team again doesn't notify. A change from one team directly to the other
    // reports OnCheckBall again, without OnEndCheckBall between.
    if (team == _toCheckBallTeam) return;
    _toCheckBallTeam = team;
    // Listeners already see the new team here, but m_bToCheckBall still has its old value until
    // they return.
    m_match.Notify(team ? &IGameMatchListener::OnCheckBall : &IGameMatchListener::OnEndCheckBall);
    m_bToCheckBall = team != nullptr;
}

// Exchanges attack and defense. If the home team has neither role yet, the team of the ball's
// holder becomes the attacker; without a holder, the roles stay as they are and an error is
// logged.
void GameRuler::SwitchRole() {
    Team& home = *m_match.m_homeTeam;
    Team& away = *m_match.m_awayTeam;
    if (home.m_role == MatchRole::eDefense) {
        home.m_role = MatchRole::eOffense;
        away.m_role = MatchRole::eDefense;
    } else if (home.m_role == MatchRole::eOffense) {
        home.m_role = MatchRole::eDefense;
        away.m_role = MatchRole::eOffense;
    } else {
        const UBasketball* ball = m_match.mCurScene->mBall();
        Player* owner = ball ? ball->m_owner() : nullptr;
        if (owner) {
            owner->m_team->m_role = MatchRole::eOffense;
            // Doesn't use the team of m_defenseTarget, because with uneven teams a player may have no direct opponent.
            owner->rivalTeam()->m_role = MatchRole::eDefense;
        } else {
            Debug::LogError("Ball owner is null.");
        }
    }
    // Runs after the roles have changed, as does the notification, so the code called sees the new
    // roles.
    for (Player* player : *m_match.playerMgr) player->DisableTalent(TalentCondition::SwitchRole);
    m_match.Notify(&IGameMatchListener::OnSwitchRole);
}

void GameRuler::SetAssist(Player* assistor, Player* assistee) {
    if (m_timer) {
        // A new pass restarts the timer instead of adding a second one, so an older pass can't end
        // the new assist early.
        m_timer->Reset();
    } else {
        m_timer.emplace(ASSIST_TIME, [this] { OnAssistTimeUp(); });
    }
    m_assistor = assistor;
    m_assistee = assistee;
    if (!assistor || !assistee) return;
    // A receiver who is free to shoot at this moment makes it a good pass, whether or not he
    // scores later.
    if (assistee->m_StateMachine->m_curState()->_CheckOpenShoot()) {
        assistor->SetPlayerEvent(PlayerEventType::GoodPass);
        assistor->mStatistics->set_open_pass_times(assistor->mStatistics->data.open_pass_times + 1);
    }
}

void GameRuler::OnAssistTimeUp() {
    // Runs inside the timer's own callback, so it clears the pointers but leaves the timer object
    // alive. ResetAssist() destroys the timer from outside.
    m_assistor = m_assistee = nullptr;
}

void GameRuler::ResetAssist() {
    m_timer.reset();
    OnAssistTimeUp();
}

// Before play starts, keeps defenders at least half a metre inside the three-point line. An attacker who is farther
// inside than that is moved outwards, to half a metre outside the line.
void GameRuler::ConstrainMovementOnBegin(IM::Number fCurTime) {
    if (fCurTime > prepareTime) return;
    const PlayGround& ground = *m_match.mCurScene->mGround;
    for (Player* player : *m_match.playerMgr) {
        const IM::Vector2 pos = player->position().xz();
        // The direction from the centre of the three-point arc is kept, so players move straight
        // in or out.
        const IM::Vector2 fromCenter = (pos - ground.v3PtCenter).normalized();
        const auto placeAt = [&](IM::Number radius) {
            IM::Vector3 place = (ground.v3PtCenter + fromCenter * radius).x0z();
            place.y = player->position().y;
            player->set_position(place);
        };
        // A team without the defense role is treated as attacking. With a radius of 7, a defender
        // at 8 goes to 6.5, an attacker at 5 goes to 7.5, and an attacker at 6.8 stays.
        if (player->m_team->m_role == MatchRole::eDefense) {
            if (!ground.In3PointRange(pos, -F_KEEP_DIST_DEFENSE)) placeAt(ground.m3PointRadius - F_KEEP_DIST_DEFENSE);
        } else if (ground.In3PointRange(pos, -F_KEEP_DIST_OFFENSE)) {
            placeAt(ground.m3PointRadius + F_KEEP_DIST_OFFENSE);
        }
        m_match.tracer->Log(TraceType::PlayerPosOnBeginConstrain, player->index, player->position());
    }
}

}  // namespace hc
