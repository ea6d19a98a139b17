/*
 * Checks the path of a loose ball that falls, bounces and comes to rest. DoSimulate() takes the
 * start position and velocity together with a time window. Position, velocity and `bStop` hold for
 * the end of the window, and the events are the contacts within it. The tests pass the same start
 * for every window of a flight, so a ball is followed by moving the window, not by feeding back
 * the last state. Gravity comes from the ShootSimulation given to the simulator.
 */
#include "matchcore/flights/LoseBallSimulator.h"

#include <gtest/gtest.h>

#include "matchcore/flights/ShootSimulation.h"

using namespace hc;
using IM::Number;
using IM::Vector3;

namespace {

constexpr Vector3 Height(Number y) {
    return {Number::zero, y, Number::zero};
}

class LoseBallSimulatorTest : public testing::Test {
protected:
    // Must be declared before `simulator`, because members are constructed in this order and the
    // simulator is built from it.
    ShootSimulation simulation;
    LoseBallSimulator simulator{simulation};
};

TEST_F(LoseBallSimulatorTest, FallsFreely) {
    const auto& ball = simulator.DoSimulate(Height(Number::FromInt(3)), Vector3::zero, Number::zero, Number::Raw(512));
    // Gravity is 9.8 * 900 = 8820 raw. After half a second the speed is 8820 / 2 = 4410, and the
    // ball has fallen 8820 / 8 = 1102.5, from 3072 to about 1970.
    EXPECT_EQ(ball.vecPos.y.raw, 1970);
    EXPECT_EQ(ball.vecVel.y.raw, -4410);
    EXPECT_FALSE(ball.bStop);
    EXPECT_TRUE(ball.events.empty());
}

TEST_F(LoseBallSimulatorTest, EachMatchHasItsOwnGravity) {
    ShootSimulation heavy;
    heavy.gFixed = Number::Raw(1100);
    LoseBallSimulator other(heavy);
    const Number mine =
        simulator.DoSimulate(Height(Number::FromInt(3)), Vector3::zero, Number::zero, Number::half).vecVel.y;
    const Number theirs =
        other.DoSimulate(Height(Number::FromInt(3)), Vector3::zero, Number::zero, Number::half).vecVel.y;
    EXPECT_EQ(mine.raw, -4410);
    EXPECT_LT(theirs, mine);
    EXPECT_EQ(ShootSimulation().gFixed.raw, 900) << "A new match starts with the usual one";
}

TEST_F(LoseBallSimulatorTest, BouncesWithAShareOfItsSpeed) {
    // The ball falls from one metre above the ground, which takes about 0.48 seconds.
    const Vector3 start = Height(Number::Parts(1, 123));
    // The centre of a resting ball is 0.123 above the ground, so the fall is exactly one metre.
    // The event's parameter is the speed of the impact: 8.61 * 0.482 = 4.15.
    const auto& ball = simulator.DoSimulate(start, Vector3::zero, Number::zero, Number::Parts(0, 600));
    ASSERT_EQ(ball.events.size(), 1u);
    EXPECT_EQ(ball.events[0].strEventName, "Coll_Ground");
    EXPECT_NEAR(static_cast<double>(ball.events[0].fTime), 0.482, 0.01);
    EXPECT_NEAR(static_cast<double>(ball.events[0].fEventParam), 4.15, 0.05);
    // Only about 0.118 seconds are left after the contact. To be above 0.3 by then, the ball must
    // leave the ground with at least 2 m/s.
    EXPECT_GT(ball.vecPos.y, Number::Parts(0, 300));
}

TEST_F(LoseBallSimulatorTest, ReportsEachContactInItsTimeWindowUntilBallRests) {
    const Vector3 start = Height(Number::Parts(1, 500));
    const Vector3 velocity = {Number::one, Number::half, Number::half};
    // Copies the events, so the later calls of DoSimulate() can't change the list used for
    // comparison.
    const std::vector<LoseBallEvent> all =
        simulator.DoSimulate(start, velocity, Number::zero, Number::FromInt(10)).events;
    ASSERT_EQ(all.size(), 6u);
    std::vector<Number> seen;
    Number previous;
    for (Number time; time <= Number::FromInt(10); time += Number::Raw(51)) {
        for (const auto& contact : simulator.DoSimulate(start, velocity, previous, time).events) {
            // A window excludes its start and includes its end. Adjoining windows therefore never
            // report a contact twice.
            EXPECT_GT(contact.fTime, previous);
            EXPECT_LE(contact.fTime, time);
            seen.push_back(contact.fTime);
        }
        previous = time;
    }
    ASSERT_EQ(seen.size(), all.size());
    // The time of a contact may differ by two raw steps, depending on the window in which it was
    // found.
    for (size_t i = 0; i < seen.size(); ++i) EXPECT_LE(IM::Math::Abs(seen[i] - all[i].fTime), Number::Raw(2));

    const auto& rest = simulator.DoSimulate(start, velocity, previous, previous + Number::one);
    EXPECT_TRUE(rest.bStop);
    EXPECT_EQ(rest.vecVel, Vector3::zero);
    EXPECT_EQ(rest.vecPos.y, Number::Parts(0, 123));
}

// Because of rounding, a contact with the floor may fall between two time windows, on all machines alike. Such a
// contact is never reported, so UBasketball also uses `bStop` to find out that the ball has come to rest.
TEST_F(LoseBallSimulatorTest, ABallCanRestWithoutAReportedContact) {
    // 0.123 * 1024 = 125.95, so the ball starts practically at its resting height, already moving
    // down.
    const Vector3 start = Height(Number::Raw(126));
    const Vector3 velocity = {Number::one, Number::Raw(-780), Number::zero};
    Number previous;
    for (Number time; time <= Number::two; time += Number::Raw(51)) {
        EXPECT_TRUE(simulator.DoSimulate(start, velocity, previous, time).events.empty());
        previous = time;
    }
    // An empty window is enough here, because `bStop` depends on its end and not on a contact
    // inside it.
    EXPECT_TRUE(simulator.DoSimulate(start, velocity, previous, previous).bStop);
}

TEST_F(LoseBallSimulatorTest, BallAtHighestPointHasNotStopped) {
    // Gravity takes away exactly 4410 in half a second, so the vertical speed is zero at this
    // moment, about 2.08 metres up. A zero speed alone must not count as rest.
    const Vector3 up = Height(Number::Raw(4410));
    EXPECT_FALSE(simulator.DoSimulate(Height(Number::one), up, Number::zero, Number::Raw(512)).bStop);
}

}  // namespace
