#include <gtest/gtest.h>

#include <algorithm>

#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "tests/actions/Scene.h"
#include "tests/base/LogRecorder.h"
#include "tests/base/Seed.h"

namespace hc {

namespace {

// The first attacker has the ball, and faces his teammate across the court.
struct PassScene : Scene {
    PassScene() : Scene({NEEDLE, ANVIL}, {SPARROW, ANVIL}) {
        Place(attacker(), -4, 6, 6);
        Place(attacker(1), 4, 6, 18);
        GiveBall(attacker());
        ball().m_passSpeed = N(10);  // speed of the previous pass; decides who can intercept the next one
    }
};

}  // namespace

TEST(Passes, UncontestedPassDrawsNoRandomNumbers) {
    PassScene scene;
    scene.Act(scene.attacker(), 7300);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePass passBallLRChest                    0
    2  ball   held by 0                                0
    7  ball   eUseBall_Pass                            0
   13  0      eStand stand                             0
   17  1      eStand+eCatch runcatchball               0
   21  ball   held by 1                                0
   32  1      eHold standWithBallLR                    0
)");
}

TEST(Passes, OnTheRun) {
    PassScene scene;
    scene.persons = {Script({{60, Stick(0)}})};
    scene.Run(5);
    scene.Act(scene.attacker(), 7300);
    scene.Run(45);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eRun runWithBallR_PG                     0
    2  ball   held by 0                                0
    7  0      eRun+ePass passBallLRChest               0
   12  ball   eUseBall_Pass                            0
   18  0      eRun passBallLRChest                     0
   24  1      eStand+eCatch runcatchball               0
   26  0      eRun run_PG                              0
   28  ball   held by 1                                0
   39  1      eHold standWithBallLR                    0
)");
}

// The engine draws two random numbers for an interception: for whether the defender succeeds, and for whether he then
// catches the ball or only knocks it away.
TEST(Passes, Intercepted) {
    PassScene scene;
    scene.Place(scene.defender(), 1, 6.3, 18);
    scene.SeedLuck({Scene::Lucky, Scene::Lucky});
    scene.Act(scene.attacker(), 7300);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePass passBallLRChest                    2
    2  2      eInterception stand                      2
    2  ball   held by 0                                2
    7  ball   eUseBall_Pass                            2
    9  2      eInterception interceptL                 2
   13  0      eStand stand                             2
   17  2      eHold standWithBallLR                    2
   17  ball   held by 2                                2
2: interception 1
)");
}

TEST(Passes, KnockedAway) {
    PassScene scene;
    scene.Place(scene.defender(), 1, 6.3, 18);
    scene.SeedLuck({Scene::Lucky, Scene::Unlucky});
    scene.Act(scene.attacker(), 7300);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePass passBallLRChest                    2
    2  2      eInterception stand                      2
    2  ball   held by 0                                2
    7  ball   eUseBall_Pass                            2
    9  2      eInterception interceptL                 2
   13  0      eStand stand                             2
   17  ball   eLoseBall                                2
   32  2      eStand stand                             2
2: interception 1
)");
}

TEST(Passes, FailedInterceptionOnlyDrawsOneRandomNumber) {
    PassScene scene;
    scene.Place(scene.defender(), 1, 6.3, 18);
    scene.SeedLuck({Scene::Unlucky});
    scene.Act(scene.attacker(), 7300);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePass passBallLRChest                    1
    2  ball   held by 0                                1
    7  ball   eUseBall_Pass                            1
   13  0      eStand stand                             1
   17  1      eStand+eCatch runcatchball               1
   21  ball   held by 1                                1
   32  1      eHold standWithBallLR                    1
)");
}

// A defender has begun to intercept a pass, but the passer is interrupted before the throw. The interceptor must
// neither wait for the pass nor take the ball from afar.
TEST(Passes, APassThatIsNeverThrownFreesTheInterceptor) {
    PassScene scene;
    scene.Place(scene.defender(), 1, 6.3, 18);
    scene.SeedLuck({Scene::Lucky, Scene::Lucky});
    scene.Act(scene.attacker(), 7300);
    scene.Run(3);
    ASSERT_TRUE(scene.defender().m_StateMachine->IsIn(PlayerStateType::eInterception));
    scene.attacker().m_StateMachine->SetState(PlayerStateType::eStand);
    scene.Run(3);
    EXPECT_TRUE(scene.defender().m_StateMachine->IsIn(PlayerStateType::eStand));
    EXPECT_TRUE(scene.defender().m_enableMovement && scene.defender().m_enableAction());
    EXPECT_EQ(scene.ball().m_owner(), &scene.attacker());
}

TEST(Passes, InterceptorCannotTakeBallAlreadyHeldByReceiver) {
    PassScene scene;
    scene.Place(scene.defender(), 1, 6.3, 18);
    scene.SeedLuck({Scene::Lucky, Scene::Lucky});
    scene.Act(scene.attacker(), 7300);
    scene.Run(10);  // the interceptor's clip has begun
    scene.GiveBall(scene.attacker(1));
    scene.Run(30);
    EXPECT_EQ(scene.ball().m_owner(), &scene.attacker(1));
}

// An interception is decided when the pass begins. If the interceptor is interrupted while the ball is in the air, he
// gets the ball immediately, and an error is logged.
TEST(Passes, InterceptorInterruptedAfterThrowStillGetsBall) {
    PassScene scene;
    scene.Place(scene.defender(), 1, 6.3, 18);
    scene.SeedLuck({Scene::Lucky, Scene::Lucky});
    scene.Act(scene.attacker(), 7300);
    scene.Run(8);  // the ball is in the air
    LogRecorder log;
    scene.defender().m_StateMachine->SetState(PlayerStateType::eKnocked);
    EXPECT_EQ(scene.ball().m_owner(), &scene.defender());
    const auto isError = [](const std::string& line) { return line.starts_with("error: PlayerState_Interception:"); };
    EXPECT_EQ(std::ranges::count_if(log.Take(), isError), 1);
}

// The interceptor is interrupted before the ball is thrown, so the receiver must get it. Otherwise the ball would hang
// in the air until the shot clock ran out.
TEST(Passes, ReceiverGetsBallIfInterceptorIsInterruptedBeforeThrow) {
    PassScene scene;
    scene.Place(scene.defender(), 1, 6.3, 18);
    scene.SeedLuck({Scene::Lucky, Scene::Lucky});
    scene.Act(scene.attacker(), 7300);
    scene.Run(1);
    ASSERT_TRUE(scene.defender().m_StateMachine->IsIn(PlayerStateType::eInterception));
    scene.defender().m_StateMachine->SetState(PlayerStateType::eBePickAndRoll);
    EXPECT_TRUE(scene.PlayUntil([&] { return scene.attacker(1).m_bWithBall(); }, 60)) << scene.Tell();
}

// A pass command that has no effect, because the player doesn't have the ball or is bumped, still chooses the receiver
// of his next pass. The engine must keep this behaviour, since all clients compute it. So a client doesn't send a pass
// command that comes too early.
TEST(Passes, IneffectivePassCommandStillChoosesNextReceiver) {
    enum Why { WithoutBall, Bumped };
    for (const Why why : {WithoutBall, Bumped}) {
        Scene scene({NEEDLE, ANVIL, SPARROW}, {SPARROW, ANVIL, NEEDLE});
        Player& passer = scene.attacker();
        scene.Place(passer, 0, 6, 6);
        scene.Place(scene.attacker(1), 4, 6);
        scene.Place(scene.attacker(2), -4, 6);
        if (why == Bumped) scene.GiveBall(passer);
        scene.persons = {Script({{1, InputDirection::None, Command::Pass}})};
        scene.Run(1);
        if (why == Bumped) passer.m_StateMachine->SetState(PlayerStateType::eKnocked);
        scene.Run(60);
        scene.Place(passer, 0, 6, 18);
        scene.GiveBall(passer);
        scene.persons = {Script({{2, InputDirection::None, Command::Pass}})};
        scene.Run(40);
        EXPECT_EQ(scene.ball().m_owner(), &scene.attacker(1)) << why;
    }
}

// The player taps the pass button twice during his layup, and meanwhile a second teammate runs into his view. The pass
// must still go to the first teammate.
TEST(Passes, SecondPassTapDuringLayupDoesNotChangeReceiver) {
    Scene scene({NEEDLE, COMET, SPARROW}, {ANVIL, ANVIL, ANVIL});
    scene.Place(scene.attacker(), 1, 9);
    scene.Place(scene.attacker(1), -3, 9, 6);
    scene.Place(scene.attacker(2), 1, 2);
    scene.GiveBall(scene.attacker());
    scene.TryOnce(scene.attacker(), 7100);
    scene.Place(scene.attacker(), 1, 9);
    scene.Act(scene.attacker(), 7100);
    constexpr Step kTap = {1, InputDirection::None, Command::Pass};
    scene.persons = {Script({{5}, kTap, {1}, kTap})};
    scene.Run(7);
    scene.Place(scene.attacker(2), 1, 13);
    scene.Run(25);
    EXPECT_TRUE(scene.attacker(1).m_bWithBall()) << scene.Tell();
}

// On the screen, a pass stays below 4 m, whatever the length of a turn. In the engine it may fly much higher: the
// correction of its height divides by the time left, which may be almost 0.
TEST(Passes, PassIsShownBelowFourMetresWhateverTheTurnLength) {
    bool isFlung = false;
    for (const uint32_t length : {50u, 100u, 150u}) {
        for (const uint32_t seed : Seeds(3)) {
            MatchSetup setup = ThreeOnThree();
            setup.home.driver = MatchSetup::Side::Driver::Computer;
            setup.seed = seed;
            setup.turnLength = length;
            ScriptedMatch game(setup);
            game.PlayUntil([&] {
                const UBasketball& ball = game.ball();
                if (ball.m_ballState() != BallState::eUseBall_Pass) return false;
                isFlung |= ball.position().y > N(5);
                EXPECT_LT(ball.GetSeenPosition().y, N(4)) << length << " ms, seed " << seed;
                return testing::Test::HasFailure();
            });
        }
    }
    EXPECT_TRUE(isFlung);
}

TEST(Passes, NormalPassIsShownAtItsEnginePosition) {
    for (const uint32_t skill : {7300u, 7310u}) {  // the second is a bounce pass
        PassScene scene;
        scene.Place(scene.attacker(), 0, 5);
        scene.Place(scene.attacker(1), 0, 8.5);
        scene.Act(scene.attacker(), skill);
        scene.Run(8);
        const UBasketball& ball = scene.ball();
        for (; ball.m_ballState() == BallState::eUseBall_Pass; scene.Run(1)) {
            EXPECT_EQ(ball.GetSeenPosition(), ball.position()) << skill;
        }
        EXPECT_EQ(ball.m_owner(), &scene.attacker(1)) << skill;
    }
}

// If the passer turns while he runs, the clip of his pass slows down. The ball must still leave his hands.
TEST(Passes, ASlowPassIsThrownAtTheEndOfItsClip) {
    PassScene scene;
    scene.Act(scene.attacker(), 7300);
    scene.Run(2);
    scene.attacker().animMgr->SetSpeed(N(0.1));
    scene.Run(30);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePass passBallLRChest                    0
    2  ball   held by 0                                0
   13  0      eStand stand                             0
   13  ball   eUseBall_Pass                            0
   25  1      eStand+eCatch runcatchball               0
   29  ball   held by 1                                0
)");
}

// The clip of the pick-up still plays on the player's arms, but the ball must leave by the timing of the pass's clip.
TEST(Passes, PickingUpBallDoesNotChangePassTiming) {
    const auto turnsToRelease = [](bool isHasty) {
        PassScene scene;
        Player& passer = scene.attacker(1);  // ANVIL stops to pass
        scene.GiveBall(passer);
        if (isHasty) scene.PickUpOnTheRun(passer);
        scene.Act(passer, 7300);
        int turns = 0;
        while (passer.m_bWithBall() && turns < 50) scene.Run(1), ++turns;
        return turns;
    };
    EXPECT_EQ(turnsToRelease(true), turnsToRelease(false));
}

TEST(Passes, ReceiverStopsWaitingIfDiveInterceptsPass) {
    PassScene scene;
    scene.Place(scene.defender(), -2.5, 7);
    scene.SeedLuck({Scene::Unlucky});
    scene.Act(scene.attacker(), 7300);
    scene.Run(7);
    EXPECT_TRUE(scene.attacker(1).m_bToCatch);
    scene.SeedLuck({Scene::Lucky});
    scene.Act(scene.defender(), 8120);
    scene.Run(12);
    ASSERT_TRUE(scene.defender().m_bWithBall()) << scene.Tell();
    EXPECT_FALSE(scene.attacker(1).m_bToCatch);
}

// A random number decides how the receiver takes the pass.
TEST(Passes, FarThrowMayBeFumbled) {
    PassScene scene;
    scene.SeedLuck({Scene::Unlucky});
    scene.Act(scene.attacker(), 7318);
    IM::Number highest;
    for (int turn = 0; turn < 60; ++turn) {
        scene.Run(1);
        highest = IM::Math::Max(highest, scene.ball().position().y);
    }
    EXPECT_EQ(scene.Tell(), R"(
    2  0      ePass passOne                            0
    2  ball   held by 0                                0
    9  ball   eUseBall_Pass                            1
   14  0      eStand stand                             1
   14  1      eCatch jieqiumiss                        1
   20  ball   eLoseBall                                1
   40  1      eHold standWithBallLR                    1
   41  1      eStand stand                             1
)");
    EXPECT_LT(highest, N(4));
}

// The pass reaches the receiver's hands before they close, and flies on, fast or slowly. Then he fumbles it, or a
// defender dives and knocks it away.
TEST(Passes, PassThatArrivesTooEarlyIsLostAtHandHeight) {
    for (const auto& [diveAt, isSlow] : {std::pair{0, false}, {22, false}, {0, true}}) {
        PassScene scene;
        UBasketball& ball = scene.ball();
        scene.Place(scene.attacker(), -7, 6, 6);
        scene.Place(scene.attacker(1), 7, 5);
        scene.Place(scene.defender(), 6, 7);
        scene.persons = {Script({}), Script({{100, Stick(6)}})};
        scene.SeedLuck({Scene::Unlucky});
        scene.Act(scene.attacker(), 7318);
        if (diveAt > 0) {
            scene.Run(diveAt);
            scene.SeedLuck({Scene::Unlucky});
            scene.Act(scene.defender(), 8120);
        }
        IM::Number highestPass, highestFall;
        for (int turn = 0; turn < 60; ++turn) {
            scene.Run(1);
            const bool isPass = ball.m_ballState() == BallState::eUseBall_Pass;
            IM::Number& highest = isPass ? highestPass : highestFall;
            if (!ball.m_owner()) highest = IM::Math::Max(highest, ball.position().y);
            if (isSlow && isPass && highest > N(4.5)) ball.m_verticalVel = N(5);
        }
        EXPECT_GT(highestPass, N(4.5)) << diveAt << isSlow;
        EXPECT_LT(highestFall, N(3.2)) << diveAt << isSlow;
    }
}

// The receiver looks away. While he turns round, his hands move towards the ball. Before they close, the ball has
// bounced on the floor. After he has fumbled it, it mustn't fly up high.
TEST(Passes, AFumbledThrowDoesNotShootUpFromTheFloor) {
    PassScene scene;
    const UBasketball& ball = scene.ball();
    scene.Place(scene.attacker(), -7, 6, 6);
    scene.Place(scene.attacker(1), 3.1, 6, 6);
    scene.SeedLuck({Scene::Unlucky});
    scene.Act(scene.attacker(), 7318);
    IM::Number highest;
    for (int turn = 0; turn < 60; ++turn) {
        scene.Run(1);
        highest = IM::Math::Max(highest, ball.position().y);
    }
    EXPECT_GT(ball.m_verticalVel, N(7)) << "The pass wasn't on its way up.";
    EXPECT_LT(highest, N(4)) << scene.Tell();
}

// An interrupted pick-up clears `m_picker`, even if this field refers to another player by then.
TEST(Passes, InterruptedPickUpClearsPickerEvenIfItIsAnotherPlayer) {
    PassScene scene;
    Player& player = scene.attacker();
    player.DropBall();
    scene.ball().set_initPos(player.position() + IM::Vector3{N(0.3), N(0.4), N(0)});
    ASSERT_TRUE(scene.PlayUntil([&] { return player.m_StateMachine->IsIn(PlayerStateType::ePickup); }, 10));
    scene.ball().m_picker = &scene.defender();
    player.m_StateMachine->SetState(PlayerStateType::eKnocked);
    EXPECT_EQ(scene.ball().m_picker, nullptr);
}

TEST(Passes, PickUpOfLowBallDrawsRandomNumber) {
    PassScene scene;
    scene.Place(scene.attacker(1), 0, 9);
    scene.attacker().DropBall();
    scene.ball().set_initPos({N(0.3), N(0.12), N(9)});
    scene.SeedLuck({Scene::Unlucky});
    scene.Run(30);
    EXPECT_EQ(scene.Tell(), R"(
    2  1      eStand+ePickup pickuplow                 1
    2  ball   eLoseBall                                1
    7  ball   held by 1                                1
   13  1      eHold standWithBallLR                    1
1: floor_ball 1
)");
}

// A ball that lies still must count as low for players of every size, although each player's own clips decide which
// height is low. Only for a low ball does the engine draw a random number, which chooses between hands and foot.
TEST(Passes, BallAtRestCountsAsLowForEveryRole) {
    for (const auto& [role, data] : ConfigManager::GetConfig<BaseDataConfig>()->roleBaseDatas) {
        Scene scene({role}, {ANVIL});
        scene.GiveBall(scene.attacker());
        scene.attacker().DropBall();
        scene.ball().set_initPos({N(0.3), N(1), N(9)});
        scene.ball().set_initVel(IM::Vector3::down);
        scene.Run(100);
        const uint64_t before = scene.draws();
        const IM::Vector3& lying = scene.ball().position();
        scene.attacker().set_position({lying.x, IM::Number::zero, lying.z});
        scene.Run(2);
        EXPECT_TRUE(scene.attacker().m_StateMachine->IsIn(PlayerStateType::ePickup)) << role;
        EXPECT_EQ(scene.draws(), before + 1) << role << ": with his hands, or with his foot?";
    }
}

TEST(Passes, ADiveTakesALooseBall) {
    PassScene scene;
    scene.attacker().DropBall();
    scene.ball().set_initPos({N(1.5), N(1), N(9)});
    scene.ball().set_initVel({N(0), N(-0.1), N(0)});
    scene.Place(scene.attacker(1), 0, 9, 6);
    scene.SeedLuck({Scene::Lucky});
    scene.Act(scene.attacker(1), 8120);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  1      eBodyThrowCatch dive                     1
    2  ball   eLoseBall                                1
   11  ball   held by 1                                1
   35  1      eStand standWithBallR                    1
1: body_throw_catch_times 1 valid_body_throw_catch_times 1 success_body_throw_catch_times 1
)");
}

TEST(Passes, DivesDoNotSpeedABallInTheCornerUpWithoutEnd) {
    PassScene scene;
    scene.attacker().DropBall();
    scene.ball().set_initPos({N(8.5), N(0.5), N(0)});
    scene.ball().set_initVel({N(2), N(2), N(-20)});
    scene.Place(scene.attacker(1), 8.3, 1.8, 12);
    scene.SeedLuck({Scene::Unlucky});
    scene.Act(scene.attacker(1), 8120);
    scene.Run(12);
    EXPECT_NEAR(static_cast<double>(scene.ball().initVel().z), -4, 0.2);
}

// With an unlucky random number, a dive knocks the ball away, however far away the ball is, and whoever has it.
TEST(Passes, AnUnluckyDiveKnocksTheBallAway) {
    PassScene scene;
    scene.SeedLuck({Scene::Unlucky});
    scene.Act(scene.defender(), 8120);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eStand standWithBallR                    1
    2  2      eBodyThrowCatch dive                     1
    2  ball   held by 0                                1
   11  ball   eLoseBall                                1
   12  0      eStand stand                             1
   13  0      eStand+ePickup pickuphigh                1
   17  ball   held by 0                                1
   22  0      eHold standWithBallLR                    1
   35  2      eStand defense                           1
0: floor_ball 1
2: body_throw_catch_times 1
)");
}

TEST(Passes, CallingForTheBall) {
    PassScene scene;
    scene.Act(scene.attacker(1), 7520);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"(
    2  0      eStand standWithBallR                    0
    2  1      eStand+eRequireBall requireBallStand     0
    2  ball   held by 0                                0
   15  1      eStand requireBallStand                  0
   24  1      eStand stand                             0
)");
}

}  // namespace hc
