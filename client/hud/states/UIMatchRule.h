// The popup with the rules of a special mode, as numbered lines. It closes by its button or after some time. With a
// toggle, the player can switch the popup off for later matches of the same league and mode.
#pragma once

#include <functional>
#include <string>

#include "stage/objects/Component.h"

namespace hc {

class GameMatch;

class UIMatchRule : public Component {
public:
    // Returns `nullptr` if the account has switched the popup off, or if its XML template is missing.
    static UIMatchRule* Create(const GameMatch& match);

    std::function<void()> onOK;  // called once, when the button or the timer closes the popup

protected:
    void OnStarted() override;

private:
    void ListRules() const;
    Routine OKLater(float seconds);
    void OnOKClick();
    void Close();

    std::string m_matchType;
    std::string m_preference;  // key of the preference that switches the popup off
};

}  // namespace hc
