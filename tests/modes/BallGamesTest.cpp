#include <gtest/gtest.h>

#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/MassBallRefreshConfig.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/modes/GameMatch_GrabPoint.h"
#include "matchcore/engine/modes/GameMatch_GrabZone.h"
#include "matchcore/engine/modes/GameMatch_MassBall.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "tests/modes/ModeMatch.h"

namespace hc {

using core::MatchType;
using IM::Number;
using IM::Vector3;

namespace {

// A match in which nobody moves by himself.
template <class Mode>
struct StillMatch : ModeMatch<Mode> {
    explicit StillMatch(MatchType type) : ModeMatch<Mode>(type) {
        for (Player* player : {&this->home, &this->away}) player->set_operMode(PlayerOperMode::None);
    }
};

}  // namespace

// ----------------------------------------------------------------------------------------------------------- mass ball

TEST(MassBall, BallWavesComeOnTimeAndRestartWhenOneBallIsLeft) {
    StillMatch<GameMatch_MassBall> game(MatchType::MT_MASSBALL);
    const auto& waves = ConfigManager::GetConfig<MassBallRefreshConfig>()->refresh_infos;
    const auto& balls = game.match.mCurScene->balls;
    game.home.m_alwaysForbiddenPickup = game.away.m_alwaysForbiddenPickup = true;
    size_t expected = 0;
    for (const MassBallRefreshInfo& wave : waves) {
        game.Play((wave.interval / game.match.deltaTime).ceiling() + 1);
        expected += wave.normal + wave.special;
        EXPECT_EQ(balls.size(), expected);
    }
    game.Play(400);
    EXPECT_EQ(balls.size(), expected);
    while (balls.size() > 1) game.match.mCurScene->DestroyBall(balls.back().get());
    game.Play();
    EXPECT_EQ(balls.size(), 1 + waves[0].normal + waves[0].special);
}

TEST(MassBall, SpecialBallCountsTwoAndVanishes) {
    StillMatch<GameMatch_MassBall> game(MatchType::MT_MASSBALL);
    game.Play(2);
    UBasketball& ball = game.ballAt(1);
    game.Score(game.ballAt(0), game.home);
    ball.m_special = true;
    game.Score(ball, game.away);
    EXPECT_EQ(game.score(), Scores(1, 2));
    EXPECT_FALSE(ball.m_pickable);
    const size_t before = game.match.mCurScene->balls.size();
    ball.onHitGround(&ball);
    ball.onHitGround(&ball);
    EXPECT_EQ(game.match.mCurScene->balls.size(), before - 1);
}

// If the match already has its maximum number of balls, a new wave is omitted, and draws no random numbers.
TEST(MassBall, FullCourtTakesNoMoreBalls) {
    StillMatch<GameMatch_MassBall> game(MatchType::MT_MASSBALL);
    while (game.match.mCurScene->CreateBall()) {
    }
    const uint64_t draws = game.draws();
    game.Play(2);
    EXPECT_EQ(game.match.mCurScene->balls.size(), game.match.m_maxBallCount);
    EXPECT_EQ(game.draws(), draws);
}

TEST(MassBall, ACourtWithoutAThreePointLineGetsItsBallsToo) {
    StillMatch<GameMatch_MassBall> game(MatchType::MT_MASSBALL);
    PlayGround& ground = *game.match.mCurScene->mGround;
    ground.m3PointRadius = ground.m3PointBaseLine = Number::zero;
    ground.Build();
    game.Play(2);
    EXPECT_FALSE(game.match.mCurScene->balls.empty());
}

// ----------------------------------------------------------------------------------------------------------- grab zone

TEST(GrabZone, EveryPlaceHasItsZone) {
    using Mode = GameMatch_GrabZone;
    StillMatch<Mode> game(MatchType::MT_GRABZONE);
    const auto before = [](Number distance) {  // straight in front of the basket
        return Vector3{Number::zero, Number::zero, Mode::BASKET_DIST - distance};
    };
    EXPECT_EQ(game.mode.DetectZone(before(Mode::RADIAL_NEAR)), 1);
    EXPECT_EQ(game.mode.DetectZone(before(Mode::RADIAL_NEAR + Number::epsilon)), 6);
    EXPECT_EQ(game.mode.DetectZone(before(Mode::RADIAL_FAR)), 7);
    EXPECT_EQ(game.mode.DetectZone(before(Mode::RADIAL_FAR + Number::epsilon)), 0);
    EXPECT_EQ(game.mode.DetectZone({Mode::HORI_MIDDLE, Number::zero, Mode::BASKET_DIST}), 2);
    EXPECT_EQ(game.mode.DetectZone({-Mode::HORI_MIDDLE, Number::zero, Mode::BASKET_DIST}), 10);
    // Each zone contains its centre from the table.
    for (int32_t zone = 1; zone <= Mode::ZONE_COUNT; ++zone) {
        EXPECT_EQ(game.mode.DetectZone(game.mode.m_zonePosition[static_cast<size_t>(zone)]), zone);
    }
}

TEST(GrabZone, RivalsZoneIsFreedBeforeItIsTaken) {
    StillMatch<GameMatch_GrabZone> game(MatchType::MT_GRABZONE);
    std::vector<std::pair<int32_t, int32_t>> heard;
    const Subscription hearing =
        game.mode.m_onTakeOwnership.Add([&](int32_t zone, int32_t owner) { heard.emplace_back(zone, owner); });
    game.home.set_position(game.mode.m_zonePosition[4]);
    game.away.set_position(game.mode.m_zonePosition[4]);

    std::vector<Scores> scores;
    for (Player* scorer : {&game.away, &game.away, &game.home, &game.home}) {
        game.Score(game.ball(), *scorer);
        scores.push_back(game.score());
    }
    EXPECT_EQ(scores, (std::vector<Scores>{{0, 1}, {0, 1}, {0, 0}, {1, 0}}));
    using Heard = decltype(heard);
    EXPECT_EQ(heard, (Heard{{4, 2}, {4, 0}, {4, 1}}));

    // A dunk counts for the zone in which the player is when he puts the ball on the rim. A missed dunk counts for
    // none.
    game.home.set_position(game.mode.m_zonePosition[1]);
    game.ball().m_actor = &game.home;
    game.ball().onDunk(&game.ball(), false);
    EXPECT_EQ(game.score(), Scores(1, 0));
    game.ball().onDunk(&game.ball(), true);
    EXPECT_EQ(game.score(), Scores(2, 0));
}

// This mode has no goal shows, because a goal with a show counts for the attacking team, whoever has scored.
TEST(GrabZone, HasNoGoalShows) {
    StillMatch<GameMatch_GrabZone> game(MatchType::MT_GRABZONE);
    game.away.gShowList = game.away.gSingleShowList = {4701};
    game.away.mStatistics->continueGoal = 5;
    game.ball().m_actor = &game.away;
    game.match.OnGoal(game.match.mCurScene->mBasket.get(), &game.ball());
    EXPECT_EQ(game.match.curState(), MatchStateType::ePlaying);
}

TEST(GrabZone, NobodyLeavesTheZones) {
    StillMatch<GameMatch_GrabZone> game(MatchType::MT_GRABZONE);
    game.Place(game.home, 0, 1);
    game.Play();
    EXPECT_NEAR(static_cast<double>(game.home.position().z), 12.8 - 9.15, 0.02);
}

// ---------------------------------------------------------------------------------------------------------- grab point

namespace {

struct GrabPoint : ::testing::Test {
    // Puts this player on the marker, and his opponent far away from it.
    void Take(Player& player) {
        if (!game.mode.curPoint) game.Play();
        Player& other = &player == &game.home ? game.away : game.home;
        const Vector3 marker = game.mode.curPoint->position;
        other.set_position(
            {-marker.x, Number::zero, marker.z > Number::FromInt(8) ? Number::two : Number::FromInt(13)});
        player.set_position(marker);
        game.Play();
    }

    StillMatch<GameMatch_GrabPoint> game{MatchType::MT_GRABPOINT};
};

}  // namespace

TEST_F(GrabPoint, ThirdMarkerGivesABall) {
    Take(game.home);
    Take(game.home);
    EXPECT_FALSE(game.home.m_bWithBall());
    Take(game.home);
    ASSERT_TRUE(game.home.m_bWithBall());
    Take(game.home);
    EXPECT_EQ(game.mode.homeNum, 3u);
    EXPECT_EQ(game.score(), Scores(4, 0));

    UBasketball& ball = *game.home.m_ball();
    game.home.DropBall();
    EXPECT_EQ(game.mode.homeNum, 0u);
    game.Score(ball, game.home);
    EXPECT_EQ(game.score(), Scores(8, 0));
    ball.onHitGround(&ball);
    EXPECT_TRUE(game.match.mCurScene->balls.empty());
}

TEST_F(GrabPoint, HomePlayerTakesMarkerThatBothReachAtOnce) {
    game.Play();
    game.home.set_position(game.mode.curPoint->position);
    game.away.set_position(game.mode.curPoint->position);
    game.Play();
    EXPECT_EQ(game.score(), Scores(1, 0));
}

TEST_F(GrabPoint, PlayerGetsBallAtNextMarkerIfNoneWasAvailable) {
    UBasketball* used = game.match.mCurScene->CreateBall();
    game.match.mCurScene->CreateBall();
    for (int i = 0; i < 3; ++i) Take(game.away);
    EXPECT_EQ(game.mode.awayNum, 2u);
    EXPECT_EQ(game.score(), Scores(0, 3));
    game.match.mCurScene->DestroyBall(used);
    Take(game.away);
    EXPECT_TRUE(game.away.m_bWithBall());
}

// A marker appears nearer to one player than to the other, and the engine chooses this player at random. If both
// players stand at the same sideline, there is no space on the court beyond the outer one. A marker must appear all the
// same.
TEST_F(GrabPoint, MarkerAppearsWhereverThePlayersAre) {
    Take(game.home);
    game.home.set_position({N(8.4), Number::zero, Number::zero});
    game.away.set_position({N(8.5), Number::zero, Number::zero});
    for (int i = 0; i < 3; ++i) {
        game.mode.curPoint.reset();
        game.Play();
        EXPECT_TRUE(game.mode.curPoint);
    }
}

}  // namespace hc
