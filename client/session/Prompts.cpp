#include "client/session/Prompts.h"

#include <utility>

#include "client/common/ISessionControl.h"
#include "client/common/TagDef.h"
#include "client/script/LuaComponent.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Panel.h"

namespace hc::Prompts {

namespace {

constexpr int kDepth = 20000;       // above all screens, including loading screens
constexpr int kAboveSpinners = 11;  // sorting order, which takes precedence over the depth; spinners have 10

}  // namespace

ClickHandler ClickHandlerOf(std::function<void()> action) {
    return [action = std::move(action)](SceneObject&) { action(); };
}

ClickHandler ToLogin() {
    return [](SceneObject&) { ReturnToLogin(); };
}

SceneObject* ShowOverAll(std::string_view message, ClickHandler onOKClick, ClickHandler onCancelClick,
                         ButtonLabel okLabel) {
    // Adds a space in front of a colour tag. A message that begins with a tag would be shown as a tip, which fades and
    // has no button.
    const std::string words = (message.starts_with('[') ? " " : "") + std::string(message);
    LuaComponent* const popup = CommonFunction::ShowPopupMsg(words, nullptr, std::move(onOKClick),
                                                             std::move(onCancelClick), std::move(okLabel), {}, false);
    if (!popup) return nullptr;
    SceneObject& box = popup->object();
    box.tag = Tag(TagDef::CrossScene);
    if (Panel* const panel = box.GetComponent<Panel>()) {
        panel->depth = kDepth;
        panel->sortingOrder = kAboveSpinners;
    }
    return &box;
}

}  // namespace hc::Prompts

namespace hc {

void PersistentPopup::Open(Content content) {
    Close();
    m_content = std::move(content);
    Keep();
}

void PersistentPopup::Close() {
    Hide();
    m_content = {};
}

void PersistentPopup::Hide() {
    if (m_box) m_box->Destroy();
    m_box = nullptr;
}

void PersistentPopup::Keep() {
    if (m_box || !isOpen()) return;
    const Content& it = m_content;
    m_box = Prompts::ShowOverAll(it.words, Prompts::ClickHandlerOf(it.onOK),
                                 it.onCancel ? Prompts::ClickHandlerOf(it.onCancel) : ClickHandler(), it.okLabel);
    if (m_box && !it.name.empty()) m_box->name = it.name;
    // Calls a copy of the handler, because the handler may call Close(), which destroys the original.
    if (!m_box) return std::function(it.onCancel ? it.onCancel : it.onOK)();
}

}  // namespace hc
