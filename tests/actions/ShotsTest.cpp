#include <gtest/gtest.h>

#include "tests/actions/Scene.h"

namespace hc {

TEST(Shots, JumpShot) {
    Scene scene({1001}, {1009});
    scene.Place(scene.attacker(), 0, 8);
    scene.GiveBall(scene.attacker());
    scene.Act(scene.attacker(), 7002, 30);
    scene.Run(60);
    EXPECT_EQ(scene.Tell(), R"()");
}

}  // namespace hc
