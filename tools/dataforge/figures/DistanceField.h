// Signed distance fields, and meshes made from them. A Field describes a solid shape: for any point, it returns the
// distance from the shape's surface, which is negative inside. Fields are combined by union, intersection and
// difference, with rounded seams, and MakeSurface() turns the result into triangles by surface nets.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "stage/maths/Vector.h"

namespace hc::sculpt {

using Field = std::function<float(const Vector3&)>;

// A rounded cone from one point to another, with a radius at each end; a ball if both points are the same.
Field Cone(const Vector3& from, const Vector3& to, float radiusFrom, float radiusTo);
// A limb from one point to another, whose radii are given at equal distances.
Field Limb(const Vector3& from, const Vector3& to, std::vector<float> radii);

Field Ball(const Vector3& centre, float radius);
Field Ellipsoid(const Vector3& centre, const Vector3& radii);
// The half of space that lies behind `point`, if `direction` is forward.
Field HalfSpace(const Vector3& point, const Vector3& direction);

Field Union(std::vector<Field> parts, float softness);
Field Intersection(Field a, Field b, float softness);  // the part that is in both
Field Difference(Field a, Field b, float softness);
Field Grown(Field body, float by);
// Scales a shape around `centre`, by a factor for each axis.
Field Stretched(Field body, const Vector3& centre, const Vector3& scale);

struct Surface {
    std::vector<Vector3> points;
    std::vector<Vector3> normals;
    std::vector<uint32_t> indices;  // clockwise when seen from outside
};
// Makes a mesh of the shape's surface within the box from `low` to `high`. Its triangles are about as large as `cell`.
Surface MakeSurface(const Field& body, const Vector3& low, const Vector3& high, float cell);

}  // namespace hc::sculpt
