/*
 * Passes values and function calls from message handlers to the Lua scripts, and finds a screen's
 * script by the screen's path below the UI's base panel.
 */
#include "client/session/handlers/TellScreens.h"

#include "client/ui/Popups.h"
#include "client/ui/UIManager.h"
#include "stage/objects/SceneObject.h"

namespace hc::TellScreens {

void RedDot(std::string_view category) {
    Script("UpdateRedDotHandler.MessageHandler", category);
}

void SetGlobal(std::string_view name, const LuaValue& value) {
    CatchAndLog([&] { ScriptTable("_G").Set(name, value); });
}

LuaComponent* Find(std::string_view path) {
    const SceneObject* const panel = UIManager::Current()->m_uiRootBasePanel.get();
    // The base panel, the screen or its LuaComponent may be missing. In each case the result is
    // nullptr, which CallScreen() accepts.
    const SceneObject* const screen = panel ? panel->Find(path) : nullptr;
    return screen ? screen->GetComponent<LuaComponent>() : nullptr;
}

LuaComponent* FindActive(std::string_view path) {
    LuaComponent* const screen = Find(path);
    return screen && screen->object().activeSelf() ? screen : nullptr;
}

bool ShowIfRefused(uint32_t result) {
    if (result != 0) CommonFunction::ShowErrorMsg(static_cast<zarn::proto::msg::ErrorID>(result));
    return result != 0;
}

}  // namespace hc::TellScreens
