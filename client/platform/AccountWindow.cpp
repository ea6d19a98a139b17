#include "client/platform/AccountWindow.h"

#include "base/Text.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/common/Util.h"
#include "client/platform/Credentials.h"
#include "client/platform/LoginIDManager.h"
#include "client/platform/LoginManager.h"
#include "client/ui/Popups.h"
#include "client/ui/Screens.h"
#include "stage/device/Device.h"
#include "stage/widgets/Input.h"

namespace hc {

namespace {

constexpr std::string_view kAccount = "Window/InputAcc";
constexpr std::string_view kPassword = "Window/InputPswd";
constexpr std::string_view kGuest = "Window/Guest";
// The password field shows this character instead of a remembered credential. No keyboard has it, so it can be
// distinguished from what the player types.
constexpr std::string_view kFillerCharacter = "\uE000";
constexpr int kFillerLength = 8;

}  // namespace

void AccountWindow::OnCreated() {
    AddClick(PartOf(object(), "close"), [this](SceneObject&) {
        // The next window offers the remembered account again, but waits until somebody chooses it.
        SDKManager::LoginManager& manager = SDKManager::LoginManager::Instance();
        manager.submittedAccount.clear();
        manager.bAutoLogin = false;
        object().Destroy();
    });
    AddClick(PartOf(object(), "Window/regBtn"), [this](SceneObject&) { BeginRegistration(); });
    AddClick(PartOf(object(), "Window/ButtonOK"), [this](SceneObject&) { CheckLogin(); });
    // The window's XML template may come from another server's update, and then may lack the button for guests.
    if (SceneObject* const guest = object().Find(kGuest)) {
        AddClick(*guest, [this](SceneObject&) {
            Submit(Device::Instance().id(), SDKManager::LoginManager::GuestCredential(), false);
        });
    }
    AddClick(PartOf(object(), "reg/ButtonClose"), [this](SceneObject&) { ShowPage(false); });
    AddClick(PartOf(object(), "reg/regBtn"), [this](SceneObject&) { CheckRegistration(); });
    for (const std::string_view field : {kAccount, kPassword}) {
        m_subscriptions.push_back(Field(field).onChange.Add([this](Input&) { ForgetCredential(); }));
    }
    // The player may need a new account for the address that he has typed, but not for a remembered one.
    m_subscriptions.push_back(Field(kAccount).onChange.Add(
        [this](Input& typed) { Field("reg/InputAcc").set_value(typed.value() == m_account ? "" : typed.value()); }));

    // The return key selects the next field. In the last field, it submits the page.
    const auto onReturn = [this](std::string_view field, std::function<void()> step) {
        m_subscriptions.push_back(Field(field).onSubmit.Add([step](Input&) { step(); }));
    };
    onReturn(kAccount, [this] { Field(kPassword).Select(); });
    onReturn(kPassword, [this] { CheckLogin(); });
    onReturn("reg/InputAcc", [this] { Field("reg/InputPswd").Select(); });
    onReturn("reg/InputPswd", [this] { Field("reg/rePswd").Select(); });
    onReturn("reg/rePswd", [this] { CheckRegistration(); });
}

void AccountWindow::ShowPage(bool isRegistration) {
    object().SetActive(true);
    PartOf(object(), "Window").SetActive(!isRegistration);
    PartOf(object(), "close").SetActive(!isRegistration);
    PartOf(object(), "reg").SetActive(isRegistration);
}

// An address leads back to its club from anywhere, but a guest has nothing to type. So he should know that his club
// stays behind.
void AccountWindow::BeginRegistration() {
    const auto begin = [window = Ref<AccountWindow>(this)] {
        if (window) window->ShowPage(true);
    };
    const bool wasGuest = LoginIDManager::GetLastAccount() == Device::Instance().id();
    wasGuest ? SDKManager::LoginManager::LeaveClub(begin) : begin();
}

void AccountWindow::Remember(const std::string& account, std::string credential) {
    std::string filler;
    for (int i = 0; i < kFillerLength && !credential.empty(); ++i) filler += kFillerCharacter;
    const bool isGuest = account == Device::Instance().id();
    m_account = account;
    ShowGuest(isGuest);
    Field(kAccount).set_value(isGuest ? "" : account);
    Field(kPassword).set_value(filler);
    m_credential = std::move(credential);
    m_isCredentialPending = m_credential.empty() && !account.empty() &&
                            account == LoginIDManager::GetLastLoginAccount() &&
                            !LoginIDManager::HasLoggedOut(SDKDefine::SdkPat::NORMAL);
}

// The guest's account has no address. So the word "Guest" is only a placeholder, which disappears when he types.
void AccountWindow::ShowGuest(bool isFilledIn) {
    Field(kAccount).set_placeholder(CommonFunction::GetConstString(isFilledIn ? "LOGIN_GUEST" : "DEF_ACC_INPUT"));
    // The button for guests lets a guest return to his account after he has tried another. So it is hidden while the
    // guest account is filled in.
    const bool hasGuests = GlobalConst::Instance().showPat != SDKDefine::ShowPat::NORMAL;
    if (SceneObject* const guest = object().Find(kGuest)) guest->SetActive(hasGuests && !isFilledIn);
}

void AccountWindow::OnUpdate(const StageTime& time) {
    if (!m_isCredentialPending) return;
    std::string credential = LoginIDManager::GetPasswordOf(m_account);
    if (credential.empty()) {
        const IKeyring* const keyring = Credentials::Instance().keyring;
        if (!keyring || !keyring->hasFailed()) return;
        m_isCredentialPending = false;
        return Refuse("LOGIN_NO_KEYRING");  // tells the player why he must type his password again
    }
    Remember(m_account, std::move(credential));
    // Now that the keyring has returned the credential, logs in automatically. Not on the registration page, where the
    // player is creating another account.
    if (SDKManager::LoginManager::Instance().bAutoLogin && PartOf(object(), "Window").activeSelf()) CheckLogin();
}

void AccountWindow::ForgetCredential() {
    m_isCredentialPending = false;
    if (std::exchange(m_credential, {}).empty()) return;
    ShowGuest(false);
    Field(kPassword).set_value(ReplaceAll(Field(kPassword).value(), kFillerCharacter, ""));
}

void AccountWindow::CheckLogin() {
    // Comes before all checks of the address, since the remembered account may be the guest's, which has none.
    if (!m_credential.empty()) return Submit(m_account, m_credential, false);
    const std::string account(Trim(Field(kAccount).value()));
    const std::string& password = Field(kPassword).value();
    if (account.empty() || password.empty()) return Refuse("STR_REGISLIST");
    if (!CommonFunction::isEmail(account)) return Refuse("STR_MAILERR");
    const auto logIn = [window = Ref<AccountWindow>(this), account, credential = Util::md5(password)](SceneObject&) {
        if (window) window->Submit(account, credential, false);
    };
    if (LoginIDManager::GetAccountLoginServerId(account) >= 0) return logIn(object());
    // The server creates an account for an unknown address, so a typing error would look like a lost account.
    CommonFunction::ShowPopupMsg(Format(CommonFunction::GetConstString("LOGIN_NEW_ADDRESS"), account), nullptr, logIn,
                                 [](SceneObject&) {});
}

void AccountWindow::CheckRegistration() {
    const std::string account(Trim(Field("reg/InputAcc").value()));
    const std::string& password = Field("reg/InputPswd").value();
    const std::string& repeated = Field("reg/rePswd").value();
    if (!CommonFunction::isEmail(account)) return Refuse("STR_MAILERR");
    if (password.empty() || repeated.empty()) return Refuse("STR_REGISLIST");
    if (password != repeated) return Refuse("STR_REPASSWORDERR");
    Submit(account, Util::md5(password), true);
}

void AccountWindow::Refuse(std::string_view key) {
    CommonFunction::ShowTip(CommonFunction::GetConstString(key), object().parent());
}

void AccountWindow::Submit(const std::string& account, std::string credential, bool isRegistration) {
    object().SetActive(false);
    SDKManager::LoginManager& manager = SDKManager::LoginManager::Instance();
    manager.open_id = manager.submittedAccount = account;
    manager.accessToken = std::move(credential);
    manager.isRegist = isRegistration;
    manager.NoSDKLogin(true);
}

Input& AccountWindow::Field(std::string_view path) const {
    return PartOf<Input>(object(), path);
}

}  // namespace hc
