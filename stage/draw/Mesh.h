// Triangles to draw, and bones if the mesh is skinned. Call MarkChanged() after changing them.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "stage/draw/GpuResource.h"
#include "stage/draw/Vertex.h"
#include "stage/maths/Matrix4.h"

namespace hc {

// A bounding sphere, for culling.
struct Sphere {
    Vector3 centre;
    float radius = 0;

    friend bool operator==(const Sphere&, const Sphere&) = default;
};

class Mesh : public GpuResource {
public:
    struct Bone {
        std::string name;
        Matrix4 fromMesh;  // from the mesh's space to the bone's, in the pose in which the mesh was bound
    };

    std::string name;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> indices;  // three for each triangle, clockwise when seen from its front
    std::vector<Bone> bones;        // at most 256; vertices refer to them by index

    // A version with fewer triangles, for drawing the mesh small (level of detail), or nullptr. It has the same bones,
    // and may have an even simpler version.
    std::shared_ptr<const Mesh> simpler;
    float error = 0;  // how far the surface of a simpler version is from the original's, in metres

    // Returns a sphere around all vertices. It is only computed again after a change.
    const Sphere& bounds() const;

private:
    mutable Sphere m_bounds;
    mutable uint32_t m_boundsVersion = ~0u;
};

}  // namespace hc
