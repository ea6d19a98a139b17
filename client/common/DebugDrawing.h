// Shapes that a developer, or his script, draws into the scene for one frame. Nothing is drawn unless a tool has
// switched the stage's gizmos on. Angles are degrees.
#pragma once

#include <cstdint>
#include <vector>

#include "stage/maths/Colour.h"
#include "stage/maths/Vector.h"

namespace hc {

namespace GameUtils {

void DrawWireArc(const Vector3& centre, const Vector3& axis, const Vector3& start, float angle, float radius,
                 const Colour& colour);
// Rays and arcs over the floor, shaped like a three-point line: round in the middle, and straight over the first and the
// last `straightCount` angles. These count from the right; the distances go up in even steps from 0.
void DrawSectors(const Vector3& centre, const std::vector<float>& angles, const std::vector<float>& distances,
                 int32_t straightCount, const Colour& colour);

}  // namespace GameUtils

namespace Utilities {

// A circle on the floor, of three sections at least.
void DrawCycle(const Vector3& centre, float radius, int32_t sections);

}  // namespace Utilities

}  // namespace hc
