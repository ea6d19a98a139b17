// The skeleton for which all clips are described. A Figure is the skeleton in a pose, with the position and rotation of
// every bone. The match's samples of root, hand and ball are taken from such figures, and so are the animation clips of
// the players' 3D models, whose bones have the same names.
#pragma once

#include <array>
#include <string_view>

#include "tools/dataforge/pose/Pose.h"

namespace hc::pose {

enum class Bone {
    Root,
    Ball,
    Body,  // at the hips; all other bones of the player's body descend from this one
    Pelvis,
    Spine,
    Spine1,
    Spine2,
    Neck,
    Head,
    HeadNub,
    RClavicle,
    RUpperArm,
    RForearm,
    RHand,
    LClavicle,
    LUpperArm,
    LForearm,
    LHand,
    RThigh,
    RCalf,
    RFoot,
    RToe,
    LThigh,
    LCalf,
    LFoot,
    LToe,
    Prop,  // position of a ball that the player has caught
    Count
};
constexpr size_t BONES = static_cast<size_t>(Bone::Count);

std::string_view BoneName(Bone bone);
Bone BoneParent(Bone bone);  // the root is its own parent

// The proportions of a skeleton: `normal` is slender, and `sturdy` is broader. Players also differ in height, but only
// by the scale of their objects.
struct Body {
    double arms = 1;       // length of the arms, relative to `normal`
    double shoulders = 1;  // width of the shoulders, relative to `normal`
    double hips = 1;       // width of the hips, relative to `normal`

    static const Body normal, sturdy;
};

// The hand or hands that hold the ball.
enum class Hold { None, Right, Left, Both };

struct BoneTransform {
    Vec position;       // relative to the root, and to the direction that it faces
    Rotation rotation;  // relative to a player who stands straight, with hanging arms and the palms at his thighs
};

struct Figure {
    Vec rootPosition;     // relative to where the clip began; the root stays on the floor
    double rootTurn = 0;  // degrees
    std::array<BoneTransform, BONES> bones;

    const BoneTransform& operator[](Bone bone) const { return bones[static_cast<size_t>(bone)]; }
    BoneTransform& operator[](Bone bone) { return bones[static_cast<size_t>(bone)]; }
};

constexpr double BALL_RADIUS = 0.12;

Figure PoseBody(const Pose& pose, const Body& body);
// Makes the body below the chest longer by the fraction `longer`, and bends it back by `degrees`. Shoulders, hands and
// ball stay where they are, so the match isn't affected.
void Arch(Figure& figure, double longer, double degrees);
// Returns the centre of a ball that the figure holds with these hands.
Vec HeldBall(const Figure& figure, Hold hold);

}  // namespace hc::pose
