// Small helpers for whoever builds a screen from templates: making and finding its parts, and hearing their clicks.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "client/script/AnimatorShade.h"
#include "stage/objects/SceneObject.h"

namespace hc {

class Input;

// What a screen's template must have. Both throw MissingError, which names the place.
SceneObject& PartOf(const SceneObject& screen, std::string_view path);
[[noreturn]] void ThrowWrongPart(const SceneObject& part);
template <class T>
T& PartOf(const SceneObject& screen, std::string_view path) {
    SceneObject& part = PartOf(screen, path);
    T* const component = part.GetComponent<T>();
    if (!component) ThrowWrongPart(part);
    return *component;
}

// Appends a handler that lasts as long as the object. A button that is switched off doesn't click.
void AddClick(SceneObject& object, std::function<void(SceneObject&)> handler);

namespace CommonFunction {

// A copy at its parent's origin, in front of the widget that it stands in. None for none.
SceneObject* InstantiateObject(const SceneObject* original, SceneObject* parent, std::string_view resPath = {});
SceneObject* InstantiateObject(std::string_view templatePath, SceneObject* parent);

// Only where the node has such a layout. The children leave at once, and end with the frame.
void ClearGridChild(SceneObject* node);
void ClearTableChild(SceneObject* node);
// The number in the label of its child "ID", or 0.
uint32_t GetObjectID(const SceneObject* go);
// Selects the field, as a tap does.
void ClickInputer(Input* input);

}  // namespace CommonFunction

}  // namespace hc
