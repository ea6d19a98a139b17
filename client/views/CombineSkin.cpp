/*
 * Reduces the number of separate meshes and materials under an object. The merging functions first
 * collect meshes and textures from the parts and hide those parts, then pack the textures into an
 * atlas and join the meshes with texture coordinates that fit it. Skinned parts are merged in the
 * model's hierarchy and bound to its bones, while rigid parts are first converted to the root's
 * space. CombineScene() merges no meshes and only shares materials.
 */
#include "client/views/CombineSkin.h"

#include <algorithm>
#include <chrono>

#include "base/Clock.h"
#include "base/Debug.h"
#include "stage/draw/PackTextures.h"
#include "stage/figures/MeshTools.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

namespace {

using Textures = std::vector<std::shared_ptr<const Texture>>;

const Name kMain("_MainTex");
const Name kNormals("_BumpMap");

// Collects the parts that become one mesh.
struct CombineInfo {
    const char* name;
    // The slot of the third texture, which differs between the two merged meshes.
    Name thirdSlot;
    // The meshes and the three texture lists have one entry per part, in the same order. The
    // packed rectangles are matched to the meshes by this order.
    std::vector<std::shared_ptr<const Mesh>> meshes{};
    Textures mainTextures{}, normalTextures{}, thirdTextures{};
    std::shared_ptr<Material> material{};

    void Add(const MeshRenderer& part) {
        // A copy, because DoCombine() later puts the atlases into it. The part's own material may
        // be shared with other renderers, and must not change.
        if (!material) material = std::make_shared<Material>(*part.material);
        meshes.push_back(part.mesh);

        const bool isComplete = part.material->texture(kMain) && part.material->texture(kNormals);
        if (!isComplete) Debug::LogErrorFormat("No mainTexture or bumpMap, {0}", part.object().name);
        // A part that lacks one of the two textures gets an empty entry for both. Leaving the
        // entry out would shift the textures of all later parts.
        mainTextures.push_back(isComplete ? part.material->texture(kMain) : nullptr);
        normalTextures.push_back(isComplete ? part.material->texture(kNormals) : nullptr);
        thirdTextures.push_back(part.material->texture(thirdSlot));
    }
};

bool HasBones(const MeshRenderer& renderer) {
    return renderer.mesh && !renderer.mesh->bones.empty();
}

// Returns the rectangle of each texture in the atlas, made half a pixel smaller on every side. The textures touch each
// other, so filtering would otherwise mix in a neighbour's colour.
std::vector<Vector4> InsetRects(const PackedTextures& packed) {
    // The width serves for both directions, so the atlas is taken to be square.
    const float pixel = 1 / static_cast<float>(packed.texture->width);
    std::vector<Vector4> places = packed.places;
    // The corner moves in by half a pixel and the size shrinks by a whole one. In an atlas of 256
    // pixels, a size of 0.5 covers 127 pixels instead of 128.
    for (Vector4& place : places) place += Vector4{pixel / 2, pixel / 2, -pixel, -pixel};
    return places;
}

// Creates the child object even if no part was collected. It then gets no material and no atlas
// textures.
void DoCombine(const CombineInfo& info, SceneObject& model) {
    constexpr int kAtlasSize = 256;
    SceneObject& object = SceneObject::Create(info.name, &model);
    object.layer = model.layer;
    auto& renderer = object.AddComponent<MeshRenderer>();

    const PackedTextures main = PackTextures(info.name, info.mainTextures, kAtlasSize);
    const auto mesh = JoinMeshes(info.meshes, InsetRects(main));
    AddSimplerVersions(*mesh, {0.007f, 0.013f});
    renderer.mesh = mesh;
    renderer.BindBones(model);
    renderer.material = info.material;
    if (!info.material) return;

    // The other two atlases reuse the places and size of the main one, because the joined mesh has
    // a single set of texture coordinates for all three.
    const int size = main.texture->width;
    info.material->SetTexture(kMain, main.texture);
    info.material->SetTexture(kNormals, PackTexturesAt(kNormals.text(), info.normalTextures, main.places, size));
    info.material->SetTexture(info.thirdSlot,
                              PackTexturesAt(info.thirdSlot.text(), info.thirdTextures, main.places, size));
}

// Hides the part immediately, since Destroy() takes effect only later. Otherwise an image that is drawn in the middle
// of the frame would show the part and the merged mesh.
void HideAndDestroy(SceneObject& part) {
    part.SetActive(false);
    part.Destroy();
}

// Returns a copy, since other renderers may use the same mesh. It takes over only vertices and
// indices, which is enough for a mesh without bones.
std::shared_ptr<const Mesh> MeshInRootSpace(const SceneObject& root, const MeshRenderer& part) {
    // Leads from the part's space to the world, and from there to the root's space.
    const Matrix4 toRoot = root.transform.worldToLocal() * part.transform().localToWorld();
    auto placed = std::make_shared<Mesh>();
    placed->vertices = part.mesh->vertices;
    placed->indices = part.mesh->indices;
    for (Vertex& vertex : placed->vertices) {
        const auto [x, y, z] = vertex.normal;
        const Vector3 old = {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)};
        // Normals are stored as signed bytes. Normalizing first removes the scale of the
        // transform: at double scale, a component of 127 would become 254 and no longer fit.
        const Vector3 normal = Normalized(toRoot.Direction(old)) * 127;
        vertex.normal = {static_cast<int8_t>(normal.x), static_cast<int8_t>(normal.y), static_cast<int8_t>(normal.z)};
        vertex.position = toRoot.Point(vertex.position);
    }
    return placed;
}

// Compares the contents of two materials, not their addresses. Textures and values must also come
// in the same order to count as equal.
bool LooksAlike(const Material& a, const Material& b) {
    const auto isSame = [](const auto& one, const auto& other) {
        return one.slot == other.slot && one.value == other.value;
    };
    return a.shader == b.shader && a.renderQueue == b.renderQueue && a.isBlended == b.isBlended &&
           a.textureScale == b.textureScale && a.textureOffset == b.textureOffset &&
           std::ranges::equal(a.textures(), b.textures(), isSame) && std::ranges::equal(a.values(), b.values(), isSame);
}

}  // namespace

SceneObject* GameUtils::CombineSkin(SceneObject* model) {
    if (!model) return nullptr;
    const auto began = Clock::Now();

    CombineInfo skin = {"Skin", Name("_SSSTex")};
    CombineInfo fashion = {"Fashion", Name("_CombineMap")};
    for (MeshRenderer* part : model->GetComponentsBelow<MeshRenderer>(Inactive::Include)) {
        // Rigid meshes stay untouched. So do enabled skinned meshes that have no material, are
        // inactive themselves or aren't direct children of the model.
        if (!HasBones(*part)) continue;
        if (!part->enabled()) {
            part->object().DestroyNow();
        } else if (part->material && part->object().parent() == model && part->object().activeSelf()) {
            (part->material->shader.find("Skin") == std::string::npos ? fashion : skin).Add(*part);
            // The part can go already, because Add() has kept shared ownership of its mesh and
            // textures.
            HideAndDestroy(part->object());
        }
    }
    DoCombine(skin, *model);
    DoCombine(fashion, *model);

    Debug::LogFormat("combine meshes takes : {0} ms",
                     std::chrono::duration<double, std::milli>(Clock::Now() - began).count());
    return model;
}

void GameUtils::ReSkinning(SceneObject* part, SceneObject* skeleton) {
    if (!part || !skeleton) return;
    for (MeshRenderer* renderer : part->GetComponentsBelow<MeshRenderer>()) {
        if (!HasBones(*renderer)) continue;
        // Moves only the object with the renderer; the rest of `part` stays where it is. A missing
        // bone is logged, but the mesh stays attached.
        renderer->object().SetParent(skeleton);
        for (const std::string& bone : renderer->BindBones(*skeleton)) {
            Debug::LogErrorFormat("No bone: {0} matchted on item: {1}", bone, renderer->object().name);
        }
    }
}

SceneObject* GameUtils::CombineStaticMesh(SceneObject* root) {
    constexpr int kAtlasSize = 1024;
    if (!root) return nullptr;

    std::vector<std::shared_ptr<const Mesh>> meshes;
    Textures textures;
    std::shared_ptr<Material> material;
    for (MeshRenderer* part : root->GetComponentsBelow<MeshRenderer>()) {
        if (!part->mesh || !part->material || HasBones(*part)) continue;
        // A disabled renderer adds nothing to the merged mesh, but its object is destroyed like
        // the others.
        if (part->enabled()) {
            if (!material) material = std::make_shared<Material>(*part->material);
            meshes.push_back(MeshInRootSpace(*root, *part));
            textures.push_back(part->material->texture(kMain));
            if (!textures.back()) Debug::LogFormat("No mainTexture, {0}", part->object().name);
        }
        // The root must survive, because it carries the merged mesh.
        if (&part->object() != root) HideAndDestroy(part->object());
    }
    // No enabled rigid mesh was found, so the root's own renderer is left as it is.
    if (!material) return root;

    const PackedTextures packed = PackTextures(root->name, textures, kAtlasSize);
    material->SetTexture(kMain, packed.texture);
    // If the root had a mesh of its own, that mesh is already part of the merged one and is
    // replaced here.
    MeshRenderer& whole = root->GetOrAdd<MeshRenderer>();
    whole.mesh = JoinMeshes(meshes, InsetRects(packed));
    whole.material = material;
    whole.set_enabled(true);
    return root;
}

void GameUtils::CombineScene(SceneObject* root) {
    if (!root) return;
    // One material for each distinct look: the object of the first renderer that has it, not a
    // copy.
    std::vector<std::shared_ptr<Material>> looks;
    for (MeshRenderer* renderer : root->GetComponentsBelow<MeshRenderer>(Inactive::Include)) {
        if (!renderer->material) continue;
        const auto known =
            std::ranges::find_if(looks, [&](const auto& look) { return LooksAlike(*look, *renderer->material); });
        if (known == looks.end()) {
            looks.push_back(renderer->material);
        } else {
            // From here on the renderers share one object, so a later change to the material shows
            // on all of them.
            renderer->material = *known;
        }
    }
}

void GameUtils::CompressMesh(SceneObject* object, float maxWeight) {
    // An object without a renderer or a mesh is left unchanged.
    MeshRenderer* const renderer = object ? object->GetComponent<MeshRenderer>() : nullptr;
    if (renderer && renderer->mesh) renderer->mesh = SimplifyMesh(*renderer->mesh, maxWeight);
}

}  // namespace hc
