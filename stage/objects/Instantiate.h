// Copies of objects with all that stands below them. A template and a living object are copied alike: each component
// is made anew and takes over the members that its class describes. When these functions return, the copy stands in
// its place, and all its components are created.
#pragma once

#include <string_view>

#include "stage/objects/SceneObject.h"

namespace hc {

// The copy's name is the original's with "(Clone)" after it. It keeps its place within the new parent.
SceneObject& Instantiate(const SceneObject& original, SceneObject* parent = nullptr);
// From the template of that name; none, and an error in the log, when there is no such template.
SceneObject* Instantiate(std::string_view templateName, SceneObject* parent = nullptr);
// The same under a name of your choice.
SceneObject& InstantiateAs(std::string_view name, const SceneObject& original, SceneObject* parent = nullptr);

}  // namespace hc
