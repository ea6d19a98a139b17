// The half court cut into sectors, so that computer players can share it: rings around the rim, crossed by columns, and
// along the baseline two strips that are cut straight. In every update of play it notes who holds which sectors (an
// attacker holds those around his own too) and tells the brains of players who hold the same one.
//
// Sectors are numbered ring by ring from the rim outwards, and in a ring by their angle, beginning on the side of
// positive x.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "base/Name.h"
#include "base/NameMap.h"
#include "matchcore/fixmath/Random.h"
#include "matchcore/fixmath/Vector3.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"

namespace hc {

class GameMatch;
class Player;
class PlayerManager;

// RoadPathManager::Sector
struct RoadPathSector {
    IM::Vector2 distance;   // inner and outer distance from the rim, along the edge of the lower angle
    IM::Vector2 distance1;  // and along the other edge
    IM::Vector2 range;      // the angles of both edges, in degrees
    IM::Vector2 center;     // a point of the floor
    std::vector<Player*> holders;
    int32_t idx = 0;
    bool nonArc = false;  // lies in one of the strips along the baseline
};

// RoadPathManager::SectorArea, a rectangle of sectors.
struct RoadPathSectorArea {
    // x counts columns, y counts rings.
    struct Cells {
        int32_t x, y;
    };
    Cells start;
    Cells range;
};

class RoadPathManager {
public:
    using Sector = RoadPathSector;
    using SectorArea = RoadPathSectorArea;

    // `angle3pt` is the angle of the three-point arc in degrees, cut into `arcNum` columns; each strip beside it has
    // `nonArcNum`.
    void BuildSectors(const IM::Vector3& rim, IM::Number angle3pt, int32_t nonArcNum, int32_t arcNum, IM::Number range,
                      IM::Number sectorDistance, GameMatch& match);
    void Update(const PlayerManager& players);

    // -1 for a point outside of the grid.
    int32_t CalcSectorIdx(const IM::Vector3& pos) const;
    // Where the player stood in the last update.
    bool InSectors(const SectorArea& area, const Player& player) const;
    // Where a position likes to stand, and where it goes to make room.
    const SectorArea& FavorSectors(core::PositionType position) const { return AreasOf(position).favor; }
    const SectorArea& BounceSectors(core::PositionType position) const { return AreasOf(position).bounce; }
    // The sector to which a player goes who met somebody in another. Draws once or twice.
    const Sector& Bounce(const Player& player, const Sector& collideSector, const SectorArea& area,
                         const IM::Vector3& shootTarget, IM::Random& random) const;

    // A view may draw the sectors that somebody named.
    void AddDrawSector(Name strSector, const Sector& toDraw) { m_drawSectors.GetOrAdd(strSector) = toDraw.idx; }

    int32_t m_angleNum() const { return static_cast<int32_t>(m_AngleList.size()); }  // columns
    int32_t SectorCount() const { return static_cast<int32_t>(m_Sectors.size()); }

    // ---- constant once built
    IM::Number m_angle;                 // of a column of the arc
    IM::Number m_angleNonArc;           // of a column of the strips
    IM::Number m_angleNorArcTotal;      // of a whole strip
    IM::Number m_range;                 // radius of the arc's part
    IM::Number m_sectorDistance;        // depth of a ring
    IM::Number m_sectorDistanceNonArc;  // the same in the strips, along the baseline
    IM::Number m_totalDistanceNonArc;
    int32_t m_nonArcNum = 0;
    std::vector<IM::Number> m_DistanceList;  // where each ring begins
    std::vector<IM::Number> m_AngleList;     // and each column
    IM::Vector3 m_rim;                       // on the floor

    // ---- as of the last update
    std::vector<Sector> m_Sectors;
    std::vector<int32_t> m_takenSectors;  // held by somebody, in the order in which they were taken
    NameMap<int32_t> m_drawSectors;

private:
    struct PositionAreas {
        SectorArea favor, bounce;
    };

    Sector MakeSector(int32_t ring, int32_t column) const;
    const PositionAreas& AreasOf(core::PositionType position) const;
    void BuildFavorSectors();
    void Take(Player& player, int32_t column, int32_t ring);

    std::array<PositionAreas, static_cast<size_t>(core::PositionType::PT_TOTAL)> m_areas{};
};

}  // namespace hc
