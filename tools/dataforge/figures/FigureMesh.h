// Makes one mesh on a skeleton out of sculpted pieces: triangles, the bones that move each point, and the picture that
// lies on it.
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
struct Hold {
    pose::Bone bone;
    float weight;
};
using Holds = std::function<std::vector<Hold>(const Vector3& point)>;

// The place in its picture that a point shows. Front and back may show different ones, with a seam between them.
using Wrap = std::function<Vector2(const Vector3& point, bool isBack)>;
Wrap Spot(const Vector2& place);
// That part of the upright plane: the front in the picture's left half, the back in the right one.
Wrap FrontAndBack(const Vector2& low, const Vector2& high);
// From the picture's top at one point to its bottom at the other.
Wrap Along(const Vector3& from, const Vector3& to);

struct Piece {
    sculpt::Field body;
    Holds holds;
    Vector3 middle, reach;  // where to look for it
    size_t triangles = 0;   // how many it keeps
    Wrap wrap = Spot({0.5f, 0.5f});
    float cell = 0.011f;  // how finely it is sculpted
};

class FigureMesh {
public:
    // As the skeleton stood while the pieces were sculpted.
    explicit FigureMesh(const pose::Figure& stance) : m_stance(stance) {}

    std::shared_ptr<Mesh> Make(const std::vector<Piece>& pieces);

private:
    void Add(const Piece& piece);
    Vertex MakeVertex(const Piece& piece, const Vector3& point, const Vector3& normal, bool isBack);
    void Hang(Vertex& vertex, const std::vector<Hold>& holds);
    uint8_t FindOrAddBone(pose::Bone bone);

    const pose::Figure& m_stance;
    std::shared_ptr<Mesh> m_mesh = std::make_shared<Mesh>();
    std::vector<pose::Bone> m_bones;  // in the order of the mesh
};

// From a bone's own space to the figure's.
Matrix4 BoneMatrix(const pose::Figure& figure, pose::Bone bone);
// Without bones: as it stands when they stand so.
std::shared_ptr<Mesh> Posed(const Mesh& mesh, const pose::Figure& figure);
std::shared_ptr<Mesh> Moved(const Mesh& mesh, const Matrix4& by);
Vector3 NormalOf(const Vertex& vertex);
void SetNormal(Vertex& vertex, const Vector3& normal);

}  // namespace hc
