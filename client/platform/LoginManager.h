// Gets the account with which the client logs in: from a store's or a network's service through the phone, from the
// game's own account window, or from what the device remembers. It hands the result to the login screen, which it
// also opens whenever the scene "Startup" has loaded. The session reads the account from here when it verifies it.
#pragma once

#include <cstdint>
#include <optional>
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

// Each value is its time in seconds.
enum class LoginTimeOutEvent { IOSHandle = 5, AutoLogin = 15, Login = 30, None = 31 };

class LoginManager : public hc::Singleton<LoginManager> {
public:
    using Prices = std::vector<std::pair<std::string, std::string>>;  // by product

    LoginManager();
    ~LoginManager();

    // --- the login that is under way, or was the last
    hc::SDKDefine::SdkPat curPat = hc::SDKDefine::SdkPat::NORMAL;
    std::string open_id;
    std::string accessToken;  // a secret: never log it
    std::string loginAccount;
    LoginPlat channel_id = LoginPlat::PlatPC;
    LoginType loginType = LoginType::AUTO;
    uint32_t loginPlatSvrId = 0;
    bool passwordLogin = true;  // not for a service's account, nor for the guest
    bool isRegist = false;
    int loginFailTimes = 0;

    // --- what may happen by itself
    bool loginMeachine = true;  // logging in the way that was used last
    bool bAutoLogin = true;     // with the remembered password, without the window
    bool isAtuoLogin = true;    // going on to the servers after that
    bool ShowLogout = false;
    bool iOS_Raeview_State = false;
    static constexpr bool withSDK = false;

    // --- for the login screen
    hc::Ref<hc::SceneObject> transform;  // its root
    hc::Event<const std::string&> LoginSuccessCallBack;
    hc::Event<const std::string&> LoginFailCallBack;
    hc::Event<const std::string&> onNicNameGot;
    hc::Event<> onChoiceWanted;  // the player is to pick a way of logging in

    // --- for the rooms above
    hc::Event<> onLoginCancelled;  // the account is given up, and with it all that was known of it
    hc::Event<> onUpdateWanted;    // the login server wants newer resources, and the player has agreed

    void init();
    void ReloadLogin();

    // --- the ways of logging in
    void loginGame();  // the one that was used last
    void loginWithAccount();
    void loginHuaWei() { LoginSdk(hc::SDKDefine::SdkPat::HUAWEI); }
    void loginGoogle() { LoginSdk(hc::SDKDefine::SdkPat::GOOGLEPLAY); }
    void loginFaceBook() { LoginSdk(hc::SDKDefine::SdkPat::FACEBOOK); }
    void loginTwitter() { LoginSdk(hc::SDKDefine::SdkPat::TWITTER); }
    bool LoginWithLocal();
    // In a store's build, at the first start: makes the device's own account the remembered one.
    static void RememberGuest();
    static std::string GuestCredential();

    // --- their ends
    // A service's answer counts only while the player waits for it: later it would change who he is in the middle of a
    // game. True once.
    bool TakeAwaitedLogin(hc::SDKDefine::SdkPat pat);
    void OnLoginSDK(std::string_view token, std::string_view accountName);
    void NoSDKLogin(bool isPasswordLogin);
    void LoginSuccess(const std::string& loginInfo);
    void LoginFail(const std::string& failure);  // of a service
    void OnLoginPlatServerSuccess();

    // --- the store's products. Their prices come later, and are kept in the account.
    void getItemsInfo() const;
    void OnGetItemsInfo(const Prices& data) const;
    void consumeItems() const;

    // --- choosing anew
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

    // --- a login that takes too long
    void RegisterLoginEvent(LoginTimeOutEvent event);
    void UnregisterLoginEvent();
    void HandleTimeOutEvent();

private:
    static constexpr int kChannel = 1206;

    void LoginSdk(hc::SDKDefine::SdkPat pat);

    std::optional<hc::SDKDefine::SdkPat> m_awaitedLogin;
    hc::Ref<hc::AccountWindow> LoginGo;
    hc::Subscription m_sceneLoaded;
    LoginTimeOutEvent timeoutEvent = LoginTimeOutEvent::None;
    bool _LoginBtnEnabled = true;
    bool AppPause = false;
};

}  // namespace SDKManager
