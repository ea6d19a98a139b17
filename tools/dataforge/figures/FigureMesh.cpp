/*
 * Turns pieces, which are distance fields with bone weights and texture maps, into one mesh that
 * bends with its bones, and moves or poses finished meshes. Make() sends each piece through
 * MakeSurface(), Simplify() and MakeVertex(), which all add to the same mesh. The bones are listed
 * last, because `m_bones` grows while vertices are bound; a vertex refers to a bone by its place
 * there, so this order must not change. Make() should be called once per object, as a second call
 * would list the bones again.
 */
#include "tools/dataforge/figures/FigureMesh.h"

#include <meshoptimizer.h>

#include <algorithm>
#include <cmath>

#include "tools/dataforge/figures/ToStage.h"

namespace hc {

using pose::Bone;

namespace {

// Reduces the number of triangles. In a straight limb, the algorithm would also remove triangles at the joints, where
// the limb needs them to bend. So the points of each bone are first moved in a different direction. Then the limb isn't
// straight, and its joints stay detailed.
void Simplify(sculpt::Surface& surface, const Piece& piece) {
    constexpr float kPush = 0.03f, kAnyError = 1;
    std::vector<Vector3> pushed = surface.points;
    for (Vector3& point : pushed) {
        // The weights are computed once, before the point moves. Bones with successive numbers
        // push in directions 2.4 radians apart, so neighbours differ clearly.
        for (const BoneWeight& entry : piece.weights(point)) {
            const float angle = 2.4f * static_cast<float>(entry.bone);
            point += Vector3{std::cos(angle), 0, std::sin(angle)} * (kPush * entry.weight);
        }
    }
    std::vector<uint32_t> kept(surface.indices.size());
    // The target is three indices per triangle, and the result is the number of indices actually
    // written. The moved points serve only to choose triangles: the indices are just as valid for
    // the original points, which stay as they are. A piece without any surface throws at
    // pushed.at(0).
    kept.resize(meshopt_simplify(kept.data(), surface.indices.data(), kept.size(), &pushed.at(0).x, pushed.size(),
                                 sizeof(Vector3), piece.triangles * 3, kAnyError));
    // Only reorders the triangles, so that a graphics card can reuse more of its transformed
    // vertices.
    meshopt_optimizeVertexCache(kept.data(), kept.data(), kept.size(), pushed.size());
    surface.indices = std::move(kept);
}

// The search ends only at a match, so `name` must be the name of a bone, like those that Make()
// writes.
Bone BoneNamed(std::string_view name) {
    auto bone = Bone::Root;
    while (BoneName(bone) != name) bone = static_cast<Bone>(static_cast<size_t>(bone) + 1);
    return bone;
}

}  // namespace

UvMap ConstantUv(const Vector2& place) {
    return [=](const Vector3&, bool) { return place; };
}

UvMap FrontAndBack(const Vector2& low, const Vector2& high) {
    return [=](const Vector3& point, bool isBack) {
        // Seen from the front, a figure's right side is on the left.
        const float across = std::clamp((point.x - low.x) / (high.x - low.x), 0.02f, 0.98f) * 0.5f;
        const float down = std::clamp((high.y - point.y) / (high.y - low.y), 0.02f, 0.98f);
        // The front uses the left half of the texture and the back the right one. For x from -1 to
        // 1, a point at 0.5 has `across` 0.375, so u is 0.125 in front and 0.875 at the back. The
        // limits keep both away from the borders of their halves.
        return Vector2{isBack ? 0.5f + across : 0.5f - across, down};
    };
}

UvMap Along(const Vector3& from, const Vector3& to) {
    return [=](const Vector3& point, bool) {
        // Only the position along the line counts, and u stays in the middle. The two points must
        // differ, or this divides by zero.
        return Vector2{0.5f, std::clamp(Dot(point - from, to - from) / Dot(to - from, to - from), 0.05f, 0.95f)};
    };
}

Matrix4 BoneMatrix(const pose::Figure& figure, Bone bone) {
    return Matrix4::Compose(ToStage(figure[bone].position), ToStage(figure[bone].rotation), Vector3::one);
}

Vector3 NormalOf(const Vertex& vertex) {
    // The bytes needn't be divided by 127 first, as normalizing removes any scale.
    const auto [x, y, z] = vertex.normal;
    return Normalized(Vector3{static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)});
}

void SetNormal(Vertex& vertex, const Vector3& normal) {
    const Vector3 bytes = Normalized(normal) * 127;
    vertex.normal = {static_cast<int8_t>(bytes.x), static_cast<int8_t>(bytes.y), static_cast<int8_t>(bytes.z)};
}

std::shared_ptr<Mesh> Posed(const Mesh& mesh, const pose::Figure& figure) {
    std::vector<Matrix4> bones;
    // `fromMesh` takes a point from the stance to the bone's own space, and the bone's matrix
    // takes it from there to the new pose. If the figure is in the stance, both cancel out.
    for (const Mesh::Bone& bone : mesh.bones) bones.push_back(BoneMatrix(figure, BoneNamed(bone.name)) * bone.fromMesh);
    // Serves as a copy without bones. All its positions and normals are replaced below.
    auto posed = Transformed(mesh, {});
    for (size_t i = 0; i < mesh.vertices.size(); ++i) {
        const Vertex& vertex = mesh.vertices[i];
        Vector3 position, normal;
        for (size_t k = 0; k < vertex.bones.size(); ++k) {
            // The four weights add up to 255, as SetBoneWeights() ensures, so these parts add up
            // to 1. Unused places have weight 0, but still read the first bone, so the mesh must
            // have one.
            const float weight = vertex.weights[k] / 255.0f;
            position += bones[vertex.bones[k]].Point(vertex.position) * weight;
            normal += bones[vertex.bones[k]].Direction(NormalOf(vertex)) * weight;
        }
        posed->vertices[i].position = position;
        SetNormal(posed->vertices[i], normal);
    }
    return posed;
}

std::shared_ptr<Mesh> Transformed(const Mesh& mesh, const Matrix4& by) {
    auto moved = std::make_shared<Mesh>();
    moved->vertices = mesh.vertices;
    moved->indices = mesh.indices;
    for (Vertex& vertex : moved->vertices) {
        vertex.position = by.Point(vertex.position);
        SetNormal(vertex, by.Direction(NormalOf(vertex)));
        // The new mesh has no bones, so its vertices must not refer to any.
        vertex.bones = vertex.weights = {};
    }
    return moved;
}

void FigureMesh::Add(const Piece& piece) {
    sculpt::Surface surface =
        sculpt::MakeSurface(piece.body, piece.middle - piece.reach, piece.middle + piece.reach, piece.cell);
    Simplify(surface, piece);
    // A point on the seam between front and back has a vertex for each half of the texture.
    std::map<std::pair<uint32_t, bool>, uint32_t> known;
    for (size_t i = 0; i < surface.indices.size(); i += 3) {
        // The whole triangle goes to one half of the texture, by the sum of its normals. If each
        // corner chose for itself, a triangle at the side would stretch across both halves.
        float facing = 0;
        for (size_t corner = i; corner < i + 3; ++corner) facing += surface.normals[surface.indices[corner]].z;
        const bool isBack = facing < 0;
        for (size_t corner = i; corner < i + 3; ++corner) {
            const uint32_t index = surface.indices[corner];
            const auto next = static_cast<uint32_t>(m_mesh->vertices.size());
            const Vector3& point = surface.points[index];
            // Maps that ignore the side, such as Along(), need no second vertex. With
            // FrontAndBack(), a point used by triangles of both sides gets two.
            const bool hasSeam = piece.uvMap(point, false) != piece.uvMap(point, true);
            // `next` is used only if the key is new, and is then the index of the vertex added
            // below. The keys hold for this piece only, since each surface numbers its points from
            // 0.
            const auto [place, isNew] = known.try_emplace({index, isBack && hasSeam}, next);
            if (isNew) {
                m_mesh->vertices.push_back(MakeVertex(piece, point, surface.normals[index], isBack));
            }
            m_mesh->indices.push_back(place->second);
        }
    }
}

std::shared_ptr<Mesh> FigureMesh::Make(const std::vector<Piece>& pieces) {
    for (const Piece& piece : pieces) Add(piece);
    for (const Bone bone : m_bones) {
        // The pieces must be shaped around this stance, as the inverse matrix takes their points
        // to the bone's space.
        m_mesh->bones.push_back({std::string(BoneName(bone)), BoneMatrix(m_stance, bone).Inverse()});
    }
    return m_mesh;
}

Vertex FigureMesh::MakeVertex(const Piece& piece, const Vector3& point, const Vector3& normal, bool isBack) {
    Vertex vertex;
    vertex.position = point;
    SetNormal(vertex, normal);
    vertex.uv = piece.uvMap(point, isBack);
    SetBoneWeights(vertex, piece.weights(point));
    return vertex;
}

// Binds a vertex to the four bones with the largest weights, after adding up the weights of each bone.
void FigureMesh::SetBoneWeights(Vertex& vertex, const std::vector<BoneWeight>& weights) {
    std::vector<BoneWeight> strongest;
    for (const BoneWeight& entry : weights) {
        const auto isSame = [&](const BoneWeight& known) { return known.bone == entry.bone; };
        const auto same = std::find_if(strongest.begin(), strongest.end(), isSame);
        if (same == strongest.end()) {
            strongest.push_back(entry);
        } else {
            same->weight += entry.weight;
        }
    }
    std::sort(strongest.begin(), strongest.end(),
              [](const BoneWeight& a, const BoneWeight& b) { return a.weight > b.weight; });
    // Must follow the sorting, so that the weakest bones are dropped. The rest is then scaled to a
    // whole of 255, so at least one weight must be positive.
    strongest.resize(std::min(strongest.size(), vertex.bones.size()));
    float whole = 0;
    for (const BoneWeight& entry : strongest) whole += entry.weight;

    constexpr int kWhole = 255;
    int left = kWhole;
    for (size_t i = 0; i < strongest.size(); ++i) {
        // Rounding may give too much: two weights of 0.5 would both become 128, so `left` limits
        // the second to 127.
        const int weight = std::min(left, static_cast<int>(strongest[i].weight / whole * kWhole + 0.5f));
        // A bone too weak to count isn't added to the mesh's list.
        if (weight == 0) continue;
        vertex.bones[i] = FindOrAddBone(strongest[i].bone);
        vertex.weights[i] = static_cast<uint8_t>(weight);
        left -= weight;
    }
    // Rounding may also give too little: weights of 5, 1 and 1 become 182, 36 and 36, and the
    // missing 1 goes to the strongest bone, which has 183 then.
    vertex.weights[0] = static_cast<uint8_t>(vertex.weights[0] + left);
}

uint8_t FigureMesh::FindOrAddBone(Bone bone) {
    const auto found = std::find(m_bones.begin(), m_bones.end(), bone);
    // Taken before push_back(), which may invalidate `found`. For a new bone, it is the old size
    // of the list, and so the place the bone gets. One byte allows 256 bones per mesh.
    const auto place = static_cast<uint8_t>(found - m_bones.begin());
    if (found == m_bones.end()) m_bones.push_back(bone);
    return place;
}

}  // namespace hc
