// The base of native screens that stand on the manager's stacks. A form with a ClipPlayer rolls in and out, with the
// clips "UIRollInL", "UIRollInR", "UIRollOutL" and "UIRollOutR"; any other one is simply switched on and off.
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

    // For the manager; others go through its ShowUIForm and HideUIForm.
    void DoShowUI(ShowHideDirection dir);
    void DoHideUI(ShowHideDirection dir);
    Routine crRollOutAndHide(ShowHideDirection dir);

protected:
    void OnCreated() override { _OnAwake(); }
    virtual void _OnAwake() {}
    virtual void _OnShow() {}
    virtual void _OnHide() {}  // when the hiding begins
    void _DoShowUI(ShowHideDirection dir);
};

// Marks a template that wants to come forward when it is shown.
class UIManagedPanel : public Component {};

}  // namespace hc
