// Functions with which developers and their scripts draw shapes into the scene for one frame. They draw nothing unless
// a developer tool has set Gizmos::isWanted. Angles are in degrees.
#pragma once

#include <cstdint>
#include <vector>

#include "stage/maths/Colour.h"
#include "stage/maths/Vector.h"

namespace hc {

namespace GameUtils {

void DrawWireArc(const Vector3& centre, const Vector3& axis, const Vector3& start, float angle, float radius,
                 const Colour& colour);
// Draws rays and arcs on the floor, in the shape of a three-point line: round in the middle, straight on both sides.
// `straightCount` is the number of angles on each straight side. 0 degrees is the direction of +x, and 90 degrees that
// of -z. `distances` must begin with 0 and be evenly spaced.
void DrawSectors(const Vector3& centre, const std::vector<float>& angles, const std::vector<float>& distances,
                 int32_t straightCount, const Colour& colour);

}  // namespace GameUtils

namespace Utilities {

// Draws a circle on the floor as a polygon with `sections` sides, of which it needs at least three.
void DrawCycle(const Vector3& centre, float radius, int32_t sections);

}  // namespace Utilities

}  // namespace hc
