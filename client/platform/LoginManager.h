// Gets the account with which the client logs in. It comes from a store's or a social network's service, through
// the phone; from the game's own account window; or from what the device remembers. This class passes the result to
// the login screen, which it also opens whenever the scene "Startup" has loaded. The session reads the account from
// here to verify it.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "base/Singleton.h"
#include "client/common/SDKDefine.h"
#include "stage/objects/Ref.h"

namespace hc {
class AccountWindow;
class Button;
class SceneObject;
}  // namespace hc

namespace SDKManager {

enum class LoginType { WAKEUP, NORMAL, AUTO, DIFF };
HC_ENUM_NAMES(LoginType, WAKEUP, NORMAL, AUTO, DIFF)

// The steps of a login for which RegisterLoginEvent() can set a time-out. Only tests call that function. Each value is
// the time-out in seconds, except None, which means that there is no time-out.
enum class LoginTimeOutEvent { IOSHandle = 5, AutoLogin = 15, Login = 30, None = 31 };

class LoginManager : public hc::Singleton<LoginManager> {
public:
    using Prices = std::vector<std::pair<std::string, std::string>>;  // pairs of product and price

    LoginManager();
    ~LoginManager();

    // --- the current login, or the last one
    hc::SDKDefine::SdkPat curPat = hc::SDKDefine::SdkPat::NORMAL;
    std::string open_id;
    std::string accessToken;  // the store's token, or the password's digest: never log it
    std::string loginAccount;
    // The account that the account window has submitted. If the server refuses it, the next window shows it again, so
    // that the player only has to correct the password. Cleared when somebody closes the window, gets in or logs out.
    std::string submittedAccount;
    LoginPlat channel_id = LoginPlat::PlatPC;
    LoginType loginType = LoginType::AUTO;
    uint32_t loginPlatSvrId = 0;
    bool passwordLogin = true;  // false for a service's account, and for the guest
    bool isRegist = false;
    int loginFailTimes = 0;

    // --- automatic login
    bool loginMeachine = true;  // starts the login automatically, with the service or account that was used last
    bool bAutoLogin = true;     // logs in with the remembered password, without the account window
    bool isAtuoLogin = true;    // enters the last server area after the login
    bool ShowLogout = false;
    bool iOS_Raeview_State = false;
    static constexpr bool withSDK = false;

    // --- for the login screen
    hc::Ref<hc::SceneObject> transform;  // the login screen's root
    hc::Event<const std::string&> LoginSuccessCallBack;
    hc::Event<const std::string&> LoginFailCallBack;
    hc::Event<const std::string&> onNicNameGot;
    hc::Event<> onChoiceWanted;  // the player must choose how to log in

    // --- events for higher modules, which this module can't include
    hc::Event<> onLoginCancelled;  // the player has cancelled the login, and the account's data must be cleared
    hc::Event<> onUpdateWanted;    // the login server requires newer resources, and the player has agreed to load them

    void init();
    void ReloadLogin();

    // --- login methods
    void loginGame();  // uses the same service or account as the last login
    void loginWithAccount();
    void loginHuaWei() { LoginSdk(hc::SDKDefine::SdkPat::HUAWEI); }
    void loginGoogle() { LoginSdk(hc::SDKDefine::SdkPat::GOOGLEPLAY); }
    void loginFaceBook() { LoginSdk(hc::SDKDefine::SdkPat::FACEBOOK); }
    void loginTwitter() { LoginSdk(hc::SDKDefine::SdkPat::TWITTER); }
    bool LoginWithLocal();
    // At the first start of a build for a store, remembers the guest's account as the one that was used last.
    static void RememberGuest();
    // Takes this step towards another account. If somebody has played on this device, the player must confirm first:
    // that club stays with its account, and he might have to begin with the tutorial.
    static void LeaveClub(std::function<void()> step);
    // Returns the credential that the device remembers for its guest. Without one, it is the digest of the setting
    // "GuestPassword" in the table "Common".
    static std::string GuestCredential();

    // --- results of a login
    // Takes a service's response to a login. `openId` is empty if the service refuses. Ignores a response for which the
    // player isn't waiting: it would change his account in the middle of a game. After a refusal, logs in with the
    // account that the device remembers, and without a token, unless the player has logged out. Some servers accept
    // that.
    void OnServiceAnswered(hc::SDKDefine::SdkPat pat, const std::string& token, const std::string& openId);
    void OnLoginSDK(std::string_view token, std::string_view accountName);
    void NoSDKLogin(bool isPasswordLogin);
    void LoginSuccess(const std::string& loginInfo);
    void LoginFail(const std::string& failure);  // called when a service fails
    void OnLoginPlatServerSuccess();

    // --- the store's products. Their prices arrive later, and are stored in MainPlayer.
    void getItemsInfo() const;
    void OnGetItemsInfo(const Prices& data);
    void consumeItems() const;

    // --- changing the account
    void AutoLogin();
    void Login() { onChoiceWanted(); }
    void Switch() { Login(); }
    void Logout();
    void CancelLogin();

    const std::string& GetAccessToken() const { return accessToken; }
    const std::string& GetOpenId() const { return open_id; }
    const std::string& GetLoginAccName() { return loginAccount = open_id; }
    int GetAreaId() const { return static_cast<int>(channel_id); }
    int GetPlatId() const;
    int GetChannelId() const { return kChannel; }
    int GetRegisterChannelId() const { return kChannel; }

    std::vector<hc::Ref<hc::Button>> LoginButtons;
    bool EnableLoginButton() const { return _LoginBtnEnabled; }
    void set_EnableLoginButton(bool isEnabled);
    void SetTouchEnable(bool isEnabled);
    void OnApplicationPause(bool pause);

    // --- login time-outs
    void RegisterLoginEvent(LoginTimeOutEvent event);
    void UnregisterLoginEvent();
    void HandleTimeOutEvent();

private:
    static constexpr int kChannel = 1206;

    struct ServiceCall {
        hc::SDKDefine::SdkPat pat;
        double start;  // Clock::Seconds()
    };

    void LoginSdk(hc::SDKDefine::SdkPat pat);
    void CloseAccountWindow();
    void OnServiceRefused(hc::SDKDefine::SdkPat pat);

    std::optional<hc::SDKDefine::SdkPat> m_awaitedLogin;  // the service whose response the player is waiting for
    double m_awaitedSince = 0;             // Clock::Seconds() at the first login since he last chose another way
    std::vector<ServiceCall> m_openCalls;  // logins that no service has responded to yet
    std::set<std::string> m_productsWithoutPrice;  // the log names each of them once
    hc::Ref<hc::AccountWindow> LoginGo;
    hc::Subscription m_sceneLoaded;
    LoginTimeOutEvent timeoutEvent = LoginTimeOutEvent::None;
    bool _LoginBtnEnabled = true;
    bool AppPause = false;
};

}  // namespace SDKManager
