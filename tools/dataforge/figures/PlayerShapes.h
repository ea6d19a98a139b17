// The shapes of the players: their bodies, heads and clothes, sculpted around the skeleton of the clips. Each part is a
// mesh of its own that hangs on the same bones, so that clothes can be changed while somebody plays.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "tools/dataforge/figures/FigureMesh.h"

namespace hc {

// What makes one figure differ from another. Girths and widths are against the slim build.
struct Build {
    const pose::Body* body = &pose::Body::normal;
    float limbs = 1;
    float chest = 1;
    float waist = 1;
    float hips = 1;
    float jaw = 1;
    float coarseness = 1;  // how large its triangles are
};

enum class HairStyle { Short, Curls, Tied };

class PlayerShapes {
public:
    explicit PlayerShapes(const Build& build);

    std::shared_ptr<Mesh> Skin() const;  // arms, legs and neck: what clothes leave free
    std::shared_ptr<Mesh> Jersey() const;
    std::shared_ptr<Mesh> Shirt() const;
    std::shared_ptr<Mesh> Shorts() const;
    std::shared_ptr<Mesh> Trousers() const;
    std::shared_ptr<Mesh> Shoes() const;
    std::shared_ptr<Mesh> Head() const;
    std::shared_ptr<Mesh> Hair(HairStyle style) const;

private:
    using Bone = pose::Bone;
    using Field = sculpt::Field;

    // A place in a bone's own space, as the figure stands while it is sculpted.
    Vector3 In(Bone bone, float x, float y, float z) const;
    Vector3 At(Bone bone) const { return In(bone, 0, 0, 0); }
    // From the first bone to the last, each bending softly at its joint.
    Holds Chain(std::vector<Bone> bones, float softness) const;
    // The same on both sides of the body.
    Holds BothLegs(std::vector<Bone> right, std::vector<Bone> left) const;
    Field Torso() const;
    Field Arm(int side) const;
    Field Trunks(float length, float width) const;
    Piece Hand(int side) const;
    Piece Sleeve(int side, float length) const;
    Piece ShirtBody(bool hasSleeves) const;
    Field Skull() const;
    Piece OnHead(Field body, float cell) const;

    std::shared_ptr<Mesh> Make(std::vector<Piece> pieces) const;

    Build m_build;
    pose::Figure m_stance;
};

}  // namespace hc
