#include <gtest/gtest.h>

#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "tests/actions/Scene.h"

namespace hc {

namespace {

constexpr uint32_t NEEDLE = 1001;  // a point guard
constexpr uint32_t COMET = 1006;   // dunks and puts back
constexpr uint32_t ANVIL = 1009;   // a centre

}  // namespace

// The release draws three times: whether it goes in, and twice for the flight.
TEST(Shots, JumpShot) {
    Scene scene({NEEDLE}, {ANVIL});
    scene.Place(scene.attacker(), 0, 8);
    scene.GiveBall(scene.attacker());
    scene.Draw({Scene::Lucky});
    scene.Act(scene.attacker(), 7002, 20);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"()");
}

TEST(Shots, WhoLetsGoInTheWindUpOnlyFeints) {
    Scene scene({NEEDLE}, {ANVIL});
    scene.Place(scene.attacker(), 0, 8);
    scene.GiveBall(scene.attacker());
    scene.Act(scene.attacker(), 7002, 4);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"()");
}

TEST(Shots, Layup) {
    Scene scene({NEEDLE}, {ANVIL});
    scene.Place(scene.attacker(), 1, 9);
    scene.GiveBall(scene.attacker());
    scene.Draw({Scene::Unlucky});
    scene.Act(scene.attacker(), 7100);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"()");
}

TEST(Shots, ALayupBecomesAPass) {
    Scene scene({NEEDLE, COMET}, {ANVIL, ANVIL});
    scene.Place(scene.attacker(), 1, 9);
    scene.Place(scene.attacker(1), -3, 9, 6);
    scene.GiveBall(scene.attacker());
    scene.Act(scene.attacker(), 7100);
    scene.Run(4);
    scene.Act(scene.attacker(), 7300);
    scene.Run(40);
    EXPECT_EQ(scene.Tell(), R"()");
}

TEST(Shots, ADunkThatGoesInDrawsOnce) {
    Scene scene({COMET}, {ANVIL});
    scene.Place(scene.attacker(), 0, 9.5);
    scene.GiveBall(scene.attacker());
    scene.Draw({Scene::Lucky});
    scene.Act(scene.attacker(), 9004);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"()");
}

TEST(Shots, ADunkOffTheRimDrawsItsWayToo) {
    Scene scene({NEEDLE}, {ANVIL});
    scene.Place(scene.attacker(), 0, 9.5);
    scene.Place(scene.defender(), 0, 10.5, 12);
    scene.GiveBall(scene.attacker());
    scene.Draw({Scene::Unlucky});
    scene.Act(scene.attacker(), 7200);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"()");
}

TEST(Shots, PutBack) {
    Scene scene({COMET}, {ANVIL});
    scene.Place(scene.attacker(), 0, 9.5);
    scene.DropMiss(0, 11);
    scene.Draw({Scene::Lucky});
    scene.Act(scene.attacker(), 7540);
    scene.Run(50);
    EXPECT_EQ(scene.Tell(), R"()");
}

// Nobody near the receiver: the lob isn't contested, and the only draw is that of the dunk.
TEST(Shots, AlleyOop) {
    Scene scene({NEEDLE, ANVIL}, {NEEDLE, NEEDLE});
    scene.Place(scene.attacker(), 0, 5);
    scene.Place(scene.attacker(1), 2, 10);
    scene.GiveBall(scene.attacker());
    scene.Draw({Scene::Lucky});
    scene.attacker().m_alleyTarget = &scene.attacker(1);
    scene.Act(scene.attacker(), 7350);
    scene.Run(80);
    EXPECT_EQ(scene.Tell(), R"()");
}

TEST(Shots, ARivalBelowTheRimSpoilsAnAlleyOop) {
    Scene scene({NEEDLE, ANVIL}, {NEEDLE, ANVIL});
    scene.Place(scene.attacker(), 0, 5);
    scene.Place(scene.attacker(1), 2, 10);
    scene.Place(scene.defender(1), 1.5, 11, 12);
    scene.GiveBall(scene.attacker());
    scene.Draw({Scene::Unlucky});
    scene.attacker().m_alleyTarget = &scene.attacker(1);
    scene.Act(scene.attacker(), 7350);
    scene.Run(80);
    EXPECT_EQ(scene.Tell(), R"()");
}

}  // namespace hc
