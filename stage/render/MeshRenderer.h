// Shows a mesh where its object stands, in the look of a material. A mesh with bones follows the objects that it is
// bound to, wherever its own object is.
#pragma once

#include <memory>
#include <vector>

#include "base/Ref.h"
#include "stage/draw/Material.h"
#include "stage/draw/Mesh.h"
#include "stage/draw/Texture.h"
#include "stage/objects/Component.h"

namespace hc {

struct DrawCall;

// What all that draws meshes has in common.
class Renderer : public Component {
public:
    // Others may use it, too: what is changed in it changes for all of them.
    std::shared_ptr<Material> material;
    // One that nobody else uses: a copy, made when it is first asked for. Throws MissingError without a material.
    Material& OwnMaterial();

    int sortingOrder = 0;
    bool castsShadows = true;

    // Light that was baked into textures takes the place of the scene's own. The scene has a list of them, and each
    // renderer its place in that, -1 for none; and the part of it that its mesh shows: scale, then offset.
    static inline std::vector<std::shared_ptr<const Texture>> lightmaps;
    int lightmapIndex = -1;
    Vector4 lightmapScaleOffset = {1, 1, 0, 0};

protected:
    // Fills in what comes from here. False when there is nothing to draw it with.
    bool Begin(DrawCall& call) const;

private:
    std::shared_ptr<Material> m_ownMaterial;
};

class MeshRenderer : public Renderer {
public:
    std::shared_ptr<const Mesh> mesh;

    // One for each of the mesh's bones; without any, the mesh is rigid. What a lost one held stays where the
    // renderer's own object is.
    std::vector<Ref<SceneObject>> bones;
    // Looks for them by name, at `root` or below it. Returns the names that aren't there.
    std::vector<std::string> BindBones(const SceneObject& root);

protected:
    void OnDraw(DrawList& list) override;

private:
    void AddBones(DrawList& list, DrawCall& call);

    std::vector<Matrix4> m_boneMatrices;  // kept only to save making it anew
};

}  // namespace hc
