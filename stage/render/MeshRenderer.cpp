/*
 * Turns a renderer's material, mesh and place into a draw call for the list. OnDraw lets Begin
 * copy the shared settings, then either places a rigid mesh by a single matrix or leaves the
 * matrices and bounds to AddBones. BindBones fills `bones` in the order of the mesh's bones, so it
 * needs a mesh and must run again if a mesh with other bones replaces it.
 */
#include "stage/render/MeshRenderer.h"

#include <algorithm>

#include "base/Errors.h"
#include "stage/draw/DrawList.h"
#include "stage/objects/SceneObject.h"

namespace hc {

Material& Renderer::OwnMaterial() {
    if (!material) throw MissingError(ToString() + " has no material.");
    // If someone has assigned another material since the last call, it differs from the remembered
    // copy, so it is copied in turn.
    if (material != m_ownMaterial) material = m_ownMaterial = std::make_shared<Material>(*material);
    return *material;
}

bool Renderer::Begin(DrawCall& call) const {
    if (!material) return false;
    call.object = &object();
    call.material = material.get();
    call.order.sortingOrder = sortingOrder;
    call.castsShadow = castsShadows && !material->isBlended;
    if (lightmapIndex >= 0 && static_cast<size_t>(lightmapIndex) < lightmaps.size()) {
        call.lightmap = lightmaps[lightmapIndex].get();
        call.lightmapScaleOffset = lightmapScaleOffset;
    }
    return true;
}

std::vector<std::string> MeshRenderer::BindBones(const SceneObject& root) {
    std::vector<std::string> missing;
    bones.clear();
    for (const Mesh::Bone& bone : mesh->bones) {
        // A missing bone keeps an empty entry, since AddBones matches objects to the mesh's bones
        // by index.
        bones.emplace_back(root.FindDeep(bone.name));
        if (!bones.back()) missing.push_back(bone.name);
    }
    return missing;
}

void MeshRenderer::OnDraw(DrawList& list) {
    DrawCall call;
    if (!mesh || !Begin(call)) return;
    call.mesh = mesh.get();
    call.toWorld = transform().localToWorld();
    if (!mesh->bones.empty() && !bones.empty()) {
        AddBones(list, call);
    } else {
        const Sphere& bounds = mesh->bounds();
        // The longest axis counts, so that the sphere still encloses an unevenly scaled mesh:
        // radius 0.5 under scale (1, 3, 1) becomes 1.5.
        const float scale =
            std::max({Length(call.toWorld.Column(0)), Length(call.toWorld.Column(1)), Length(call.toWorld.Column(2))});
        call.bounds = {call.toWorld.Point(bounds.centre), bounds.radius * scale};
    }
    list.Add(call);
}

void MeshRenderer::AddBones(DrawList& list, DrawCall& call) {
    // How far the skin reaches beyond the bones at most, in metres.
    constexpr float kSkin = 0.3f;

    m_boneMatrices.clear();
    // The corners begin the wrong way round. If no bone has an object, they stay so, and the check
    // at the end leaves the bounds alone.
    Vector3 low = Vector3::one * 1e9f;
    Vector3 high = -low;
    for (size_t i = 0; i < mesh->bones.size(); ++i) {
        const SceneObject* const bone = i < bones.size() ? bones[i].get() : nullptr;
        if (!bone) {
            m_boneMatrices.push_back(call.toWorld);
            continue;
        }
        const Matrix4& place = bone->transform.localToWorld();
        m_boneMatrices.push_back(place * mesh->bones[i].fromMesh);
        const Vector3 p = place.Column(3);
        low = {std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)};
        high = {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)};
    }
    call.firstBone = list.AddBones(m_boneMatrices);
    call.boneCount = static_cast<uint32_t>(m_boneMatrices.size());
    // Bones at heights 0 and 2 on one vertical line give a centre at height 1 and a radius of 1 +
    // 0.3.
    if (low.x <= high.x) call.bounds = {(low + high) * 0.5f, Distance(low, high) * 0.5f + kSkin};
}

}  // namespace hc
