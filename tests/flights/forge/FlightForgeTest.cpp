/*
 * Checks the flights that the forge computes for the match. They are computed once, written as
 * text and read back into a table, and most tests examine this table, so they see what a match
 * would see. The shots are followed in small steps through the computed curves and then as a loose
 * ball, to find out whether they go through the ring. Other tests check that each sector offers
 * enough choice, that the curves join without gaps and that the text is exact and always the same.
 */
#include "tools/dataforge/flights/FlightForge.h"

#include <gtest/gtest.h>

#include "matchcore/engine/UBasket.h"
#include "matchcore/flights/LoseBallSimulator.h"
#include "matchcore/flights/ShootSolutionManager.h"
#include "matchcore/flights/ShotFlight.h"
#include "tools/dataforge/flights/Hoop.h"

using namespace hc;
using IM::Number;
using IM::Vector3;

namespace {

constexpr int32_t kSectors = ShootSolutionManager::SECTOR_FILES;

// The flights of all sectors, computed once, and read back from their files as a match reads them.
struct Forged {
    // Keeps the flights both as they were computed, in `made`, and as they were read back, in
    // `table`. Comparing the two shows whether the text loses anything.
    Forged() {
        table.ReadShootSolution(FlightSetText());
        for (int32_t sector = 0; sector < kSectors; ++sector) {
            made.push_back(ForgeSector(sector));
            texts.push_back(SectorText(made.back()));
            table.ReadShootSolutionSector(sector, texts.back());
        }
    }

    ShootSolutionManager table;
    std::vector<SectorFlights> made;
    std::vector<std::string> texts;
};

const Forged& TheFlights() {
    // Created at the first call and shared by all tests of the program. It is const, so no test
    // can change the flights for the next one.
    static const Forged forged;
    return forged;
}

template <class Check>
void ForEachFlight(Check check) {
    for (int32_t sector = 0; sector < kSectors; ++sector) {
        for (const bool success : {true, false}) {
            for (const ShootSolution& flight : TheFlights().table.GetSector(sector)->list(success)) check(flight);
        }
    }
}

// Returns whether the ball passes down through the ring between two positions.
bool PassesRing(const Vector3& before, const Vector3& after) {
    const Number plane = Hoop::RIM.y;
    // The ball must be above the plane before and on or below it after, so each crossing counts
    // once and a ball on its way up doesn't count. The distance is measured at the later position,
    // which small steps keep close to the crossing.
    return before.y > plane && after.y <= plane && MatchUtils::HorizonalDistance(after, Hoop::RIM) < Hoop::RING_RADIUS;
}

// Follows a shot from `start` to the floor. Returns whether the ball passes down through the ring.
bool GoesIn(const ShootSolution& solution, const Vector3& start) {
    // Four raw steps are 1/256 second. A ball at 5 m/s moves about 2 centimetres in this time.
    constexpr Number kStep = Number::Raw(4);
    ShotFlight flight(&solution);
    flight.m_vStartPos = start;
    bool passed = false;
    Vector3 last = start;
    Number time;
    // Ends when the flight has no more position. `last` then holds the last point on the curves,
    // so a crossing between them and the free fall isn't lost.
    for (; const auto ball = flight.GetPosition(time); time += kStep) {
        passed |= PassesRing(last, *ball);
        last = *ball;
    }
    // A new simulation has the usual gravity of a match.
    const ShootSimulation simulation;
    LoseBallSimulator loose(simulation);
    // The time starts at zero again, because the loose ball begins where the curves end. The
    // window is empty, since the position depends only on its end and the contacts aren't needed.
    // Half a metre is far below the ring, so there is no need to wait until the ball rests.
    for (time = Number::zero; last.y > Number::half; time += kStep) {
        const Vector3 ball = loose.DoSimulate(solution.m_vFinPos, solution.m_vFinVel, time, time).vecPos;
        passed |= PassesRing(last, ball);
        last = ball;
    }
    return passed;
}

TEST(FlightForge, HitsPassDownThroughTheRingAndMissesDoNot) {
    size_t count = 0;
    ForEachFlight([&](const ShootSolution& flight) {
        // Shots begin at the position for which the flight was computed, and at others in the same sector.
        const Vector3 toRim = MatchUtils::Horizontal(Hoop::RIM - flight.m_vInitPos);
        // The cross product is horizontal, at a right angle to the direction of the shot and just
        // as long. A shot from 4 metres is thus also tried 1 metre to either side and 0.6 metres
        // closer. The shifts grow with the distance, as the sectors do.
        const Vector3 aside = Vector3::Cross(Vector3::up, toRim) * Number::Parts(0, 250);
        for (const Vector3& moved : {Vector3::zero, toRim * Number::Parts(0, 150), aside, -aside}) {
            EXPECT_EQ(GoesIn(flight, flight.m_vInitPos + moved), flight.m_bSuccess) << flight.m_id;
        }
        ++count;
    });
    // Without this check the test would also pass if there were no flights at all.
    EXPECT_GT(count, 1000u);
}

TEST(FlightForge, EverySectorHasEveryKindOfShotAndLayup) {
    const auto& table = TheFlights().table;
    ASSERT_EQ(table.sectorCount(), kSectors);
    ASSERT_EQ(table.reBoundHRateBySector.size(), 6u);
    // If the middle rate were above the high one, random values between them would give low
    // rebounds.
    for (const auto& [high, middle, low] : table.reBoundHRateBySector) EXPECT_LE(middle, high);
    for (int32_t sector = 0; sector < kSectors; ++sector) {
        for (const auto type : {ShootSolutionType::Shoot, ShootSolutionType::Layup}) {
            const std::string where = Format("sector {0}, {1}", sector, type);
            const auto count = [&](bool success, auto is) {
                const auto& list = table.GetSector(sector)->list(success);
                return std::count_if(list.begin(), list.end(),
                                     [&](const ShootSolution& s) { return s.m_type == type && is(s); });
            };
            // Clean hits and hits that bounce in are counted separately, so a flight marked as
            // both, or as neither, satisfies neither check.
            EXPECT_GE(count(true, [](auto& s) { return s.m_bCleanShot && !s.m_BounceIn; }), 1) << where;
            EXPECT_GE(count(true, [](auto& s) { return s.m_BounceIn && !s.m_bCleanShot; }), 1) << where;
            for (const RangeValue& band : table.reBoundHByType) {
                // Both limits belong to the band, so a height exactly on a common limit counts for
                // two bands.
                const auto isInBand = [&](auto& s) { return band.min <= s.m_fMaxHeight && s.m_fMaxHeight <= band.max; };
                EXPECT_GE(count(false, isInBand), 1) << where << ", rebounds above " << band.min.ToString();
            }
        }
        // Lessons use the fourth miss of some sectors.
        const ShootSolution* lesson = table.GetShootSolution(sector, false, 3);
        ASSERT_TRUE(lesson);
        EXPECT_EQ(lesson->m_type, ShootSolutionType::Shoot);
    }
}

TEST(FlightForge, UsesSameBasketAsMatch) {
    // The forge works with constants, while the match derives rim and backboard from the position
    // of the basket. If they differed, the computed flights would miss the ring of the match.
    const UBasket basket({Number::zero, Number::zero, Number::Parts(12, 800)});
    EXPECT_EQ(basket.m_rim.center, Hoop::RIM);
    EXPECT_EQ(basket.m_rim.radius, Hoop::RING_RADIUS);
    EXPECT_EQ(basket.m_backboard.center.z, Hoop::BOARD_FACE);
}

// Each flight begins in its own sector, and each of its curves where the previous one ends.
TEST(FlightForge, FlightsStartInTheirSectorAndHaveNoGaps) {
    ForEachFlight([](const ShootSolution& flight) {
        // An id contains its sector: 4003 / 1000 = 4.
        EXPECT_EQ(TheFlights().table.CalcSectorIdx(Hoop::RIM, flight.m_vInitPos), flight.m_id / 1000);
        Vector3 last = flight.m_vInitPos;
        Number time;
        for (const auto& curve : flight.m_ShootCurveList) {
            // Rounding may shift a joint by four raw steps, about 4 millimetres. A larger gap
            // would make the ball jump. The durations in contrast must add up exactly.
            EXPECT_LE((curve.GetPosition(Number::zero) - last).magnitude(), Number::Raw(4)) << flight.m_id;
            last = curve.GetPosition(curve.GetfTime());
            time += curve.GetfTime();
        }
        EXPECT_LE((flight.m_vFinPos - last).magnitude(), Number::Raw(4)) << flight.m_id;
        EXPECT_EQ(time, flight.m_fTime);
    });
}

TEST(FlightForge, FilesStoreFlightsExactly) {
    for (int32_t sector = 0; sector < kSectors; ++sector) {
        for (const bool success : {true, false}) {
            const auto& read = TheFlights().table.GetSector(sector)->list(success);
            const auto& made = success ? TheFlights().made[sector].success : TheFlights().made[sector].fail;
            // Reading skips incomplete flights, so a different size means that the forge wrote
            // one. It must also be checked before both lists are read with the same index.
            ASSERT_EQ(read.size(), made.size());
            for (size_t i = 0; i < read.size(); ++i) {
                // Compared without tolerance: the text must hold enough digits to restore every
                // raw value.
                EXPECT_EQ(read[i].m_ShootCurveList, made[i].m_ShootCurveList);
                EXPECT_EQ(read[i].m_vFinVel, made[i].m_vFinVel);
                EXPECT_EQ(read[i].m_fMaxHeight, made[i].m_fMaxHeight);
            }
        }
    }
}

// Every player's machine must have the same flights. After a change of the forge, replace the expected checksum.
TEST(FlightForge, TheFilesAreTheSameOnEveryMachine) {
    uint64_t digest = 14695981039346656037u;
    for (const std::string& text : TheFlights().texts) {
        // The result depends on the order of the bytes, so swapped sectors or flights change it
        // too. The cast makes it independent of whether char is signed, and overflow of the
        // unsigned product is well defined.
        for (const char c : text) digest = (digest ^ static_cast<uint8_t>(c)) * 1099511628211u;
    }
    EXPECT_EQ(digest, 16964043760918746076u);
}

}  // namespace
