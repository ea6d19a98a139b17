// The shapes of the players' bodies and clothes, sculpted around the skeleton of the clips. Each part is a mesh of its
// own that hangs on the same bones, so that clothes can be changed while somebody plays.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "tools/dataforge/figures/FigureMesh.h"

namespace hc {

// The body type of a figure. data/people/people.xml calls it `build`. Girths and widths are factors on those of the
// slim body type.
struct Physique {
    std::string_view name;
    char gender = 'M';  // M (male) or G (female): the first letter in the names of body parts
    const pose::Body* body = &pose::Body::normal;
    float limbs = 1;
    float chest = 1;
    float waist = 1;
    float hips = 1;
    float width = 1;  // factor on the width of tops
    float jaw = 1;
    float bust = 0;   // half its depth, in metres
    float belly = 0;  // half its depth, in metres
};

class PlayerShapes {
public:
    explicit PlayerShapes(const Physique& physique);

    const Physique& physique() const { return m_physique; }
    // Returns the pose of the skeleton around which all parts are sculpted.
    const pose::Figure& stance() const { return m_stance; }

    // Only skin that clothes leave visible has a mesh.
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

    // Converts a position from a bone's own space to the figure's space.
    Vector3 In(Bone bone, float x, float y, float z) const;
    Vector3 At(Bone bone) const { return In(bone, 0, 0, 0); }
    // Returns bone weights for a shape along a chain of bones, so that the shape bends softly at each joint.
    BoneWeights ChainWeights(std::vector<Bone> bones, float softness) const;
    // Returns bone weights for trunk and legs. Skin and clothes share them, so that nothing pokes through when they
    // bend.
    BoneWeights TrunkWeights() const;
    BoneWeights ArmWeights(int side) const;

    Field Torso() const;
    Field Arm(int side) const;
    Field Trunks(float length, float width) const;
    Piece OnArm(int side, Field body, size_t triangles, UvMap uvMap) const;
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
