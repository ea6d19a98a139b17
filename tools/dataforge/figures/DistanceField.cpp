/*
 * Builds shapes as functions that keep their own copies of their parameters, and turns such a
 * function into a mesh. MakeSurface() first samples the field into a Grid, then puts one point
 * into each cell whose corners lie on both sides of the surface, and at last joins the points of
 * neighbouring cells. The grid only tells where the surface is; exact points and normals come from
 * the field itself. Everything relies on values being negative inside, and zero counts as outside.
 */
#include "tools/dataforge/figures/DistanceField.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace hc::sculpt {

namespace {

// Returns the smaller of two distances. Where they differ by less than `softness`, the seam between the shapes is
// rounded.
float SoftMin(float a, float b, float softness) {
    // Without softness, the division below would be by zero.
    if (softness <= 0) return std::min(a, b);
    // The rounding is strongest where both distances are equal: for a = b = 1 and a softness of
    // 0.4, `overlap` is 1 and the result 1 - 0.1 = 0.9. It fades to nothing where they differ by
    // 0.4.
    const float overlap = std::max(softness - std::abs(a - b), 0.0f) / softness;
    return std::min(a, b) - overlap * overlap * softness * 0.25f;
}

// Measures the slope by central differences, which takes six evaluations of the field. The result
// isn't normalized, because PointInCell() needs its length.
Vector3 Gradient(const Field& body, const Vector3& p) {
    constexpr float kStep = 0.0005f;
    const Vector3 x = {kStep, 0, 0}, y = {0, kStep, 0}, z = {0, 0, kStep};
    return Vector3{body(p + x) - body(p - x), body(p + y) - body(p - y), body(p + z) - body(p - z)} / (2 * kStep);
}

// A field's values at the points of a grid. To save time, the field is evaluated at every point only near the surface.
// Elsewhere, all points of a block have the same value.
class Grid {
public:
    Grid(const Field& body, const Vector3& low, const Vector3& high, float cell) : m_low(low), m_cell(cell) {
        const Vector3 size = (high - low) / cell;
        // There is one point more than cells, and the last cell may reach beyond `high`. An extent
        // of 1 with cells of 0.3 gives 4 cells and 5 points.
        m_count = {static_cast<int>(std::ceil(size.x)) + 1, static_cast<int>(std::ceil(size.y)) + 1,
                   static_cast<int>(std::ceil(size.z)) + 1};
        m_values.resize(static_cast<size_t>(m_count[0]) * m_count[1] * m_count[2]);
        constexpr int kBlock = 4;
        // If the surface is farther than `reach` from a block's centre, it doesn't cross the block. `reach` is half the
        // block's diagonal, with a reserve because the distance from a flattened shape is only approximate.
        const float reach = kBlock * cell * 0.87f * 1.6f;
        for (int z = 0; z < m_count[2]; z += kBlock) {
            for (int y = 0; y < m_count[1]; y += kBlock) {
                for (int x = 0; x < m_count[0]; x += kBlock) {
                    const float middle = kBlock * 0.5f;
                    const float distance =
                        body(low + Vector3{static_cast<float>(x) + middle, static_cast<float>(y) + middle,
                                           static_cast<float>(z) + middle} *
                                       cell);
                    // A far block costs one evaluation instead of up to 65. Its shared value has
                    // the right sign, which is all that is needed where no edge crosses the
                    // surface.
                    const bool isFar = std::abs(distance) > reach;
                    ForBlock({x, y, z}, kBlock,
                             [&](int i, int j, int k) { Value(i, j, k) = isFar ? distance : body(PointAt(i, j, k)); });
                }
            }
        }
    }

    const std::array<int, 3>& count() const { return m_count; }
    float cell() const { return m_cell; }
    float At(int x, int y, int z) const { return m_values[Index(x, y, z)]; }
    Vector3 PointAt(int x, int y, int z) const {
        return m_low + Vector3{static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)} * m_cell;
    }
    // x runs fastest, then y, then z. MakeSurface() numbers its cells in the same way, by their
    // lowest corner.
    size_t Index(int x, int y, int z) const { return (static_cast<size_t>(z) * m_count[1] + y) * m_count[0] + x; }

private:
    float& Value(int x, int y, int z) { return m_values[Index(x, y, z)]; }

    // Blocks at the upper ends are cut off, since the counts needn't be multiples of the block
    // size.
    template <class F>
    void ForBlock(const std::array<int, 3>& first, int size, F&& step) {
        for (int z = first[2]; z < std::min(first[2] + size, m_count[2]); ++z) {
            for (int y = first[1]; y < std::min(first[1] + size, m_count[1]); ++y) {
                for (int x = first[0]; x < std::min(first[0] + size, m_count[0]); ++x) step(x, y, z);
            }
        }
    }

    Vector3 m_low;
    float m_cell;
    std::array<int, 3> m_count = {};
    std::vector<float> m_values;
};

// Returns the average of the points where the cell's edges cross the surface, moved onto the surface itself.
Vector3 PointInCell(const Field& body, const Grid& grid, int x, int y, int z) {
    Vector3 sum;
    float crossings = 0;
    for (int corner = 0; corner < 8; ++corner) {
        for (const int bit : {1, 2, 4}) {
            // The bits of a corner's number are its offsets in x, y and z, so an edge joins two
            // numbers that differ in one bit. Starting only where this bit is 0 visits each of the
            // 12 edges once.
            if (corner & bit) continue;
            const int other = corner | bit;
            const auto place = [&](int c) { return std::array{x + (c & 1), y + (c >> 1 & 1), z + (c >> 2 & 1)}; };
            const auto a = place(corner), b = place(other);
            const float from = grid.At(a[0], a[1], a[2]), to = grid.At(b[0], b[1], b[2]);
            if ((from < 0) == (to < 0)) continue;
            // The signs differ here, so the divisor can't be zero. With values of -1 and 3, the
            // crossing lies at -1 / -4 = 0.25 of the edge.
            sum += Lerp(grid.PointAt(a[0], a[1], a[2]), grid.PointAt(b[0], b[1], b[2]), from / (from - to));
            ++crossings;
        }
    }
    // The cell must have corners on both sides of the surface, as isCrossed() ensures. Otherwise
    // this would divide by zero.
    Vector3 point = sum / crossings;
    for (int step = 0; step < 2; ++step) {
        const Vector3 gradient = Gradient(body, point);
        const float steepness = Dot(gradient, gradient);
        // Where the field is nearly flat, its slope doesn't tell where the surface is, and the
        // division would give a huge step.
        if (steepness < 0.01f) continue;
        // Near a sharp edge, the nearest surface may belong to another cell. So one step moves the point by half a cell
        // at most.
        const Vector3 way = gradient * (-body(point) / steepness);
        point += way * std::min(1.0f, 0.5f * grid.cell() / std::max(Length(way), 1e-6f));
    }
    return point;
}

}  // namespace

Field Cone(const Vector3& from, const Vector3& to, float radiusFrom, float radiusTo) {
    const Vector3 way = to - from;
    // This is the squared length. Its lower limit avoids a division by zero if both points are the
    // same; then t is 0 and `radiusFrom` applies.
    const float length = std::max(Dot(way, way), 1e-9f);
    return [=](const Vector3& p) {
        const float t = Clamp01(Dot(p - from, way) / length);
        return Distance(p, from + way * t) - (radiusFrom + (radiusTo - radiusFrom) * t);
    };
}

Field Limb(const Vector3& from, const Vector3& to, std::vector<float> radii) {
    const Vector3 way = to - from;
    const float length = std::max(Dot(way, way), 1e-9f);
    return [from, way, length, radii = std::move(radii)](const Vector3& p) {
        const float t = Clamp01(Dot(p - from, way) / length);
        // Needs at least two radii. With five radii, t = 0.6 gives place 2.4, so the radius lies
        // between radii[2] and radii[3], with part 0.4. At t = 1, the index stays at the last pair
        // and the part is 1.
        const float place = t * static_cast<float>(radii.size() - 1);
        const size_t index = std::min(static_cast<size_t>(place), radii.size() - 2);
        const float part = place - static_cast<float>(index);
        // The smoothed part has no slope at either end, so the outline has no kinks at the given
        // radii.
        const float radius = Lerp(radii[index], radii[index + 1], part * part * (3 - 2 * part));
        return Distance(p, from + way * t) - radius;
    };
}

Field Ball(const Vector3& centre, float radius) {
    return [=](const Vector3& p) { return Distance(p, centre) - radius; };
}

Field Ellipsoid(const Vector3& centre, const Vector3& radii) {
    return [=](const Vector3& p) {
        const Vector3 inner = {(p.x - centre.x) / radii.x, (p.y - centre.y) / radii.y, (p.z - centre.z) / radii.z};
        const Vector3 steep = {inner.x / radii.x, inner.y / radii.y, inner.z / radii.z};
        const float length = Length(inner);
        // At the centre, the formula below would divide zero by zero.
        if (length < 1e-4f) return -std::min({radii.x, radii.y, radii.z});
        // Approximates the distance by the value's excess over the surface, divided by its slope.
        // It is exact on the axes: with a radius of 2 along x, a point 4 from the centre has
        // length 2 and steepness 1, which gives 2.
        return length * (length - 1) / Length(steep);
    };
}

Field HalfSpace(const Vector3& point, const Vector3& direction) {
    const Vector3 normal = Normalized(direction);
    return [=](const Vector3& p) { return Dot(p - point, normal); };
}

Field Union(std::vector<Field> parts, float softness) {
    return [parts = std::move(parts), softness](const Vector3& p) {
        // Farther than any real shape, so the first part replaces it. Without parts, the union is
        // empty: every point is outside.
        float distance = 1e9f;
        for (const Field& part : parts) distance = SoftMin(distance, part(p), softness);
        return distance;
    };
}

Field Intersection(Field a, Field b, float softness) {
    // Negating a field swaps inside and outside, so the negated minimum of negated fields is their
    // maximum.
    return
        [a = std::move(a), b = std::move(b), softness](const Vector3& p) { return -SoftMin(-a(p), -b(p), softness); };
}

Field Difference(Field a, Field b, float softness) {
    // This is the intersection of `a` with everything outside `b`. The field of that outside is
    // -b, and SoftMin() gets it negated again.
    return [a = std::move(a), b = std::move(b), softness](const Vector3& p) { return -SoftMin(-a(p), b(p), softness); };
}

Field Grown(Field body, float by) {
    return [body = std::move(body), by](const Vector3& p) { return body(p) - by; };
}

Field Stretched(Field body, const Vector3& centre, const Vector3& scale) {
    // Dividing by the scale distorts distances. Multiplying by the smallest factor, at most 1,
    // avoids overstating them, which matters because Grid skips blocks that seem far from the
    // surface.
    const float smallest = std::min({scale.x, scale.y, scale.z, 1.0f});
    return [body = std::move(body), centre, scale, smallest](const Vector3& p) {
        const Vector3 inner = p - centre;
        return body(centre + Vector3{inner.x / scale.x, inner.y / scale.y, inner.z / scale.z}) * smallest;
    };
}

Surface MakeSurface(const Field& body, const Vector3& low, const Vector3& high, float cell) {
    const Grid grid(body, low, high, cell);
    const std::array<int, 3>& count = grid.count();
    constexpr uint32_t kNone = ~0u;
    std::vector<uint32_t> pointOf(static_cast<size_t>(count[0]) * count[1] * count[2], kNone);
    Surface surface;

    const auto isCrossed = [&](int x, int y, int z) {
        const bool inside = grid.At(x, y, z) < 0;
        for (int corner = 1; corner < 8; ++corner) {
            if ((grid.At(x + (corner & 1), y + (corner >> 1 & 1), z + (corner >> 2)) < 0) != inside) return true;
        }
        return false;
    };
    for (int z = 0; z + 1 < count[2]; ++z) {
        for (int y = 0; y + 1 < count[1]; ++y) {
            for (int x = 0; x + 1 < count[0]; ++x) {
                if (!isCrossed(x, y, z)) continue;
                // This is the index that the point gets in the next line.
                pointOf[grid.Index(x, y, z)] = static_cast<uint32_t>(surface.points.size());
                surface.points.push_back(PointInCell(body, grid, x, y, z));
                surface.normals.push_back(Normalized(Gradient(body, surface.points.back())));
            }
        }
    }

    // Each edge of the grid that crosses the surface is shared by four cells. Their points form two triangles.
    const auto addSquare = [&](std::array<uint32_t, 4> corners) {
        if (std::find(corners.begin(), corners.end(), kNone) != corners.end()) return;
        const auto& p = surface.points;
        // The cross product of the diagonals is the square's own normal. If it points against the
        // surface's normals, swapping two opposite corners reverses the winding and keeps both
        // diagonals.
        const Vector3 normal = Cross(p[corners[2]] - p[corners[0]], p[corners[3]] - p[corners[1]]);
        Vector3 outwards;
        for (const uint32_t corner : corners) outwards += surface.normals[corner];
        if (Dot(normal, outwards) < 0) std::swap(corners[1], corners[3]);
        // Divides the square along its shorter diagonal.
        const bool isFirst = Distance(p[corners[0]], p[corners[2]]) <= Distance(p[corners[1]], p[corners[3]]);
        const size_t s = isFirst ? 0 : 1;
        // Starting at corner 0 gives the triangles 0 1 2 and 0 2 3; starting at corner 1 gives 1 2
        // 3 and 1 3 0.
        for (const size_t i : {s, s + 1, s + 2, s, s + 2, s + 3}) surface.indices.push_back(corners[i % 4]);
    };
    // Starts at 1 because cellAt() goes back by one cell. Edges on the border of the grid get no
    // square, so the box must leave some room around the shape for the mesh to be closed.
    for (int z = 1; z + 1 < count[2]; ++z) {
        for (int y = 1; y + 1 < count[1]; ++y) {
            for (int x = 1; x + 1 < count[0]; ++x) {
                const bool inside = grid.At(x, y, z) < 0;
                const auto cellAt = [&](int i, int j, int k) { return pointOf[grid.Index(x - i, y - j, z - k)]; };
                if ((grid.At(x + 1, y, z) < 0) != inside)
                    addSquare({cellAt(0, 0, 0), cellAt(0, 1, 0), cellAt(0, 1, 1), cellAt(0, 0, 1)});
                // Each list goes around the edge from cell to neighbouring cell. In another order,
                // the square would cross itself.
                if ((grid.At(x, y + 1, z) < 0) != inside)
                    addSquare({cellAt(0, 0, 0), cellAt(1, 0, 0), cellAt(1, 0, 1), cellAt(0, 0, 1)});
                if ((grid.At(x, y, z + 1) < 0) != inside)
                    addSquare({cellAt(0, 0, 0), cellAt(1, 0, 0), cellAt(1, 1, 0), cellAt(0, 1, 0)});
            }
        }
    }
    return surface;
}

}  // namespace hc::sculpt
