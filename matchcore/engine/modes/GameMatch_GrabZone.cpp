/*
 * Scores a contest for zones of the court, driven by ball events. CreateBalls attaches the
 * handlers. A shot or dunk stores the shooter's zone in shootZones under the ball's id, and a goal
 * reads that entry to change m_zoneOwnership and the score, so a shot must be handled before its
 * goal. DetectZone turns a position into a zone number, and a goal from zone 0 changes nothing.
 */
#include "matchcore/engine/modes/GameMatch_GrabZone.h"

#include "base/Debug.h"
#include "matchcore/ai/modes/AISystem_GrabZone.h"
#include "matchcore/config/MatchPointsConfig.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Math;
using IM::Number;
using IM::Vector3;

namespace {

// Keeps players and loose balls inside the zones, at most RADIAL_FAR from the basket.
class Constrain : public ZoneConstrain {
public:
    std::string name() const override { return "GrabZone"; }
    void Constraint(Vector3& pos) const override {
        const Vector3 fromBasket = pos - GameMatch_GrabZone::m_basketCenter;
        if (fromBasket.magnitude() <= GameMatch_GrabZone::RADIAL_FAR) return;
        // The length exceeds RADIAL_FAR here, so there is a direction to keep. A point 12 m from
        // the basket is pulled straight towards it, to 9.15 m.
        pos = GameMatch_GrabZone::m_basketCenter + fromBasket.normalized() * GameMatch_GrabZone::RADIAL_FAR;
    }
};

}  // namespace

GameMatch_GrabZone::GameMatch_GrabZone(std::unique_ptr<MatchConfig> config) : GameMatch_MiniGame(std::move(config)) {
    m_maxBallCount = BALL_COUNT;
}

void GameMatch_GrabZone::Init() {
    GameMatch_MiniGame::Init();
    // ResetPlayerPos reads both tables by index without a bounds check, so they are checked before
    // play.
    RequirePoints(tables->points.GrabZonePos.balls_transform, BALL_COUNT);
    RequirePoints(tables->points.GrabZonePos.zones_transform, ZONE_COUNT);
}

std::unique_ptr<AISystem> GameMatch_GrabZone::CreateAISystem(Player* player) {
    return std::make_unique<AISystem_GrabZone>(*this, *player, isPVP() ? 0 : player->AIID);
}

void GameMatch_GrabZone::OnGameBegin(const core::GameBeginResp& resp) {
    GameMatch_MiniGame::OnGameBegin(resp);
    SetUpSolo(MatchRole::eOffense, MatchRole::eOffense, false);
    mCurScene->mGround->AddZoneConstrain(std::make_unique<Constrain>());
    EnterFirstState();
}

// ----------------------------------------------------------------------------------------------------------- positions

void GameMatch_GrabZone::PlacePlayers() {
    const auto& points = tables->points.GrabZonePos;
    Place(*homePlayer, points.mainRole_transform.position, Vector3::forward);
    Place(*awayPlayer, points.npc_transform.position, Vector3::forward);
}

void GameMatch_GrabZone::ConstrainMovementOnBegin(Number fCurTime) {
    if (fCurTime <= m_ruler->prepareTime) PlacePlayers();
}

void GameMatch_GrabZone::ResetPlayerPos() {
    PlacePlayers();
    // Later resets reuse the balls together with their handlers.
    if (mCurScene->balls.empty()) CreateBalls();
    const auto& points = tables->points.GrabZonePos;
    for (size_t i = 0; i < mCurScene->balls.size(); ++i) {
        UBasketball& ball = *mCurScene->balls[i];
        if (ball.m_owner()) ball.m_owner()->DropBall();
        const Vector3& place = points.balls_transform[i].position;
        ball.SetInitPos({place.x, ball.m_ballRadius, place.z});
        ball.set_m_ballState(BallState::eLoseBall);
    }
    for (size_t zone = 1; zone <= ZONE_COUNT; ++zone) m_zonePosition[zone] = points.zones_transform[zone - 1].position;
}

void GameMatch_GrabZone::CreateBalls() {
    for (uint32_t i = 0; i < BALL_COUNT; ++i) {
        UBasketball* ball = mCurScene->CreateBall();
        ball->Keep(ball->onShoot.Add([this](UBasketball* b) { OnShoot(*b); }));
        ball->Keep(ball->onShootGoal.Add([this](UBasketball* b) { OnBallGoal(*b); }));
        ball->Keep(ball->onDunk.Add([this](UBasketball* b, bool goal) {
            // The zone is recorded first. Otherwise, OnBallGoal could use the zone of this ball's
            // previous shot.
            OnShoot(*b);
            if (goal) OnBallGoal(*b);
        }));
    }
}

// --------------------------------------------------------------------------------------------------------------- zones

int32_t GameMatch_GrabZone::DetectZone(const Vector3& pos) const {
    const Vector3 fromBasket = MatchUtils::Horizontal(pos - m_basketCenter);
    // The angle runs from 0 degrees on the right of the basket to 180 on the left, and the
    // sections fill it exactly: 23.055 + 3 * 44.63 + 23.055 = 180. Straight in front, (90 -
    // 23.055) / 44.63 = 1.5, which gives section 1.
    const Number angle = Vector3::Angle(Vector3::right, fromBasket.normalized());
    // Sections -1 and 3 are beside the basket, sections 0 to 2 in front of it.
    const int32_t section = ((angle - ANGLE_SEG_SIDE) / ANGLE_SEG).floor();
    Debug::LogFormat("player standing on section: {0}", section + 1);
    if (section == -1 || section == 3) {
        const Number offAxis = Math::Abs(pos.x);
        const bool isRight = pos.x > Number::zero;
        return offAxis <= HORI_NEAR     ? 1
               : offAxis <= HORI_MIDDLE ? (isRight ? 2 : 10)
               : offAxis <= HORI_FAR    ? (isRight ? 3 : 11)
                                        : 0;
    }
    if (section < 0 || section > 2) return 0;
    // Beyond the shared zone 1, each section has an even zone and, further out, an odd one. In
    // section 1, a distance of 5 m gives 2 * 1 + 4 = 6, and 8 m gives 7.
    const Number distance = fromBasket.magnitude();
    return distance <= RADIAL_NEAR     ? 1
           : distance <= RADIAL_MIDDLE ? 2 * section + 4
           : distance <= RADIAL_FAR    ? 2 * section + 5
                                       : 0;
}

void GameMatch_GrabZone::OnShoot(const UBasketball& ball) {
    // The id is used as an array index, so it must be below BALL_COUNT. What counts is where the
    // shooter is now, not when the ball goes in.
    shootZones[ball.m_id] = DetectZone(ball.m_actor->position());
}

void GameMatch_GrabZone::OnBallGoal(const UBasketball& ball) {
    const int32_t zone = shootZones[ball.m_id];
    if (zone == 0 || !ball.m_actor) return;
    const Player& scorer = *ball.m_actor;
    const int32_t side = scorer.m_team->m_side == TeamSide::eHome ? 1 : 2;
    int32_t& owner = m_zoneOwnership[static_cast<size_t>(zone)];
    if (owner == side) return;
    // If away owns zone 6, home's first goal from there frees it and costs away a point. Home's
    // second goal claims it and earns a point. Each change of owner thus moves the score by one
    // zone.
    if (owner == 0) {
        AddScore(*scorer.m_team, 1);
        owner = side;
    } else {
        AddScore(*scorer.rivalTeam(), -1);
        owner = 0;
    }
    m_onTakeOwnership(zone, owner);
}

}  // namespace hc
