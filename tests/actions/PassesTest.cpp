#include <gtest/gtest.h>

#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "tests/actions/Scene.h"

namespace hc {

namespace {

constexpr uint32_t NEEDLE = 1001;   // a point guard, who passes on the run
constexpr uint32_t SPARROW = 1002;  // another one, who steals
constexpr uint32_t ANVIL = 1009;    // a centre

// The passer looks at his mate across the court.
struct PassScene : Scene {
    PassScene() : Scene({NEEDLE, ANVIL}, {SPARROW, ANVIL}) {
        Place(attacker(), -4, 6, 6);
        Place(attacker(1), 4, 6, 18);
        GiveBall(attacker());
        ball().m_passSpeed = N(10);  // of the pass before: interceptors go by it
    }
};

}  // namespace

TEST(Passes, AnOpenPassDrawsNothing) {
    PassScene scene;
    scene.Act(scene.attacker(), 7300);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"()");
}

TEST(Passes, OnTheRun) {
    PassScene scene;
    scene.persons = {Script({{60, Stick(0)}})};
    scene.Run(5);
    scene.Act(scene.attacker(), 7300);
    scene.Run(45);
    EXPECT_EQ(scene.Tell(), R"()");
}

// He wins the lane and the ball: two draws.
TEST(Passes, Intercepted) {
    PassScene scene;
    scene.Place(scene.defender(), 1, 6.3, 18);
    scene.Draw({Scene::Lucky, Scene::Lucky});
    scene.Act(scene.attacker(), 7300);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"()");
}

TEST(Passes, KnockedAway) {
    PassScene scene;
    scene.Place(scene.defender(), 1, 6.3, 18);
    scene.Draw({Scene::Lucky, Scene::Unlucky});
    scene.Act(scene.attacker(), 7300);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"()");
}

TEST(Passes, ADefenderWhoLosesTheLaneOnlyDraws) {
    PassScene scene;
    scene.Place(scene.defender(), 1, 6.3, 18);
    scene.Draw({Scene::Unlucky});
    scene.Act(scene.attacker(), 7300);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"()");
}

// He was sure of a pass that never came. He must not wait for it, nor take the ball from wherever it is.
TEST(Passes, APassThatIsNeverThrownFreesTheInterceptor) {
    PassScene scene;
    scene.Place(scene.defender(), 1, 6.3, 18);
    scene.Draw({Scene::Lucky, Scene::Lucky});
    scene.Act(scene.attacker(), 7300);
    scene.Run(3);
    ASSERT_TRUE(scene.defender().m_StateMachine->IsIn(PlayerStateType::eInterception));
    scene.attacker().m_StateMachine->SetState(PlayerStateType::eStand);
    scene.Run(3);
    EXPECT_TRUE(scene.defender().m_StateMachine->IsIn(PlayerStateType::eStand));
    EXPECT_TRUE(scene.defender().m_enableMovement && scene.defender().m_enableAction());
    EXPECT_EQ(scene.ball().m_owner(), &scene.attacker());
}

// A run that turns beneath the pass slows its clip down. The ball leaves all the same.
TEST(Passes, ASlowPassIsThrownAtTheEndOfItsClip) {
    PassScene scene;
    scene.Act(scene.attacker(), 7300);
    scene.Run(2);
    scene.attacker().animMgr->SetSpeed(N(0.1));
    scene.Run(30);
    EXPECT_EQ(scene.Tell(), R"()");
}

// The receiver draws how he takes it.
TEST(Passes, AFarThrowSlipsThroughHisHands) {
    PassScene scene;
    scene.Draw({Scene::Unlucky});
    scene.Act(scene.attacker(), 7318);
    IM::Number highest;
    for (int turn = 0; turn < 60; ++turn) {
        scene.Run(1);
        highest = IM::Math::Max(highest, scene.ball().position().y);
    }
    EXPECT_EQ(scene.Tell(), R"()");
    EXPECT_LT(highest, N(4));
}

TEST(Passes, ThePickUpOfALowBallDraws) {
    PassScene scene;
    scene.Place(scene.attacker(1), 0, 9);
    scene.attacker().DropBall();
    scene.ball().set_initPos({N(0.3), N(0.2), N(9)});
    scene.ball().set_initVel({N(0), N(-0.1), N(0)});
    scene.Draw({Scene::Unlucky});
    scene.Run(30);
    EXPECT_EQ(scene.Tell(), R"()");
}

TEST(Passes, ADiveTakesALooseBall) {
    PassScene scene;
    scene.attacker().DropBall();
    scene.ball().set_initPos({N(1.5), N(1), N(9)});
    scene.ball().set_initVel({N(0), N(-0.1), N(0)});
    scene.Place(scene.attacker(1), 0, 9, 6);
    scene.Draw({Scene::Lucky});
    scene.Act(scene.attacker(1), 8120);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"()");
}

// However far away it is, and whoever has it.
TEST(Passes, AnUnluckyDiveKnocksTheBallAway) {
    PassScene scene;
    scene.Draw({Scene::Unlucky});
    scene.Act(scene.defender(), 8120);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"()");
}

TEST(Passes, CallingForTheBall) {
    PassScene scene;
    scene.Act(scene.attacker(1), 7520);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"()");
}

}  // namespace hc
