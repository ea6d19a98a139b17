// Lets a test run its own scripts, and add scripts and templates to those of the game. The client must have started.
#pragma once

#include <string>
#include <string_view>

#include "client/script/LuaValue.h"

namespace hc {

class SceneObject;

// Runs a script, and returns its first result as text.
std::string RunScript(std::string_view text);

// Adds a script with a name such as "Custom/Test/Door.lua". The client can load it until the script host ends.
void AddScript(std::string_view name, std::string text);

// Adds a template, written in XML. The client then finds it under a path such as "Prefab/GUI/Door".
void AddTemplate(std::string_view path, std::string_view text);
// Adds the template and the script of a screen with its own panel. `parts` is XML: the screen's other components, and
// its child objects.
void AddScreen(std::string_view name, std::string script, std::string_view parts = {});
// Opens a screen in front of all others.
SceneObject& OpenScreen(std::string_view name);

}  // namespace hc
