// Fills a new Lua state: the standard libraries, "pb", "lpeg" and "cjson", a `print` that writes to the log, and
// functions that load files from the game's resources.
#pragma once

#include <string_view>

#include "client/script/bind/LuaState.h"

namespace hc {

void OpenLibraries(Stack lua);

// These push a function that runs the file or the text. They throw MissingError for a missing file, and ScriptError for
// a syntax error.
void LoadFile(Stack lua, std::string_view name);
void LoadText(Stack lua, std::string_view text, const std::string& chunkName);

}  // namespace hc
