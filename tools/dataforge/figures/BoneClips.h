// The clips of the match as the visible players need them: every bone, from the very poses that the match's own samples
// are taken from.
#pragma once

#include "stage/play/Clip.h"
#include "tools/dataforge/pose/Clip.h"

namespace hc {

Clip MakeBoneClip(const pose::Clip& source, const pose::Body& body);
// From a player's object to that bone, as its skeleton hangs.
std::string BonePath(pose::Bone bone);

struct LocalTransform {
    Vector3 position;
    Quaternion rotation;
};
// Where a bone stands in its parent's space.
LocalTransform LocalTransformOf(const pose::Figure& figure, pose::Bone bone);

}  // namespace hc
