#include <gtest/gtest.h>

#include "matchcore/ai/modes/AISystem_GrabZone.h"
#include "matchcore/config/GameModeConfig.h"
#include "matchcore/engine/modes/GameMatch_GrabPoint.h"
#include "matchcore/engine/modes/GameMatch_GrabZone.h"
#include "matchcore/engine/modes/GameMatch_MassBall.h"
#include "matchcore/engine/modes/GameMatch_ReboundStorm.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "tests/modes/ModeMatch.h"

namespace hc {

using core::MatchType;
using IM::Number;
using IM::Vector3;

namespace {

// A match between two computer players. The test updates the AI states of the away player one by one.
template <class Mode>
struct BrainMatch : ModeMatch<Mode> {
    BrainMatch(MatchType type, MatchLevel level) : ModeMatch<Mode>(type), rules(*this->match.gameMode) {
        rules.level = level;
        this->match.gameMode = &rules;
        this->match.config().matchData.isPvP = 1;  // in an online match, too, a computer player must never get stuck
    }

    AIState& Think(AIStateType state) { return *this->away.m_aiMgr->GetState(state); }
    AIStateType Next() {
        this->away.m_aiMgr->Update(Number::zero);
        return this->away.m_aiMgr->m_curState()->m_eType;
    }

    GameMode rules;
};

UBasketball& AddBall(ScriptedMatch& game, const Vector3& position, bool isSpecial) {
    UBasketball& ball = *game.match.mCurScene->CreateBall(isSpecial);
    ball.SetInitPos(position);
    ball.set_m_ballState(BallState::eLoseBall);
    return ball;
}

}  // namespace

// ----------------------------------------------------------------------------------------------------------- mass ball

TEST(MassBallBrain, PrefersSpecialBallsThatAreNotTooFar) {
    struct {
        double special, normal;
        bool goesForSpecial;
    } const cases[] = {{4, 1, true}, {8, 5, false}, {8, 7, true}};
    for (const auto& [special, normal, goesForSpecial] : cases) {
        BrainMatch<GameMatch_MassBall> game(MatchType::MT_MASSBALL, MatchLevel::Normal);
        game.Place(game.home, 8, 0);
        game.Place(game.away, 0, 13);
        const UBasketball& far = AddBall(game, {Number::zero, Number::zero, N(13 - special)}, true);
        const UBasketball& near = AddBall(game, {Number::zero, Number::zero, N(13 - normal)}, false);
        AIState& tracing = game.Think(AIStateType::eMassBall_TraceBall);
        tracing.OnTick();
        tracing.Update(Number::zero);
        EXPECT_EQ(tracing.m_moveTarget(), (goesForSpecial ? far : near).position()) << special << " " << normal;
    }
}

TEST(MassBallBrain, LeavesTheSpecialBallThatHisRivalGetsFirst) {
    BrainMatch<GameMatch_MassBall> game(MatchType::MT_MASSBALL, MatchLevel::Normal);
    game.Place(game.home, 0, 8);
    game.Place(game.away, 0, 13);
    AddBall(game, {Number::zero, Number::zero, N(9)}, true);
    const UBasketball& other = AddBall(game, {N(3), Number::zero, N(13)}, false);
    AIState& tracing = game.Think(AIStateType::eMassBall_TraceBall);
    tracing.OnTick();
    tracing.Update(Number::zero);
    EXPECT_EQ(tracing.m_moveTarget(), other.position());
}

// The player stands under the basket, but further aside than the backboard reaches. With a teammate he would pass from
// there, but alone he must shoot.
TEST(MassBallBrain, ShootsAlsoFromBesideTheBoard) {
    BrainMatch<GameMatch_MassBall> game(MatchType::MT_MASSBALL, MatchLevel::Normal);
    // In the game's own data, the area under the basket is narrower than the backboard. So the test widens this area.
    game.match.mCurScene->mGround->mSpecialHalfSize.z = N(2.4);
    game.Place(game.away, 1.8, 13.6);
    ASSERT_EQ(game.away.area, core::Area::eSpecialPass);
    game.away.GrabBall(&AddBall(game, game.away.position(), false), false);
    EXPECT_TRUE(game.PlayUntil([&] { return !game.away.m_bWithBall(); }, 100));
}

// Good computer players first run to a better position for their shot. For a player behind the basket, this position
// would be off the court, where he can't go. He must still shoot, instead of trying to get there for ever.
TEST(MassBallBrain, ShootsIfBetterPositionIsOffTheCourt) {
    BrainMatch<GameMatch_MassBall> game(MatchType::MT_MASSBALL, MatchLevel::Hard);
    game.Place(game.home, 8, 0);
    game.Place(game.away, 0.5, 13.5);
    game.away.GrabBall(&AddBall(game, game.away.position(), false), false);
    EXPECT_TRUE(game.PlayUntil([&] { return !game.away.m_bWithBall(); }, 100));
}

TEST(MassBallBrain, ShootsFromWhereHeIsWhenHeGetsNoNearerToHisSpot) {
    BrainMatch<GameMatch_MassBall> game(MatchType::MT_MASSBALL, MatchLevel::Hard);
    ASSERT_EQ(game.Next(), AIStateType::eMassBall_TraceBall);
    game.away.GrabBall(&AddBall(game, game.away.position(), false), false);
    game.Place(game.away, 0, 8);
    AIState& walking = game.Think(AIStateType::eMassBall_Positioning);
    walking.PlayerTryMoveToTarget({N(0), N(0), N(10)});
    game.away.m_aiMgr->SetTransaction(&walking);
    const auto isPushedBackUntilHeShoots = [&] {
        game.away.set_position({N(0), N(0), N(8)});
        return !game.away.m_bWithBall();
    };
    EXPECT_FALSE(game.PlayUntil(isPushedBackUntilHeShoots, 50));
    EXPECT_TRUE(game.PlayUntil(isPushedBackUntilHeShoots, 60));
}

// ----------------------------------------------------------------------------------------------------------- grab zone

TEST(GrabZoneBrain, TakesARivalsZoneWhenItIsHardlyFurther) {
    for (const auto& [toTaken, isTaken] : {std::pair(4, true), std::pair(6, false)}) {
        BrainMatch<GameMatch_GrabZone> game(MatchType::MT_GRABZONE, MatchLevel::Hard);
        auto& mode = game.mode;
        game.Place(game.away, 0, 12);
        mode.m_zoneOwnership.fill(2);
        mode.m_zoneOwnership[4] = 1;
        mode.m_zoneOwnership[5] = 0;
        mode.m_zonePosition[4] = game.away.position() + Vector3::right * Number::FromInt(toTaken);
        mode.m_zonePosition[5] = game.away.position() + Vector3::left * Number::FromInt(3);
        for (PlayerMovement& movement : game.away.mMovements) movement.mAttr.m_curSpeed = Number::two;
        AIState& walking = game.Think(AIStateType::eGrabZone_Positioning);
        walking.OnEnter(nullptr);
        EXPECT_EQ(walking.m_moveTarget(), mode.m_zonePosition[isTaken ? 4 : 5]) << toTaken;
    }
}

TEST(GrabZoneBrain, StepsRoundARivalInHisWayAndGoesOn) {
    struct {
        double fromEdge, rivalAside, step;
    } const cases[] = {{4, 0.3, -1}, {4, -0.3, 1}, {0.5, -0.3, -1}};
    for (const auto& [fromEdge, rivalAside, step] : cases) {
        BrainMatch<GameMatch_GrabZone> game(MatchType::MT_GRABZONE, MatchLevel::Normal);
        const double x = static_cast<double>(GameMatch_GrabZone::RADIAL_FAR) - fromEdge;
        const double z = static_cast<double>(GameMatch_GrabZone::m_basketCenter.z) - 1;
        ASSERT_EQ(game.Next(), AIStateType::eGrabZone_TraceBall);
        game.Place(game.away, x, z);
        game.Place(game.home, x + rivalAside, z + 0.7);
        AIState& tracing = game.Think(AIStateType::eGrabZone_TraceBall);
        tracing.PlayerTryMoveToTarget(game.away.position() + Vector3::forward * Number::two);
        tracing.OnPlayerCollided(&game.home);
        ASSERT_EQ(game.Next(), AIStateType::eGrabZone_AvoidDefender);
        const Vector3 way = tracing.m_moveTarget() - game.away.position();
        EXPECT_NEAR(way.x.raw, N(step).raw, 8) << fromEdge << " " << rivalAside;
        EXPECT_NEAR(way.z.raw, 0, 8);
        game.away.m_aiMgr->ArriveAtMoveTarget();
        EXPECT_EQ(game.Next(), AIStateType::eGrabZone_TraceBall);
    }
}

TEST(GrabZoneBrain, GetsTheBallOnWhichHisRivalStands) {
    ModeMatch<GameMatch_GrabZone> game(MatchType::MT_GRABZONE, true);
    while (game.match.mCurScene->balls.size() > 2) game.match.mCurScene->balls.pop_back();
    game.home.GrabBall(&game.ballAt(0), false);
    game.home.m_StateMachine->SetState(PlayerStateType::eHold);
    game.ballAt(1).SetInitPos({N(-5.093), N(0.071), N(5.205)});
    game.Place(game.home, -5.058, 5.179);
    game.Place(game.away, 0, 5.179);
    EXPECT_TRUE(game.PlayUntil([&] { return game.away.m_bWithBall(); }, 200));
}

// A computer player begins a shot, but loses the ball before he releases it. If another player then shoots the same
// ball, this must not count as the computer player's shot.
TEST(GrabZoneBrain, DoesntTakeAnotherPlayersShotForHisOwn) {
    BrainMatch<GameMatch_GrabZone> game(MatchType::MT_GRABZONE, MatchLevel::Normal);
    game.Place(game.away, 0, 10);
    UBasketball& ball = game.ball();
    game.away.GrabBall(&ball, false);
    auto& shooting = dynamic_cast<AI_GrabZone_Shoot&>(game.Think(AIStateType::eGrabZone_Shoot));
    shooting.OnEnter(nullptr);
    shooting.Update(Number::zero);
    shooting.OnExit();
    game.away.DropBall();
    ball.m_actor = &game.home;
    ball.onShoot(&ball);
    EXPECT_EQ(shooting.shootingZone, 0);
}

// ---------------------------------------------------------------------------------------------------------- grab point

TEST(GrabPointBrain, GoesToMarkerBeforeShootingAboveEasyLevel) {
    for (const auto& [level, next] : {std::pair(MatchLevel::Easy, AIStateType::eGrabPoint_Shoot),
                                      std::pair(MatchLevel::Normal, AIStateType::eGrabPoint_TracePoint)}) {
        BrainMatch<GameMatch_GrabPoint> game(MatchType::MT_GRABPOINT, level);
        game.Play(2);
        ASSERT_EQ(game.Next(), AIStateType::eGrabPoint_TracePoint);
        game.Place(game.home, 0, 0);
        game.Place(game.away, 0, 13);
        game.mode.curPoint->position = {Number::zero, Number::zero, N(11)};
        game.away.GrabBall(game.match.mCurScene->CreateBall(), false);
        game.Think(AIStateType::eGrabPoint_TracePoint).OnTick();
        EXPECT_EQ(game.Next(), next);
    }
}

// ------------------------------------------------------------------------------------------------ in place of a person

// The person has used up his dribble with a pump fake when his connection breaks. His player may neither run with the
// ball nor wait for ever.
TEST(StandingIn, ComputerShootsIfDisconnectedPlayerMayNotDribble) {
    for (const MatchType type : {MatchType::MT_GRABZONE, MatchType::MT_GRABPOINT, MatchType::MT_MASSBALL}) {
        for (const MatchLevel level : {MatchLevel::Easy, MatchLevel::Normal, MatchLevel::Hard}) {
            MatchSetup setup = ModeSetup(type, true);
            setup.ChooseGameMode(level);
            setup.isPvP = true;
            ScriptedMatch game(setup);
            game.persons = {Script({{10, Stick(0)}, {1, InputDirection::None, Command::Shoot}})};
            game.StartPlaying();
            Player& player = game.player(0);
            game.Place(player, 0, 5);
            // The opponent is further from the marker than the player. So in grab point, the computer would run to the
            // marker before it shoots, if the player could run.
            game.Place(game.player(1), -8, 0);
            game.player(1).m_enableMovement = false;
            player.GrabBall(game.match.mCurScene->CreateBall(), false);
            ASSERT_TRUE(game.PlayUntil([&] { return player.m_StateMachine->IsIn(PlayerStateType::eHold); }, 60));
            game.match.HandleOffline(player.m_roleInfo.acc_id);
            EXPECT_TRUE(game.PlayUntil([&] { return !player.m_bWithBall(); }, 100))
                << EnumText(type) << " " << EnumText(level);
        }
    }
}

// ------------------------------------------------------------------------------------------------------- rebound storm

TEST(ReboundStormBrain, CatchesRebounds) {
    ScriptedMatch game(ModeSetup(MatchType::MT_REBOUND_STORM, true));  // the person does nothing
    EXPECT_TRUE(game.PlayUntil([&] { return game.match.m_awayScore() > 0; }));
}

}  // namespace hc
