/*
 * Turns angles and radii into lines and arcs for Gizmos, and returns early while no tool wants
 * them. DirectionOnFloor() supplies the unit vectors from which both DrawSectors() and DrawCycle()
 * compute their points, so the two share one sense of rotation.
 */
#include "client/common/DebugDrawing.h"

#include <cmath>

#include "stage/effects/Gizmos.h"
#include "stage/maths/Quaternion.h"

namespace hc {

namespace {

constexpr Colour kWhite = {1, 1, 1, 1};

Vector3 DirectionOnFloor(float angle) {
    return Quaternion::AngleAxis(angle, Vector3::up) * Vector3::right;
}

}  // namespace

void GameUtils::DrawWireArc(const Vector3& centre, const Vector3& axis, const Vector3& start, float angle, float radius,
                            const Colour& colour) {
    if (Gizmos::Instance().isWanted) Gizmos::Instance().DrawWireArc(centre, axis, start, angle, radius, colour);
}

void GameUtils::DrawSectors(const Vector3& centre, const std::vector<float>& angles,
                            const std::vector<float>& distances, int32_t straightCount, const Colour& colour) {
    Gizmos& gizmos = Gizmos::Instance();
    const auto straight = static_cast<size_t>(straightCount);
    // distances[1] is read below, and at least one angle must remain between the two straight
    // sides. With 4 angles, `straightCount` can be at most 1.
    if (!gizmos.isWanted || distances.size() < 2 || straightCount < 0 || 2 * straight >= angles.size()) return;

    // The closing ray at 180 degrees is added here, so callers leave it out. With the angles 0,
    // 20, 90, 160 and one straight angle, the round part runs from rays[1] = 20 to rays[3] = 160.
    std::vector<float> rays = angles;
    rays.push_back(180);
    // One step beyond the last distance: {0, 2, 4} gives 2 * 3 = 6.
    const float outerRadius = distances[1] * static_cast<float>(distances.size());
    const float firstRound = rays[straight];
    const float lastRound = rays[angles.size() - straight];
    // The straight sides run at the x where the outermost arc begins.
    const float halfWidth = outerRadius * DirectionOnFloor(firstRound).x;
    for (size_t i = 0; i < rays.size(); ++i) {
        const Vector3 direction = DirectionOnFloor(rays[i]);
        const bool isRound = i >= straight && i < angles.size() - straight;
        // Dividing by the direction's x stretches a straight ray until it meets the side line at
        // `halfWidth`. A round ray simply ends on the outer arc.
        gizmos.DrawLine(centre, centre + direction * (isRound ? outerRadius : std::abs(halfWidth / direction.x)),
                        colour);
    }

    std::vector<float> radii = distances;
    radii.push_back(outerRadius);
    for (const float radius : radii) {
        gizmos.DrawWireArc(centre, Vector3::up, DirectionOnFloor(firstRound), lastRound - firstRound, radius, colour);
        // Extends both ends of the arc parallel to the z axis, down to the line through the
        // centre.
        for (const float angle : {firstRound, lastRound}) {
            const Vector3 end = DirectionOnFloor(angle) * radius;
            gizmos.DrawLine(centre + end, centre + Vector3::right * end.x, colour);
        }
    }
}

void Utilities::DrawCycle(const Vector3& centre, float radius, int32_t sections) {
    Gizmos& gizmos = Gizmos::Instance();
    if (!gizmos.isWanted || sections < 3) return;
    const auto cornerAt = [&](int32_t corner) {
        return centre + DirectionOnFloor(-360 * static_cast<float>(corner) / static_cast<float>(sections)) * radius;
    };
    // The last side ends at corner `sections`, which is -360 degrees and thus the first corner
    // again, so the polygon closes.
    for (int32_t corner = 0; corner < sections; ++corner)
        gizmos.DrawLine(cornerAt(corner), cornerAt(corner + 1), kWhite);
}

}  // namespace hc
