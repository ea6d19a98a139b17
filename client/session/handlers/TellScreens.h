// Functions with which message handlers notify the hall's scripts. If a script fails, that is logged, and the handler
// continues.
#pragma once

#include <cstdint>
#include <string_view>

#include "client/script/LuaComponent.h"
#include "client/script/LuaScriptMgr.h"
#include "client/ui/CatchAndLog.h"

namespace hc::TellScreens {

template <class... Args>
void Script(std::string_view function, const Args&... arguments) {
    CatchAndLog([&] { CallScript(function, arguments...); });
}

void RedDot(std::string_view category);
void SetGlobal(std::string_view name, const LuaValue& value);

// These return the script of the screen at this path below the base panel; nullptr if there is no such screen.
// FindActive() ignores inactive screens.
LuaComponent* Find(std::string_view path);
LuaComponent* FindActive(std::string_view path);

// Calls a function of a screen's script. Does nothing if `screen` is nullptr.
template <class... Args>
void CallScreen(const LuaComponent* screen, std::string_view function, const Args&... arguments) {
    if (screen) CatchAndLog([&] { screen->CallMethod(function, arguments...); });
}

// Returns whether the result is an error, and shows it if so.
bool ShowIfRefused(uint32_t result);

}  // namespace hc::TellScreens
