/*
 * Checks how a flight is chosen from the table. The fixture first reads the common settings and
 * then the flights of sectors 4 and 5, both as XML text. A position relative to the rim gives a
 * sector, and the wanted result, shot type, cleanness and random numbers pick one of its flights.
 * Ids show which flight was chosen: they are the sector times 1000 plus a running number that
 * counts hits first and misses after them.
 */
#include "matchcore/flights/ShootSolutionManager.h"

#include <gtest/gtest.h>

#include "base/Errors.h"
#include "base/Format.h"

using namespace hc;
using IM::Number;
using IM::Vector3;

namespace {

constexpr Vector3 kRimCenter = {Number::zero, Number::FromInt(3), Number::FromInt(12)};

// Two distances and two angles cut the court into three rings of three parts each. The three
// height ranges adjoin, so 3.5 and 4 are limits of two ranges.
std::string SetText(const char* rates) {
    return Format(
        "<root><cleanRate><min>0.1</min><max>0.9</max></cleanRate>"
        "<distance_range><distance>2</distance><distance>4</distance></distance_range>"
        "<angle_range><angle>60</angle><angle>120</angle></angle_range>"
        "<reBoundH><high><min>4</min><max>9</max></high><middle><min>3.5</min><max>4</max></middle>"
        "<low><min>0</min><max>3.5</max></low></reBoundH><reboundHRate>{0}</reboundHRate></root>",
        rates);
}

// The first value of Para tells whether the shot is clean, and the last is the height that decides
// the kind of rebound. H0 is the same for all these flights and plays no part in the choice.
std::string Solution(const char* name, int type, bool clean, const char* height) {
    return Format(
        "<{0}><init><position>(0,0,0)</position><H0>4</H0><Para>{2}/False/False/False/0/0/3/3/0/1/0/{3}</Para></init>"
        "<time>1</time><type>{1}</type><fin><position>(0,0,0)</position><velocity>(0,0,0)</velocity>"
        "<outVecFixed>(1,1,1)</outVecFixed></fin></{0}>",
        name, type, clean, height);
}

// Smaller z is closer to the court: At(0, 3) has z = 12 - 3 = 9.
Vector3 At(Number right, Number towardsCourt) {
    return {kRimCenter.x + right, Number::zero, kRimCenter.z - towardsCourt};
}

class ShootSolutionManagerTest : public testing::Test {
protected:
    ShootSolutionManagerTest() {
        table.ReadShootSolution(SetText("<rate><high>0.2</high><middle>0.5</middle><low>0.3</low></rate>"));
        // The order fixes the ids that the tests expect: 4000 is the clean hit, 4001 the other
        // hit, and 4002 to 4004 are the misses with a high, middle and low rebound.
        const std::string sector = "<root>" + Solution("success", 0, true, "4") + Solution("success", 0, false, "4") +
                                   Solution("fail", 0, false, "4.5") + Solution("fail", 0, false, "3.7") +
                                   Solution("fail", 0, false, "3.2") + "</root>";
        table.ReadShootSolutionSector(4, sector);
        table.ReadShootSolutionSector(5, "<root>" + Solution("success", 0, true, "4") + "</root>");
    }

    ShootSolutionManager table;
    const Vector3 inSector4 = At(Number::zero, Number::FromInt(3));
};

TEST_F(ShootSolutionManagerTest, CutsTheCourtIntoSectors) {
    struct Case {
        Vector3 position;
        int32_t sector;
    };
    constexpr Number kTwo = Number::two;
    constexpr Number kFive = Number::FromInt(5);
    for (const auto& [position, sector] :
         {Case{inSector4, 4}, Case{At(Number::zero, kTwo), 1}, Case{At(-kFive, Number::zero), 6},
          Case{At(kFive, Number::zero), 8}, Case{At(-kFive, Number::one), 6}, Case{At(-kFive, -Number::one), 6}}) {
        EXPECT_EQ(table.CalcSectorIdx(kRimCenter, position), sector) << position.ToString();
    }
}

TEST_F(ShootSolutionManagerTest, SelectingFlightDrawsTwoRandomNumbers) {
    IM::Random random(5);
    const auto* hit = table.GetShootSolution(random, kRimCenter, inSector4, true, ShootSolutionType::Shoot, true);
    ASSERT_TRUE(hit);
    EXPECT_EQ(hit->m_id, 4000);
    EXPECT_EQ(random.drawCount(), 2u);

    // The distance is the square root of 10, about 3.16, so this is the middle ring. The position
    // is far to the right, which makes it 1 * 3 + 2 = 5.
    const Vector3 onlyHits = At(Number::FromInt(3), Number::one);
    ASSERT_EQ(table.CalcSectorIdx(kRimCenter, onlyHits), 5);
    EXPECT_FALSE(table.GetShootSolution(random, kRimCenter, onlyHits, false, ShootSolutionType::Shoot, false));
    EXPECT_EQ(random.drawCount(), 3u) << "The list of misses is empty: only the rebound was drawn";
    // A sector without flights is noticed before anything is drawn, so the count stays at 3.
    EXPECT_FALSE(table.GetShootSolution(random, kRimCenter, kRimCenter, true, ShootSolutionType::Shoot, true));
    EXPECT_EQ(random.drawCount(), 3u) << "No file for this sector";
}

TEST_F(ShootSolutionManagerTest, FallsBackToOtherShotTypeOrCleanness) {
    IM::Random random(5);
    // The sector has no layups, so the search falls back to shots and still respects the wish for
    // a hit that isn't clean. Sector 5 below has just a clean hit, so there the cleanness gives
    // way.
    const auto* layup = table.GetShootSolution(random, kRimCenter, inSector4, true, ShootSolutionType::Layup, false);
    ASSERT_TRUE(layup);
    EXPECT_EQ(layup->m_id, 4001);
    const auto* bounce = table.GetShootSolution(random, kRimCenter, At(Number::FromInt(3), Number::one), true,
                                                ShootSolutionType::Shoot, false);
    ASSERT_TRUE(bounce);
    EXPECT_EQ(bounce->m_id, 5000);
}

// A random value decides the height of the rebound. If the middle rate is above the high one, as here, the values
// between the two rates give low rebounds.
TEST_F(ShootSolutionManagerTest, RandomValueDecidesReboundHeight) {
    for (int32_t seed = 1; seed < 400; ++seed) {
        IM::Random random(seed * 1000);
        // A second generator with the same seed shows in advance the value that the table will
        // draw first.
        IM::Random same(seed * 1000);
        const Number value = same.value();
        const bool isHigh = value < Number::Parts(0, 200);
        // The middle range begins at 0.5 and is as wide as the high rate, so it ends at 0.7. A
        // value of 0.1 gives 4002, 0.6 gives 4003, and 0.3 or 0.8 give 4004. The sum is formed
        // from the two rates because 0.7 itself is rounded to 1/1024 and could differ by a step.
        const bool isMiddle = value >= Number::Parse("0.5") && value < Number::Parse("0.5") + Number::Parse("0.2");
        const auto* miss =
            table.GetShootSolution(random, kRimCenter, inSector4, false, ShootSolutionType::Shoot, false);
        ASSERT_TRUE(miss);
        EXPECT_EQ(miss->m_id, isHigh ? 4002 : isMiddle ? 4003 : 4004) << value.ToString();
    }
}

TEST_F(ShootSolutionManagerTest, FindsFlightBySectorAndIndex) {
    // The index counts within the hits or the misses, not within the ids: index 1 of the misses is
    // 4003. Index 3 is past the end, sector 3 was never read, and negative numbers find nothing.
    EXPECT_EQ(table.GetShootSolution(4, false, 1)->m_id, 4003);
    EXPECT_FALSE(table.GetShootSolution(4, false, 3));
    EXPECT_FALSE(table.GetShootSolution(4, false, -1));
    EXPECT_FALSE(table.GetShootSolution(3, true, 0));
    EXPECT_FALSE(table.GetShootSolution(-1, true, 0));
}

TEST_F(ShootSolutionManagerTest, InvalidElementIsSkippedAndInvalidFileKeepsOldSector) {
    const std::string good = Solution("success", 0, true, "4");
    // The middle element lacks required parts. It is left out without using up an id, so the
    // second good flight gets 7001.
    table.ReadShootSolutionSector(7, "<root>" + good + "<success><time>1</time></success>" + good + "</root>");
    ASSERT_EQ(table.GetSector(7)->success.size(), 2u);
    EXPECT_EQ(table.GetSector(7)->success[1].m_id, 7001);
    // A height that isn't a number makes the whole text invalid. The sector is replaced after its
    // text was read completely, so both earlier flights remain.
    EXPECT_THROW(table.ReadShootSolutionSector(7, "<root>" + Solution("fail", 0, true, "high") + "</root>"), Error);
    EXPECT_EQ(table.GetSector(7)->success.size(), 2u);
    EXPECT_THROW(table.ReadShootSolution("<root/>"), FormatError);
}

}  // namespace
