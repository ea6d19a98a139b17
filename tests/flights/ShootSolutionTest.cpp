/*
 * Checks a single computed flight: its curves, the events along it and its reading from XML. A
 * solution is a list of parabolas and circles, each with its own time from zero, and `m_fTime` is
 * the sum of their durations. ShotFlight adds the start of one particular ball to a solution that
 * several balls may share. Most expected values follow from `kHop`, a parabola simple enough to
 * calculate by hand.
 */
#include "matchcore/flights/ShootSolution.h"

#include <gtest/gtest.h>

#include "base/Errors.h"
#include "matchcore/flights/ShotFlight.h"

using namespace hc;
using IM::Number;
using IM::Vector3;

namespace {

// Takes thousandths: N(3080) is 3.08. Division and remainder both round towards zero, so N(-180)
// becomes Parts(0, -180).
constexpr Number N(int32_t thousandths) {
    return Number::Parts(thousandths / 1000, thousandths % 1000);
}

// A curve that lasts one second: x grows at 1 m/s, and y is 2 + 4t - 4t^2.
constexpr ShootSolution::SShootCurve kHop = [] {
    ShootSolution::SShootCurve hop;
    hop.fTime = Number::one;
    hop.fX_b = Number::one;
    hop.fY_a = Number::FromInt(-4);
    hop.fY_b = Number::FromInt(4);
    hop.fY_c = Number::two;
    return hop;
}();

// A roll around a rim of radius 0.212 that starts on its positive x side. The ball's centre begins
// 0.08 above the rim's centre, and isVecReduce makes it lose speed on the way.
ShootSolution::CircleCurve RollAround() {
    ShootSolution::CircleCurve roll;
    roll.startPos = {N(212), N(3080), Number::zero};
    roll.center = {Number::zero, N(3000), Number::zero};
    roll.radius = N(212);
    roll.Vec = Number::two;
    roll.fTime = Number::one;
    roll.dir = 1;
    roll.isVecReduce = true;
    return roll;
}

ShootSolution FlightOf(std::initializer_list<ShootSolution::Curve> curves) {
    ShootSolution solution;
    solution.m_ShootCurveList = curves;
    // The total must match the curves, because the times of events and the end of the flight are
    // checked against it.
    for (const auto& curve : curves) solution.m_fTime += curve.GetfTime();
    return solution;
}

// The nodes of pugixml are mere handles into their document, so callers must keep the returned
// document as long as they use a node.
pugi::xml_document Document(const char* text) {
    pugi::xml_document document;
    EXPECT_TRUE(document.load_string(text));
    return document;
}

TEST(ShootSolution, ParabolaClampsTimeForPositionButNotVelocity) {
    // Times outside the curve give its first or last point: -1 counts as 0, and 2 counts as 1,
    // where y = 2 + 4 - 4 = 2. The velocity 4 - 8t is not limited, so -1 gives 12.
    EXPECT_EQ(kHop.GetPosition(Number::minus_one), (Vector3{Number::zero, Number::two, Number::zero}));
    EXPECT_EQ(kHop.GetPosition(Number::two), (Vector3{Number::one, Number::two, Number::zero}));
    EXPECT_EQ(kHop.GetVelocity(Number::minus_one).y, Number::FromInt(12));
}

TEST(ShootSolution, ParabolaKnowsItsHighestPointAndTheTimesOfAHeight) {
    EXPECT_EQ(kHop.GetHighestPosition().y, Number::FromInt(3));
    auto cut = kHop;
    // The peak at 0.5 seconds now lies beyond the end of the curve. The ball is still rising when
    // it ends, so the highest point is the last one, at 2 + 1 - 0.25 = 2.75.
    cut.fTime = N(250);
    EXPECT_EQ(cut.GetHighestPosition(), cut.GetPosition(N(250)));

    struct Case {
        Number height, time1, time2;
    };
    // Height 2 is passed at both ends, and the peak at 3 gives the same time twice. Height 4 is
    // never reached, and -1 for both times says so.
    for (const auto& [height, time1, time2] :
         {Case{Number::two, Number::zero, Number::one}, Case{Number::FromInt(3), Number::half, Number::half},
          Case{Number::FromInt(4), Number::minus_one, Number::minus_one}}) {
        Number first, second;
        kHop.GetTimeByHeight(height, first, second);
        EXPECT_EQ(first, time1) << height.ToString();
        EXPECT_EQ(second, time2) << height.ToString();
    }
}

TEST(ShootSolution, TheBallLeavesTheHandAndJoinsTheComputedPathAtTheFirstTouch) {
    const ShootSolution solution = FlightOf({kHop, kHop});
    ShotFlight flight(&solution);
    // The ball starts 0.3 beside the computed path. This offset shrinks evenly over the first
    // curve: 0.3 at the start, 0.15 after half of it and nothing at the first touch.
    flight.m_vStartPos = {Number::zero, Number::zero, N(300)};
    const ShotFlight other(&solution);

    EXPECT_EQ(flight.GetPosition(Number::zero)->z, N(300));
    EXPECT_EQ(flight.GetPosition(Number::half)->z, N(150));
    EXPECT_EQ(flight.GetPosition(Number::one)->z, Number::zero);
    EXPECT_EQ(other.GetPosition(Number::zero)->z, Number::zero) << "Another ball on the same flight has its own start";
    // No position is given after the two seconds of the flight. Callers use this to notice its
    // end.
    EXPECT_FALSE(flight.GetPosition(Number::two + Number::epsilon));
}

TEST(ShootSolution, ReportsBallEventsBetweenTwoTimes) {
    ShootSolution hit = FlightOf({kHop, kHop, kHop});
    hit.m_bSuccess = true;
    ShootSolution miss = FlightOf({kHop, kHop, RollAround()});
    miss.m_vFinVel = Vector3::up;

    // The window also contains the ends of the first two hops, at 1 and 2 seconds, but a goal
    // takes precedence over these touches.
    EXPECT_EQ(hit.GetEvent(Number::half, Number::FromInt(3), 0)->eventId, BallEvent::eGoal);
    hit.m_BounceIn = true;
    EXPECT_EQ(hit.GetEvent(N(2900), N(3100), 0)->eventId, BallEvent::eRimGoal);
    // No curve ends within this window, and the next one begins after the end of the flight, so
    // both are without an event.
    EXPECT_FALSE(hit.GetEvent(N(100), N(200), 0));
    EXPECT_FALSE(hit.GetEvent(N(3100), N(3200), 0));

    // The event contains the change of the ball's velocity at the contact, which happens after one second. GetEvent()
    // calculates the velocity before the contact for a wrong time, two seconds. Its code explains why this must stay.
    const auto touch = miss.GetEvent(N(900), N(1100), 0);
    ASSERT_TRUE(touch);
    EXPECT_EQ(touch->eventId, BallEvent::eCollRim);
    EXPECT_EQ(touch->vecDeltaV, kHop.GetVelocity(Number::zero) - kHop.GetVelocity(Number::two));
    EXPECT_FALSE(miss.GetEvent(N(900), N(1100), 1));

    // A rolling ball touches the rim all the time, so an event is reported although no curve
    // begins or ends in this window.
    const auto roll = miss.GetEvent(N(2100), N(2200), 0);
    ASSERT_TRUE(roll);
    EXPECT_EQ(roll->eventId, BallEvent::eCirlceRim);
    EXPECT_EQ(roll->curveType, ShootCurveType::Circle);
    EXPECT_EQ(miss.GetEvent(N(2900), N(3100), 0)->eventId, BallEvent::eCollRim) << "The end of a miss is a touch";
    EXPECT_FALSE(ShootSolution().GetEvent(Number::zero, Number::zero, 0));
}

TEST(ShootSolution, BallRollingAroundRimSlowsDown) {
    auto roll = RollAround();
    // A quarter of the circle is 0.212 * 1.571 = 0.333 metres, and at nearly 2 m/s the ball covers
    // slightly more in 0.175 seconds. With `dir` 1 it moves from positive x towards negative z.
    const Vector3 quarter = roll.GetPosition(N(175));  // a little over a quarter of the way round
    EXPECT_LT(IM::Math::Abs(quarter.x), N(30));
    EXPECT_LT(quarter.z, N(-180));
    EXPECT_NEAR(static_cast<double>(roll.GetVelocity(Number::zero).magnitude()), 2, 0.01);
    EXPECT_NEAR(static_cast<double>(roll.GetFinalVec().magnitude()), 1, 0.01);

    // With isCircleIn the ball spirals inwards and sinks: at the end it is near the axis of the
    // rim and below its centre.
    roll.isCircleIn = true;
    const Vector3 end = roll.GetPosition(roll.fTime);
    EXPECT_LT(Vector3({end.x, Number::zero, end.z}).magnitude(), N(60));
    EXPECT_LT(end.y, roll.center.y);
}

TEST(ShootSolution, ReadsXmlElement) {
    // The first curve lists its kind, its duration and then a, b and c for x, y and z, which makes
    // it equal to `kHop`. The three vectors are written in different formats on purpose. There is
    // no type element, so the flight counts as a normal shot.
    constexpr const char* kText =
        "<success><init><position>(1, 2.5, 3)</position><H0>4.5</H0>"
        "<Para>true/False/False/False/0/0/3/3/0/1/0/4.25</Para></init><time>2</time>"
        "<curve>1/1/0/1/0/-4/4/2/0/0/0</curve><curve>2/(0,3,0)/(0,3,0)/0.5/2/1/-1/False/False/True</curve>"
        "<fin><position>0,3,0</position><velocity>0 -1 0</velocity><outVecFixed>(1,1,1)</outVecFixed></fin></success>";
    const auto document = Document(kText);
    ShootSolution solution;
    ASSERT_TRUE(solution.Create(document.first_child(), true));
    EXPECT_EQ(solution.m_type, ShootSolutionType::Shoot);
    EXPECT_TRUE(solution.m_bCleanShot);
    EXPECT_EQ(solution.m_fMaxHeight, N(4250));
    EXPECT_EQ(solution.m_vFinVel, Vector3::down);
    ASSERT_EQ(solution.m_ShootCurveList.size(), 2u);
    EXPECT_EQ(solution.m_ShootCurveList[0], ShootSolution::Curve(kHop));
    EXPECT_EQ(solution.m_ShootCurveList[1].GetCurveType(), ShootCurveType::CentrifugalCircle2);
}

TEST(ShootSolution, RefusesAnElementThatLacksSomethingAndThrowsOnAMalformedOne) {
    auto document = Document(
        "<fail><init><position>(0,0,0)</position><H0>4</H0></init><time>1</time>"
        "<fin><position>(0,0,0)</position><velocity>(0,0,0)</velocity><outVecFixed>(1,1,1)</outVecFixed></fin></fail>");
    pugi::xml_node node = document.first_child();
    // Curves, Para and type may be missing, as they are here.
    EXPECT_TRUE(ShootSolution().Create(node, false));
    // A curve with four values can't be read, which throws. A missing element, tested below, just
    // returns false, so a reader can skip that flight. The bad curve is removed first, so that the
    // missing element is the only thing wrong.
    node.append_child("curve").text().set("1/1/0/1");
    EXPECT_THROW(ShootSolution().Create(node, false), FormatError);
    node.remove_child("curve");
    node.child("fin").remove_child("outVecFixed");
    EXPECT_FALSE(ShootSolution().Create(node, false));
}

}  // namespace
