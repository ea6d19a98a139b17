// Skins meshes on the CPU, once a frame. The mesh itself, its outline and its shadow then use the same vertices, while
// a vertex shader would skin them again for each of the three.
#pragma once

#include <span>
#include <vector>

#include "stage/draw/Mesh.h"

namespace hc {

struct SkinnedVertex {
    Vector3 position;  // in the world
    Vector3 normal;    // not normalised
};

// Appends the mesh's vertices, skinned. `bones` are matrices from the mesh to the world, in the order of the mesh's
// bones.
void SkinVertices(const Mesh& mesh, std::span<const Matrix4> bones, std::vector<SkinnedVertex>& skinned);

}  // namespace hc
