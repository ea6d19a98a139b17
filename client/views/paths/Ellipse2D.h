// An ellipse whose axes lie along x and y.
#pragma once

#include "stage/maths/Vector.h"

namespace hc {

struct Ellipse2D {
    Vector2 vPos;
    Vector2 vExtends = {2, 1};  // half of each axis

    void Set(Vector2 centre, Vector2 extents) { *this = {centre, extents}; }
    bool IsPointInside(Vector2 point) const;
    Vector2 GetRandomPoint() const;
    Vector2 GetPointForDegree(int degrees) const;
    // Returns whether any part of the line between the two points lies inside the ellipse.
    bool CheckCollision(Vector2 from, Vector2 to) const;
};

}  // namespace hc
