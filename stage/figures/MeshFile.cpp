/*
 * Converts a mesh to and from a byte string: a magic, the vertices, the indices, the bone count,
 * then a name and a matrix for each bone. Reader and writer must keep the same order and types.
 * Both run Check, the reader at the end and the writer before its first byte. The mesh's name and
 * its simpler versions aren't stored.
 */
#include "stage/figures/MeshFile.h"

#include <algorithm>

#include "stage/draw/Mesh.h"
#include "stage/play/Bytes.h"

namespace hc {

namespace {

constexpr std::string_view kMeshMagic = "HCB1";
static_assert(sizeof(Vertex) == 44, "If the layout of vertices changes, kMeshMagic must change, too.");

void Check(const Mesh& mesh) {
    const size_t vertices = mesh.vertices.size();
    const size_t bones = mesh.bones.size();
    const auto isWrong = [=](uint32_t index) { return index >= vertices; };
    const auto hangsOnNothing = [=](const Vertex& vertex) {
        // A slot with weight 0 may hold any bone index, so a mesh without bones passes if all its
        // weights are 0.
        for (size_t i = 0; i < vertex.bones.size(); ++i) {
            if (vertex.weights[i] > 0 && vertex.bones[i] >= bones) return true;
        }
        return false;
    };
    if (mesh.indices.size() % 3 != 0 || std::any_of(mesh.indices.begin(), mesh.indices.end(), isWrong) ||
        std::any_of(mesh.vertices.begin(), mesh.vertices.end(), hangsOnNothing)) {
        throw FormatError("A mesh refers to vertices or bones that don't exist.");
    }
}

}  // namespace

bool IsMeshFile(std::string_view content) {
    return content.starts_with(kMeshMagic);
}

std::shared_ptr<Mesh> ReadMeshFile(std::string_view content) {
    // Content shorter than the magic gives an empty view here. With a fixed start, substr would
    // throw std::out_of_range.
    ByteReader in(content.substr(std::min(kMeshMagic.size(), content.size())));
    auto mesh = std::make_shared<Mesh>();
    mesh->vertices = in.List<Vertex>();
    mesh->indices = in.List<uint32_t>();
    for (auto count = in.Value<uint32_t>(); count > 0; --count) {
        std::string name = in.Text();
        mesh->bones.push_back({std::move(name), in.Value<Matrix4>()});
    }
    Check(*mesh);
    return mesh;
}

std::string WriteMeshFile(const Mesh& mesh) {
    Check(mesh);
    ByteWriter out;
    for (const char letter : kMeshMagic) out.Value(letter);
    out.List(mesh.vertices);
    out.List(mesh.indices);
    out.Value(static_cast<uint32_t>(mesh.bones.size()));
    for (const Mesh::Bone& bone : mesh.bones) {
        out.Text(bone.name);
        out.Value(bone.fromMesh);
    }
    return out.Take();
}

}  // namespace hc
