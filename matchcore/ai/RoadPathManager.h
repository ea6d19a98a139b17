// The half court, divided into sectors so that computer players can share it: rings around the rim, crossed by columns.
// In two strips along the baseline the rings are straight.
//
// In every update of play, RoadPathManager records which players hold which sectors. A defender holds the sector in
// which he stands. An attacker also holds the sectors around it. If several players hold the same sector, their AIs are
// notified.
//
// Sectors are numbered ring by ring from the rim outwards. Within a ring they are numbered by their angle, beginning on
// the side of positive x.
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

// One sector. Also called RoadPathManager::Sector.
struct RoadPathSector {
    IM::Vector2 distance;   // inner and outer distance from the rim, along the edge with the smaller angle
    IM::Vector2 distance1;  // inner and outer distance from the rim, along the edge with the larger angle
    IM::Vector2 range;      // the angles of both edges, in degrees
    IM::Vector2 center;     // its centre on the floor: x and z
    std::vector<Player*> holders;
    int32_t idx = 0;
    bool nonArc = false;  // lies in one of the strips along the baseline
};

// A rectangle of sectors. Also called RoadPathManager::SectorArea.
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

    // `angle3pt` is the angle of the three-point arc in degrees. The arc is cut into `arcNum` columns, and each of the
    // two strips beside it into `nonArcNum`.
    void BuildSectors(const IM::Vector3& rim, IM::Number angle3pt, int32_t nonArcNum, int32_t arcNum, IM::Number range,
                      IM::Number sectorDistance, GameMatch& match);
    void Update(const PlayerManager& players);

    // Returns the index of a point's sector, or -1 outside the grid.
    int32_t CalcSectorIdx(const IM::Vector3& pos) const;
    // Whether the player stood in the area in the last update.
    bool InSectors(const SectorArea& area, const Player& player) const;
    // These return the favourite sectors of players of a position, and the sectors to which such players move when they
    // make room for others.
    const SectorArea& FavorSectors(core::PositionType position) const { return AreasOf(position).favor; }
    const SectorArea& BounceSectors(core::PositionType position) const { return AreasOf(position).bounce; }
    // Returns the sector to which a player moves after he has met somebody in `collideSector`. Draws one or two random
    // numbers.
    const Sector& Bounce(const Player& player, const Sector& collideSector, const SectorArea& area,
                         const IM::Vector3& shootTarget, IM::Random& random) const;

    // Gives a sector a name. A debug view can draw all sectors that have one.
    void AddDrawSector(Name strSector, const Sector& toDraw) { m_drawSectors.GetOrAdd(strSector) = toDraw.idx; }

    int32_t m_angleNum() const { return static_cast<int32_t>(m_AngleList.size()); }  // columns
    int32_t SectorCount() const { return static_cast<int32_t>(m_Sectors.size()); }

    // ---- constant once built
    IM::Number m_angle;                 // angle of a column of the arc, in degrees
    IM::Number m_angleNonArc;           // angle of a column of the strips, in degrees
    IM::Number m_angleNorArcTotal;      // angle of a whole strip, in degrees
    IM::Number m_range;                 // outer radius of the arc's sectors
    IM::Number m_sectorDistance;        // depth of a ring
    IM::Number m_sectorDistanceNonArc;  // depth of a ring in the strips, along the baseline
    IM::Number m_totalDistanceNonArc;
    int32_t m_nonArcNum = 0;
    std::vector<IM::Number> m_DistanceList;  // distance from the rim at which each ring begins
    std::vector<IM::Number> m_AngleList;     // angle at which each column begins
    IM::Vector3 m_rim;                       // the rim's position on the floor

    // ---- as of the last update
    std::vector<Sector> m_Sectors;
    std::vector<int32_t> m_takenSectors;  // sectors that somebody holds, in the order of taking
    NameMap<int32_t> m_drawSectors;       // indices of the named sectors, for the debug view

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
