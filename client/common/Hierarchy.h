// Walks through scene objects, for screens, views and scripts. All of them take "none" and then do nothing.
#pragma once

#include <cstdint>
#include <string_view>

#include "stage/objects/SceneObject.h"

namespace hc {

class Material;
struct Colour;

namespace CommonFunction {

// A child, or a path below one; on each floor the children come before what stands below the first of them.
SceneObject* FindChildDeep(const SceneObject* parent, std::string_view name);
template <class T>
T* GetComponentInParent(const SceneObject* node) {
    return node ? node->GetComponentAbove<T>() : nullptr;
}
// The children leave at once, and end with the frame.
void ClearChild(SceneObject* node);

// Materials name their shader, so one that came in a bundle has the program's own already.
inline void SetShaderOrigin(Material* material) {}
// Leaves every renderer below with a material of its own.
void SetShaderObjOrigin(SceneObject* object);

}  // namespace CommonFunction

namespace GameUtils {

// The node itself, or the first below it, depth first.
SceneObject* FindChildRecursive(const SceneObject* node, std::string_view name);
template <class T>
T* GetComponentInChild(const SceneObject* node, std::string_view path) {
    const SceneObject* const child = node ? node->Find(path) : nullptr;
    return child ? child->GetComponent<T>() : nullptr;
}
// On the first node of that name, or below it.
template <class T>
T* FindComponent(const SceneObject* node, std::string_view name) {
    const SceneObject* const found = FindChildRecursive(node, name);
    return found ? found->GetComponentBelow<T>(Inactive::Include) : nullptr;
}
// Those of that described class, on the object and below it.
std::vector<Component*> ComponentsBelow(const SceneObject& object, std::string_view className, bool alsoInactive);
void SetLayerRecursive(SceneObject* node, Layer layer);
// In the shared materials of what is active.
void SetRenderQueue(SceneObject* object, int32_t renderQueue);
// Labels keep their colour.
void SetWidgetColorRecursive(SceneObject* node, const Colour& colour);
// Makes the figures below cheaper to draw: no outline. Shadows fall on the floor only, whatever `receiveShadows` says.
void RepalceToonShader(SceneObject* object, bool receiveShadows, bool castShadows);
// Our clips play whether their figure is seen or not: its hand holds the ball.
inline void AdjustAnimationCullingType(SceneObject* object) {}

}  // namespace GameUtils

}  // namespace hc
