// The popup with the rules of a special mode, a numbered line each. It closes by its button or after a while; a switch
// on it keeps it away from this account's later matches of the same kind.
#pragma once

#include <functional>
#include <string>

#include "stage/objects/Component.h"

namespace hc {

class GameMatch;

class UIMatchRule : public Component {
public:
    // None when the account doesn't want it, or its template is missing.
    static UIMatchRule* Create(const GameMatch& match);

    std::function<void()> onOK;  // once, however it closes

protected:
    void OnStarted() override;

private:
    void ListRules() const;
    Routine OKLater(float seconds);
    void OnOKClick();
    void Close();

    std::string m_matchType;
    std::string m_preference;  // its key
};

}  // namespace hc
