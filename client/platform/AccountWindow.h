// The window for an account of the game's own: a page to log in, and one to register. It checks what was typed, and
// hands the login manager the address and the password's digest. A remembered credential never stands in a field: a
// filler does, until the player edits it or the address.
#pragma once

#include <string>
#include <vector>

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class Input;

class AccountWindow : public Component {
public:
    static constexpr std::string_view kTemplate = "Prefab/GUI/UIInputAccount";

    void ShowLoginPage() { ShowPage(false); }
    // Fills in whoever logged in last; without a credential only his address, until the keyring has answered. If he
    // hasn't typed by then, he is logged in.
    void Remember(const std::string& account, std::string credential);

protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;

private:
    void ShowPage(bool isRegistration);
    void ForgetCredential();
    void CheckLogin();
    void CheckRegistration();
    void Refuse(std::string_view key);
    void Submit(const std::string& account, std::string credential, bool isRegistration);
    Input& Field(std::string_view path) const;

    std::string m_account;     // the remembered one
    std::string m_credential;  // for which the filler stands
    bool m_isAwaited = false;  // the keyring may still find one
    std::vector<Subscription> m_edits;
};

}  // namespace hc
