/*
 * Builds the court from the table's ground data and manages the life of the balls on it.
 * CreateBall() gives out an id and adds the ball to the list; DestroyBall() takes it off the list
 * but keeps the object until RemoveDestroyedBalls() runs. Listeners hear of both changes after the
 * list has been updated.
 */
#include "matchcore/engine/GameScene.h"

#include <algorithm>

#include "base/Debug.h"
#include "matchcore/config/GameMatchConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/UBasket.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"

namespace hc {

namespace {

void LoadPlayGround(const GroundData& groundData, PlayGround& ground) {
    ground.mHalfSize = groundData.mHalfSize;
    ground.mBasketPos = groundData.mBasketPos;
    ground.m3PointRadius = groundData.m3PointRadius;
    ground.m3PointBaseLine = groundData.m3PointBaseLine;
    ground.mSpecialHalfSize = groundData.mSpecialAreaHalfSize;
    ground.m2PointRadius = groundData.m2PointRadius;
    ground.mFreeThrowLane = groundData.mFreeThrowLane;
    ground.mCenter = groundData.mCenter;
    // Derived from the basket's position, so that must be copied first.
    ground.v3PtCenter = ground.mBasketPos.xz();
    ground.mBoardSize = groundData.mBoardSize;
}

}  // namespace

GameScene::GameScene(GameMatch& match_) : match(match_), mGround(std::make_unique<PlayGround>(*this)) {
    // The order matters: Build() works on the loaded measures, and the basket is placed at the
    // loaded position.
    LoadPlayGround(match.tables->rules.groundData, *mGround);
    mGround->Build();
    mBasket = std::make_unique<UBasket>(mGround->mBasketPos);
}

// Defined here because unique_ptr needs the complete type UBasket to delete it.
GameScene::~GameScene() = default;

UBasketball* GameScene::CreateBall(bool isSpecial) {
    if (!mBasket) {
        Debug::LogError("create basket before creating balls.");
        return nullptr;
    }
    uint32_t id = m_ballIdCounter;
    // Returned ids are used first, the oldest before the others. Otherwise the old counter value
    // is the id: with a maximum of 2, the balls get 0 and 1, and the next call returns nullptr.
    if (!recycledBallID.empty()) {
        id = recycledBallID.front();
        recycledBallID.pop_front();
    } else if (++m_ballIdCounter > match.m_maxBallCount) {
        return nullptr;  // the match has its maximum number of balls
    }
    const auto ball = std::make_shared<UBasketball>(match);
    ball->ConnectTo(*mBasket);
    ball->set_position(IM::Vector3::down);
    ball->m_id = id;
    ball->m_special = isSpecial;
    balls.push_back(ball);
    m_listeners.Notify(&IListener::OnBallCreated, ball.get());
    return ball.get();
}

bool GameScene::DestroyBall(UBasketball* ball) {
    const auto at = std::find_if(balls.begin(), balls.end(), [=](const auto& b) { return b.get() == ball; });
    if (at == balls.end()) return false;
    // The holder lets go while the ball is still on the court's list, so no player keeps a
    // destroyed ball.
    if (ball->m_owner()) ball->m_owner()->DropBall();
    // Copied before the erase, which makes `at` invalid. This reference keeps the ball alive for
    // the listeners and for callers still inside one of its events.
    removeBalls.push_back(*at);
    balls.erase(at);
    // The id is free at once, so a new ball may have it while the old object still waits to be
    // released.
    recycledBallID.push_back(ball->m_id);
    m_listeners.Notify(&IListener::OnBallDestroyed, ball);
    return true;
}

void GameScene::RemoveDestroyedBalls() {
    removeBalls.clear();
}

}  // namespace hc
