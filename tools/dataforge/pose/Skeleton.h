// The skeleton that all clips are described for, and what a pose makes of it: every bone's place and rotation. The
// same figure gives the match its sampled root, hand and ball, and the visible model all of its bones, which carry
// the names that the model's bones have.
#pragma once

#include <array>
#include <string_view>

#include "tools/dataforge/pose/Pose.h"

namespace hc::pose {

enum class Bone {
    Root,
    Ball,
    Body,  // the holder of the whole skeleton, at the hips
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
    Prop,  // where a caught ball sits
    Count
};
constexpr size_t BONES = static_cast<size_t>(Bone::Count);

std::string_view BoneName(Bone bone);
Bone BoneParent(Bone bone);  // the root is its own

// The builds that players come in. Their heights differ by the scale of each player, not here.
struct Body {
    double arms = 1;       // lengths against the slender build
    double shoulders = 1;  //
    double hips = 1;       //

    static const Body normal, sturdy;
};

// Who holds the ball.
enum class Hold { None, Right, Left, Both };

struct BoneTransform {
    Vec position;       // from the model's root, as it faces
    Rotation rotation;  // from standing straight with hanging arms, palms to the thighs
};

struct Figure {
    Vec rootPosition;     // from where the clip began; the root stays on the floor
    double rootTurn = 0;  // degrees
    std::array<BoneTransform, BONES> bones;

    const BoneTransform& operator[](Bone bone) const { return bones[static_cast<size_t>(bone)]; }
    BoneTransform& operator[](Bone bone) { return bones[static_cast<size_t>(bone)]; }
};

constexpr double BALL_RADIUS = 0.12;

Figure PoseBody(const Pose& pose, const Body& body);
// Draws out all that hangs below the chest by that share, and bends it back by so many degrees. Shoulders, hands and
// ball stay where they are: the match never learns of it.
void Arch(Figure& figure, double longer, double degrees);
// The middle of a ball that is held so.
Vec HeldBall(const Figure& figure, Hold hold);

}  // namespace hc::pose
