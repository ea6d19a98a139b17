// Makes one skinned mesh from sculpted pieces: triangles, bone weights and texture coordinates.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "stage/draw/Mesh.h"
#include "tools/dataforge/figures/DistanceField.h"
#include "tools/dataforge/pose/Skeleton.h"

namespace hc {

// How much a bone moves a point.
struct BoneWeight {
    pose::Bone bone;
    float weight;
};
using BoneWeights = std::function<std::vector<BoneWeight>(const Vector3& point)>;

// A function that returns the texture coordinates of a point. Front and back may have different ones, with a seam
// between them.
using UvMap = std::function<Vector2(const Vector3& point, bool isBack)>;
// Gives all points the same texture coordinates.
UvMap ConstantUv(const Vector2& place);
// Projects the texture's left half from the front, and its right half from the back. Each half covers the upright
// rectangle from `low` to `high`.
UvMap FrontAndBack(const Vector2& low, const Vector2& high);
// Puts the texture's top at one point and its bottom at the other.
UvMap Along(const Vector3& from, const Vector3& to);

struct Piece {
    sculpt::Field body;
    BoneWeights weights;
    Vector3 middle, reach;  // the box in which to look for the shape's surface: its centre, and half its size
    size_t triangles = 0;   // how many are left after simplification
    UvMap uvMap = ConstantUv({0.5f, 0.5f});
    float cell = 0.011f;  // size of the grid's cells from which the mesh is made, in metres
};

class FigureMesh {
public:
    // `stance` is the pose of the skeleton around which the pieces are sculpted.
    explicit FigureMesh(const pose::Figure& stance) : m_stance(stance) {}

    std::shared_ptr<Mesh> Make(const std::vector<Piece>& pieces);

private:
    void Add(const Piece& piece);
    Vertex MakeVertex(const Piece& piece, const Vector3& point, const Vector3& normal, bool isBack);
    void SetBoneWeights(Vertex& vertex, const std::vector<BoneWeight>& weights);
    uint8_t FindOrAddBone(pose::Bone bone);

    const pose::Figure& m_stance;
    std::shared_ptr<Mesh> m_mesh = std::make_shared<Mesh>();
    std::vector<pose::Bone> m_bones;  // in the order of the mesh's bones
};

// Returns the matrix from a bone's own space to the figure's space.
Matrix4 BoneMatrix(const pose::Figure& figure, pose::Bone bone);
// Returns a rigid copy of a skinned mesh, in the pose of `figure`.
std::shared_ptr<Mesh> Posed(const Mesh& mesh, const pose::Figure& figure);
std::shared_ptr<Mesh> Transformed(const Mesh& mesh, const Matrix4& by);
Vector3 NormalOf(const Vertex& vertex);
void SetNormal(Vertex& vertex, const Vector3& normal);

}  // namespace hc
