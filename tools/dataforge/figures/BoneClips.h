// Makes the animation clips of the players' 3D models. These clips move every bone, while the match's samples contain
// only root, hand and ball. Both are made from the same poses.
#pragma once

#include "stage/play/Clip.h"
#include "tools/dataforge/pose/Clip.h"

namespace hc {

Clip MakeBoneClip(const pose::Clip& source, const pose::Body& body);
// Returns a bone's path below the player's object, such as "root/Bip001/Bip001 Pelvis".
std::string BonePath(pose::Bone bone);

struct LocalTransform {
    Vector3 position;
    Quaternion rotation;
};
// Returns a bone's transform in its parent's space.
LocalTransform LocalTransformOf(const pose::Figure& figure, pose::Bone bone);

}  // namespace hc
