/*
 * Takes the login server's answer and passes it to OnAccepted() or OnRefused(). An accepted login
 * is stored as a session in PlatNetwork, which then connects to the platform if the player has
 * pressed start. A refusal closes the connection, unless the player was put in the queue. The
 * queue's connection and the time of the first repeated request are cleared by each answer, and
 * AskAgainInQueue() uses them to decide whether asking again makes sense.
 */
#include "client/session/login/LoginMsgHandler.h"

#include <algorithm>
#include <utility>

#include "base/Clock.h"
#include "base/Debug.h"
#include "client/account/ServerManager.h"
#include "client/common/Texts.h"
#include "client/net/Links.h"
#include "client/net/NetworkConn.h"
#include "client/platform/LoginIDManager.h"
#include "client/platform/LoginManager.h"
#include "client/platform/LoginPayBridge.h"
#include "client/session/NetworkManager.h"
#include "client/session/Prompts.h"
#include "client/session/login/LimitLogin.h"
#include "client/session/login/LoginNetwork.h"
#include "client/session/login/PlatNetwork.h"
#include "client/ui/UIWait.h"
#include "schema/msg/Login.h"
#include "stage/device/Device.h"

namespace hc {

namespace {

using msg::ErrorID;
using SDKManager::LoginManager;

constexpr float kPlatformTimeoutSeconds = 5;
constexpr double kQueueTimeoutSeconds = 60;

// What is kept depends on the platform: for NORMAL the open id and the token, and automatic login
// is switched on; for others just the open id. For APPSTORE, nothing is saved.
void RememberAccount(LoginManager& login) {
    using enum SDKDefine::SdkPat;
    if (login.curPat == APPSTORE) return;
    if (login.curPat == NORMAL) {
        login.bAutoLogin = true;
        LoginIDManager::SetLastLoginAccount(login.open_id, login.accessToken);
    } else {
        LoginIDManager::SetLastAccount(login.curPat, login.open_id);
    }
    LoginIDManager::SetLastSdk(static_cast<int>(login.curPat));
    LoginIDManager::Save();
}

// In a store's build, the request doesn't say that the account should be new. So if the address is taken, the server
// only finds the password wrong.
ErrorID ReasonOf(ErrorID result) {
    const LoginManager& login = LoginManager::Instance();
    const bool isNew = login.isRegist && login.curPat == SDKDefine::SdkPat::NORMAL;
    return isNew && result == ErrorID::LOGIN_WRONG_PASSWORD ? ErrorID::LOGIN_ALREADY_ACCOUNT : result;
}

// Returns whether the server has refused the account's password or token.
bool IsCredentialRefused(ErrorID result) {
    using enum ErrorID;
    constexpr ErrorID kReasons[] = {LOGIN_VERIFY_FAILED,  LOGIN_ACCOUNT_FAILED, LOGIN_EMPTY_CDKEY,
                                    LOGIN_WRONG_PASSWORD, SDK_VERIFY_FAILED,    LOGIN_ACCESS_TOKEN_FAILED};
    return std::ranges::count(kReasons, result) > 0;
}

// Returns whether the server has refused a service's account because the client had no token for it.
bool LacksToken(const LoginManager& login, ErrorID result) {
    return !login.passwordLogin && login.accessToken.empty() && IsCredentialRefused(result);
}

}  // namespace

// The callback captures `this`, so the handler must stay at the same address while m_answers holds
// the subscription.
LoginMsgHandler::LoginMsgHandler()
    : m_answers(Links::Instance().loginHandler.RegisterHandler(
          msg::MsgID::VerifyCDKeyRespID, [this](const PackPtr& pack) { VerifyCDKeyRespHandle(pack); })) {}

void LoginMsgHandler::VerifyCDKeyRespHandle(const PackPtr& pack) {
    // If the response can't be read, the spinner stays, and its time-out informs the player.
    const auto resp = pack->Deserialize<msg::VerifyCDKeyResp>();
    if (UIWait* const wait = UIWait::Current()) wait->StopWait();
    const auto result = static_cast<ErrorID>(resp.result);
    // OnRefused() sets the queue again if the answer is LOGIN_QUEUE. With the time cleared as
    // well, each answer gives the server a new minute.
    m_queue.reset();
    m_askedAgainAt.reset();
    // Must come before the line below, because OnAccepted() resets isAutoPlatReq.
    if (!LoginNetwork::Instance().isAutoPlatReq) OnVerifyCDKeyRes(result);
    result == ErrorID::SUCCESS ? OnAccepted(resp) : OnRefused(resp);
}

bool LoginMsgHandler::AskAgainInQueue() {
    const auto conn = m_queue.lock();
    LoginNetwork& chosen = LoginNetwork::Instance();
    // The player may have chosen another server since he was queued; then the old connection is of
    // no use.
    if (!conn || !conn->CanSend() || conn->ip() != chosen.serverIp || conn->port() != chosen.serverPort) return false;
    // Only the first request since the last answer sets the time, so asking repeatedly doesn't
    // extend the minute. If the first is at 100 and no answer comes, a call at 130 still sends,
    // but one at 160 returns false.
    if (!m_askedAgainAt) m_askedAgainAt = Clock::Seconds();
    return Clock::Seconds() - *m_askedAgainAt < kQueueTimeoutSeconds && chosen.VerifyCDKeyReq();
}

void LoginMsgHandler::OnRefused(const msg::VerifyCDKeyResp& resp) {
    const auto result = static_cast<ErrorID>(resp.result);
    if (result == ErrorID::LOGIN_QUEUE) {
        m_queue = Links::Instance().m_loginConn;
    } else {
        NetworkManager::Current()->CloseLoginConn();
    }
    // A guest logs in with the device's id as his open id.
    const bool isGuest = LoginManager::Instance().open_id == Device::Instance().id();
    if (isGuest && IsCredentialRefused(result)) LoginIDManager::NoteGuestRefusal();
    // Returns before the failure is counted and before a popup appears; LoginFail() takes over
    // from here.
    if (LacksToken(LoginManager::Instance(), result)) return LoginManager::Instance().LoginFail("no token");
    LimitLogin::Instance().OnLoginFail(result);
    switch (result) {
        case ErrorID::LOGIN_RESOURCE_VERSION_ERROR:
        case ErrorID::LOGIN_SERVER_CLOSED:
            onLoginRefused(result);
            break;
        case ErrorID::LOGIN_SERVER_BUSY:
            CommonFunction::ShowPopupMsg(CommonFunction::GetErrorMessage(result), nullptr, Prompts::ToLogin());
            break;
        case ErrorID::LOGIN_QUEUE:
            break;
        case ErrorID::ACCOUNT_PROTECT:
            CommonFunction::ShowPopupMsg(resp.protect_reason);
            break;
        default:
            CommonFunction::ShowErrorMsg(ReasonOf(result), nullptr, Prompts::ToLogin());
    }
    LoginManager& login = LoginManager::Instance();
    if (login.passwordLogin) login.bAutoLogin = false;
    // Tests the server's own result, not the one that ReasonOf() substitutes for display. Other
    // refusals leave the player with the credential he has.
    if (!IsCredentialRefused(result) && result != ErrorID::LOGIN_ALREADY_ACCOUNT) return;
    // Offers the ways to log in, because the start button would only send the same credential. A service must first
    // forget the account, or it may return the same token again.
    if (login.curPat != SDKDefine::SdkPat::NORMAL) LoginPayBridge::loginOut();
    login.Login();
}

void LoginMsgHandler::OnAccepted(const msg::VerifyCDKeyResp& resp) {
    LoginManager& login = LoginManager::Instance();
    ServerManager::Instance().SetServerListRole(resp.zone_role_list);
    // The flag marks a login that the player didn't start himself. It is cleared here, so it
    // applies to one answer only.
    if (!std::exchange(login.loginMeachine, false)) onVerified();
    login.isRegist = false;  // the account exists now
    login.submittedAccount.clear();
    RememberAccount(login);

    NetworkManager& network = *NetworkManager::Current();
    PlatNetwork& platform = PlatNetwork::Instance();
    network.CloseLoginConn();
    // Creates a new session without an end. The next call starts its countdown, so the two must
    // stay in this order.
    platform.SaveCDKeyRespResult(resp);
    platform.RegisterSessionLoseEfficy();
    network.m_platConnType = resp.plat_protocol;
    if (resp.plat_ip.empty()) return Debug::LogError("VerifyCDKeyResp platIP Empty!!");

    // Cleared when used, so the next answer doesn't lead to the platform unless start is pressed
    // again.
    if (std::exchange(LoginNetwork::Instance().isAutoPlatReq, false)) {
        if (UIWait* const wait = UIWait::Current()) wait->ShowWait(true, 0, kPlatformTimeoutSeconds);
        platform.ConnectToPS();
    }
    platform.SavePlatServerInfo(resp.plat_ip, resp.plat_port);
}

}  // namespace hc
