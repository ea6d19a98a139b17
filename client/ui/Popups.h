// The client's standard message boxes and tips. Each has a template, and a script for its behaviour. These functions
// create a popup or reuse an open one, set its message, labels and handlers, and return its script component. They log
// errors, and then return nullptr. The default parent is the base panel.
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

// Called with the object that was clicked.
using ClickHandler = std::function<void(SceneObject&)>;
// The text of a button. nullopt stands for the usual label, such as "OK".
using ButtonLabel = std::optional<std::string>;

namespace CommonFunction {

// Shows a box with one button, or with two if there is a cancel handler. A message that begins with "[" becomes a tip
// that fades. If `isUnique`, reuses a box that is already open.
LuaComponent* ShowPopupMsg(std::string_view message, SceneObject* parent = nullptr, ClickHandler onOKClick = {},
                           ClickHandler onCancelClick = {}, ButtonLabel okLabel = {}, ButtonLabel cancelLabel = {},
                           bool isUnique = true);
LuaComponent* ShowPopupMsgWithClose(std::string_view message, SceneObject* parent = nullptr,
                                    ClickHandler onOKClick = {}, ClickHandler onCancelClick = {},
                                    ButtonLabel okLabel = {}, ButtonLabel cancelLabel = {});
LuaComponent* ShowTip(std::string_view message, SceneObject* parent = nullptr);
// Shows the text for an error code. Does nothing if there is neither a parent nor a UI root.
LuaComponent* ShowErrorMsg(zarn::proto::msg::ErrorID code, SceneObject* parent = nullptr, ClickHandler onOKClick = {});

LuaComponent* ShowRitchTip(std::string_view message, SceneObject* parent = nullptr, ClickHandler onOKClick = {},
                           ClickHandler onCancelClick = {}, ButtonLabel okLabel = {}, ButtonLabel cancelLabel = {},
                           bool isAccountSwitch = false);
LuaComponent* ShowInviteMsg(std::string_view accountId, std::string_view icon, std::string_view name,
                            std::string_view message, SceneObject* parent = nullptr, ClickHandler onOKClick = {},
                            ClickHandler onCancelClick = {}, ButtonLabel okLabel = {}, ButtonLabel cancelLabel = {});
// Shows a message about an update. It needs no script, so it works before the scripts are loaded. It keeps the labels
// of its template: `okLabel` and `cancelLabel` have no effect.
void ShowUpdateTip(std::string_view message, SceneObject* parent = nullptr, ClickHandler onOKClick = {},
                   ClickHandler onCancelClick = {}, ButtonLabel okLabel = {}, ButtonLabel cancelLabel = {});

LuaComponent* PopPauseDlg(SceneObject* parent, ClickHandler outClicked, ClickHandler continueClicked);

// Shows the wait spinner. If StopWaitUI() isn't called within five seconds, the connection counts as lost.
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
