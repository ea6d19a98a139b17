// Scripts of a test's own, for a client that has started: texts to run, and files beside the game's.
#pragma once

#include <string>
#include <string_view>

#include "client/script/LuaValue.h"

namespace hc {

class SceneObject;

// Its first result, as tostring writes it.
std::string RunScript(std::string_view text);

// "Custom/Test/Door.lua". The package holds it until the host ends.
void AddScript(std::string_view name, std::string text);

// "Prefab/GUI/NAME".
void AddTemplate(std::string_view name, std::string_view text);
// Such a template on a panel of its own, with that script, and with `parts` inside it.
void AddScreen(std::string_view name, std::string script, std::string_view parts = {});
// In front of all other screens.
SceneObject& OpenScreen(std::string_view name);

}  // namespace hc
