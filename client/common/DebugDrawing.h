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
// Draws rays and arcs on the floor, shaped like a three-point line: round in the middle, and straight for the first and
// the last `straightCount` angles. Angles turn from +x (0 degrees) towards -z (90 degrees). Distances must begin with 0
// and be evenly spaced.
void DrawSectors(const Vector3& centre, const std::vector<float>& angles, const std::vector<float>& distances,
                 int32_t straightCount, const Colour& colour);

}  // namespace GameUtils

namespace Utilities {

// Draws a circle on the floor as a polygon with `sections` sides, of which it needs at least three.
void DrawCycle(const Vector3& centre, float radius, int32_t sections);

}  // namespace Utilities

}  // namespace hc
