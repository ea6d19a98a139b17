// The message boxes of the session, which explain why a match or a connection has ended. They are in front of
// everything that a match shows.
#pragma once

#include <functional>
#include <string>

#include "base/Ref.h"
#include "client/ui/Popups.h"

namespace hc::Prompts {

// Returns a click handler for an action that doesn't need the clicked object.
ClickHandler ClickHandlerOf(std::function<void()> action);
// Returns a click handler that leads to the login screen.
ClickHandler ToLogin();
// Shows a message box above all screens, including loading screens. It survives a change of scene, and no later message
// replaces it. Returns nullptr after an error.
SceneObject* ShowOverAll(std::string_view message, ClickHandler onOKClick = {}, ClickHandler onCancelClick = {},
                         ButtonLabel okLabel = {});

}  // namespace hc::Prompts

namespace hc {

// A message box that the player must read before he can continue. If a later message, screen or scene removes the box,
// the next frame shows the box again. The same happens after a tap on a button, unless the owner calls Close().
class PersistentPopup {
public:
    struct Content {
        std::string words;
        std::function<void()> onOK;
        std::function<void()> onCancel{};
        ButtonLabel okLabel{};
        std::string name{};  // name of the box's object; empty for the default
    };

    void Open(Content content);
    void Close();
    bool isOpen() const { return m_content.onOK != nullptr; }
    // Call this once a frame. Shows the box again if something has removed it. If the box can't be shown, calls
    // onCancel or, without an onCancel, onOK.
    void Keep();
    // Hides the box until the next Keep().
    void Hide();

private:
    Content m_content;
    Ref<SceneObject> m_box;
};

}  // namespace hc
