// How handlers tell the hall's scripts of a change. A script that fails is logged, and the handler goes on.
#pragma once

#include <cstdint>
#include <string_view>

#include "client/script/LuaComponent.h"
#include "client/script/LuaScriptMgr.h"
#include "client/ui/Guarded.h"

namespace hc::TellScreens {

template <class... Args>
void Script(std::string_view function, const Args&... arguments) {
    Guarded([&] { CallScript(function, arguments...); });
}

void RedDot(std::string_view category);
void SetGlobal(std::string_view name, const LuaValue& value);

// The script of a screen below the base panel; none while there is no such screen.
LuaComponent* Find(std::string_view path);
LuaComponent* FindActive(std::string_view path);

// Nothing happens without a screen.
template <class... Args>
void Screen(const LuaComponent* screen, std::string_view function, const Args&... arguments) {
    if (screen) Guarded([&] { screen->CallMethod(function, arguments...); });
}

// True for a result that is a refusal, which is then shown.
bool ShowIfRefused(uint32_t result);

}  // namespace hc::TellScreens
