// The client's standard boxes and tips. Each is a template whose behaviour is a script; these functions choose or make
// the object, hand it message, labels and handlers, and return its component: none after an error, which is logged.
// Without a parent a popup stands on the base panel.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "schema/ids/ErrorID.h"

namespace hc {

class LuaComponent;
class SceneObject;

// Is given the clicked object.
using ClickHandler = std::function<void(SceneObject&)>;
// None: the usual one.
using ButtonLabel = std::optional<std::string>;

namespace CommonFunction {

// One button, or two when there is a cancel handler. A message that begins with "[" is shown as a fading tip. A unique
// box takes the place of one of its kind that is open.
LuaComponent* ShowPopupMsg(std::string_view message, SceneObject* parent = nullptr, ClickHandler onOKClick = {},
                           ClickHandler onCancelClick = {}, ButtonLabel okLabel = {}, ButtonLabel cancelLabel = {},
                           bool isUnique = true);
LuaComponent* ShowPopupMsgWithClose(std::string_view message, SceneObject* parent = nullptr,
                                    ClickHandler onOKClick = {}, ClickHandler onCancelClick = {},
                                    ButtonLabel okLabel = {}, ButtonLabel cancelLabel = {});
LuaComponent* ShowTip(std::string_view message, SceneObject* parent = nullptr);
// Shows nothing while there is neither a parent nor a UI root.
LuaComponent* ShowErrorMsg(zarn::proto::msg::ErrorID code, SceneObject* parent = nullptr, ClickHandler onOKClick = {});
LuaComponent* ShowRitchTip(std::string_view message, SceneObject* parent = nullptr, ClickHandler onOKClick = {},
                           ClickHandler onCancelClick = {}, ButtonLabel okLabel = {}, ButtonLabel cancelLabel = {},
                           bool isAccountSwitch = false);
LuaComponent* ShowInviteMsg(std::string_view accountId, std::string_view icon, std::string_view name,
                            std::string_view message, SceneObject* parent = nullptr, ClickHandler onOKClick = {},
                            ClickHandler onCancelClick = {}, ButtonLabel okLabel = {}, ButtonLabel cancelLabel = {});
// Needs no script, so it can be shown before the scripts are there. It keeps its template's labels.
void ShowUpdateTip(std::string_view message, SceneObject* parent = nullptr, ClickHandler onOKClick = {},
                   ClickHandler onCancelClick = {}, ButtonLabel okLabel = {}, ButtonLabel cancelLabel = {});
LuaComponent* PopPauseDlg(SceneObject* parent, ClickHandler outClicked, ClickHandler continueClicked);

// The spinner, for five seconds at most; then the line counts as lost.
void ShowWaitUI();
void StopWaitUI();

// Scripts may call these; they do nothing.
inline void ShowWait() {}
inline void ShowWaitWithParam(int delay, int timeout) {}
inline void StopWait() {}
inline void HideWaitMask() {}
inline SceneObject* ShowWaitMask() {
    return nullptr;
}

}  // namespace CommonFunction

}  // namespace hc
