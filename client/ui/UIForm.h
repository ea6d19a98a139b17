// The base class of forms: native screens that UIManager keeps on two stacks. A form with a ClipPlayer rolls in and
// out, with the clips "UIRollInL", "UIRollInR", "UIRollOutL" and "UIRollOutR". Any other form appears and disappears
// without an animation.
#pragma once

#include <functional>

#include "base/EnumNames.h"
#include "stage/objects/Component.h"

namespace hc {

enum class ShowHideDirection { none, left, right };
HC_ENUM_NAMES(ShowHideDirection, none, left, right)

class UIForm : public Component {
public:
    using ShowHideDirection = hc::ShowHideDirection;

    bool mShow = false;
    std::function<void()> onShow;

    // Only for UIManager. Other code calls UIManager::ShowUIForm() and HideUIForm().
    void DoShowUI(ShowHideDirection dir);
    void DoHideUI(ShowHideDirection dir);
    Routine crRollOutAndHide(ShowHideDirection dir);

protected:
    void OnCreated() override { _OnAwake(); }
    virtual void _OnAwake() {}
    virtual void _OnShow() {}
    virtual void _OnHide() {}  // called when the form starts to hide
    void _DoShowUI(ShowHideDirection dir);
};

// Marks a tutorial's screen effect that must be brought to the front when it is shown.
class UIManagedPanel : public Component {};

}  // namespace hc
