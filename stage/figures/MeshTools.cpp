#include "stage/figures/MeshTools.h"

#include <meshoptimizer.h>

#include <algorithm>
#include <cmath>

#include "base/Errors.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

std::vector<std::string> Wear(SceneObject& part, SceneObject& figure) {
    std::vector<std::string> missing;
    for (MeshRenderer* renderer : part.GetComponentsBelow<MeshRenderer>(Inactive::Include)) {
        if (!renderer->mesh || renderer->mesh->bones.empty()) continue;
        for (std::string& name : renderer->BindBones(figure)) missing.push_back(std::move(name));
        renderer->object().SetParent(&figure);
    }
    if (part.parent() != &figure) part.Destroy();
    return missing;
}

namespace {

// Returns the index of `bone` in `bones`, and adds it if it is new.
uint8_t FindOrAddBone(const Mesh::Bone& bone, std::vector<Mesh::Bone>& bones) {
    constexpr size_t kMost = 256;
    const auto isSame = [&](const Mesh::Bone& known) {
        return known.name == bone.name && known.fromMesh == bone.fromMesh;
    };
    const auto found = std::find_if(bones.begin(), bones.end(), isSame);
    const auto place = static_cast<size_t>(found - bones.begin());
    if (found == bones.end()) bones.push_back(bone);
    if (place >= kMost) throw ArgumentError("Together, the meshes have too many bones.");
    return static_cast<uint8_t>(place);
}

}  // namespace

std::shared_ptr<Mesh> JoinMeshes(const std::vector<std::shared_ptr<const Mesh>>& meshes,
                                 const std::vector<Vector4>& pictures) {
    auto whole = std::make_shared<Mesh>();
    for (size_t i = 0; i < meshes.size(); ++i) {
        const Mesh& mesh = *meshes[i];
        std::vector<uint8_t> places;
        for (const Mesh::Bone& bone : mesh.bones) places.push_back(FindOrAddBone(bone, whole->bones));
        const auto first = static_cast<uint32_t>(whole->vertices.size());
        for (Vertex vertex : mesh.vertices) {
            for (size_t k = 0; k < vertex.bones.size(); ++k) {
                if (vertex.weights[k] > 0) vertex.bones[k] = places[vertex.bones[k]];
            }
            if (i < pictures.size()) {
                const Vector4& picture = pictures[i];
                vertex.uv = {picture.x + Clamp01(vertex.uv.x) * picture.z,
                             picture.y + Clamp01(vertex.uv.y) * picture.w};
            }
            whole->vertices.push_back(vertex);
        }
        for (const uint32_t index : mesh.indices) whole->indices.push_back(first + index);
    }
    return whole;
}

namespace {

// Returns a copy with fewer triangles. The algorithm sees the mesh's vertices at `points`.
std::shared_ptr<Mesh> Simplify(const Mesh& mesh, const std::vector<Vector3>& points, float tolerance) {
    auto simple = std::make_shared<Mesh>();
    simple->name = mesh.name;
    simple->bones = mesh.bones;
    if (mesh.indices.empty()) return simple;
    const size_t count = mesh.vertices.size();
    simple->indices.resize(mesh.indices.size());
    simple->indices.resize(meshopt_simplify(simple->indices.data(), mesh.indices.data(), mesh.indices.size(),
                                            &points[0].x, count, sizeof(Vector3), 0, tolerance));
    // Keeps only the vertices that are still used.
    simple->vertices.resize(count);
    simple->vertices.resize(meshopt_optimizeVertexFetch(simple->vertices.data(), simple->indices.data(),
                                                        simple->indices.size(), mesh.vertices.data(), count,
                                                        sizeof(Vertex)));
    return simple;
}

}  // namespace

std::shared_ptr<Mesh> SimplifyMesh(const Mesh& mesh, float tolerance) {
    std::vector<Vector3> points;
    for (const Vertex& vertex : mesh.vertices) points.push_back(vertex.position);
    return Simplify(mesh, points, tolerance);
}

void AddSimplerVersions(Mesh& mesh, std::initializer_list<float> errors) {
    if (mesh.indices.empty()) return;
    // In a straight limb, the algorithm would also remove the triangles that the joints need to bend. So the points of
    // each bone are first moved in a different direction. Then the limb isn't straight, and its joints stay detailed.
    constexpr float kPush = 0.05f;  // metres
    std::vector<Vector3> points;
    for (const Vertex& vertex : mesh.vertices) {
        Vector3& point = points.emplace_back(vertex.position);
        for (size_t i = 0; i < vertex.bones.size(); ++i) {
            const float angle = 2.4f * static_cast<float>(vertex.bones[i]);
            point += Vector3{std::cos(angle), 0, std::sin(angle)} * (kPush / 255 * vertex.weights[i]);
        }
    }
    // The algorithm limits the average error, and some points are further from the new surface. So it gets a lower
    // limit than `errors` says.
    const float size = 1.5f * meshopt_simplifyScale(&points[0].x, points.size(), sizeof(Vector3));
    Mesh* last = &mesh;
    for (const float error : errors) {
        const auto simpler = Simplify(mesh, points, error / size);
        simpler->error = error;
        last->simpler = simpler;
        last = simpler.get();
    }
}

}  // namespace hc
