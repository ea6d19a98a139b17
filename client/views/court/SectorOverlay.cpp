/*
 * Draws line segments and arcs through Gizmos from the current state of the match's
 * RoadPathManager and PlayGround, and stores nothing between calls. DrawSectorOverlay() passes
 * over the sectors up to three times. A sector that is taken or marked is therefore drawn again in
 * its other colour, after the blue pass.
 */
#include "client/views/court/SectorOverlay.h"

#include "client/views/ViewSpace.h"
#include "matchcore/ai/RoadPathManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayGround.h"
#include "stage/effects/Gizmos.h"

namespace hc {

namespace {

constexpr Colour kBlue = {0, 0, 1, 1};
constexpr Colour kWhite = {1, 1, 1, 1};
constexpr float kOverFloor = 0.05f;

// A sector has two straight sides that point away from the rim at the angles range.x and range.y,
// and two edges that join them. If nonArc is set, the edges are straight and the second side takes
// its own distances from distance1. Otherwise both sides share `distance`, and the edges are arcs
// around the rim.
void DrawSector(const RoadPathManager& grid, const RoadPathSector& sector, const Colour& colour) {
    Gizmos& gizmos = Gizmos::Instance();
    const Vector3 rim = ToStage(grid.m_rim) + Vector3::up * kOverFloor;
    // Angles are in degrees around the vertical axis, and 0 points along Vector3::right.
    const Vector3 first = Quaternion::AngleAxis(ToFloat(sector.range.x), Vector3::up) * Vector3::right;
    const Vector3 second = Quaternion::AngleAxis(ToFloat(sector.range.y), Vector3::up) * Vector3::right;
    const IM::Vector2& along = sector.distance;
    const IM::Vector2& alongSecond = sector.nonArc ? sector.distance1 : sector.distance;

    gizmos.DrawLine(rim + first * ToFloat(along.x), rim + first * ToFloat(along.y), colour);
    gizmos.DrawLine(rim + second * ToFloat(alongSecond.x), rim + second * ToFloat(alongSecond.y), colour);
    // The first pair joins the x ends of the two sides, the second pair their y ends.
    for (const auto& [from, to] : {std::pair(along.x, alongSecond.x), std::pair(along.y, alongSecond.y)}) {
        if (sector.nonArc) {
            gizmos.DrawLine(rim + first * ToFloat(from), rim + second * ToFloat(to), colour);
        } else {
            // The arc starts at the first side and spans the grid's common m_angle, so it ends at
            // the second side if `range` is that wide.
            gizmos.DrawWireArc(rim, Vector3::up, first, ToFloat(grid.m_angle), ToFloat(from), colour);
        }
    }
}

void DrawSpecialArea(const PlayGround& ground) {
    const Vector3 size = ToStage(ground.mSpecialHalfSize);
    const float endLine = ToFloat(ground.mHalfSize.y);
    // size.y is half the depth of the area. With the end line at 14 and size.y at 3, the front
    // lies at 14 - 2 * 3 = 8. The half width is size.x at the front and size.z at the end line,
    // which makes a trapezium.
    const float front = endLine - 2 * size.y;
    const Vector3 corners[] = {{-size.z, kOverFloor, endLine},
                               {-size.x, kOverFloor, front},
                               {size.x, kOverFloor, front},
                               {size.z, kOverFloor, endLine}};
    for (size_t i = 0; i < std::size(corners); ++i) {
        Gizmos::Instance().DrawLine(corners[i], corners[(i + 1) % std::size(corners)], kWhite);
    }
}

}  // namespace

void DrawSectorOverlay(const GameScene& scene) {
    const RoadPathManager& grid = *scene.match.m_RoadPathManager;
    // The taken and the marked sectors are stored as indexes into m_Sectors.
    const auto sectorAt = [&](int32_t index) -> auto& {
        return grid.m_Sectors[static_cast<size_t>(index)];
    };

    for (const RoadPathSector& sector : grid.m_Sectors) DrawSector(grid, sector, kBlue);
    for (const int32_t index : grid.m_takenSectors) DrawSector(grid, sectorAt(index), GameUtils::red);
    for (const auto& [name, index] : grid.m_drawSectors) DrawSector(grid, sectorAt(index), kWhite);
    DrawSpecialArea(*scene.mGround);
}

}  // namespace hc
