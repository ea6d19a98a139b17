// What a fresh state is given: the standard libraries, "pb", "lpeg" and "cjson", the log, and our way of finding files.
#pragma once

#include <string_view>

#include "client/script/bind/LuaState.h"

namespace hc {

void OpenLibraries(Stack lua);

// Both push a function that runs it. A missing file throws MissingError, and what isn't Lua a ScriptError.
void LoadFile(Stack lua, std::string_view name);
void LoadText(Stack lua, std::string_view text, const std::string& chunkName);

}  // namespace hc
