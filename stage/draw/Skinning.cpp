/*
 * Blends the four bone matrices of each vertex by weight into one matrix, and sends position and
 * normal through it. The results are appended in the order of mesh.vertices, so the mesh's indices
 * fit them once the old size of `skinned` is added.
 */
#include "stage/draw/Skinning.h"

#include <algorithm>

namespace hc {

// The inner loops run over 4 or 16 numbers, so that the compiler can vectorise them.
void SkinVertices(const Mesh& mesh, std::span<const Matrix4> bones, std::vector<SkinnedVertex>& skinned) {
    skinned.reserve(skinned.size() + mesh.vertices.size());
    const auto boneOf = [&](const Vertex& vertex, int i) {
        // An index past the end uses the last bone. `bones` must not be empty, since size() - 1
        // would wrap around.
        return bones[std::min<size_t>(vertex.bones[i], bones.size() - 1)].m.data();
    };
    const auto weightOf = [](const Vertex& vertex, int i) { return vertex.weights[i] * (1.0f / 255); };
    // -128 / 127 is just below -1, hence the lower limit.
    const auto normalOf = [](const Vertex& vertex, int i) { return std::max(vertex.normal[i] * (1.0f / 127), -1.0f); };
    for (const Vertex& vertex : mesh.vertices) {
        const float *a = boneOf(vertex, 0), *b = boneOf(vertex, 1), *c = boneOf(vertex, 2), *d = boneOf(vertex, 3);
        const float ofA = weightOf(vertex, 0), ofB = weightOf(vertex, 1), ofC = weightOf(vertex, 2),
                    ofD = weightOf(vertex, 3);
        float toWorld[16];
        for (int i = 0; i < 16; ++i) toWorld[i] = a[i] * ofA + b[i] * ofB + c[i] * ofC + d[i] * ofD;
        const Vector3 p = vertex.position;
        const Vector3 n = {normalOf(vertex, 0), normalOf(vertex, 1), normalOf(vertex, 2)};
        float position[4], normal[4];
        for (int i = 0; i < 4; ++i) {
            position[i] = toWorld[i] * p.x + toWorld[4 + i] * p.y + toWorld[8 + i] * p.z + toWorld[12 + i];
            // Leaves out the translation in elements 12 to 14, which must not affect a direction.
            normal[i] = toWorld[i] * n.x + toWorld[4 + i] * n.y + toWorld[8 + i] * n.z;
        }
        skinned.push_back({{position[0], position[1], position[2]}, {normal[0], normal[1], normal[2]}});
    }
}

}  // namespace hc
