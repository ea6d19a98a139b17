#include "matchcore/engine/modes/GameMatch_GrabPoint.h"

#include "matchcore/ai/modes/AISystem_GrabPoint.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Number;
using IM::Vector3;

namespace {

constexpr Number REACH = Number::Parts(0, 700);  // distance in metres within which a player takes a marker
constexpr uint32_t POINTS_FOR_BALL = 3;

}  // namespace

GameMatch_GrabPoint::GameMatch_GrabPoint(std::unique_ptr<MatchConfig> config) : GameMatch_MiniGame(std::move(config)) {
    m_maxBallCount = 2;
}

std::unique_ptr<AISystem> GameMatch_GrabPoint::CreateAISystem(Player* player) {
    return std::make_unique<AISystem_GrabPoint>(*this, *player, isPVP() ? 0 : player->AIID);
}

void GameMatch_GrabPoint::OnGameBegin(const core::GameBeginResp& resp) {
    GameMatch_MiniGame::OnGameBegin(resp);
    SetUpSolo(MatchRole::eOffense, MatchRole::eOffense, true);
    for (Player* player : *playerMgr) player->AddListener(this, 0);
    EnterFirstState();
}

void GameMatch_GrabPoint::ResetPlayerPos() {
    const auto& points = tables->points.GrabPointPos;
    Place(*homePlayer, points.mainRole_transform.position, Vector3::forward);
    Place(*awayPlayer, points.npc_transform.position, Vector3::forward);
}

// ------------------------------------------------------------------------------------------------------------- markers

void GameMatch_GrabPoint::GameUpdate(Number dt) {
    GameMatch_MiniGame::GameUpdate(dt);
    if (curState() != MatchStateType::ePlaying) return;
    if (!curPoint) CreatePoint();
    if (IsAtPoint(*homePlayer)) {
        OnGrabPoint(ROLE_TYPE::HOME_ROLE);
    } else if (IsAtPoint(*awayPlayer)) {
        OnGrabPoint(ROLE_TYPE::AWAY_ROLE);
    }
}

bool GameMatch_GrabPoint::IsAtPoint(const Player& player) const {
    return MatchUtils::HorizonalDistance(curPoint->position, player.position()) < REACH;
}

void GameMatch_GrabPoint::CreatePoint() {
    const bool isFirst = totalPointNum++ == 0;
    curPoint = {totalPointNum, isFirst ? tables->points.FreeThrowCenter.transform.position : GeneratePointPosition()};
    _listeners.Notify(&IListener::OnCreatePoint, curPoint->position);
}

// Returns a random position on the side of one player, who is also chosen at random. The middle between the two players
// separates their sides.
Vector3 GameMatch_GrabPoint::GeneratePointPosition() {
    // Limits the search: if both players stand at the same sideline, there may be no such position. Otherwise, about
    // ten thousand tries are enough.
    constexpr int kMostTries = 1'000'000;
    const Number homeX = homePlayer->position().x;
    const Number awayX = awayPlayer->position().x;
    const Number nearX = m_random->value() <= POINT_CLOSE_TO_ME_RATE ? homeX : awayX;
    const Number middle = (homeX + awayX) / Number::two;
    Vector3 point;
    for (int i = 0; i < kMostTries; ++i) {
        point = GenerateIn3PTPosition();
        const bool isOnOtherSide = (point.x < middle && nearX > middle) || (point.x > middle && nearX < middle);
        if (!isOnOtherSide) break;
    }
    return point;
}

void GameMatch_GrabPoint::OnGrabPoint(ROLE_TYPE role) {
    const bool isHome = role == ROLE_TYPE::HOME_ROLE;
    Player& player = isHome ? *homePlayer : *awayPlayer;
    uint32_t& count = isHome ? homeNum : awayNum;
    // The third marker brings a ball. If the match already has its maximum number of balls, the player's next marker
    // counts as the third again.
    if (count < POINTS_FOR_BALL && ++count == POINTS_FOR_BALL && !GainBall(player)) --count;
    _listeners.Notify(&IListener::OnGrabPoint, role);
    curPoint.reset();
    AddScore(*player.m_team, 1);
}

// --------------------------------------------------------------------------------------------------------------- balls

bool GameMatch_GrabPoint::GainBall(Player& player) {
    UBasketball* ball = mCurScene->CreateBall();
    if (!ball) return false;
    player.GrabBall(ball, false);
    player.m_StateMachine->SetState(PlayerStateType::eStand);
    ball->Keep(ball->onHitGround.Add([this](UBasketball* b) { mCurScene->DestroyBall(b); }));
    return true;
}

void GameMatch_GrabPoint::OnDropBall(UBasketball* ball) {
    if (ball->m_owner() == homePlayer) {
        homeNum = 0;
        _listeners.Notify(&IListener::OnResetPoint, ROLE_TYPE::HOME_ROLE);
    } else if (ball->m_owner() == awayPlayer) {
        awayNum = 0;
        _listeners.Notify(&IListener::OnResetPoint, ROLE_TYPE::AWAY_ROLE);
    }
}

void GameMatch_GrabPoint::OnGoal(UBasket* basket, UBasketball* ball) {
    if (ball->m_actor) AddScore(*ball->m_actor->m_team, GetScore(ball->m_pt));
}

}  // namespace hc
