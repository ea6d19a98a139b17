/*
 * Supplies the court with loose balls in waves, counted by refreshTimeNum. GameUpdate creates the
 * timer at the first update in play. The timer calls RefreshBalls, which drops a wave and sets the
 * timer for the next one. After the wave with index 2 the timer stops, and with a table of three
 * waves, GameUpdate starts again from wave 0 once at most one ball is left. OnGoal brings that
 * about by having scored balls destroyed.
 */
#include "matchcore/engine/modes/GameMatch_MassBall.h"

#include "base/Errors.h"
#include "matchcore/ai/modes/AISystem_MassBall.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/MassBallRefreshConfig.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

constexpr int32_t LAST_TIMED_WAVE = 2;  // index of the last wave that a timer starts

}  // namespace

GameMatch_MassBall::GameMatch_MassBall(std::unique_ptr<MatchConfig> config)
    : GameMatch_MiniGame(std::move(config)), m_waves(*ConfigManager::GetConfig<MassBallRefreshConfig>()) {
    m_maxBallCount = 50;
}

void GameMatch_MassBall::Init() {
    GameMatch_MiniGame::Init();
    // The timer needs the intervals of waves 0 to 2, so a shorter table would be read past its
    // end.
    if (m_waves.GetRefreshInfoCount() <= LAST_TIMED_WAVE) throw MissingError("Mass ball needs three waves of balls.");
}

std::unique_ptr<AISystem> GameMatch_MassBall::CreateAISystem(Player* player) {
    return std::make_unique<AISystem_MassBall>(*this, *player);
}

void GameMatch_MassBall::OnGameBegin(const core::GameBeginResp& resp) {
    GameMatch_MiniGame::OnGameBegin(resp);
    SetUpSolo(MatchRole::eOffense, MatchRole::eOffense, false);
    EnterFirstState();
}

void GameMatch_MassBall::ResetPlayerPos() {
    const auto& points = tables->points.MassBallPos;
    Place(*homePlayer, points.mainRole_transform.position, Vector3::forward);
    Place(*awayPlayer, points.npc_transform.position, Vector3::forward);
}

// --------------------------------------------------------------------------------------------------------------- waves

void GameMatch_MassBall::GameUpdate(Number dt) {
    GameMatch_MiniGame::GameUpdate(dt);
    if (!timer && refreshTimeNum == 0 && curState() == MatchStateType::ePlaying) {
        timer = std::make_unique<MatchTimer>(m_waves.GetRefreshInfo(0).interval, [this] { RefreshBalls(); });
    }
    // Only RefreshBalls raises refreshTimeNum, and the timer makes the first call, so the timer
    // exists here. One remaining ball, perhaps in a player's hands, doesn't hold up the new round.
    if (mCurScene->balls.size() <= 1 && refreshTimeNum == m_waves.GetRefreshInfoCount()) {
        refreshTimeNum = 0;
        RefreshBalls();
    }
    if (timer) timer->Update(dt);
}

void GameMatch_MassBall::RefreshBalls() {
    const MassBallRefreshInfo& wave = m_waves.GetRefreshInfo(refreshTimeNum);
    // If the match has its maximum number of balls, the rest of the wave is omitted, and draws no random numbers.
    bool hasRoom = true;
    // The special balls come last: with 6 normal and 2 special balls, those with i = 6 and 7 are
    // special.
    for (uint32_t i = 0; hasRoom && i < wave.normal + wave.special; ++i) hasRoom = DropBall(i >= wave.normal);
    if (++refreshTimeNum > LAST_TIMED_WAVE) {
        timer->stop = true;
    } else {
        timer->SetTimer(m_waves.GetRefreshInfo(refreshTimeNum).interval);
        // When GameUpdate starts a new round, the timer is still stopped from the end of the
        // previous one.
        timer->stop = false;
    }
}

bool GameMatch_MassBall::DropBall(bool isSpecial) {
    UBasketball* ball = mCurScene->CreateBall();
    if (!ball) return false;
    const Vector3 point = GenerateIn3PTPosition();
    ball->SetInitPos({point.x, ball->m_ballRadius, point.z});
    ball->m_special = isSpecial;
    ball->set_m_ballState(BallState::eLoseBall);
    return true;
}

// --------------------------------------------------------------------------------------------------------------- goals

void GameMatch_MassBall::OnGoal(UBasket* basket, UBasketball* ball) {
    if (ball->m_actor) AddScore(*ball->m_actor->m_team, ball->m_special ? 2 : 1);
    ball->Keep(ball->onHitGround.Add([this](UBasketball* b) { mCurScene->DestroyBall(b); }));
    // Nobody may pick the ball up on its way down, because its next contact with the ground
    // destroys it.
    ball->m_pickable = false;
}

}  // namespace hc
