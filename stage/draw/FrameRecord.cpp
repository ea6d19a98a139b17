/*
 * Walks through a finished draw list and passes what the image depends on to overloads of Matches,
 * from the list down to cameras, calls, materials and resources. The walk has a fixed order and
 * ends at the first value that doesn't match. m_material carries the last material from call to
 * call, so that its values aren't passed again for each one.
 */
#include "stage/draw/FrameRecord.h"

#include <span>

#include "stage/draw/DrawList.h"
#include "stage/draw/Texture.h"

namespace hc {

// Each of these functions first names all members of its class. So a new member doesn't compile until it is added
// there. Then compare it, too, if the image depends on it.

bool FrameRecord::MatchesList(const DrawList& list) {
    // Bones and post-processing steps are compared where calls and cameras use them. `groups`,
    // `frame` and `seen` are only working data of Finish; `frame` changes with every run, so
    // comparing it would spoil each match.
    const auto& [cameras, calls, bones, shadows, allPostProcessSteps, light, hasLight, groups, frame, seen] = list;
    if (!Matches(light) || !Matches(shadows) || !Matches(cameras.size())) return false;
    for (const CameraView& camera : cameras) {
        if (!Matches(list, camera)) return false;
    }
    return true;
}

bool FrameRecord::Matches(const DrawList& list, const CameraView& camera) {
    // `object`, `depth` and `layers` have already had their effect in the order of the cameras and
    // their choice of calls. The number of calls needs no check, as it is the sum of the batches.
    const auto& [object, depth, layers, view, projection, area, rows, target, clearsColour, clearsDepth, background,
                 calls, batches, postProcessSteps] = camera;
    if (!Matches(view) || !Matches(projection) || !Matches(area) || !Matches(target) || !Matches(clearsColour) ||
        !Matches(clearsDepth) || !Matches(background) || !Matches(batches))
        return false;
    for (const uint32_t call : calls) {
        if (!Matches(list, list.calls()[call])) return false;
    }
    if (!Matches(postProcessSteps.size())) return false;
    for (const auto& [from, to, material] : postProcessSteps) {
        if (!Matches(from.get()) || !Matches(to.get()) || !Matches(*material)) return false;
    }
    return true;
}

bool FrameRecord::Matches(const DrawList& list, const DrawCall& call) {
    // `castsShadow` is left out because shadows are calls of their own by now, and `layers` and
    // `isForOwnCamera` because they only decided which cameras show the call.
    const auto& [object, order, isWidget, castsShadow, isBillboard, isForOwnCamera, layers, material, pages, mesh,
                 firstIndex, indexCount, toWorld, bounds, firstBone, boneCount, clip, lightmap, lightmapScaleOffset,
                 faded, shadow] = call;
    // The bones come first, because they move most often.
    if (!Matches(std::span(list.bones()).subspan(firstBone, boneCount)) || !Matches(toWorld) || !Matches(mesh) ||
        !Matches(pages) || !Matches(firstIndex) || !Matches(indexCount) || !Matches(order) || !Matches(isWidget) ||
        !Matches(isBillboard) || !Matches(bounds) || !Matches(faded) || !Matches(shadow) || !Matches(lightmap) ||
        !Matches(lightmapScaleOffset) || !Matches(clip != nullptr) || (clip && !Matches(*clip)))
        return false;
    // Many calls in a row have the same material.
    const bool isOtherMaterial = std::exchange(m_material, material) != material;
    // The flag itself is matched too, as it tells whether a material's values follow. For the
    // materials A, A, B, the walk passes true and A, then false, then true and B.
    return Matches(isOtherMaterial) && (!isOtherMaterial || Matches(*material));
}

bool FrameRecord::Matches(const Material& material) {
    const auto& [name, shader, renderQueue, isBlended, textureScale, textureOffset, textures, values] = material;
    if (!Matches(shader) || !Matches(renderQueue) || !Matches(isBlended) || !Matches(textureScale) ||
        !Matches(textureOffset) || !Matches(values) || !Matches(textures.size()))
        return false;
    for (const auto& [slot, texture] : textures) {
        if (!Matches(slot) || !Matches(texture.get())) return false;
    }
    return true;
}

bool FrameRecord::Matches(const GpuResource* resource) {
    // Id and version stand in for the address, so a resource whose version has changed doesn't
    // pass as the same one.
    return Matches(resource ? resource->id() : 0) && Matches(resource ? resource->version() : 0);
}

}  // namespace hc
