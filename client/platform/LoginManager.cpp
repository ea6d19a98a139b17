/*
 * Carries a login from its start to the login screen, and keeps the account that the session reads
 * later. A login begins with a service (LoginSdk), with a name and password (loginWithAccount) or
 * with remembered values (LoginWithLocal). Each path fills open_id, accessToken and passwordLogin
 * first and then calls LoginSuccess, which raises LoginSuccessCallBack. Services respond late and
 * out of order, so m_openCalls lists the calls without a response, and m_awaitedLogin names the
 * one service whose response may still change the account. A failure goes through LoginFail, which
 * asks the player to choose again. The file also requests and stores the prices of the store's
 * products.
 */
#include "client/platform/LoginManager.h"

#include <algorithm>

#include "base/Clock.h"
#include "base/Debug.h"
#include "base/Text.h"
#include "client/account/CustomPlayerPrefs.h"
#include "client/account/MainPlayer.h"
#include "client/account/ServerManager.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/ISessionControl.h"
#include "client/common/PhoneServices.h"
#include "client/common/Scheduler.h"
#include "client/common/Texts.h"
#include "client/common/Util.h"
#include "client/platform/AccountWindow.h"
#include "client/platform/JsonText.h"
#include "client/platform/LoginIDManager.h"
#include "client/platform/LoginPayBridge.h"
#include "client/platform/PlatformCallbackMessage.h"
#include "client/platform/adverts/AdManager.h"
#include "client/platform/reports/UmengSdk.h"
#include "client/platform/store/PaymentManager.h"
#include "client/resources/ResourceTag.h"
#include "client/ui/Popups.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIWait.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/device/Device.h"
#include "stage/play/Scenes.h"
#include "stage/widgets/Button.h"

namespace SDKManager {

using namespace hc;
using SDKDefine::SdkPat;

namespace {

constexpr double kWindowLingerSeconds = 0.3;
constexpr float kSpinnerDelay = 0.3f;

// Currency signs that the game's font lacks, and the currencies' codes.
constexpr std::pair<std::string_view, std::string_view> kCodesOfSigns[] = {
    {"₩", "KRW"}, {"₪", "ILS"}, {"₼", "AZN"}, {"₸", "KZT"}, {"₹", "INR"}, {"₽", "RUB"},
    {"₺", "TRY"}, {"֏", "AMD"}, {"₾", "GEL"}, {"৳", "BDT"}, {"៛", "KHR"},
};

// Returns the price in characters that the game's font has: "₹89" becomes "INR 89".
std::string PrintablePrice(std::string_view price) {
    std::string text = ReplaceAll(price, "\u202F", " ");  // the narrow space in "1 499 ₽"
    for (const auto& [sign, code] : kCodesOfSigns) {
        const size_t start = text.find(sign);
        if (start == text.npos) continue;
        // Adds a space only where the sign touches a digit: "₹89" becomes "INR 89" and "89₹"
        // becomes "89 INR", but "1 499 ₽" has its space already. If the sign comes first, start -
        // 1 wraps around to the largest size_t, which the comparison with text.size() rejects.
        const auto spaceAt = [&](size_t place) {
            return place < text.size() && text[place] >= '0' && text[place] <= '9' ? " " : "";
        };
        text.replace(start, sign.size(), Format("{0}{1}{2}", spaceAt(start - 1), code, spaceAt(start + sign.size())));
    }
    return text;
}

// The guest's account is the device's id. In a build whose showPat is NORMAL, nobody counts as a
// guest, even with that id.
bool IsGuest(std::string_view account) {
    return GlobalConst::Instance().showPat != SDKDefine::ShowPat::NORMAL && account == Device::Instance().id();
}

// Returns the club name of the account that last played on this device, or a substitute if the club has no name yet.
// Empty if nobody has played.
std::string LastClub() {
    const std::string account = LoginIDManager::GetLastAccount();
    if (account.empty()) return "";
    const std::string name = CustomPlayerPrefs::GetString(account, "PlayerName");
    // The level distinguishes a club without a name from an account that has never played: with an
    // empty name, level 3 gives the substitute and level 0 gives an empty text.
    const bool hasPlayed = CustomPlayerPrefs::GetInt(account, "PlayerLevel") > 0;
    return name.empty() && hasPlayed ? CommonFunction::GetConstString("LOGIN_NAMELESS_CLUB") : name;
}

}  // namespace

LoginManager::LoginManager() {
    ClientStatus::Instance().channel_id = static_cast<int32_t>(channel_id);
    m_sceneLoaded = Scenes::Instance().loaded.Add([this](const std::string& scene, SceneMode mode) {
        Debug::LogFormat("LoadSceneMode {0},name {1},login type {2}", mode, scene, loginType);
        if (scene == GlobalConst::SCENE_STARTUP) init();
    });

    // The receiver must exist before initSdk() runs below, because the phone sends its responses
    // to this object. It has to outlive the scene in which it was created, as responses may arrive
    // in a later one.
    SceneObject& receiver = SceneObject::Create("PlatformCallbackMessage");
    receiver.staysAcrossScenes = true;
    receiver.AddComponent<PlatformCallbackMessage>();

    AdManager::Instance();

    Debug::LogFormat("initSdk {0}", GlobalConst::Instance().showPat);
    LoginPayBridge::initSdk(GlobalConst::Instance().showPat);
}

// The timer's callback refers to this object, so it must not outlive it. If there is no scheduler
// at this point, there is no timer to remove either.
LoginManager::~LoginManager() {
    if (Scheduler* const scheduler = Scheduler::Existing()) {
        scheduler->RemoveUnScaleTimer(Scheduler::Call<&LoginManager::HandleTimeOutEvent>(*this));
    }
}

// Does nothing while a login screen is open or before there is a session control, so it may be
// called repeatedly.
void LoginManager::init() {
    if (!transform && ISessionControl::Current()) transform = UIManager::Current()->ShowUI(UILayers::Login);
}

void LoginManager::ReloadLogin() {
    CloseAccountWindow();
    // With the list emptied first, the next call only resets the flag and touches no button of the
    // closed window.
    LoginButtons.clear();
    set_EnableLoginButton(true);
    init();
}

void LoginManager::CloseAccountWindow() {
    // LoginGo is cleared before the window is destroyed, so code that runs during the destruction
    // already finds no window.
    if (LoginGo) std::exchange(LoginGo, nullptr)->object().Destroy();
}

// --- login methods

void LoginManager::loginGame() {
    // The stored number may be outside the known services, for example before the first login.
    // Then neither condition holds and nothing starts.
    const auto last = static_cast<SdkPat>(LoginIDManager::GetLastSdk());
    if (last == SdkPat::NORMAL) loginWithAccount();
    if (last >= SdkPat::HUAWEI && last <= SdkPat::TWITTER) LoginSdk(last);
}

// Always calls the service, even if the device remembers the account: only a token from the service proves that the
// account is the player's.
void LoginManager::LoginSdk(SdkPat pat) {
    curPat = pat;
    UmengSdk::Instance().count("begin_loginSdk");
    // Further taps while a login is awaited keep the first start time. OnServiceRefused compares
    // with it to find the calls that belong to the same attempt.
    if (!m_awaitedLogin) m_awaitedSince = Clock::Seconds();
    m_awaitedLogin = pat;
    // The call is listed before the phone is asked, because OnServiceAnswered removes it again. If
    // login() throws, the handler below reports a refusal, and the entry disappears in the same
    // way.
    m_openCalls.push_back({pat, Clock::Seconds()});
    try {
        LoginPayBridge::login(pat);
    } catch (const std::exception& exception) {
        Debug::LogWarningFormat("The phone can't log in: {0}", exception.what());
        OnServiceAnswered(pat, {}, {});
    }
}

// Logs in at once if the remembered password can be used, and otherwise shows the account window.
// Clearing m_awaitedLogin first makes a late response from a service harmless to this choice.
void LoginManager::loginWithAccount() {
    m_awaitedLogin.reset();
    curPat = SdkPat::NORMAL;
    const std::string last = LoginIDManager::GetLastLoginAccount();
    const std::string account = submittedAccount.empty() ? last : submittedAccount;
    const std::string credential = account.empty() ? "" : LoginIDManager::GetPasswordOf(account);
    // An open window means that the player is already typing, so it is never bypassed. A submitted
    // account that differs from the last one also needs the window, even if the device knows a
    // password for it.
    if (!LoginGo && bAutoLogin && account == last && !credential.empty()) {
        open_id = account;
        accessToken = credential;
        isRegist = false;
        NoSDKLogin(true);
        return;
    }
    if (!LoginGo) {
        SceneObject* const window =
            UIManager::Current()->CreateUI(AccountWindow::kTemplate, transform.get(), ResourceTag::etUILoginControl);
        if (!window) throw MissingError(Format("There is no {0}.", AccountWindow::kTemplate));
        LoginGo = &window->GetOrAdd<AccountWindow>();
        // Only a new window is filled in. One that is already open keeps what the player has
        // typed.
        LoginGo->Remember(account, credential);
    }
    LoginGo->ShowLoginPage();
    UIManager::Current()->BringPanelForward(&LoginGo->object());
}

// Logs in with the remembered account and password, without a service or the window. Returns
// false, and changes nothing, if no account is remembered.
bool LoginManager::LoginWithLocal() {
    const std::string account = LoginIDManager::GetLastLoginAccount();
    if (account.empty()) return false;
    // Overwrites all values, because the last login may have been of another type.
    curPat = SdkPat::NORMAL;
    passwordLogin = !IsGuest(account);
    isRegist = false;
    open_id = account;
    accessToken = LoginIDManager::GetLastLoginPassword();
    ShowLogout = true;
    LoginSuccess(open_id + "|true|true");
    return true;
}

void LoginManager::RememberGuest() {
    if (GlobalConst::Instance().showPat == SDKDefine::ShowPat::NORMAL) return;
    // Read once, before the writes below: SetLastSdk() stores a value that ends the first start.
    // An account that is already remembered is kept, and only the login type is added.
    const bool isFirstStart = LoginIDManager::GetLastSdk() < 0;
    if (isFirstStart && LoginIDManager::GetLastLoginAccount().empty())
        LoginIDManager::SetLastLoginAccount(Device::Instance().id(), "");  // no server has accepted a credential yet
    if (isFirstStart) LoginIDManager::SetLastSdk(static_cast<int>(SdkPat::NORMAL));
}

// Runs the step immediately if nobody has played here. Otherwise the step waits for the player's
// consent, and is dropped if he declines, so callers can't assume that it has run when this
// function returns.
void LoginManager::LeaveClub(std::function<void()> step) {
    const std::string club = LastClub();
    if (club.empty()) return step();
    CommonFunction::ShowPopupMsg(
        Format(CommonFunction::GetConstString("LOGIN_OTHER_CLUB"), club), nullptr,
        [step = std::move(step)](SceneObject&) { step(); }, [](SceneObject&) {});
}

std::string LoginManager::GuestCredential() {
    // An MD5 digest has 32 hexadecimal digits. Only the length of the stored text is checked, not
    // its characters.
    constexpr size_t kDigestLength = 32;
    const std::string known = LoginIDManager::GetGuestCredential();
    if (known.size() == kDigestLength) return known;  // a damaged file may contain only the beginning
    const std::string* const password = ConfigManager::GetConfig<CommonConfig>()->configs.Find("GuestPassword");
    return Util::md5(password ? *password : "");
}

// --- results of a login

void LoginManager::OnServiceAnswered(SdkPat pat, const std::string& token, const std::string& openId) {
    // If several calls to this service are open, the answer counts for the last one: a service refuses a second login
    // while the first is under way.
    const auto call = std::find_if(m_openCalls.rbegin(), m_openCalls.rend(),
                                   [pat](const ServiceCall& each) { return each.pat == pat; });
    // base() of a reverse iterator points one element further, hence the std::next. If the last of
    // two calls matches, call.base() is end(), and std::next(call).base() is that last call. The
    // entry goes even if nobody waits for the response, or it would look like an open call later.
    if (call != m_openCalls.rend()) m_openCalls.erase(std::next(call).base());
    if (m_awaitedLogin != pat) return Debug::LogFormat("{0}: nobody waits for this login any more.", pat);
    if (openId.empty()) return OnServiceRefused(pat);
    UmengSdk::Instance().countWithProperty("loginSdk_succeed",
                                           JsonDump(nlohmann::json{{"pat", std::to_string(static_cast<int>(pat))}}));
    // curPat may still name the service that was tapped last, because OnServiceRefused can pass
    // the wait on to an earlier call for another one.
    curPat = pat;
    OnLoginSDK(token, openId);
}

// Decides what follows a refusal: waiting for an earlier call, logging in with the remembered
// account, or failing. The refused call has already left m_openCalls.
void LoginManager::OnServiceRefused(SdkPat pat) {
    constexpr double kPatience = 5;
    // An earlier login may still succeed. The player needs no message if he has only tapped twice.
    const auto earlier = std::find_if(m_openCalls.rbegin(), m_openCalls.rend(), [&](const ServiceCall& each) {
        return each.pat == pat || each.start >= m_awaitedSince;
    });
    if (earlier != m_openCalls.rend()) {
        m_awaitedLogin = earlier->pat;
        // Example: the player taps at 10.0 and 10.4 seconds, and the second call is refused at
        // 10.5. The first is only 0.5 seconds old, so no message appears. At 16.0 it would be 6
        // seconds old, more than kPatience, and the player would be told. The wait continues in
        // both cases.
        if (earlier->pat != pat || Clock::Seconds() - earlier->start > kPatience)
            CommonFunction::ShowTip(CommonFunction::GetConstString("SDK_CONNECT_ERROR"));
        return;
    }
    // Calls that are still open here went to other services before the present wait began. Even
    // one of them rules out the login without a token, as does an earlier logout.
    const bool needsToken = !m_openCalls.empty() || LoginIDManager::HasLoggedOut(pat);
    const std::string account = needsToken ? "" : LoginIDManager::GetLastAccount(pat);
    if (account.empty()) return LoginFail("refused");
    curPat = pat;
    OnLoginSDK({}, account);
}

// Takes over a service's account. The token is empty if OnServiceRefused has supplied the account
// from the device's memory.
void LoginManager::OnLoginSDK(std::string_view token, std::string_view accountName) {
    passwordLogin = false;
    open_id = loginAccount = accountName;
    accessToken = token;
    CommonFunction::ShowWaitUI();
    ShowLogout = true;
    LoginSuccess(open_id + "|false|false");
}

// Expects open_id and accessToken to be set by the caller. If open_id is empty, the window is
// hidden behind a message and shown again afterwards, and no login takes place.
void LoginManager::NoSDKLogin(bool isPasswordLogin) {
    passwordLogin = isPasswordLogin && !IsGuest(open_id);
    if (open_id.empty()) {
        if (LoginGo) LoginGo->object().SetActive(false);
        CommonFunction::ShowPopupMsg(CommonFunction::GetConstString("LOGIN_TIPS"), transform.get(),
                                     [window = LoginGo](SceneObject&) {
                                         if (window) window->ShowLoginPage();
                                     });
        return;
    }
    channel_id = LoginPlat::PlatPC;
    ShowLogout = true;
    LoginSuccess(open_id + "|false|false");
}

// The common end of the successful paths. The account's fields must be complete before the call,
// since ServerManager gets open_id here and the subscribers are notified last. From the reset on,
// a late response from a service is ignored.
void LoginManager::LoginSuccess(const std::string& loginInfo) {
    m_awaitedLogin.reset();
    if (LoginGo) {
        LoginButtons.clear();
        // The window stays visible for another 0.3 seconds, but LoginGo is empty at once, so a new
        // login in that time creates its own window.
        std::exchange(LoginGo, nullptr)->object().DestroyAfter(kWindowLingerSeconds);
    }
    ServerManager::Instance().open_id = open_id;
    PaymentManager::Instance().OnLoginSDK();
    loginFailTimes = 0;
    loginType = LoginType::NORMAL;
    LoginSuccessCallBack(loginInfo);
}

// Counts the failures since the last success, then asks for a new choice before it notifies the
// subscribers of LoginFailCallBack. The account's fields keep their values.
void LoginManager::LoginFail(const std::string& failure) {
    m_awaitedLogin.reset();
    ++loginFailTimes;
    Debug::LogWarningFormat("LoginFail: {0}", failure);
    loginType = LoginType::NORMAL;
    CommonFunction::ShowTip(CommonFunction::GetConstString("SDK_CONNECT_ERROR"));
    Login();
    LoginFailCallBack(failure);
}

void LoginManager::OnLoginPlatServerSuccess() {
    Debug::Log("LoginManager.OnLoginPlatServerSuccess");
    PaymentManager::Instance().RegisterPay();
    PaymentManager::Instance().CheckOnPayResult();
}

// --- the store's products

void LoginManager::getItemsInfo() const {
    if (!PaymentManager::checkNeedSdkPay()) return;
    // Starts as an object, because a default value would be written as "null" instead of "{}" if
    // the table had no offers. The ordered type keeps the products in the table's order.
    nlohmann::ordered_json products = nlohmann::ordered_json::object();
    for (const auto& [id, offer] : ConfigManager::GetConfig<VipPrivilegeConfig>()->recharges) {
        products[std::to_string(id)] = PaymentManager::ProductOf(offer);
    }
    const std::string request = JsonDump(products);
    Debug::Log(request);
    LoginPayBridge::getItemsInfo(GlobalConst::Instance().showPat, request);
}

void LoginManager::OnGetItemsInfo(const Prices& data) {
    OrderedMap<std::string, std::string> prices;
    // If the phone names a product twice, the later price wins.
    for (const auto& [product, price] : data) prices.InsertOrAssign(product, PrintablePrice(price));
    // There are no tables yet if the prices arrive during the version check.
    if (const auto* const table = ConfigManager::Instance().TryGetConfig<VipPrivilegeConfig>()) {
        for (const auto& [id, offer] : table->recharges) {
            const std::string product = PaymentManager::ProductOf(offer);
            const std::string* const price = prices.Find(product);
            // Offers without a product name are skipped. For the others, an empty price is treated
            // like a missing one.
            const bool isMissing = !product.empty() && (!price || price->empty());
            if (isMissing && m_productsWithoutPrice.insert(product).second)
                Debug::LogWarningFormat("The store has no price for {0}.", product);
        }
    }
    MainPlayer::Instance().SetPayItemsInfo(std::move(prices));
}

void LoginManager::consumeItems() const {
    const SDKDefine::ShowPat store = GlobalConst::Instance().showPat;
    if (store == SDKDefine::ShowPat::GOOGLE) LoginPayBridge::consumeItems(store);
}

// --- changing the account

void LoginManager::AutoLogin() {
    Debug::Log("AutoLogin");
    Login();
}

// Ends the service's login but leaves the account's fields alone; CancelLogin clears them. With
// bAutoLogin set, the next loginWithAccount may use the remembered password again.
void LoginManager::Logout() {
    bAutoLogin = true;
    LoginPayBridge::loginOut();
    Debug::Log("Logout");
}

// Dropping the awaited login comes first, so that no late response brings the account back.
// onLoginCancelled comes last, when the fields are already empty.
void LoginManager::CancelLogin() {
    m_awaitedLogin.reset();
    CloseAccountWindow();  // it may contain the password of whoever is leaving
    Logout();
    Login();
    channel_id = LoginPlat::PlatPC;
    open_id.clear();
    loginAccount.clear();
    submittedAccount.clear();
    accessToken.clear();
    onLoginCancelled();
}

int LoginManager::GetPlatId() const {
    return GlobalConst::Instance().PlatId();
}

void LoginManager::set_EnableLoginButton(bool isEnabled) {
    Debug::LogFormat("EnableLoginButton {0}", isEnabled);
    _LoginBtnEnabled = isEnabled;
    for (const Ref<Button>& button : LoginButtons) {
        if (button) button->set_enabled(isEnabled);
    }
}

void LoginManager::SetTouchEnable(bool isEnabled) {
    // Only an explicit false is reported as an error. Any other result is accepted silently.
    if (CallPhoneService("Activity", "EnableTouchEvent", {isEnabled}) == PhoneValue(false)) {
        Debug::LogError("enable touch input failed when try to call java method EnableTouchEvent");
    }
}

void LoginManager::OnApplicationPause(bool pause) {
    // Acts only on the return from a pause: the exchange yields the previous state, so true
    // followed by false cancels the time-out. While no window is open, the condition stops early
    // and AppPause isn't updated.
    if (LoginGo && std::exchange(AppPause, pause) && !pause) UnregisterLoginEvent();
}

// --- login time-outs

void LoginManager::RegisterLoginEvent(LoginTimeOutEvent event) {
    timeoutEvent = event;
    // The enumerator's value is the time in seconds: Login gives a timer of 30 seconds and passes
    // 60 to the spinner.
    const auto seconds = static_cast<float>(event);
    if (UIWait* const wait = UIWait::Current()) wait->ShowWait(true, kSpinnerDelay, 2 * seconds);
    const Scheduler::Callback timeOut = Scheduler::Call<&LoginManager::HandleTimeOutEvent>(*this);
    // Removing the old timer first means that a repeated call restarts the time instead of adding
    // a second timer.
    Scheduler::Instance().RemoveUnScaleTimer(timeOut);
    Scheduler::Instance().AddUnscaleTimer(seconds, false, timeOut);
}

void LoginManager::UnregisterLoginEvent() {
    Debug::Log("UnregisterLoginEvent");
    timeoutEvent = LoginTimeOutEvent::None;
    set_EnableLoginButton(true);
    Scheduler::Instance().RemoveUnScaleTimer(Scheduler::Call<&LoginManager::HandleTimeOutEvent>(*this));
    CommonFunction::StopWaitUI();
}

void LoginManager::HandleTimeOutEvent() {
    // The event is cleared before it is handled, so a login that starts from here can register a
    // new one. IOSHandle and None have no further effect.
    const LoginTimeOutEvent event = std::exchange(timeoutEvent, LoginTimeOutEvent::None);
    if (event == LoginTimeOutEvent::Login) {
        CommonFunction::StopWaitUI();
        Debug::LogWarning("授权超时，请重新登录。");
    } else if (event == LoginTimeOutEvent::AutoLogin) {
        CommonFunction::StopWaitUI();
        Debug::Log("自动授权超时，请手动登录。");
        Login();
    }
}

}  // namespace SDKManager
