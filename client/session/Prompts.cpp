#include "client/session/Prompts.h"

#include <utility>

#include "client/common/ISessionControl.h"
#include "client/script/LuaComponent.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Panel.h"

namespace hc::Prompts {

ClickHandler Clicked(std::function<void()> action) {
    return [action = std::move(action)](SceneObject&) { action(); };
}

ClickHandler ToLogin() {
    return [](SceneObject&) {
        if (ISessionControl* const session = ISessionControl::Current()) session->ReturnToLogin();
    };
}

SceneObject* Raise(LuaComponent* popup, int depth) {
    if (!popup) return nullptr;
    if (Panel* const panel = popup->object().GetComponent<Panel>()) panel->depth = depth;
    return &popup->object();
}

}  // namespace hc::Prompts
