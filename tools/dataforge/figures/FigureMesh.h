// Makes one mesh on a skeleton out of sculpted pieces: triangles, the bones that move each point, and the picture that
// lies on it.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "stage/draw/Mesh.h"
#include "tools/dataforge/figures/Sculpture.h"
#include "tools/dataforge/pose/Skeleton.h"

namespace hc {

// How much a bone moves a point.
struct Hold {
    pose::Bone bone;
    float weight;
};
using Holds = std::function<std::vector<Hold>(const Vector3& point)>;

struct Piece {
    sculpt::Field body;
    Holds holds;
    Vector3 low, high;    // where to look for it
    float cell = 0.018f;  // how large its triangles are
    // What of the upright plane its texture shows: the front in the left half, the back in the right one.
    Vector2 pictureLow = {}, pictureHigh = {};
    Vector2 spot = {0.5f, 0.5f};  // without such a part, all of it has the colour at this place
};

class FigureMesh {
public:
    // As the skeleton stood while the pieces were sculpted.
    explicit FigureMesh(const pose::Figure& stance) : m_stance(stance) {}

    void Add(const Piece& piece);
    std::shared_ptr<Mesh> Finish();

private:
    Vertex MakeVertex(const Piece& piece, const Vector3& point, const Vector3& normal, bool isBack);
    void Hang(Vertex& vertex, const std::vector<Hold>& holds);
    uint8_t PlaceOf(pose::Bone bone);

    const pose::Figure& m_stance;
    std::shared_ptr<Mesh> m_mesh = std::make_shared<Mesh>();
    std::vector<pose::Bone> m_bones;  // in the order of the mesh
};

}  // namespace hc
