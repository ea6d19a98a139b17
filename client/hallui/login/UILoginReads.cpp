// The requests of the login screen to the web server: the server list, and the server state with its notice.
#include <nlohmann/json.hpp>

#include "base/Debug.h"
#include "base/Text.h"
#include "client/account/ServerManager.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/hallui/login/ServerDocuments.h"
#include "client/hallui/login/UILogin.h"
#include "client/hallui/login/UIServerList.h"
#include "client/net/HttpHelper.h"
#include "client/platform/LoginIDManager.h"
#include "client/platform/LoginManager.h"
#include "client/platform/reports/UmengSdk.h"
#include "client/ui/Popups.h"
#include "client/ui/UIWait.h"
#include "stage/device/Device.h"
#include "stage/objects/World.h"

namespace hc {

using namespace CommonFunction;
using SDKManager::LoginManager;

namespace {

constexpr float kListSeconds = 5;
constexpr float kStateSeconds = 30;
constexpr double kFreshSeconds = 5;

// Caches the server state for a few seconds, even if the screen is closed, so that repeated reads send only one
// request.
struct LastServerState : Singleton<LastServerState> {
    // Empty while no document is held, which includes the time of a running request and the time
    // after a failed one.
    std::string document;
    double time = 0;

    // An empty document is not fresh, so after a failure the next call asks the server again. With
    // time = 100, the document is reused up to and including 105, and at 105.1 a new request is
    // sent.
    bool isFresh() const { return !document.empty() && World::Instance().time().realNow - time <= kFreshSeconds; }
};

struct Page {
    std::string content;
    std::string error;  // empty if the request succeeded
};

// The result goes into `page`, because the routine is only awaited and returns nothing. The caller
// must keep `page` alive until the routine has ended; the callers here hold it as a local of their
// own coroutine. The address is taken by value, so that it survives the suspensions.
Routine Fetch(std::string address, Page& page) {
    HttpHelper http;
    const std::shared_ptr<HttpHelper::AsyncOp> op = http.GetResponseAsync(address);
    // Checks once per frame, so the game goes on drawing while the request runs. The wait window
    // is looked up again each time, because it may be closed or replaced in the meantime.
    while (!op->IsCompleted) {
        if (UIWait* const wait = UIWait::Current()) wait->Renew();  // the wait spinner lasts as long as the request
        co_await NextFrame();
    }
    page.content = op->Content;
    page.error = op->Error;
    if (!page.error.empty()) Debug::LogWarningFormat("{0} can't be read: {1}", address, page.error);
}

// Builds the event name from `read`: "getServerList" is counted as "getServerList_succeed", or as
// "getServerList_failed" with the error text in the property "errorcode".
void ReportOutcome(const std::string& read, const Page& page) {
    using nlohmann::json;
    if (page.error.empty()) return SDKManager::UmengSdk::Instance().count(read + "_succeed");
    // The error text may contain bytes that are not valid UTF-8. With the default handler, dump
    // would throw on them; `replace` puts a substitute character there. The -1 keeps the JSON on
    // one line.
    const std::string properties = json{{"errorcode", page.error}}.dump(-1, ' ', false, json::error_handler_t::replace);
    SDKManager::UmengSdk::Instance().countWithProperty(read + "_failed", properties);
}

// Returns the result of read(document). If `read` throws an exception, logs the document and what is wrong with it, and
// returns nullopt.
template <class Reader>
auto Parsed(const std::string& document, Reader read) -> std::optional<decltype(read(document))> {
    // The result gets its own optional around whatever `read` returns. A reader that returns an
    // optional itself therefore gives two levels: the outer one is empty after an exception, the
    // inner one if the reader found nothing.
    try {
        return read(document);
    } catch (const std::exception& exception) {
        Debug::LogErrorFormat("解析配置错误 text:{0}", document);
        Debug::LogWarningFormat("This document of the web server can't be used: {0}", exception.what());
        return std::nullopt;
    }
}

}  // namespace

// One request runs at a time in m_request. The earlier routine is stopped before the new one
// starts, so a late answer to it can't overwrite what the new one shows.
void UILogin::Read(Routine read) {
    m_request.Stop();
    m_request = StartRoutine(std::move(read));
}

// --- the server list

Routine UILogin::GetServerListInfo(bool needToLogin) {
    LoginManager& login = LoginManager::Instance();
    // The old entries and the old choice go before the request is sent, so that after a failure no
    // area of the previous list is still chosen.
    if (uiServer) uiServer->Clear();
    ServerManager::Instance().CurrentChooseArea = nullptr;
    ServerManager::Instance().ClearCurrentBigArea();

    const std::string address = GlobalConst::Instance().Url_ServerList();
    Debug::LogWarningFormat("Url_ServerList=>{0}", address);
    SDKManager::UmengSdk::Instance().count("begin_getServerList");
    ShowSpinner(-1, kListSeconds);
    Page page;
    Routine fetch = Fetch(address, page);
    co_await std::move(fetch);
    ReportOutcome("getServerList", page);
    StopWaitUI();

    // Tested before the general failure, because a device without a network gets its own message.
    // Other errors, and a document that can't be parsed, share the message below.
    if (!page.error.empty() && Device::Instance().network() == NetworkKind::None) {
        OfferToReadListAgain("CONN_FAILED");
        co_return;
    }
    // TakeServerList is only called if the request succeeded, so an error page is not parsed as a
    // list.
    if (!page.error.empty() || !TakeServerList(page.content)) {
        OfferToReadListAgain("GET_SERVER_LIST_FAIL");
        co_return;
    }
    if (!login.loginMeachine) SetLoginState(true);
    Debug::LogFormat("needToLogin:{0} directLogin:{1}", needToLogin, true);
    if (!needToLogin) co_return;

    if (login.loginMeachine) IsFristGet = false;  // otherwise a notice could open, and stop the automatic login
    // A list can be read without an area being preselected. Then there is nothing to log in to,
    // and the player is asked to choose.
    if (ServerManager::Instance().CurrentChooseArea) {
        co_await GetServerState(Purpose::Login);
    } else {
        ShowPopupMsg(GetConstString("LOGIN_SEVER_QUEST"));
    }
}

// Returns false if the document can't be parsed, and then changes nothing. True only means that
// the list was taken: CurrentChooseArea may still be null.
bool UILogin::TakeServerList(const std::string& document) {
    std::optional<Regions> regions = Parsed(document, ReadServerList);
    if (!regions) return false;
    ServerManager& servers = ServerManager::Instance();
    const int remembered = LoginIDManager::GetAccountLoginServerId(LoginManager::Instance().open_id);
    // The area must be picked before `regions` is moved into the ServerManager below.
    servers.CurrentChooseArea = PreselectedArea(*regions, remembered);
    // 0 stands for no area; UIServerList tests for it when it looks for the tab to open.
    servers.m_LastLoginAreaId = servers.CurrentChooseArea ? servers.CurrentChooseArea->AreaID : 0;
    servers.SetAllBigAreaInfoList(std::move(*regions));
    m_isListOld = false;
    UpdateServerInfo(servers.CurrentChooseArea.get());
    return true;
}

void UILogin::OfferToReadListAgain(std::string_view key) {
    // The popup may outlive the screen, so the handler holds a weak handle instead of `this` and
    // tests it. The new read passes false for needToLogin: even if the failed read was part of a
    // login, the repeated one only fetches the list.
    const auto again = [screen = Ref<UILogin>(this)](SceneObject&) {
        if (!screen) return;
        screen->HideLoginState();
        screen->Read(screen->GetServerListInfo(false));
    };
    ShowPopupMsg(GetConstString(key), nullptr, again, [](SceneObject&) {});
}

// --- the server state

Routine UILogin::GetServerState(Purpose purpose) {
    ShowSpinner(0, kStateSeconds);
    LastServerState& last = LastServerState::Instance();
    if (!last.isFresh()) {
        const std::string address = GlobalConst::Instance().Url_ServerInfo();
        Debug::LogFormat("Url_ServerInfo=>{0}", address);
        SDKManager::UmengSdk::Instance().count("begin_getServerInfo");
        // Cleared before the request, so that a failed or stopped request leaves no old document
        // that would count as fresh.
        last.document.clear();
        // The age counts from the start of the request. If the answer takes 4 seconds, later calls
        // can reuse it for 1 more second.
        last.time = World::Instance().time().realNow;
        Page page;
        Routine fetch = Fetch(address, page);
        co_await std::move(fetch);
        ReportOutcome("getServerInfo", page);
        if (!page.error.empty()) {
            StopWaitUI();
            Debug::LogFormat("GetServerState url error : {0}", page.error);
            ShowPopupMsg(GetConstString("CONNECT_SERVER_FAIL"));
            co_return;
        }
        last.document = page.content;
        Debug::LogFormat("Url_ServerInfo resp=>{0}", last.document);
    }

    // There are three outcomes: a document that can't be parsed shows a popup, a document without
    // a state ends quietly, and a state is applied below.
    const std::optional<std::optional<ServerState>> read = Parsed(last.document, ReadServerState);
    if (!read) ShowPopupMsg(GetConstString("CONNECT_SERVER_FAIL"));
    if (!read || !*read) {
        StopWaitUI();
        co_return;
    }
    // Refers into `read`, which belongs to this coroutine, so it stays valid while the notice is
    // awaited.
    const ServerState& state = **read;
    IsAutoShow = state.showsNotice;
    m_ServerIsOpen = state.isOpen;
    ServerCloseTips = state.closedText.empty() ? GetConstString("LOGIN_SERVER_CLOSED") : state.closedText;
    // The notice is either the text itself or the address of a page. A page is awaited here, so
    // that AnnounceNotice is settled before OnServerState runs.
    if (state.hasNoticePage()) {
        Routine notice = ReadNotice(std::string(Trim(state.notice)));
        co_await std::move(notice);
    } else {
        AnnounceNotice = state.notice;
    }
    OnServerState(purpose);
}

// Reads the notice from its page. A failure is only logged, because players can log in without the notice.
Routine UILogin::ReadNotice(std::string address) {
    Debug::LogFormat("Notice Url =>{0}", address);
    Page page;
    Routine fetch = Fetch(address, page);
    co_await std::move(fetch);
    if (page.error.empty()) {
        Debug::LogFormat("Notice resp=>{0}", page.content);
        AnnounceNotice = page.content;
    } else {
        // AnnounceNotice keeps its earlier text.
        Debug::LogErrorFormat("Notice url error : {0}", page.error);
    }
}

}  // namespace hc
