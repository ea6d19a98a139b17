#include "matchcore/engine/modes/GameMatch_ReboundStorm.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "matchcore/ai/modes/AISystem_ReboundStorm.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/GameTime.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

constexpr int SHOOTER = 1;  // index of the shooter in the away team

}  // namespace

void GameMatch_ReboundStorm::Init() {
    GameMatch_Storm::Init();
    RequirePoints(tables->points.ReboundStormPos.shoots_transform, 4);
}

std::unique_ptr<AISystem> GameMatch_ReboundStorm::CreateAISystem(Player* player) {
    const bool isShooter = player == m_awayTeam->GetMember(SHOOTER);
    return std::make_unique<AISystem_ReboundStorm>(*this, *player, isShooter);
}

bool GameMatch_ReboundStorm::IsContender(const Player& player) const {
    return &player != m_awayTeam->GetMember(SHOOTER);
}

void GameMatch_ReboundStorm::CheckLineUp() const {
    GameMatch_Storm::CheckLineUp();
    if (!m_awayTeam->GetMember(SHOOTER)) throw MissingError("Rebound storm needs a shooter on the away side.");
}

void GameMatch_ReboundStorm::OnGameBegin(const core::GameBeginResp& resp) {
    GameMatch_Storm::OnGameBegin(resp);
    shooter = m_awayTeam->GetMember(SHOOTER);
    // The AI was created before the teams were sorted. If sorting swapped the shooter and the rebounder, each has the
    // other's AI.
    if (shooter->index < awayPlayer->index) {
        for (Player* player : {awayPlayer, shooter}) {
            player->m_aiMgr = CreateAISystem(player);
            player->m_aiMgr->Init();
        }
    }
    SetUpSolo(MatchRole::eDefense, MatchRole::eOffense, true);
    m_gameTime->m_gameMatchCountStop = true;
    FillQueue();
    EnterFirstState();
}

void GameMatch_ReboundStorm::ResetPlayerPos() {
    const auto& points = tables->points.ReboundStormPos;
    Place(*homePlayer, points.mainRole_transform.position, -Vector3::forward);
    Place(*awayPlayer, points.npc_transform.position, -Vector3::forward);
    ResetShooter(points.shoots_transform[3]);
    for (Player* player : {homePlayer, awayPlayer, shooter}) {
        if (player->m_bWithBall()) player->DropBall();
    }
}

void GameMatch_ReboundStorm::ResetShooter(const IM::Transform& trans) {
    Place(*shooter, trans.position, Vector3::forward);
}

// --------------------------------------------------------------------------------------------------------------- balls

UBasketball* GameMatch_ReboundStorm::CreateBall() {
    const bool isSpecial = m_random->value() < specialBallRate;
    UBasketball* ball = mCurScene->CreateBall(isSpecial);
    if (!ball) return nullptr;
    ball->Keep(ball->onHitGround.Add([this](UBasketball* b) { OnHitGround(b); }));
    ball->Keep(ball->onGrab.Add([this](UBasketball* b) { OnGrab(*b); }));
    ball->set_position({Number::zero, Number::zero, Number::FromInt(-5)});
    return ball;
}

void GameMatch_ReboundStorm::FetchBall(Player* player) {
    Debug::Assert(player == shooter, "Only the shooter fetches balls.");
    GameMatch_Storm::FetchBall(player);
    DestroyHandBall(*homePlayer);
    DestroyHandBall(*awayPlayer);
}

void GameMatch_ReboundStorm::DestroyHandBall(Player& player) {
    UBasketball* ball = player.m_ball();
    if (!ball) return;
    player.DropBall();
    mCurScene->DestroyBall(ball);
    player.m_StateMachine->SetState(PlayerStateType::eStand);
    FillQueue();
}

// -------------------------------------------------------------------------------------------------- shots and rebounds

void GameMatch_ReboundStorm::OnGrab(const UBasketball& ball) {
    if (ball.m_owner() == shooter) return;
    if (ball.m_owner() == homePlayer) CountRebound(*homePlayer, homeCombo, awayCombo);
    if (ball.m_owner() == awayPlayer) CountRebound(*awayPlayer, awayCombo, homeCombo);
    RefreshOnReboundOver();
}

void GameMatch_ReboundStorm::CountRebound(Player& rebounder, uint32_t& combo, uint32_t& otherCombo) {
    const UBasketball* ball = m_currBall();
    ++combo;
    AddScore(*rebounder.m_team, ComboGain(combo, ball && ball->m_special ? specialBallScore : normalBallScore));
    const int32_t score = rebounder.m_team->m_side == TeamSide::eHome ? m_homeScore() : m_awayScore();
    rebounder.mStatistics->set_success_rebound_times(static_cast<uint32_t>(score));
    otherCombo = 0;
}

void GameMatch_ReboundStorm::OnHitGround(UBasketball* ball) {
    // A ball that touches the ground twice in one update counts as one miss: the second DestroyBall() returns false.
    if (curState() != MatchStateType::ePlaying || !mCurScene->DestroyBall(ball)) return;
    homeCombo = awayCombo = 0;
    RefreshOnReboundOver();
    FillQueue();
}

// Waits until both players have landed, then starts the next shot.
void GameMatch_ReboundStorm::RefreshOnReboundOver() {
    RunWhen(
        [this] {
            return !homePlayer->m_StateMachine->IsIn(PlayerStateType::eRebound) &&
                   !awayPlayer->m_StateMachine->IsIn(PlayerStateType::eRebound);
        },
        [this] { Refresh(); });
}

void GameMatch_ReboundStorm::Refresh() {
    if (curState() == MatchStateType::eOver) return;  // the match may have ended while a player was in the air
    const auto& points = tables->points.ReboundStormPos.shoots_transform;
    // Never picks the last point, because Range() already excludes its upper limit. The "- 1" must stay all the same,
    // because all clients pick a point like this.
    ResetShooter(points[static_cast<size_t>(m_random->Range(0, static_cast<int64_t>(points.size()) - 1))]);
    FetchBall(shooter);
}

}  // namespace hc
