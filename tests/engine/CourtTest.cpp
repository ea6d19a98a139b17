/*
 * Checks the ball, the geometry of the court and whole matches against known results. The tests
 * put players in chosen places or call the ball's methods directly, and then read the state back,
 * often without playing a turn. Positions are in metres, with x to the side and z growing towards
 * the basket.
 */
#include <gtest/gtest.h>

#include <set>

#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/SceneConfig.h"
#include "matchcore/engine/AOD.h"
#include "matchcore/engine/GameMatchFactory.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/MatchDigest.h"
#include "matchcore/engine/PlayGround.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/UBasketball.h"
#include "tests/engine/ScriptedMatch.h"

namespace hc {

namespace {

using Heard = std::vector<std::string>;

// Writes down the ball's notifications as text in the order in which they arrive, so that a single
// comparison checks the events and their order. A missing player appears as -1.
struct BallRecorder : IBasketballListener {
    void OnPositioned() override { heard.push_back("positioned"); }
    void OnOwnerChanged(Player* last, Player* owner, bool) override {
        heard.push_back(Format("owner {0} {1}", last ? last->index : -1, owner ? owner->index : -1));
    }
    void OnShootSolutionAssigned() override { heard.push_back("flight"); }
    void OnDrop() override { heard.push_back("drop"); }
    void OnReset() override { heard.push_back("reset"); }
    Heard heard;
};

}  // namespace

// A match's court depends on the platform, and on the tables of each client.
TEST(Court, TheSameMatchEndsAlikeOnEveryCourt) {
    MatchSetup setup = ThreeOnThree();
    setup.home.driver = MatchSetup::Side::Driver::Computer;
    std::set<uint64_t> digests;
    const auto& courts = ConfigManager::GetConfig<SceneConfig>()->configs;
    for (const auto& [id, court] : courts) {
        // The data comes from the same setup on every pass, so the scene is all that differs
        // between the matches.
        core::MatchDetailData data = setup.MatchData();
        data.scene_id = id;
        const auto match = GameMatchFactory::Instance().CreateMatch(data);
        match->Begin({});
        MatchDigest digest;
        for (TurnInfo turn{.turnID = 1, .inputs = {}, .client_states = {}}; match->curState() != MatchStateType::eOver;
             ++turn.turnID) {
            ASSERT_LT(turn.turnID, 20'000);
            match->Update(&turn);
            // The digest takes in the match after every turn, so courts that differ for a while
            // and then reach the same score still give different values.
            digest.Fold(*match);
        }
        // Equal digests would prove little if nothing had happened in the match.
        EXPECT_GT(match->m_homeScore() + match->m_awayScore(), 0);
        digests.insert(digest.value());
    }
    EXPECT_GT(courts.size(), 1u);
    EXPECT_EQ(digests.size(), 1u);
}

TEST(Court, OwnerDropsBallBeforeReset) {
    ScriptedMatch game;
    // The player takes the ball before the recorder is attached, so the list below doesn't contain
    // the grab.
    game.player(1).GrabBall(&game.ball(), false);
    BallRecorder recorder;
    game.ball().AddListener(&recorder, 0);
    game.ball().Reset();
    EXPECT_EQ(recorder.heard, (Heard{"positioned", "positioned", "owner 1 -1", "drop", "reset"}));
    EXPECT_FALSE(game.player(1).m_bWithBall());
}

TEST(Court, IdOfDestroyedBallIsReused) {
    ScriptedMatch game;
    GameScene& scene = *game.match.mCurScene;
    EXPECT_EQ(game.ball().m_id, 0u);
    // This scene has room for one ball. While it exists, CreateBall() returns null instead of
    // handing out another id.
    EXPECT_EQ(scene.CreateBall(), nullptr);
    scene.DestroyBall(&game.ball());
    const UBasketball* next = scene.CreateBall();
    ASSERT_NE(next, nullptr);
    EXPECT_EQ(next->m_id, 0u);
}

// A blocked ball must come to rest for any height and speed. If rounding hid its contacts with the floor, nobody could
// ever pick it up.
TEST(Court, ABlockedBallCanBePickedUpOnceItLiesStill) {
    ScriptedMatch game;
    game.StartPlaying();
    UBasketball& ball = game.ball();
    int stuck = 0;
    for (int32_t i = 0; i < 2000; ++i) {
        ball.Reset();
        // The heights go from raw 1500 to 3499 in single units, while the vertical speed runs
        // through 0 to 699 again and again. Both must be set before OnBlock() sends the ball off.
        ball.set_initPos({N(0), IM::Number::Raw(1500 + i), N(6)});
        ball.set_initVel({IM::Number::Raw(300), IM::Number::Raw(i % 700), N(0)});
        ball.OnBlock(&game.player(0));
        for (int update = 0; update < 200 && ball.curVel != IM::Vector3::zero; ++update) {
            ball.GameUpdate(game.match.deltaTime);
        }
        // A ball counts as stuck if it still moves after 200 updates, can't be picked up, or has
        // never bounced. The last condition catches a ball that stops without touching the floor.
        stuck += ball.curVel != IM::Vector3::zero || !ball.m_pickable || ball.m_bounceCnt == 0;
    }
    EXPECT_EQ(stuck, 0);
}

// The basket is at z = 12.8. The three-point line is an arc around it, with a radius of 7.25 m. The line's ends are
// straight, 6.6 m to the left and to the right of the basket.
TEST(Court, EveryPlaceLiesInOneShootingArea) {
    ScriptedMatch game;
    const PlayGround& ground = *game.match.mCurScene->mGround;
    struct Case {
        double x, z;
        core::Area area;
        bool isCornerThree = false;
    };
    using enum core::Area;
    // In front of the basket the arc lies at 12.8 - 7.25 = 5.55, hence the cases 5.5 and 5.6. At x
    // = 6.7 a player is less than 7.25 m from the basket, but he is beyond the straight line at
    // 6.6, so his area is far. Of these two places only the one at z = 13 is a corner three, and
    // the one at z = 11.5 isn't.
    for (const Case& c : {Case{0, 5.5, eFar}, Case{0, 5.6, eMiddle}, Case{0, 9, eMiddle}, Case{0, 9.2, eNear},
                          Case{0, 12.8, eSpecial}, Case{-1.8, 13.8, eNear}, Case{2.5, 13.8, eNear},
                          Case{6.5, 13, eMiddle}, Case{-6.7, 13, eFar, true}, Case{6.7, 11.5, eFar}}) {
        SCOPED_TRACE(Format("{0} {1}", c.x, c.z));
        game.Place(game.player(0), c.x, c.z);
        EXPECT_EQ(ground.GetArea(game.player(0)), c.area);
        EXPECT_EQ(ground.InBaseLine3PointArea({N(c.x), N(c.z)}), c.isCornerThree);
    }
}

TEST(Court, ADefenderIsRatedByHisDistanceAndHisSide) {
    ScriptedMatch game;
    game.StartPlaying();
    game.match.AssumeDefenseTarget();
    struct Case {
        double x, z;  // position of the defender, relative to a player in front of the basket
        DefenseZone expected;
    };
    using enum DefenseZone;
    // A positive z puts the defender between his opponent and the basket: 1.2 m is best, 1.8 m is
    // valid and 2 m is too far. The same 1.2 m to the side is invalid. Behind the opponent 1 m is
    // valid, and so is the very same spot, where there is no direction to judge by.
    for (const Case& c : {Case{0, 2, eInvalid}, Case{0, 1.8, eValid}, Case{0, 1.2, eBest}, Case{1.2, 0, eInvalid},
                          Case{0, 1, eBest}, Case{0, -1, eValid}, Case{0, 0, eValid}}) {
        game.Place(game.player(0), 0, 6);
        game.Place(game.player(1), c.x, 6 + c.z);
        EXPECT_EQ(game.player(0).m_AOD->m_zone(), c.expected) << c.x << " " << c.z;
    }
}

}  // namespace hc
