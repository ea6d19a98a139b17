/*
 * Finds a bounding sphere on demand: one pass over the vertices gives the centre of their box, a
 * second the radius, and the result is kept for that version.
 */
#include "stage/draw/Mesh.h"

#include <algorithm>

namespace hc {

const Sphere& Mesh::bounds() const {
    if (m_boundsVersion == version()) return m_bounds;
    // Set before the early return, so an empty mesh keeps its zero sphere too.
    m_boundsVersion = version();
    m_bounds = {};
    if (vertices.empty()) return m_bounds;
    Vector3 low = vertices[0].position;
    Vector3 high = low;
    for (const Vertex& vertex : vertices) {
        const Vector3& p = vertex.position;
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    m_bounds.centre = (low + high) * 0.5f;
    for (const Vertex& vertex : vertices)
        m_bounds.radius = std::max(m_bounds.radius, Distance(m_bounds.centre, vertex.position));
    return m_bounds;
}

}  // namespace hc
