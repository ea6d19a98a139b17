/*
 * Searches trees of scene objects by name or class, and applies a change to a whole tree. The
 * setters differ in whether they reach inactive objects: the layer, widget colours and own
 * materials do, while render queues and the shader replacement don't. Several renderers can share
 * a material, so SetRenderQueue() and RepalceToonShader() can also change objects outside the
 * tree. SetShaderObjOrigin() prevents this if it is called first.
 */
#include "client/common/Hierarchy.h"

#include "base/ClassInfo.h"
#include "stage/render/MeshRenderer.h"
#include "stage/widgets/Label.h"

namespace hc {

SceneObject* CommonFunction::FindChildDeep(const SceneObject* parent, std::string_view name) {
    if (!parent || name.empty()) return nullptr;
    // Tries the whole path at this level before going deeper, so a direct child wins over an
    // object of the same name below an earlier sibling.
    if (SceneObject* const found = parent->Find(name)) return found;
    for (size_t i = 0; i < parent->childCount(); ++i) {
        if (SceneObject* const found = FindChildDeep(&parent->child(i), name)) return found;
    }
    return nullptr;
}

void CommonFunction::ClearChild(SceneObject* node) {
    if (!node) return;
    for (SceneObject* child : node->children()) {
        // Destroy() takes effect later. Until then the child would still be visible and be found
        // below the node, so it is switched off and detached first.
        child->SetActive(false);
        child->SetParent(nullptr);
        child->Destroy();
    }
}

void CommonFunction::SetShaderObjOrigin(SceneObject* object) {
    if (!object) return;
    // Inactive renderers are included, so that objects shown later don't share their material
    // either.
    for (Renderer* renderer : object->GetComponentsBelow<Renderer>(Inactive::Include)) {
        if (renderer->material) renderer->OwnMaterial();
    }
}

SceneObject* GameUtils::FindChildRecursive(const SceneObject* node, std::string_view name) {
    return node ? node->FindDeep(name) : nullptr;
}

std::vector<Component*> GameUtils::ComponentsBelow(const SceneObject& object, std::string_view className,
                                                   bool alsoInactive) {
    // An unknown class name leaves `wanted` null, and the filter below then removes every
    // component, so the result is empty. Components without class information are removed, too.
    const ClassInfo* const wanted = ClassInfo::Find(className);
    auto found = object.GetComponentsBelow<Component>(alsoInactive ? Inactive::Include : Inactive::Skip);
    std::erase_if(found,
                  [&](const Component* one) { return !wanted || !one->classInfo() || !one->classInfo()->Is(*wanted); });
    return found;
}

void GameUtils::SetLayerRecursive(SceneObject* node, Layer layer) {
    if (!node) return;
    node->layer = layer;
    for (size_t i = 0; i < node->childCount(); ++i) SetLayerRecursive(&node->child(i), layer);
}

void GameUtils::SetRenderQueue(SceneObject* object, int32_t renderQueue) {
    if (!object) return;
    for (Renderer* renderer : object->GetComponentsBelow<Renderer>()) {
        if (renderer->material) renderer->material->renderQueue = renderQueue;
    }
}

void GameUtils::SetWidgetColorRecursive(SceneObject* node, const Colour& colour) {
    if (!node) return;
    for (Widget* widget : node->GetComponentsBelow<Widget>(Inactive::Include)) {
        // Labels are widgets as well, and are left out so that texts keep their own colour.
        if (!dynamic_cast<Label*>(widget)) widget->set_colour(colour);
    }
}

void GameUtils::RepalceToonShader(SceneObject* object, bool receiveShadows, bool castShadows) {
    if (!object) return;
    for (MeshRenderer* renderer : object->GetComponentsBelow<MeshRenderer>()) {
        // A mesh without bones isn't skinned. It keeps both its shader and its shadow setting.
        if (renderer->bones.empty()) continue;
        renderer->castsShadows = castShadows;
        Material* const material = renderer->material.get();
        // Matches a part of the name, so variants of the outline shader are replaced as well.
        // Other shaders stay, although the shadow setting above has already been applied.
        if (material && material->shader.find("Advanced Outline") != std::string::npos) material->shader = "Toon/Basic";
    }
}

}  // namespace hc
