/*
 * Maps floor positions to sectors and tells computer players when they crowd one another.
 * BuildSectors() has to run first, because the other methods derive columns and rings from its
 * lists. Update() stores each player's sector index in the player himself, where InSectors() and
 * Bounce() read it, so both work with the last update and not with his present position. An index
 * is the ring times the number of columns, plus the column. CalcSectorIdx() and MakeSector() must
 * agree on this and on the shape of the strips.
 */
#include "matchcore/ai/RoadPathManager.h"

#include "base/Debug.h"
#include "matchcore/ai/AISystem.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/Team.h"
#include "matchcore/fixmath/Quaternion.h"
#include "matchcore/players/Player.h"
#include "matchcore/terms/MatchUtils.h"

namespace hc {

using IM::Math;
using IM::Number;
using IM::Vector2;
using IM::Vector3;

namespace {

// The sectors that an attacker holds: his own and those around it, as offsets of column and ring.
constexpr RoadPathSectorArea::Cells m_takenSectorRanges[] = {{-1, 1}, {0, 1},  {1, 1},  {-1, 0}, {0, 0},
                                                             {1, 0},  {0, -1}, {1, -1}, {-1, -1}};

}  // namespace

// ------------------------------------------------------------------------------------------------------------ building

void RoadPathManager::BuildSectors(const Vector3& rim, Number angle3pt, int32_t nonArcNum, int32_t arcNum, Number range,
                                   Number sectorDistance, GameMatch& match) {
    m_rim = MatchUtils::Horizontal(rim);
    m_angle = angle3pt / Number::FromInt(arcNum);
    m_range = range;
    m_sectorDistance = sectorDistance;
    // With an arc of 120 degrees, arcNum 6 and nonArcNum 2, a strip column has 60 / 4 = 15
    // degrees, a strip 30 and an arc column 20. That makes ten columns.
    m_angleNonArc = (Math::HALF_CIRCLE - angle3pt) / Number::FromInt(2 * nonArcNum);
    m_nonArcNum = nonArcNum;
    m_angleNorArcTotal = m_angleNonArc * Number::FromInt(nonArcNum);
    // The cosine lets the straight rings of a strip meet the round rings of the arc where the two
    // touch.
    m_sectorDistanceNonArc = sectorDistance * Math::Cos(Math::Deg2Rad(m_angleNorArcTotal));

    m_DistanceList.clear();
    const int32_t rings = (range / sectorDistance).round();
    for (int32_t i = 0; i < rings; ++i) m_DistanceList.push_back(Number::FromInt(i) * sectorDistance);
    m_totalDistanceNonArc = m_sectorDistanceNonArc * Number::FromInt(rings);

    m_AngleList.clear();
    const Number arcAngle = Number::FromInt(arcNum) * m_angle;
    for (int32_t i = 0; i < nonArcNum; ++i) m_AngleList.push_back(Number::FromInt(i) * m_angleNonArc);
    for (int32_t i = 0; i < arcNum; ++i) m_AngleList.push_back(m_angleNorArcTotal + Number::FromInt(i) * m_angle);
    // `i` carries on from the first strip, so only the arc has to be added. In the example above
    // these columns begin at 2 * 15 + 120 = 150 and at 165 degrees.
    for (int32_t i = nonArcNum; i < 2 * nonArcNum; ++i) {
        m_AngleList.push_back(Number::FromInt(i) * m_angleNonArc + arcAngle);
    }

    m_Sectors.clear();
    m_takenSectors.clear();
    m_drawSectors.Clear();
    m_drawSectors.Reserve(16);
    for (int32_t ring = 0; ring < rings; ++ring) {
        for (int32_t column = 0; column < m_angleNum(); ++column) m_Sectors.push_back(MakeSector(ring, column));
    }
    // Reserves memory now, so that no update has to allocate any.
    for (Sector& sector : m_Sectors) sector.holders.reserve(Player::MAX_PLAYERS);
    // Take() enters a sector only once per update, so this list can't outgrow the grid.
    m_takenSectors.reserve(m_Sectors.size());
    BuildFavorSectors();
}

RoadPathManager::Sector RoadPathManager::MakeSector(int32_t ring, int32_t column) const {
    const Number inner = Number::FromInt(ring);
    const Number outer = Number::FromInt(ring + 1);
    // In a strip the rings run parallel to the sideline. So their distance from the rim grows with the angle between
    // `edge` and the baseline.
    const auto alongStrip = [&](int32_t edge) {
        // At edge 0 this is the plain strip depth. At edge m_nonArcNum the cosine cancels the one
        // in BuildSectors() and leaves m_sectorDistance.
        const Number depth = m_sectorDistanceNonArc / Math::Cos(Math::Deg2Rad(m_angleNonArc * Number::FromInt(edge)));
        return Vector2{inner * depth, outer * depth};
    };
    const int32_t columns = m_angleNum();
    const int32_t fromLeft = columns - column;
    Sector sector;
    sector.idx = ring * columns + column;
    sector.nonArc = column < 2 || column >= columns - 2;
    if (column < m_nonArcNum) {
        sector.distance = alongStrip(column);
        sector.distance1 = alongStrip(column + 1);
        sector.range = {m_angleNonArc * Number::FromInt(column), m_angleNonArc * Number::FromInt(column + 1)};
    } else if (fromLeft <= m_nonArcNum) {
        // The left strip mirrors the right one, so its edges count down towards the baseline. Of
        // ten columns, column 8 has `fromLeft` 2 and lies between edges 2 and 1, at 150 to 165
        // degrees.
        sector.distance = alongStrip(fromLeft);
        sector.distance1 = alongStrip(fromLeft - 1);
        sector.range = {Math::HALF_CIRCLE - m_angleNonArc * Number::FromInt(fromLeft),
                        Math::HALF_CIRCLE - m_angleNonArc * Number::FromInt(fromLeft - 1)};
    } else {
        const int32_t arcColumn = column - m_nonArcNum;
        sector.distance = sector.distance1 = {inner * m_sectorDistance, outer * m_sectorDistance};
        sector.range = {Number::FromInt(arcColumn) * m_angle + m_angleNorArcTotal,
                        Number::FromInt(arcColumn + 1) * m_angle + m_angleNorArcTotal};
    }
    const Number middle = (sector.range.x + sector.range.y) * Number::half;
    const Vector3 direction = IM::Quaternion::AngleAxis(middle, Vector3::up) * Vector3::right;
    // The centre lies at the mean of the four corner distances. In ring 2 of an arc with rings 1
    // deep, that is (2 + 3 + 2 + 3) * 0.25 = 2.5.
    const Number distances = sector.distance.x + sector.distance.y + sector.distance1.x + sector.distance1.y;
    sector.center = (direction * distances * Number::Parts(0, 250) + m_rim).xz();
    return sector;
}

// Reads the numbers of columns and rings, so both lists must be filled before. Each area spans all
// columns; positions differ only in their rings. Bounce() doesn't check these rings against the
// grid: the area {3, 4} reaches ring 6, so it needs at least seven rings.
void RoadPathManager::BuildFavorSectors() {
    const int32_t columns = m_angleNum();
    const auto rings = static_cast<int32_t>(m_DistanceList.size());
    const auto area = [columns](int32_t firstRing, int32_t count) {
        return SectorArea{{0, firstRing}, {columns, count}};
    };
    const auto areasOf = [this](core::PositionType position) -> PositionAreas& {
        return m_areas[static_cast<size_t>(position)];
    };
    // Positions that aren't set below keep the whole grid.
    m_areas.fill({area(0, rings), area(0, rings)});
    areasOf(core::PositionType::PT_C) = {area(0, 3), area(0, 5)};
    areasOf(core::PositionType::PT_PF) = {area(2, 2), area(1, 4)};
    areasOf(core::PositionType::PT_SF) = {area(4, 2), area(3, 4)};
    areasOf(core::PositionType::PT_PG) = areasOf(core::PositionType::PT_SG) = {area(rings - 2, 2), area(rings - 3, 3)};
}

const RoadPathManager::PositionAreas& RoadPathManager::AreasOf(core::PositionType position) const {
    const auto place = static_cast<size_t>(position);
    // A position outside the table gets the areas of entry 0.
    return m_areas[place < m_areas.size() ? place : 0];
}

// --------------------------------------------------------------------------------------------------- where players are

int32_t RoadPathManager::CalcSectorIdx(const Vector3& pos) const {
    const Vector3 fromRim = MatchUtils::Horizontal(pos - m_rim);
    // Points on the line through the rim, parallel to the baseline, are outside the grid. To the left of the rim their
    // angle is 180 degrees, but a rounding error makes it slightly smaller, so the test below would accept them.
    if (fromRim.z == Number::zero) return -1;
    const Number angle = Vector3::FromToAngle(Vector3::right, fromRim.normalized());
    if (angle <= Number::zero || angle >= Math::HALF_CIRCLE) return -1;

    int32_t ring, column;
    const bool isRightStrip = angle <= m_angleNorArcTotal;
    if (isRightStrip || angle >= Math::HALF_CIRCLE - m_angleNorArcTotal) {
        // Rings of a strip are straight, so x alone decides the ring, whatever the angle. This
        // takes pos.x and not the offset from m_rim, which presumes a rim at x = 0.
        if (Math::Abs(pos.x) >= m_totalDistanceNonArc) return -1;
        ring = ((isRightStrip ? pos.x : -pos.x) / m_sectorDistanceNonArc).floor();
        column = isRightStrip ? (angle / m_angleNonArc).floor()
                              : m_angleNum() - 1 - ((Math::HALF_CIRCLE - angle) / m_angleNonArc).floor();
    } else {
        // With the example grid and rings 1 deep, a point at 75 degrees and distance 3.4 is in
        // ring 3 and column floor(45 / 20) + 2 = 4, which gives index 34.
        const Number distance = fromRim.magnitude();
        if (distance >= m_range) return -1;
        ring = (distance / m_sectorDistance).floor();
        column = ((angle - m_angleNorArcTotal) / m_angle).floor() + m_nonArcNum;
    }
    const int32_t index = column + ring * m_angleNum();
    // BuildSectors() rounds the number of rings. With a range of 8.4 and a depth of 1 there are 8
    // rings, so a distance of 8.2 passes the test above but yields ring 8, behind the last sector.
    if (index >= 0 && index < SectorCount()) return index;
    Debug::AssertFormat(false, "CalcSectorIdx, error index: {0} pos:{1}", index, pos);
    return -1;
}

bool RoadPathManager::InSectors(const SectorArea& area, const Player& player) const {
    if (player.roadPathSectorIdx < 0) return false;
    const int32_t column = player.roadPathSectorIdx % m_angleNum();
    const int32_t ring = player.roadPathSectorIdx / m_angleNum();
    return column >= area.start.x && column < area.start.x + area.range.x && ring >= area.start.y &&
           ring < area.start.y + area.range.y;
}

void RoadPathManager::Update(const PlayerManager& players) {
    // Clears just the sectors held last time. The list names them, so it must be emptied
    // afterwards.
    for (const int32_t index : m_takenSectors) m_Sectors[static_cast<size_t>(index)].holders.clear();
    m_takenSectors.clear();
    for (Player* player : players) {
        const int32_t index = player->roadPathSectorIdx = CalcSectorIdx(player->position());
        if (index == -1) continue;
        const int32_t column = index % m_angleNum();
        const int32_t ring = index / m_angleNum();
        if (player->m_team->m_role != MatchRole::eOffense) {
            Take(*player, column, ring);
            continue;
        }
        // Cells beyond the edge are dropped by Take(): in column 0 of ring 0 four of the nine
        // remain.
        for (const auto& [columns, rings] : m_takenSectorRanges) Take(*player, column + columns, ring + rings);
    }
    // Runs after all players have been entered, so every AI sees the full list of holders.
    // Team-mates count as well: two attackers in the same ring, two columns apart, share three
    // sectors, and each is notified once for each of them. A handler mustn't change the holders or
    // m_takenSectors, because both are being iterated.
    for (const int32_t index : m_takenSectors) {
        Sector& sector = m_Sectors[static_cast<size_t>(index)];
        if (sector.holders.size() < 2) continue;
        for (const Player* holder : sector.holders) {
            if (holder->m_bIsAI()) holder->m_aiMgr->OnSectorCollided(sector);
        }
    }
}

// Takes column and ring instead of an index, because a neighbour beyond the last column would
// otherwise wrap into the next ring.
void RoadPathManager::Take(Player& player, int32_t column, int32_t ring) {
    if (column < 0 || column >= m_angleNum() || ring < 0 || ring >= static_cast<int32_t>(m_DistanceList.size())) return;
    const int32_t index = ring * m_angleNum() + column;
    Sector& sector = m_Sectors[static_cast<size_t>(index)];
    // Must come before the push below: an empty list shows that the sector isn't in m_takenSectors
    // yet, which keeps that list free of duplicates.
    if (sector.holders.empty()) m_takenSectors.push_back(index);
    sector.holders.push_back(&player);
}

const RoadPathManager::Sector& RoadPathManager::Bounce(const Player& player, const Sector& collideSector,
                                                       const SectorArea& area, const Vector3& shootTarget,
                                                       IM::Random& random) const {
    const Vector3 center = collideSector.center.x0z();
    const Vector3 toBasket = MatchUtils::HorizonalNormalized(shootTarget, center);
    const Vector3 across = IM::Quaternion::AngleAxis(Math::QTR_CIRCLE, Vector3::up) * toBasket;
    // Tells on which side of him the sector lies, seen along the line to the basket. If it is
    // exactly in line, he goes to the lower columns.
    const bool side = Vector3::Dot((center - player.position()).normalized(), across) > Number::zero;

    // An attacker holds one column on either side of his own, so three columns are the least at
    // which the old and the new area don't overlap.
    const auto columnStep = static_cast<int32_t>(3 + random.RandomInt() % 3);
    const int32_t column = player.roadPathSectorIdx % m_angleNum() + (side ? columnStep : -columnStep);
    int32_t ring = area.start.y;
    // An area without rings would mean a division by zero.
    if (area.range.y >= 1) ring += static_cast<int32_t>(random.RandomInt() % area.range.y);
    // Near the edge the step gets shorter: in a grid of ten columns, 8 + 4 = 12 becomes 9.
    const int32_t index = Math::Clamp(column, area.start.x, area.start.x + area.range.x - 1) + m_angleNum() * ring;
    return m_Sectors[static_cast<size_t>(index)];
}

}  // namespace hc
