// Helpers that search and change trees of scene objects. If a pointer is `nullptr`, they do nothing.
#pragma once

#include <cstdint>
#include <string_view>

#include "stage/objects/SceneObject.h"

namespace hc {

class Material;
struct Colour;

namespace CommonFunction {

// Returns the child with this name or path. If there is none, searches below each child in turn.
SceneObject* FindChildDeep(const SceneObject* parent, std::string_view name);
template <class T>
T* GetComponentInParent(const SceneObject* node) {
    return node ? node->GetComponentAbove<T>() : nullptr;
}
// Detaches all children immediately, and destroys them before the frame is drawn.
void ClearChild(SceneObject* node);

// Does nothing. Materials refer to their shader by name, so materials from a bundle already use the program's own
// shaders.
inline void SetShaderOrigin(Material* material) {}
// Gives every renderer on the object and below it its own copy of its material.
void SetShaderObjOrigin(SceneObject* object);

}  // namespace CommonFunction

namespace GameUtils {

// Returns the first object with this name, depth first. The search begins with the node itself.
SceneObject* FindChildRecursive(const SceneObject* node, std::string_view name);
template <class T>
T* GetComponentInChild(const SceneObject* node, std::string_view path) {
    const SceneObject* const child = node ? node->Find(path) : nullptr;
    return child ? child->GetComponent<T>() : nullptr;
}
// Finds the first node with this name, and returns the first component of type T on it or below it.
template <class T>
T* FindComponent(const SceneObject* node, std::string_view name) {
    const SceneObject* const found = FindChildRecursive(node, name);
    return found ? found->GetComponentBelow<T>(Inactive::Include) : nullptr;
}
// Returns the components on the object and below it that have this class, which must be registered for reflection.
std::vector<Component*> ComponentsBelow(const SceneObject& object, std::string_view className, bool alsoInactive);
void SetLayerRecursive(SceneObject* node, Layer layer);
// Sets the render queue of the materials of all active renderers on the object and below it. Other objects that share
// these materials are affected, too.
void SetRenderQueue(SceneObject* object, int32_t renderQueue);
// Sets the colour of all widgets on the node and below it, except labels.
void SetWidgetColorRecursive(SceneObject* node, const Colour& colour);
// Replaces the outline shader of all active skinned meshes on the object and below it by a cheaper one, and sets
// whether they cast shadows. `receiveShadows` has no effect, since shadows only fall on the floor.
void RepalceToonShader(SceneObject* object, bool receiveShadows, bool castShadows);
// Does nothing. A player's animations must run even while he is off-screen, since the ball follows his animated hand.
inline void AdjustAnimationCullingType(SceneObject* object) {}

}  // namespace GameUtils

}  // namespace hc
