// Meshes with bones are bent here, once in a frame, for all that then draws them: their bodies, outlines and shadows.
// A screen would do it for each of these anew.
#pragma once

#include <span>
#include <vector>

#include "stage/draw/Mesh.h"

namespace hc {

struct BentVertex {
    Vector3 position;  // in the world
    Vector3 normal;    // of any length
};

// Adds the mesh's vertices as these bones hold them: matrices from the mesh to the world, in the order of its bones.
void Bend(const Mesh& mesh, std::span<const Matrix4> bones, std::vector<BentVertex>& bent);

}  // namespace hc
