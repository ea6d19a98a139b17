// The popups with which the session tells of an end, or of a lost line. They stand in front of what a match shows.
#pragma once

#include <functional>
#include <string>

#include "base/Ref.h"
#include "client/ui/Popups.h"

namespace hc::Prompts {

// For a button that doesn't care which object was clicked.
ClickHandler Clicked(std::function<void()> action);
// Leads to the login screen.
ClickHandler ToLogin();
// A box of its own, which no later message takes over: above all screens, loading ones too, and across scenes. None
// after an error.
SceneObject* ShowOverAll(std::string_view message, ClickHandler onOKClick = {}, ClickHandler onCancelClick = {},
                         ButtonLabel okLabel = {});

}  // namespace hc::Prompts

namespace hc {

// What a player must read, and where its buttons lead. It is looked for in every frame, so no later message, screen or
// scene can take it from him. Whoever has opened it closes it when it is out of date; a tap alone doesn't.
class PersistentPopup {
public:
    struct Content {
        std::string words;
        std::function<void()> onOK;
        std::function<void()> onCancel{};
        ButtonLabel okLabel{};
        std::string name{};  // empty: the usual one
    };

    void Open(Content content);
    void Close();
    bool isOpen() const { return m_content.onOK != nullptr; }
    // Once a frame. Where no box can be shown, its last button counts as tapped.
    void Keep();
    // Until it is kept again.
    void Hide();

private:
    Content m_content;
    Ref<SceneObject> m_box;
};

}  // namespace hc
