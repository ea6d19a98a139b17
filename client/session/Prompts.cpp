#include "client/session/Prompts.h"

#include <utility>

#include "client/common/ISessionControl.h"
#include "client/common/TagDef.h"
#include "client/script/LuaComponent.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Panel.h"

namespace hc::Prompts {

namespace {

constexpr int kAboveSpinners = 11;  // theirs is 10, which no depth reaches

}  // namespace

ClickHandler Clicked(std::function<void()> action) {
    return [action = std::move(action)](SceneObject&) { action(); };
}

ClickHandler ToLogin() {
    return [](SceneObject&) { ReturnToLogin(); };
}

SceneObject* Raise(LuaComponent* popup, int depth) {
    if (!popup) return nullptr;
    if (Panel* const panel = popup->object().GetComponent<Panel>()) panel->depth = depth;
    return &popup->object();
}

SceneObject* ShowOverAll(std::string_view message, ClickHandler onOKClick, ClickHandler onCancelClick,
                         ButtonLabel okLabel) {
    SceneObject* const box =
        Raise(CommonFunction::ShowPopupMsg(message, nullptr, std::move(onOKClick), std::move(onCancelClick),
                                           std::move(okLabel), {}, false),
              kOverAll);
    if (!box) return nullptr;
    box->tag = Tag(TagDef::CrossScene);
    if (Panel* const panel = box->GetComponent<Panel>()) panel->sortingOrder = kAboveSpinners;
    return box;
}

}  // namespace hc::Prompts
