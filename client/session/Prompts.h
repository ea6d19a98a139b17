// The message boxes of the session, which explain why a match or a connection has ended. They are in front of
// everything that a match shows.
#pragma once

#include <functional>
#include <string>

#include "base/Ref.h"
#include "client/ui/Popups.h"

namespace hc::Prompts {

// Returns a click handler for an action that doesn't need the clicked object.
ClickHandler Clicked(std::function<void()> action);
// Returns a click handler that leads to the login screen.
ClickHandler ToLogin();
// Shows a message box above all screens, including loading screens. It survives a change of scene, and no later message
// replaces it. Returns nullptr after an error.
SceneObject* ShowOverAll(std::string_view message, ClickHandler onOKClick = {}, ClickHandler onCancelClick = {},
                         ButtonLabel okLabel = {});

}  // namespace hc::Prompts

namespace hc {

// A message box that the player must read before he can continue. If a later message, screen or scene removes the box,
// the next frame shows it again. A tap on a button doesn't close it for good, either: only the owner's call of Close()
// does.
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
    // Call this once a frame. If no box can be shown, this runs the action of its last button.
    void Keep();
    // Hides the box until the next Keep().
    void Hide();

private:
    Content m_content;
    Ref<SceneObject> m_box;
};

}  // namespace hc
