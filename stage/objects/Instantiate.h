// Copies objects with everything below them. A template and a living object are copied alike: each component is created
// anew, and gets the values of all members that its class has registered for reflection. When these functions return,
// the copy is below its parent, and OnCreated has run if it is active there.
#pragma once

#include <string_view>

#include "stage/objects/SceneObject.h"

namespace hc {

// Appends "(Clone)" to the original's name. The copy has the same local position, rotation and scale.
SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr);
// Copies the template of that name. If there is none, logs an error and returns nullptr.
SceneObject* Instantiate(std::string_view templateName, SceneObject* parent = nullptr);
// Copies an object under another name.
SceneObject& InstantiateAs(std::string_view name, const SceneObject& original, SceneObject* parent = nullptr);

}  // namespace hc
