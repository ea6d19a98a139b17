#include "client/views/court/SmoothedPosition.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <utility>

namespace hc {
namespace {

// When a player gets the ball, the view may still show it some metres away from him. It must not move to his hand
// faster than a ball flies.
TEST(SmoothedPosition, DoesntMoveFasterThanFlyingBall) {
    constexpr float kFrame = 1.0f / 30;
    for (const float metres : {0.5f, 3.0f, 6.0f}) {
        SmoothedPosition ball;
        ball.Follow({}, kFrame);
        ball.OnTargetChanged();
        const Vector3 hand = {metres, 0, 0};
        Vector3 place;
        float fastest = 0;
        for (int frame = 0; frame < 30; ++frame) {
            const Vector3 before = std::exchange(place, ball.Follow(hand, kFrame));
            fastest = std::max(fastest, Distance(before, place) / kFrame);
        }
        EXPECT_EQ(place, hand);
        EXPECT_TRUE(ball.isThere());
        EXPECT_LT(fastest, 21) << metres;
    }
}

}  // namespace
}  // namespace hc
