/*
 * Tests the grid of sectors in front of the basket, by which attackers keep apart. An index is
 * ring * 13 + column, with eight rings counted outwards and column 6 in the middle; -1 means
 * outside the grid. Update works out each player's sector and the taken sectors from the
 * positions, and makes attackers who meet propose to move. Bounce picks the sector where such a
 * player goes.
 */
#include "matchcore/ai/RoadPathManager.h"

#include "matchcore/engine/GameTime.h"
#include "tests/ai/AITest.h"

namespace hc {
namespace {

using IM::Number;

class RoadPathManagerTest : public AITest {
protected:
    IM::Vector3 At(double x, double z) { return {rim().x + N(x), Number::zero, rim().z + N(z)}; }
    void Update() { sectors.Update(*match.playerMgr); }

    RoadPathManager& sectors = *match.m_RoadPathManager;
};

TEST_F(RoadPathManagerTest, EverySectorHoldsItsOwnMiddle) {
    EXPECT_EQ(sectors.m_angleNum(), 13);
    ASSERT_EQ(sectors.SectorCount(), 104);
    for (const auto& sector : sectors.m_Sectors) {
        EXPECT_EQ(sectors.CalcSectorIdx(sector.center.x0z()), sector.idx) << sector.center.ToString();
    }
}

TEST_F(RoadPathManagerTest, PointsOutsideHaveNoSector) {
    EXPECT_EQ(sectors.CalcSectorIdx(rim()), -1);
    EXPECT_EQ(sectors.CalcSectorIdx(At(3, 0)), -1);  // on the line through the rim
    EXPECT_EQ(sectors.CalcSectorIdx(At(-3, 0)), -1);
    EXPECT_EQ(sectors.CalcSectorIdx(At(0, 1)), -1);  // behind the rim
    // The outermost ring, 7, ends between 9.4 and 9.5 m from the rim.
    EXPECT_EQ(sectors.CalcSectorIdx(At(0, -9.4)), 7 * 13 + 6);
    EXPECT_EQ(sectors.CalcSectorIdx(At(0, -9.5)), -1);
}

TEST_F(RoadPathManagerTest, AnAttackerHoldsTheSectorsAroundHisOwnADefenderOnlyHis) {
    Place(attacker(0), 0, -4);
    Place(defender(0), 4, -4);
    for (const int far : {1, 2}) {
        // Behind the rim there are no sectors, so these players take none.
        Place(attacker(far), 0, 1);
        Place(defender(far), 0, 1);
    }
    Update();
    const int32_t own = attacker(0).roadPathSectorIdx;
    EXPECT_EQ(own, 3 * 13 + 6);
    EXPECT_EQ(defender(1).roadPathSectorIdx, -1);
    // The order counts, since whole vectors are compared: the ring further out, his own ring, the
    // ring further in, and then the defender's single sector. With own = 45 the first three are
    // 57, 58 and 59.
    const std::vector<int32_t> around = {own + 12, own + 13, own + 14, own - 1,  own,
                                         own + 1,  own - 13, own - 12, own - 14, defender(0).roadPathSectorIdx};
    EXPECT_EQ(sectors.m_takenSectors, around);

    // A player at the edge of the grid has fewer sectors around him.
    const auto& edge = sectors.m_Sectors[3 * 13];
    attacker(0).set_position(edge.center.x0z());
    Update();
    // In column 0, three rings of two columns remain, and the defender adds one.
    EXPECT_EQ(sectors.m_takenSectors.size(), 6u + 1u);
}

TEST_F(RoadPathManagerTest, AttackersWhoMeetMakeRoomOnceASecond) {
    // Plenty of time is left, so the clocks don't keep the attackers from moving apart.
    match.m_gameTime->remainingTime = Number::FromInt(100);
    match.m_gameTime->set_m_count24Time(Number::FromInt(18));
    Place(attacker(0), 0, -4);
    Place(attacker(1), 1, -4);
    Place(attacker(2), 0, 1);
    for (int i = 0; i < 3; ++i) Place(defender(i), 0.5, -4);
    TakeProposals(attacker(0));
    const uint64_t before = draws();
    Update();
    EXPECT_EQ(draws() - before, 4u);  // two random numbers for each attacker, none for defenders
    EXPECT_EQ(TakeProposals(attacker(0)), Proposals{"ePositioning 100"});
    // No time has passed since they last made room, so nothing is drawn.
    Update();
    EXPECT_EQ(draws() - before, 4u);

    // Shortly before the shot clock runs out, attackers don't move apart.
    const Number second = Number::Raw(1025);
    for (int i = 0; i < 2; ++i) attacker(i).m_aiMgr->Update(second);
    match.m_gameTime->set_m_count24Time(Number::two);
    TakeProposals(attacker(0));
    Update();
    EXPECT_EQ(TakeProposals(attacker(0)), Proposals{});
    // No more time passes before this Update, so the one refused at two seconds can't have started
    // the wait anew.
    match.m_gameTime->set_m_count24Time(Number::FromInt(4));
    Update();
    EXPECT_EQ(TakeProposals(attacker(0)), Proposals{"ePositioning 100"});
}

TEST_F(RoadPathManagerTest, PlayerMakesRoomByMovingThreeToFiveColumnsAway) {
    // All 13 columns of rings 6 and 7.
    const RoadPathSectorArea outer = {.start = {0, 6}, .range = {13, 2}};
    const auto& met = sectors.m_Sectors[3 * 13 + 6];
    for (const bool isRight : {false, true}) {
        Place(attacker(0), isRight ? 0.5 : -0.5, -4);
        std::set<int32_t> columns, rings;
        // Fifty tries make it very unlikely that a possible column or ring is missed.
        for (int i = 0; i < 50; ++i) {
            // Set by hand before each call, so that every Bounce starts from the same column. From
            // column 4, three to five columns away are 1, 0 and -1; from 11 they are 14 to 16.
            // Those past the edge end in the outermost column, 0 or 12.
            attacker(0).roadPathSectorIdx = 3 * 13 + (isRight ? 4 : 11);
            const auto& target = sectors.Bounce(attacker(0), met, outer, rim(), *match.m_random);
            columns.insert(target.idx % 13);
            rings.insert(target.idx / 13);
        }
        EXPECT_EQ(columns, (isRight ? std::set<int32_t>{0, 1} : std::set<int32_t>{12}));
        EXPECT_EQ(rings, (std::set<int32_t>{6, 7}));
    }
}

}  // namespace
}  // namespace hc
