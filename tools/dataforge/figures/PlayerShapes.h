// The shapes of the players' bodies and clothes, sculpted around the skeleton of the clips. Each part is a mesh of its
// own that hangs on the same bones, so that clothes can be changed while somebody plays.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "tools/dataforge/figures/FigureMesh.h"

namespace hc {

// What makes one figure differ from another. Girths and widths are against the slim build.
struct Physique {
    std::string_view name;
    char gender = 'M';  // as the names of body parts begin
    const pose::Body* body = &pose::Body::normal;
    float limbs = 1;
    float chest = 1;
    float waist = 1;
    float hips = 1;
    float width = 1;  // of a top
    float jaw = 1;
    float bust = 0;   // in metres
    float belly = 0;  //
};

class PlayerShapes {
public:
    explicit PlayerShapes(const Physique& physique);

    const Physique& physique() const { return m_physique; }
    // As the skeleton stands while it is sculpted.
    const pose::Figure& stance() const { return m_stance; }

    // Of the skin there is only what clothes leave free.
    std::shared_ptr<Mesh> Skin() const;  // arms, shoulders and neck
    std::shared_ptr<Mesh> Legs() const;

    std::shared_ptr<Mesh> Jersey() const;
    std::shared_ptr<Mesh> Shirt() const;
    std::shared_ptr<Mesh> Shorts() const;
    std::shared_ptr<Mesh> Trousers() const;
    std::shared_ptr<Mesh> Shoes() const;

    std::shared_ptr<Mesh> ArmSleeve() const;
    std::shared_ptr<Mesh> Wristband() const;
    std::shared_ptr<Mesh> ElbowPad() const;
    std::shared_ptr<Mesh> Armband() const;
    std::shared_ptr<Mesh> Necklace() const;
    std::shared_ptr<Mesh> Scarf() const;
    std::shared_ptr<Mesh> Kitbag() const;

private:
    using Bone = pose::Bone;
    using Field = sculpt::Field;

    // A place in a bone's own space.
    Vector3 In(Bone bone, float x, float y, float z) const;
    Vector3 At(Bone bone) const { return In(bone, 0, 0, 0); }
    // From the first bone to the last, each bending softly at its joint.
    Holds Chain(std::vector<Bone> bones, float softness) const;
    // Skin and all that lies over it bend alike, so that none comes through another.
    Holds Trunk() const;
    Holds AlongArm(int side) const;

    Field Torso() const;
    Field Arm(int side) const;
    Field Trunks(float length, float width) const;
    Piece OnArm(int side, Field body, size_t triangles, Wrap wrap) const;
    Piece Hand(int side) const;
    Piece Top(Field holes) const;
    std::shared_ptr<Mesh> Lower(float length, float width, size_t triangles) const;
    std::shared_ptr<Mesh> AroundArm(int side, const Vector3& from, const Vector3& to, float thickness,
                                    size_t triangles) const;
    std::shared_ptr<Mesh> AroundNeck(float drop, float radius, const Vector3& pendant) const;
    std::shared_ptr<Mesh> Make(const std::vector<Piece>& pieces) const;

    Physique m_physique;
    pose::Figure m_stance;
};

}  // namespace hc
