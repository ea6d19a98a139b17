// The window for the game's own accounts, with a login page and a registration page. It checks the input, and passes
// the e-mail address and the password's digest to the LoginManager. It never shows a remembered credential: the
// password field has a filler instead, until the player edits the password or the address.
//
// Each window is for one person. It is destroyed when he closes it, logs in or logs out, so that the next person finds
// nothing that he has typed.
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
    // Fills in an account. If the device remembers its credential, but `credential` is empty because the keyring hasn't
    // returned it yet, the window waits for it. It then logs the player in, unless he has typed something or automatic
    // login is off.
    void Remember(const std::string& account, std::string credential);

protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;

private:
    void ShowPage(bool isRegistration);
    void BeginRegistration();
    void ShowGuest(bool isFilledIn);
    void ForgetCredential();
    void CheckLogin();
    void CheckRegistration();
    void Refuse(std::string_view key);
    void Submit(const std::string& account, std::string credential, bool isRegistration);
    Input& Field(std::string_view path) const;

    std::string m_account;               // the account that the window has filled in
    std::string m_credential;            // the credential of m_account; the password field shows a filler instead
    bool m_isCredentialPending = false;  // the keyring may still return the credential
    std::vector<Subscription> m_subscriptions;
};

}  // namespace hc
