#include "tools/dataforge/figures/FigureMesh.h"

#include <algorithm>

#include "tools/dataforge/figures/ToStage.h"

namespace hc {

using pose::Bone;

void FigureMesh::Add(const Piece& piece) {
    const sculpt::Surface surface = sculpt::MakeSurface(piece.body, piece.low, piece.high, piece.cell);
    // A point on the seam between front and back stands in both halves of the picture.
    std::map<std::pair<uint32_t, bool>, uint32_t> known;
    for (size_t i = 0; i < surface.indices.size(); i += 3) {
        float facing = 0;
        for (size_t corner = i; corner < i + 3; ++corner) facing += surface.normals[surface.indices[corner]].z;
        const bool isBack = facing < 0;
        for (size_t corner = i; corner < i + 3; ++corner) {
            const uint32_t index = surface.indices[corner];
            const auto next = static_cast<uint32_t>(m_mesh->vertices.size());
            const auto [place, isNew] = known.try_emplace({index, isBack}, next);
            if (isNew) {
                m_mesh->vertices.push_back(MakeVertex(piece, surface.points[index], surface.normals[index], isBack));
            }
            m_mesh->indices.push_back(place->second);
        }
    }
}

std::shared_ptr<Mesh> FigureMesh::Finish() {
    for (const Bone bone : m_bones) {
        const pose::BonePlace& place = m_stance[bone];
        const Matrix4 fromBone = Matrix4::Place(ToStage(place.position), ToStage(place.rotation), Vector3::one);
        m_mesh->bones.push_back({std::string(BoneName(bone)), fromBone.Inverse()});
    }
    return m_mesh;
}

Vertex FigureMesh::MakeVertex(const Piece& piece, const Vector3& point, const Vector3& normal, bool isBack) {
    Vertex vertex;
    vertex.position = point;
    vertex.normal = {static_cast<int8_t>(normal.x * 127), static_cast<int8_t>(normal.y * 127),
                     static_cast<int8_t>(normal.z * 127)};
    vertex.uv = piece.spot;
    const Vector2 size = piece.pictureHigh - piece.pictureLow;
    if (size.x > 0) {
        // Seen from before it, a figure's right is on the left.
        const float across = Clamp01((point.x - piece.pictureLow.x) / size.x) * 0.5f;
        vertex.uv = {isBack ? 0.5f + across : 0.5f - across, Clamp01((piece.pictureHigh.y - point.y) / size.y)};
    }
    Hang(vertex, piece.holds(point));
    return vertex;
}

// The four strongest hold it, each bone counted once.
void FigureMesh::Hang(Vertex& vertex, const std::vector<Hold>& holds) {
    std::vector<Hold> strongest;
    for (const Hold& hold : holds) {
        const auto isSame = [&](const Hold& known) { return known.bone == hold.bone; };
        const auto same = std::find_if(strongest.begin(), strongest.end(), isSame);
        if (same == strongest.end()) {
            strongest.push_back(hold);
        } else {
            same->weight += hold.weight;
        }
    }
    std::sort(strongest.begin(), strongest.end(), [](const Hold& a, const Hold& b) { return a.weight > b.weight; });
    strongest.resize(std::min(strongest.size(), vertex.bones.size()));
    float whole = 0;
    for (const Hold& hold : strongest) whole += hold.weight;

    constexpr int kWhole = 255;
    int left = kWhole;
    for (size_t i = 0; i < strongest.size(); ++i) {
        const int weight = std::min(left, static_cast<int>(strongest[i].weight / whole * kWhole + 0.5f));
        if (weight == 0) continue;
        vertex.bones[i] = PlaceOf(strongest[i].bone);
        vertex.weights[i] = static_cast<uint8_t>(weight);
        left -= weight;
    }
    vertex.weights[0] = static_cast<uint8_t>(vertex.weights[0] + left);
}

uint8_t FigureMesh::PlaceOf(Bone bone) {
    const auto found = std::find(m_bones.begin(), m_bones.end(), bone);
    const auto place = static_cast<uint8_t>(found - m_bones.begin());
    if (found == m_bones.end()) m_bones.push_back(bone);
    return place;
}

}  // namespace hc
