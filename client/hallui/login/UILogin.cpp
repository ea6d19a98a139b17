/*
 * Drives the login as a chain of reactions. OnStarted() connects buttons and events before it
 * starts a login, because the later steps are handlers of the answers. OnLoginSuccess() reads the
 * server list, OnServerState() chooses between notice, closed message and Connect(), and Connect()
 * goes to the platform directly or through the login server. UpdateServerInfo() supplies the
 * address for that. A failure leaves its trace in `m_isListOld` or in the cleared session, so that
 * the next click on the start button takes a different route.
 */
#include "client/hallui/login/UILogin.h"

#include "base/Debug.h"
#include "base/Text.h"
#include "client/account/ServerManager.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/Hierarchy.h"
#include "client/common/Texts.h"
#include "client/hallui/login/UIServerList.h"
#include "client/net/NetworkConn.h"
#include "client/platform/LoginIDManager.h"
#include "client/platform/LoginManager.h"
#include "client/platform/reports/UmengSdk.h"
#include "client/platform/store/PaymentManager.h"
#include "client/resources/ResourceTag.h"
#include "client/session/Client.h"
#include "client/session/NetworkManager.h"
#include "client/session/login/LimitLogin.h"
#include "client/session/login/LoginMsgHandler.h"
#include "client/session/login/LoginNetwork.h"
#include "client/session/login/PlatNetwork.h"
#include "client/ui/Popups.h"
#include "client/ui/Screens.h"
#include "client/ui/UILoadingOld.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIWait.h"
#include "stage/device/Device.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"
#include "stage/widgets/TextureWidget.h"

namespace hc {

using namespace CommonFunction;
using SDKDefine::SdkPat;
using SDKManager::LoginManager;

namespace {

constexpr float kVerifySeconds = 5;
constexpr float kNoticeZ = -500;

// Accepts exactly one colon, so "host:9000" is used, but "host" is not. A rejected address is only
// logged, and LoginNetwork keeps the one it had.
void SetOptimalAddress(const std::string& address) {
    if (Split(address, ':').size() == 2) {
        LoginNetwork::Instance().SetServerIp(address);
    } else {
        Debug::LogErrorFormat("服务器链接地址为：{0}", address);
        Debug::LogWarning("In the server list, a DnsAddress must be HOST:PORT.");
    }
}

SdkPat LastService() {
    return static_cast<SdkPat>(LoginIDManager::GetLastSdk());
}

// Returns an account's name as others may read it. An e-mail address keeps only its first letter and its domain.
std::string PublicNameOf(const std::string& account) {
    return isEmail(account) ? account.substr(0, 1) + "***" + account.substr(account.find('@')) : account;
}

using LoginStep = void (LoginManager::*)();

// Logs in with a service. Whoever has never used this service on this device would get a different account.
void ChooseService(SdkPat service, LoginStep logIn) {
    const auto proceed = [logIn] { (LoginManager::Instance().*logIn)(); };
    // For an account that is new on this device, `proceed` is handed to LeaveClub(), and the login
    // starts only when that calls it.
    LoginIDManager::GetLastAccount(service).empty() ? LoginManager::LeaveClub(proceed) : proceed();
}

void OnConnectServerFail(NetworkConnType type) {
    Debug::LogFormat("OnConnectServerFail {0}", type);
    // A player who is already logged in needs no message: this screen only waits for the next scene, and his connection
    // is restored with the same session.
    if (NetworkManager::Current()->line().state() != LineState::closed) return;
    // The connection is looked up and logged before it is closed below, since its address is
    // needed for the log.
    const NetworkConn* const conn = type == NetworkConnType::eLoginServer ? NetworkManager::Current()->m_loginConn()
                                                                          : NetworkManager::Current()->m_platConn();
    if (conn) Debug::LogWarningFormat("There is no connection to {0}:{1}.", conn->ip(), conn->port());
    StopWaitUI();
    if (type == NetworkConnType::eLoginServer) NetworkManager::Current()->CloseLoginConn();
    // The platform server's address may have changed, so the next attempt must ask the login server for it again.
    if (type == NetworkConnType::ePlatformServer) PlatNetwork::Instance().ClearSession();
    ShowPopupMsg(GetConstString("CONNECT_SERVER_FAIL"), nullptr, {}, {}, GetConstString("STR_CONFIRM"));
}

}  // namespace

// --- life cycle

void UILogin::OnCreated() {
    Instance = this;
    fbRoot = PartOf(object(), "FBLogin");
    midRoot = PartOf(object(), "Middle");
    ShowBackgroundPicture(PartOf<TextureWidget>(object(), "center/Background"), bgTexName);

    Debug::LogFormat("lastSdkType {0}:", LoginIDManager::GetLastSdk());
    Debug::LogFormat("loginMeachine {0}", LoginManager::Instance().loginMeachine);
    // Runs before the checks below, which depend on the last service and account. The logs before
    // and after it show whether it has changed the service.
    LoginManager::RememberGuest();
    Debug::LogFormat("lastSdkType2 {0}:", LoginIDManager::GetLastSdk());
    LoginManager& login = LoginManager::Instance();
    // Otherwise the next person on this device would continue with the last account.
    if (LoginIDManager::HasLoggedOut(LastService())) login.loginMeachine = login.bAutoLogin = false;
    // Otherwise somebody else, whose own login has just led to the version check, would continue with that account.
    if (!login.open_id.empty() && login.open_id != LoginIDManager::GetLastAccount()) login.loginMeachine = false;
    // Neither group is shown until a login has succeeded or failed, or a choice is wanted.
    // OnLateUpdate() tolerates this state until OnStarted() has finished.
    HideLoginState();
    LayOutLoginButtons();
    ClientStatus::Instance().IsApplicationRestart = false;
}

// Shows the buttons of the services that belong to the current store. For a store other than these
// two, only the account button is shown, at the place that the template gives it.
void UILogin::LayOutLoginButtons() {
    using SDKDefine::ShowPat;
    const ShowPat store = GlobalConst::Instance().showPat;
    PartOf(*fbRoot, "huaweiBtn").SetActive(store == ShowPat::HUAWEI);
    PartOf(*fbRoot, "googleBtn").SetActive(store == ShowPat::GOOGLE);
    PartOf(*fbRoot, "faceBookBtn").SetActive(store == ShowPat::GOOGLE);
    PartOf(*fbRoot, "twitterBtn").SetActive(false);
    SceneObject& own = PartOf(*fbRoot, "normal");
    own.SetActive(true);
    if (store == ShowPat::HUAWEI) own.transform.set_localPosition({0, 330, 0});
    if (store == ShowPat::GOOGLE) own.transform.set_localPosition({-504, 330, 0});
}

void UILogin::OnStarted() {
    LoginManager& login = LoginManager::Instance();
    SDKManager::UmengSdk::Instance().Reach("enter_loginScene", "enter_startScene", "startToLoginTime");
    GlobalConst::Instance().SetGameResVersion();
    PartOf<Label>(object(), "BottomRight/Version").set_text(GlobalConst::Instance().GetVersionStr());
    // Clears the server's name and lamp until an area is known. The null area leaves the stored
    // address and the remembered area untouched.
    UpdateServerInfo(nullptr);
    ShowAccount();  // shows the logout button if the player has returned from the game

    WireButtons();
    ListenToLogin();
    ListenToServers();
    Client::Current()->bStartGuide = true;
    NetworkManager::Current()->CurrentGameState = NetworkGameState::Loging;
    login.SetTouchEnable(true);
    // From here on, OnLateUpdate() may bring back a group of widgets.
    m_hasStarted = true;

    // Comes last, because an answer that arrived before the subscriptions were made would be lost.
    // OnCreated() may have cleared `loginMeachine`, and then the remembered account isn't
    // continued here.
    if (LoginIDManager::GetLastSdk() >= 0 && login.loginMeachine) {
        login.loginGame();
    } else {
        login.AutoLogin();
    }
}

void UILogin::WireButtons() {
    const auto wire = [this](std::string_view path, auto& owner, auto step) {
        // `owner` is captured by reference and must outlive the button. That holds for this
        // screen's own buttons and for the LoginManager singleton, but wouldn't for a local
        // object. `step` is copied.
        AddClick(PartOf(object(), path), [&owner, step](SceneObject&) { (owner.*step)(); });
    };
    wire("Middle/ButtonOK", *this, &UILogin::OnStartGameClick);
    wire("Middle/Server/Choose", *this, &UILogin::OnChooseServer);
    wire("TopRight/Account/logout", *this, &UILogin::OnLogoutClick);
    wire("TopLeft/ButtonNotice", *this, &UILogin::OnAnnounceClick);
    wire("FBLogin/normal", LoginManager::Instance(), &LoginManager::loginWithAccount);
    // These buttons go through ChooseService(), unlike the account button above, which calls
    // LoginManager directly.
    const auto offer = [this](std::string_view path, SdkPat service, LoginStep logIn) {
        AddClick(PartOf(object(), path), [=](SceneObject&) { ChooseService(service, logIn); });
    };
    offer("FBLogin/huaweiBtn", SdkPat::HUAWEI, &LoginManager::loginHuaWei);
    offer("FBLogin/googleBtn", SdkPat::GOOGLEPLAY, &LoginManager::loginGoogle);
    offer("FBLogin/faceBookBtn", SdkPat::FACEBOOK, &LoginManager::loginFaceBook);
    offer("FBLogin/twitterBtn", SdkPat::TWITTER, &LoginManager::loginTwitter);
}

// Connects the account's events to the screen. The handlers capture `this`, so their subscriptions
// are kept in `m_subscriptions`, which OnDestroyed() clears.
void UILogin::ListenToLogin() {
    LoginManager& login = LoginManager::Instance();
    m_subscriptions.push_back(
        login.LoginSuccessCallBack.Set([this](const std::string& info) { OnLoginSuccess(info); }));
    m_subscriptions.push_back(login.LoginFailCallBack.Set([this](const std::string&) { OnLoginFailed(); }));
    m_subscriptions.push_back(login.onChoiceWanted.Add([this] { SetLoginState(false); }));
    // The chosen area may be null here, in which case the display is cleared.
    m_subscriptions.push_back(ServerManager::Instance().onAreasChanged.Add(
        [this] { UpdateServerInfo(ServerManager::Instance().CurrentChooseArea.get()); }));
}

void UILogin::ListenToServers() {
    NetworkManager& network = *NetworkManager::Current();
    m_subscriptions.push_back(network.onServerConnectFailed.Add([this](NetworkConnType type) {
        // The address came from the server list, so the next click on the start button reads the
        // list again instead of trying the same address. A failure of the platform server says
        // nothing about the list.
        if (type == NetworkConnType::eLoginServer) m_isListOld = true;
        OnConnectServerFail(type);
    }));
    m_subscriptions.push_back(network.onServerConnected.Add([this](NetworkConnType type) {
        Debug::LogFormat("OnConnectServerSucc {0}", type);
        if (type == NetworkConnType::eLoginServer) OnLoginServerConnected();
    }));

    LoginMsgHandler& answers = network.m_loginMsgHandler();
    m_subscriptions.push_back(answers.onVerified.Add([this] { SetLoginState(true); }));
    m_subscriptions.push_back(answers.onLoginRefused.Add([this](msg::ErrorID result) { OnLoginRefused(result); }));
    m_subscriptions.push_back(answers.OnVerifyCDKeyRes.Set([this](msg::ErrorID result) {
        // Refresh updates the data without logging in. It can still open the notice if this is due
        // automatically or the area is closed.
        if (result == msg::ErrorID::SUCCESS) Read(GetServerState(Purpose::Refresh));
    }));
}

// Shows one of the two groups of widgets again if an automatic login has failed while both were hidden. Otherwise the
// player couldn't continue.
void UILogin::OnLateUpdate(const StageTime& time) {
    if (!m_hasStarted || fbRoot->activeSelf() || midRoot->activeSelf()) return;
    // Both groups are rightly hidden while a request runs, while the game reconnects, and once
    // there is a connection to the platform.
    if (!m_request.done() || UIManager::Current()->IsReconnecting() || NetworkManager::Current()->m_platConn()) return;
    // With a known account the player can go on to the server; without one he must first choose
    // how to log in.
    SetLoginState(!LoginManager::Instance().open_id.empty());
}

void UILogin::OnDestroyed() {
    m_subscriptions.clear();
    Debug::Log("LoginOnDestroy");
}

// --- display

void UILogin::SetLoginState(bool bLogin) {
    midRoot->SetActive(bLogin);
    fbRoot->SetActive(!bLogin);
}

void UILogin::HideLoginState() {
    midRoot->SetActive(false);
    fbRoot->SetActive(false);
}

// Refreshes everything that depends on the account. It only reads the login's state, so it must be
// called after that state has changed, as OnLogoutClick() does.
void UILogin::ShowAccount() {
    const LoginManager& login = LoginManager::Instance();
    const std::string& guest = Device::Instance().id();
    // A guest's account is the device's id, which would mean nothing to him, so a fixed text
    // replaces it.
    PartOf<Label>(object(), "TopRight/Account/AccountLabel")
        .set_text(login.open_id == guest ? GetConstString("LOGIN_GUEST") : PublicNameOf(login.open_id));
    const bool canLogOut = login.ShowLogout && !login.open_id.empty();
    PartOf(object(), "TopRight/Account").SetActive(canLogOut);
    PartOf(object(), "TopRight/Account/logout").SetActive(canLogOut);
    // The account button logs in with the remembered account. If that is a guest's account, the button's text must say
    // so, because a guest doesn't know that he has an account. Other templates may have a picture instead of a text.
    const bool leadsToGuest = login.bAutoLogin && LoginIDManager::GetLastLoginAccount() == guest;
    if (Label* const text = GameUtils::GetComponentInChild<Label>(fbRoot.get(), "normal/Text"))
        text->set_text(GetConstString(leadsToGuest ? "LOGIN_AS_GUEST" : "LOGIN_WITH_ACCOUNT"));
}

// Has two effects: it updates the display, and for a real area it also sets the address and stores
// the choice. Connect() relies on the address set here.
void UILogin::UpdateServerInfo(const AreaInfo* area) {
    PartOf<Label>(*midRoot, "Server/ServerLabel").set_text(area ? area->Name : "");
    if (Sprite* const lamp = GameUtils::GetComponentInChild<Sprite>(midRoot.get(), "Server/State"))  // optional
        lamp->set_spriteName(area ? StateSpriteOf(*area) : "");
    if (!area) return Debug::Log("UpdateServerInfo is null");

    Debug::LogFormat("###areaInfo.serverDns [Debug]###{0}", area->serverDns);
    const std::shared_ptr<BigAreaInfo> region = ServerManager::Instance().CurrentBigAreaInfo();
    // The area's own address takes precedence, and its region's address is the fallback. If both
    // are missing, SetOptimalAddress() logs an error and the previous address stays in use.
    SetOptimalAddress(area->serverDns.empty() && region ? region->DnsAddress : area->serverDns);
    // The area is stored under the current account, so `open_id` must already be that of the
    // player who chose it.
    LoginIDManager::SetAccountLoginServerId(LoginManager::Instance().open_id, static_cast<int>(area->AreaID));
    LoginIDManager::SetFirstLoginState(1);
    LoginIDManager::Save();
    SDKManager::PaymentManager::Instance().ZoneId = area->AreaID;
}

// --- logging in

void UILogin::OnLoginSuccess(const std::string& info) {
    Debug::LogFormat("OnLoginSu+ccess {0}", Device::Instance().WithoutId(info));
    Debug::LogFormat("HideAccount {0}", info.ends_with("|true|true"));
    LoginManager& login = LoginManager::Instance();
    ServerManager& servers = ServerManager::Instance();
    servers.Flush();
    servers.LoadRoleStates(login.open_id);
    ShowAccount();
    // Hides the ways to log in, so that the player can't start a second login while the list is
    // read.
    HideLoginState();
    // Passes on the flag's old value and sets it for the next time. If it was false, this login
    // stops after the list and the following one continues by itself.
    Read(GetServerListInfo(std::exchange(login.isAtuoLogin, true)));
}

void UILogin::OnLoginFailed() {
    Debug::Log("OnLoginFailed:");
    StopWaitUI();
    SetLoginState(false);
}

// Picks the earliest step that has to be repeated. A player who is already queued only asks again;
// with an open area and a current list, the server state is enough. Without an area, with a closed
// one, or after a failed login server, the list must be read again first.
void UILogin::OnStartGameClick() {
    if (NetworkManager::Current()->m_loginMsgHandler().AskAgainInQueue()) {
        ShowTip(GetConstString("LOGIN_QUEUED"));
    } else if (const auto& area = ServerManager::Instance().CurrentChooseArea; area && area->IsOpen && !m_isListOld) {
        Read(GetServerState(Purpose::Login));
    } else {
        Read(GetServerListInfo(true));
    }
}

// Decides what follows once the server state is known. The order of the cases matters: a notice
// takes precedence over the login, so the first start may end with the notice, and the next click
// then connects. For a closed area the notice is wanted each time, and `ServerCloseTips` appears
// only if there is no notice to show.
void UILogin::OnServerState(Purpose purpose) {
    const std::shared_ptr<AreaInfo> area = ServerManager::Instance().CurrentChooseArea;
    const bool isAreaClosed = area && !area->IsOpen;
    const bool wantsNotice = (IsFristGet && IsAutoShow) || isAreaClosed || purpose == Purpose::Notice;
    // ShowNotice() opens the popup as a side effect, so it must be called only if a notice is
    // wanted. If it fails, a login isn't blocked but goes on with the cases below.
    if (wantsNotice && ShowNotice()) {
        // An automatic notice opens once per screen. Showing it for another reason uses up that
        // chance too.
        IsFristGet = false;
    } else if (purpose == Purpose::Notice) {
        ShowTip(GetConstString("LOGIN_NO_NOTICE"));
    } else if (purpose == Purpose::Login && (isAreaClosed || !m_ServerIsOpen)) {
        ShowPopupMsg(ServerCloseTips);
    } else if (purpose == Purpose::Login) {
        const bool isLocked = LimitLogin::Instance().CheckIsFailCountOut();
        Debug::LogFormat(" LimitLogin.Instance.CheckIsFailCountOut() = {0}", isLocked);
        if (!isLocked) return Connect();  // leaves the wait spinner visible
    }
    StopWaitUI();
}

// Takes the short way if the session is still valid, and otherwise gets a new one from the login
// server. After a failed connection to the platform, OnConnectServerFail() has cleared the
// session, so the next attempt takes the long way.
void UILogin::Connect() {
    PlatNetwork& platform = PlatNetwork::Instance();
    Debug::LogFormat(" PlatNetwork.Instance.isValidSession() = {0}", platform.isValidSession());
    if (platform.isValidSession()) {
        // The old connection is closed before a new one is opened, here and in the other branch.
        NetworkManager::Current()->ClosePlatConn();
        platform.ConnectToPS();
    } else {
        // Must be set before connecting, so that it already holds when the login server answers.
        LoginNetwork::Instance().isAutoPlatReq = true;
        NetworkManager::Current()->CloseLoginConn();
        LoginNetwork::Instance().ConnectToLS();
    }
}

void UILogin::OnLoginServerConnected() {
    StopWaitUI();
    // The connection can be gone by the time this event is handled, and not every connection to
    // the login server needs the verification.
    if (!NetworkManager::Current()->m_loginConn() || !LoginNetwork::Instance().canVerifyReq) return;
    // Shown at once and limited to kVerifySeconds, so a missing answer doesn't block the screen
    // for good. The answers arrive at the handlers from ListenToServers().
    ShowSpinner(0, kVerifySeconds);
    LoginNetwork::Instance().VerifyCDKeyReq();
}

// A closed server makes the list outdated, so the next click on the start button reads it again.
// For any other refusal, the popup's callback raises onUpdateWanted.
void UILogin::OnLoginRefused(msg::ErrorID result) {
    if (result == msg::ErrorID::LOGIN_SERVER_CLOSED) {
        m_isListOld = true;
        ShowPopupMsg(ServerCloseTips);
    } else {
        ShowPopupMsg(GetErrorMessage(result), nullptr, [](SceneObject&) { LoginManager::Instance().onUpdateWanted(); });
    }
}

// Does nothing if there is no wait screen at the moment.
void UILogin::ShowSpinner(float delay, float timeout) {
    if (UIWait* const wait = UIWait::Current()) wait->ShowWait(true, delay, timeout);
}

// --- other buttons

// Leaves the account, so that somebody can choose another one. Does nothing if the player is already connected to the
// platform: he would enter the next scene without an account.
void UILogin::OnLogoutClick() {
    const NetworkManager& network = *NetworkManager::Current();
    if (network.CurrentGameState == NetworkGameState::InGame && network.m_platConn()) return;

    LoginManager& login = LoginManager::Instance();
    login.CancelLogin();
    LoginIDManager::LogOut();
    // Without an area, both the start button and the server button read the server list again, so
    // the next account doesn't inherit this one's choice.
    ServerManager::Instance().CurrentChooseArea = nullptr;
    login.ShowLogout = login.loginMeachine = false;
    // Otherwise the account button would log in with the same account again, and the player couldn't choose another.
    login.bAutoLogin = false;
    // Must follow the changes above: it hides the logout button because `ShowLogout` is false, and
    // labels the account button according to `bAutoLogin`.
    ShowAccount();
}

void UILogin::OnAnnounceClick() {
    // If no text is present yet, the server state is read first. OnServerState() then opens the
    // notice, or tells the player that there is none.
    if (!ShowNotice()) Read(GetServerState(Purpose::Notice));
}

// Opens the notice. Returns false if there is none.
bool UILogin::ShowNotice() {
    if (AnnounceNotice.empty()) return false;
    // The popup is still there from an earlier call. This counts as shown, so that callers neither
    // open a second one nor continue with the login.
    if (object().Find("NoticePopup(Clone)")) return true;
    UIManager& screens = *UIManager::Current();
    SceneObject* const popup = screens.CreateUI("Prefab/GUI/NoticePopup", &object(), ResourceTag::etUILoginControl);
    // A popup that couldn't be created counts as no notice, so `IsFristGet` stays set and a login
    // can continue.
    if (!popup) return false;
    popup->transform.set_localPosition({0, 0, kNoticeZ});
    screens.BringPanelForward(popup);
    return true;
}

// Opens the list of servers, which needs a chosen area. Without one, the click only reads the
// list, and does not ask for a login.
void UILogin::OnChooseServer() {
    if (!ServerManager::Instance().CurrentChooseArea) return Read(GetServerListInfo(false));

    // The window is created once and then reused. If it was still empty, its groups are built now,
    // since the areas may have arrived later.
    if (uiServer) {
        uiServer->object().SetActive(true);
        if (uiServer->isEmpty()) uiServer->InitServerGroup();
    } else {
        SceneObject* const window =
            UIManager::Current()->CreateUI("Prefab/GUI/LoginServerPopup", &object(), ResourceTag::etUILoginControl);
        if (!window) return Debug::LogError("UILogin::ShowServerList  Try to initialize server layer fail!");
        uiServer = PartOf<UIServerList>(*window, ".");
    }
    // Needed for a reused window too, because other panels may have been opened in front of it
    // since.
    UIManager::Current()->BringPanelForward(&uiServer->object());
}

}  // namespace hc
