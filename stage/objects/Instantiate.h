// Copies objects with everything below them. The original can be an object in the scene, or one that was built from an
// XML template (Templates.h). Each component is created anew, and gets the values of the members that templates can
// set. Events, callbacks and members that are only for scripts aren't copied. When these functions return, the copy is
// below its parent, and OnCreated has run if the copy is active there.
#pragma once

#include <string_view>

#include "stage/objects/SceneObject.h"

namespace hc {

// Copies an object. The copy has the original's name with "(Clone)" appended, and the same local position, rotation and
// scale.
SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr);
// Copies the XML template of that name. If it doesn't exist or can't be read, logs an error and returns nullptr.
SceneObject* Instantiate(std::string_view templateName, SceneObject* parent = nullptr);
// Copies an object under another name.
SceneObject& InstantiateAs(std::string_view name, const SceneObject& original, SceneObject* parent = nullptr);

}  // namespace hc
