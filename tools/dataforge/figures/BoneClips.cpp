/*
 * Samples a motion once per frame and turns each figure into a clip with a track of positions and
 * rotations for each bone. MakeBoneClip() drives this: it asks LocalTransformOf() for the place of
 * each bone in its parent's space and, when all frames are sampled, names the tracks with
 * BonePath() and shortens those that stand still. A track's index is the bone's number in Bone.
 */
#include "tools/dataforge/figures/BoneClips.h"

#include <algorithm>

#include "tools/dataforge/figures/ToStage.h"

namespace hc {

using pose::Bone;
using pose::BoneTransform;

namespace {

// Keeps only one sample of a bone that doesn't move.
template <class T, class Differ>
void Shorten(std::vector<T>& samples, Differ differ) {
    // Compares with the first sample, not with the one before, so a slow drift also counts as
    // movement once it exceeds the tolerance.
    const auto isOther = [&](const T& sample) { return differ(sample, samples.front()); };
    if (std::none_of(samples.begin(), samples.end(), isOther)) samples.resize(1);
}

}  // namespace

std::string BonePath(Bone bone) {
    const std::string name(BoneName(bone));
    return bone == Bone::Root ? name : BonePath(BoneParent(bone)) + "/" + name;
}

LocalTransform LocalTransformOf(const pose::Figure& figure, Bone bone) {
    // The root bone is turned so that its z axis points up, as in the match. Its children are turned back.
    const Quaternion lying = Quaternion::Euler(-90, 0, 0);
    if (bone == Bone::Root) {
        return {ToStage(figure.rootPosition), Quaternion::Euler(0, static_cast<float>(figure.rootTurn), 0) * lying};
    }
    // Positions in a figure are relative to the root, so figure[Bone::Root] itself is always at the origin.
    const BoneTransform& place = figure[bone];
    const BoneTransform& parent = figure[BoneParent(bone)];
    // The figure's turn isn't used here: it reaches the children through the root bone, so only
    // the root's tilt must be undone for them.
    const Quaternion back = (BoneParent(bone) == Bone::Root ? lying : ToStage(parent.rotation)).Inverse();
    return {back * ToStage(place.position - parent.position), (back * ToStage(place.rotation)).Normalized()};
}

Clip MakeBoneClip(const pose::Clip& source, const pose::Body& body) {
    Clip clip;
    clip.name = source.name;
    clip.sampleRate = pose::FRAME_RATE;
    clip.length = static_cast<float>(source.frames) / pose::FRAME_RATE;
    clip.wrap = source.loop ? ClipWrap::Loop : ClipWrap::Once;
    for (const pose::ClipEvent& event : source.AllEvents()) {
        Clip::Event& made = clip.events.emplace_back();
        made.time = static_cast<float>(event.frame) / pose::FRAME_RATE;
        made.function = event.name;
        if (!event.text.empty()) made.text = event.text;
    }

    clip.bones.resize(pose::BONES);
    const pose::Motion motion(source, body);
    // The last frame is included, so a clip of 30 frames gets 31 samples, and the last one lies at
    // `length`.
    for (int frame = 0; frame <= source.frames; ++frame) {
        const pose::Figure figure = motion.At(frame);
        for (size_t i = 0; i < pose::BONES; ++i) {
            const LocalTransform place = LocalTransformOf(figure, static_cast<Bone>(i));
            clip.bones[i].positions.push_back(place.position);
            clip.bones[i].rotations.push_back(place.rotation);
        }
    }
    for (size_t i = 0; i < pose::BONES; ++i) {
        clip.bones[i].path = BonePath(static_cast<Bone>(i));
        Shorten(clip.bones[i].positions, [](const Vector3& a, const Vector3& b) { return Distance(a, b) > 1e-4f; });
        Shorten(clip.bones[i].rotations, [](const Quaternion& a, const Quaternion& b) { return Angle(a, b) > 0.05f; });
    }
    return clip;
}

}  // namespace hc
