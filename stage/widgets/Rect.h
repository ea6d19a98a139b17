// An axis-aligned rectangle in an object's space; y points up.
#pragma once

#include <algorithm>

#include "stage/maths/Vector.h"

namespace hc {

// Nothing forces left <= right or bottom <= top. With swapped edges width() or height() is
// negative, which suits spaces where y points down.
struct Rect {
    float left = 0, bottom = 0, right = 0, top = 0;

    static constexpr Rect Around(Vector2 centre, Vector2 size) {
        return {centre.x - size.x / 2, centre.y - size.y / 2, centre.x + size.x / 2, centre.y + size.y / 2};
    }

    constexpr float width() const { return right - left; }
    constexpr float height() const { return top - bottom; }
    constexpr Vector2 size() const { return {width(), height()}; }
    constexpr Vector2 centre() const { return {(left + right) / 2, (bottom + top) / 2}; }

    constexpr bool Contains(Vector2 p) const { return p.x >= left && p.x <= right && p.y >= bottom && p.y <= top; }
    constexpr bool Overlaps(const Rect& o) const {
        // The comparisons are strict, so rectangles that only share an edge don't overlap,
        // although Contains() accepts points on the edge.
        return left < o.right && o.left < right && bottom < o.top && o.bottom < top;
    }
    constexpr Rect Intersection(const Rect& o) const {
        const float l = std::max(left, o.left), b = std::max(bottom, o.bottom);
        // The size never falls below zero for rectangles that lie apart: 0 to 1 and 3 to 4 give
        // left 3 and right max(3, 1) = 3.
        return {l, b, std::max(l, std::min(right, o.right)), std::max(b, std::min(top, o.top))};
    }
    constexpr Rect Union(const Rect& o) const {
        // A default Rect() still counts as the point 0, 0 and stretches the result to it.
        return {std::min(left, o.left), std::min(bottom, o.bottom), std::max(right, o.right), std::max(top, o.top)};
    }
    constexpr Rect Moved(Vector2 by) const { return {left + by.x, bottom + by.y, right + by.x, top + by.y}; }

    friend constexpr bool operator==(const Rect&, const Rect&) = default;
};

}  // namespace hc
