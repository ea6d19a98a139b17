// Helpers for building screens from templates: they create screens, find their parts, and handle clicks.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "client/script/AnimatorShade.h"
#include "stage/objects/SceneObject.h"

namespace hc {

class Input;

// PartOf() returns a part that the screen's template must have, or the component T of that part. If it is missing,
// throws MissingError, which names the object.
SceneObject& PartOf(const SceneObject& screen, std::string_view path);
[[noreturn]] void ThrowWrongPart(const SceneObject& part);
template <class T>
T& PartOf(const SceneObject& screen, std::string_view path) {
    SceneObject& part = PartOf(screen, path);
    T* const component = part.GetComponent<T>();
    if (!component) ThrowWrongPart(part);
    return *component;
}

// Adds a click handler that lasts as long as the object. A disabled button doesn't call it.
void AddClick(SceneObject& object, std::function<void(SceneObject&)> handler);

namespace CommonFunction {

// Both return a copy at the parent's origin, in front of the parent's widget. Without an original, they return nullptr.
SceneObject* InstantiateObject(const SceneObject* original, SceneObject* parent, std::string_view resPath = {});
SceneObject* InstantiateObject(std::string_view templatePath, SceneObject* parent);

// Both detach the node's children immediately, and destroy them before the frame is drawn. ClearGridChild() does
// nothing unless the node has a Grid. ClearTableChild() does nothing unless the node has a Table, and keeps the
// children that the Table doesn't lay out, which usually are the inactive ones.
void ClearGridChild(SceneObject* node);
void ClearTableChild(SceneObject* node);

// Returns the number in the label of the child "ID", or 0.
uint32_t GetObjectID(const SceneObject* go);
// Selects the field, as a tap does.
void ClickInputer(Input* input);

}  // namespace CommonFunction

}  // namespace hc
