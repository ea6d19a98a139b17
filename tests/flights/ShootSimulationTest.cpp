/*
 * Checks the computation of shots at a basket and the developer modes that replace a flight from
 * the table. The fixture sets up rim and ball through Init(), then each test changes public
 * settings and computes a flight from `kStart`. One random generator with a fixed seed serves a
 * whole test, so repeated computations continue its sequence and still give the same results on
 * each run. ReplaceFlight() makes a ShotFlight point either to the computed solution or to a row
 * of the table.
 */
#include "matchcore/flights/ShootSimulation.h"

#include <gtest/gtest.h>

#include "matchcore/flights/ShootSolutionManager.h"
#include "matchcore/flights/ShotFlight.h"

using namespace hc;
using IM::Number;
using IM::Vector3;

namespace {

constexpr Vector3 kRim = {Number::zero, Number::Parts(3, 100), Number::Parts(12, 800)};
constexpr Number kRimRadius = Number::Parts(0, 236);
// Starts 3 metres to the side of the rim and 3.8 metres in front of it, at a height of 2 metres.
constexpr Vector3 kStart = {Number::FromInt(3), Number::two, Number::FromInt(9)};

class ShootSimulationTest : public testing::Test {
protected:
    ShootSimulationTest() { simulation.Init(kRim, kRimRadius, kBallRadius); }

    ShootSolution Compute() {
        // CalcShootSolution() fills the solution it is given, so each call starts with a fresh one
        // that holds no curves of an earlier flight.
        ShootSolution solution;
        simulation.CalcShootSolution(kStart, random, solution);
        return solution;
    }

    ShootSimulation simulation;
    IM::Random random{7};
};

TEST_F(ShootSimulationTest, FreeFallUsesTheMatchsGravity) {
    simulation.gFixed = Number::Parts(0, 900);
    const auto curve = simulation.CalculateShootCurve({Number::zero, Number::FromInt(3), Number::zero},
                                                      {Number::one, Number::two, Number::zero});
    // The curve stores each coordinate as a * t^2 + b * t + c. Thus b is the start velocity, c the
    // start position and a half the acceleration, here -0.5 * 9.8 * 0.9 = -4.41.
    EXPECT_EQ(curve.fX_b, Number::one);
    EXPECT_EQ(curve.fY_b, Number::two);
    EXPECT_EQ(curve.fY_c, Number::FromInt(3));
    EXPECT_NEAR(static_cast<double>(curve.fY_a), -0.5 * 9.8 * 0.9, 0.003);
}

TEST_F(ShootSimulationTest, ParabolaReachesTargetAndDrawsTwoRandomNumbers) {
    const Vector3 target = {Number::zero, Number::Parts(3, 50), Number::FromInt(12)};
    const auto curve = simulation.RandomParaCarve(kStart, target, Number::Parts(4, 700), random);
    // The number of draws matters as much as the curve: one draw more or less would shift every
    // later number of the same generator.
    EXPECT_EQ(random.drawCount(), 2u);
    EXPECT_NEAR(static_cast<double>(curve.GetHighestPosition().y), 4.7, 0.05);
    // Rounding in the coefficients and the time adds up along the path, so the end may lie up to
    // 0.2 from the target.
    const Vector3 end = curve.GetPosition(curve.fTime);
    EXPECT_LT((end - target).magnitude(), Number::Parts(0, 200));
}

TEST_F(ShootSimulationTest, WithoutBouncesAHitIsOneParabolaToTheCentre) {
    simulation.isSuccess = true;
    simulation.isAddMiddleState = false;
    const ShootSolution solution = Compute();
    ASSERT_EQ(solution.m_ShootCurveList.size(), 1u);
    EXPECT_TRUE(solution.m_bSuccess);
    EXPECT_LT(IM::Math::Abs(solution.m_vFinPos.x - kRim.x), Number::Parts(0, 10));
    EXPECT_LT(solution.m_vFinVel.y, Number::zero);
    const Number arrival = solution.m_ShootCurveList[0].GetFinalVec().magnitude();
    // The ball leaves the computed flight with a quarter of the speed at which it arrives.
    EXPECT_NEAR(static_cast<double>(solution.m_vFinVel.magnitude()), static_cast<double>(arrival) / 4, 0.02);
}

// Every combination of the developers' settings must give a finite flight, without an error.
TEST_F(ShootSimulationTest, EverySettingGivesAFlight) {
    // Each of the six bits switches one setting. For example, 5 is binary 000101 and sets
    // isSuccess and isOpenIn.
    for (int32_t bits = 0; bits < 64; ++bits) {
        simulation.isSuccess = bits & 1;
        simulation.isAddMiddleState = bits & 2;
        simulation.isOpenIn = bits & 4;
        simulation.isBounceIn = bits & 8;
        simulation.isForward = bits & 16;
        simulation.isRandomEnd = bits & 32;
        // Counts in thousandths, because Parts() takes whole and fractional part separately: 3290
        // becomes Parts(3, 290). With 32 heights for each of the 64 combinations, 2048 flights are
        // computed.
        for (int32_t height = 3200; height < 6000; height += 90) {
            simulation.H0 = Number::Parts(height / 1000, height % 1000);
            // Set again before each flight, so that every height starts with the same value.
            simulation.addUpForce = Number::zero;
            ShootSolution solution;
            ASSERT_NO_THROW(solution = Compute()) << bits << " at " << height;
            EXPECT_LE(solution.m_ShootCurveList.size(), 22u);
            EXPECT_GT(solution.m_fTime, Number::zero);
            EXPECT_EQ(solution.m_bSuccess, simulation.isSuccess);
        }
    }
}

TEST_F(ShootSimulationTest, CurveCanBeModifiedOnlyAfterStartIsStored) {
    using State = ShootSimulation::RecordState;
    // No start position is stored yet, so the request is ignored and the state stays None.
    simulation.SetRecordState(State::ModifyCurve);
    EXPECT_EQ(simulation.currentState(), State::None);
    simulation.initPos = kStart;
    simulation.SetRecordState(State::ModifyCurve);
    EXPECT_EQ(simulation.currentState(), State::ModifyCurve);
    simulation.EnterRecordState();
    EXPECT_EQ(simulation.currentState(), State::None);
    // Leaving the mode keeps the start position, so the curve can be modified again without
    // storing it anew.
    EXPECT_EQ(simulation.initPos, kStart);
}

TEST_F(ShootSimulationTest, DeveloperModesReplaceFlightWithoutChangingTable) {
    ShootSolutionManager table;
    // The only row of this table has no curves. An empty curve list therefore tells the row from a
    // computed flight, which always has some here.
    table.ReadShootSolutionSector(
        0,
        "<root><success><init><position>(0,0,0)</position><H0>4</H0></init><time>1</time><fin><position>(0,0,0)"
        "</position><velocity>(0,0,0)</velocity><outVecFixed>(1,1,1)</outVecFixed></fin></success></root>");
    const ShootSolution* row = table.GetShootSolution(0, true, 0);
    ShotFlight flight(row);
    const auto replace = [&] {
        return simulation.ReplaceFlight(table, kRim, kRimRadius, kBallRadius, kStart, random, flight);
    };
    ASSERT_TRUE(replace());
    // Without a developer mode the call succeeds and leaves the flight as it was.
    EXPECT_EQ(flight.get(), row);

    simulation.inEditeMode = true;
    ASSERT_TRUE(replace());
    // The flight now points to the solution inside the simulation, so the simulation must outlive
    // it. The row is shared by other shots and must stay unchanged.
    EXPECT_EQ(flight.get(), simulation.currentSolution());
    EXPECT_EQ(flight->m_vInitPos, kStart);
    EXPECT_FALSE(flight->m_ShootCurveList.empty());
    EXPECT_TRUE(row->m_ShootCurveList.empty());

    simulation.inEditeMode = false;
    simulation.inLockMode = true;
    // The sector has a single row, yet index 9 still finds it: a key index beyond the list is not
    // an error.
    simulation.keyIndex = 9;
    ASSERT_TRUE(replace());
    EXPECT_EQ(flight.get(), row);
    EXPECT_EQ(flight.m_vStartPos, kStart);
    simulation.successSector = false;
    // The table has no misses. A failed replacement returns false and keeps the previous flight,
    // so the ball still has a valid path.
    EXPECT_FALSE(replace());
    EXPECT_EQ(flight.get(), row);
}

}  // namespace
