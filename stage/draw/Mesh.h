// Triangles to draw, and the bones that bend them if it has any. Call MarkChanged() after changing them.
#pragma once

#include <string>
#include <vector>

#include "stage/draw/GpuResource.h"
#include "stage/draw/Vertex.h"
#include "stage/maths/Matrix4.h"

namespace hc {

// Around something, so that cameras can leave out what they don't see.
struct Sphere {
    Vector3 centre;
    float radius = 0;
};

class Mesh : public GpuResource {
public:
    struct Bone {
        std::string name;
        Matrix4 fromMesh;  // from the mesh's space to the bone's, as it stood when the two were joined
    };

    std::string name;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;  // three for each triangle, clockwise when seen from its front
    std::vector<Bone> bones;        // at most 256; a vertex names them by their places here

    // Worked out when somebody asks after a change.
    const Sphere& bounds() const;

private:
    mutable Sphere m_bounds;
    mutable uint32_t m_boundsVersion = ~0u;
};

}  // namespace hc
