/*
 * Builds horizontal triangle meshes: a strip along z, and a part of a ring around the origin. Both
 * builders append vertices through one helper and index them by a formula, so the order in which
 * vertices are added must match the corner lists. The component builds its arc in OnCreated, so
 * later changes of its fields don't reach that mesh.
 */
#include "client/views/paths/ExtendShape.h"

#include <cmath>

#include "base/Debug.h"
#include "base/Errors.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

namespace {

void AddVertex(Mesh& mesh, const Vector3& position, Vector2 uv) {
    Vertex& vertex = mesh.vertices.emplace_back();
    vertex.position = position;
    vertex.uv = uv;
    vertex.normal = {0, 127, 0};
}

}  // namespace

std::shared_ptr<Mesh> ExtendShape::Strip(int sections, float length, float width, const Vector3& start) {
    if (sections <= 0) Debug::LogError("mesh section count mustn't be zero.");
    auto mesh = std::make_shared<Mesh>();
    // Zero sections give two vertices without a triangle, and a negative count gives none at all.
    for (int row = 0; row <= sections; ++row) {
        const Vector3 middle = start + Vector3::forward * (length * static_cast<float>(row));
        const float v = row == sections ? 1 : 0;
        AddVertex(*mesh, middle - Vector3::right * (width / 2), {0, v});
        AddVertex(*mesh, middle + Vector3::right * (width / 2), {1, v});
        if (row == sections) break;
        // Row r owns the vertices 2r and 2r + 1, so row 1 gives the triangles 2, 4, 3 and 4, 5, 3.
        for (const int corner : {0, 2, 1, 2, 3, 1}) mesh->indices.push_back(static_cast<uint32_t>(2 * row + corner));
    }
    return mesh;
}

std::shared_ptr<Mesh> ExtendShape::Arc::Build() const {
    auto mesh = std::make_shared<Mesh>();
    const auto add = [&](int edge, bool isOuter) {
        const float share = static_cast<float>(edge) / static_cast<float>(quality);
        // Subtracting 0.5 centres the arc on +z: 40 degrees run from -20 to 20.
        const float radians = angle * (share - 0.5f) * kDegToRad;
        const Vector3 direction = {std::sin(radians), 0, std::cos(radians)};
        AddVertex(*mesh, direction * (isOuter ? radius_max : radius_min), {share, isOuter ? 0.0f : 1.0f});
    };
    for (int segment = 0; segment < quality; ++segment) {
        add(segment, false);
        add(segment, true);
        add(segment + 1, true);
        add(segment + 1, false);
        for (const int corner : {0, 1, 2, 2, 3, 0})
            mesh->indices.push_back(static_cast<uint32_t>(4 * segment + corner));
    }
    return mesh;
}

void ArcShape::OnCreated() {
    MeshRenderer* const renderer = object().GetComponent<MeshRenderer>();
    if (!renderer) throw MissingError("An arc needs a MeshRenderer on the same object.");
    constexpr float kRoundEnough = 3;  // degrees for each segment
    // Rounding up keeps each segment at 3 degrees or less: an angle of 40 gives 14 segments.
    renderer->mesh =
        ExtendShape::Arc{angle, radii.x, radii.y, static_cast<int>(std::ceil(angle / kRoundEnough))}.Build();
}

}  // namespace hc
