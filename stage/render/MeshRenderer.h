// Draws a mesh with a material, at the position of its object. A mesh with bones follows the objects that are bound to
// its bones instead.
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

// The common base of components that draw meshes.
class Renderer : public Component {
public:
    // Other renderers may share this material, so a change affects them, too. To change only this renderer, use
    // OwnMaterial().
    std::shared_ptr<Material> material;
    // Returns a material that no other renderer uses. The first call replaces `material` by a copy. Throws MissingError
    // without a material.
    Material& OwnMaterial();

    int sortingOrder = 0;
    bool castsShadows = true;

    // Baked light, which replaces the scene's light. All renderers share this list of lightmaps.
    static inline std::vector<std::shared_ptr<const Texture>> lightmaps;
    int lightmapIndex = -1;                      // index in `lightmaps`, -1 for none
    Vector4 lightmapScaleOffset = {1, 1, 0, 0};  // part of the lightmap for this mesh: scale, then offset

protected:
    // Copies this class's members, such as the material and the lightmap, to the draw call. Returns false if there is
    // no material.
    bool Begin(DrawCall& call) const;

private:
    std::shared_ptr<Material> m_ownMaterial;
};

class MeshRenderer : public Renderer {
public:
    std::shared_ptr<const Mesh> mesh;

    // The object that each bone of the mesh follows. If the list is empty, the mesh is rigid. A bone whose object is
    // missing follows the renderer's own object.
    std::vector<Ref<SceneObject>> bones;
    // Finds the bones by name, at `root` or below it. Returns the names of missing bones.
    std::vector<std::string> BindBones(const SceneObject& root);

protected:
    void OnDraw(DrawList& list) override;

private:
    void AddBones(DrawList& list, DrawCall& call);

    std::vector<Matrix4> m_boneMatrices;  // kept only to save allocations
};

}  // namespace hc
