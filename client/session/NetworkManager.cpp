#include "client/session/NetworkManager.h"

#include <limits>
#include <utility>

#include "base/Debug.h"
#include "client/common/GlobalConst.h"
#include "client/common/ISessionControl.h"
#include "client/common/Scheduler.h"
#include "client/common/TagDef.h"
#include "client/common/Texts.h"
#include "client/net/Links.h"
#include "client/net/NetworkProfiler.h"
#include "client/platform/LoginManager.h"
#include "client/script/LuaScriptMgr.h"
#include "client/session/Client.h"
#include "client/session/GameManager.h"
#include "client/session/Logout.h"
#include "client/session/NetLoading.h"
#include "client/session/Prompts.h"
#include "client/session/handlers/PlatMsgHandler.h"
#include "client/session/login/LimitLogin.h"
#include "client/session/login/LoginMsgHandler.h"
#include "client/session/login/PlatNetwork.h"
#include "client/session/match/GameMsgHandler.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/VirtualGameServer.h"
#include "client/session/match/VirtualNetworkConnSimple.h"
#include "client/ui/Guarded.h"
#include "client/ui/SceneManager.h"
#include "client/ui/UIManager.h"
#include "client/ui/UIWait.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Enums.h"
#include "stage/play/Scenes.h"

namespace hc {

namespace {

using enum NetworkConnType;
using CommonFunction::GetConstString;

constexpr uint32_t kMostAttempts = 3;
constexpr float kSecondsForAnAnswer = 5;

bool IsLoading() {
    const ClientState state = ClientStatus::Instance().curClientState;
    return state == ClientState::loginLoading || state == ClientState::gameLoading;
}

// Nothing listens on port 0, so a number that is no port fails as any wrong address does.
uint16_t PortOf(uint32_t number) {
    return number <= std::numeric_limits<uint16_t>::max() ? static_cast<uint16_t>(number) : 0;
}

void Close(std::shared_ptr<NetworkConn>& conn) {
    if (const auto closing = std::exchange(conn, nullptr)) closing->Close();
}

void KeepAcrossScenes(SceneObject* popup) {
    if (popup) popup->tag = Tag(TagDef::CrossScene);
}

}  // namespace

// Hears the connections, the heartbeats and the rooms below for the manager, whose header so needs none of them.
class NetworkManager::Ears : public NetworkConn::Listener, public NetworkProfiler::IOwner, public ISessionControl {
public:
    explicit Ears(NetworkManager& manager) : m_manager(manager), m_game(GameManager::Instance()) {}

    void OnEvent(NetworkEvent event, NetworkConn& sender) override { m_manager.OnEvent(event, sender); }

    void RequestAccountCheck() override { m_game.PushEvent(GameManagerEvent::MainPlayeronCheckUpdate); }
    bool CanReconn() const override { return m_manager.CanReconn(); }
    void ClosePlatConn() override { m_manager.ClosePlatConn(); }
    void ConnectToPS() override { m_manager.MendLine(); }

    void ReturnToLogin() override { m_manager.ReturnToLogin(); }
    void OnWaitTimedOut(bool isUIOnly) override { m_manager.OnWaitTimedOut(isUIOnly); }
    GameMatch* currentMatch() const override { return Client::Current() ? Client::Current()->mCurMatch() : nullptr; }

private:
    NetworkManager& m_manager;
    GameManager& m_game;
};

NetworkManager::NetworkManager()
    : m_ears(std::make_unique<Ears>(*this))
    , m_login(std::make_unique<LoginMsgHandler>())
    , m_plat(std::make_unique<PlatMsgHandler>())
    , m_game(std::make_unique<GameMsgHandler>()) {
    NetworkProfiler::Instance().owner = m_ears.get();
    ResetNetPara();

    MatchMsgCenter& center = MatchMsgCenter::Instance();
    m_subscriptions.push_back(
        onServerConnected.Add([&center](NetworkConnType type) { center.OnGameServerConn(type); }));
    m_subscriptions.push_back(
        onServerConnectFailed.Add([&center](NetworkConnType type) { center.OnGameServerConnFailed(type); }));
    m_subscriptions.push_back(PlatNetwork::Instance().onReconnected.Add([&center] { center.OnEnterPlat(); }));
}

NetworkManager::~NetworkManager() {
    m_takeOver.Stop();
    m_backToLogin.Stop();
    CloseLoginConn();
    ClosePlatConn();
    CloseGameServerConn();
    Links::Instance().EndSessions();
    NetworkProfiler::Instance().owner = nullptr;
}

void NetworkManager::Update(float seconds) {
    const Links& links = Links::Instance();
    // Each is looked up in its turn, and held meanwhile: a message may close any of them.
    for (const auto* slot : {&links.m_loginConn, &links.m_platConn, &links.m_gameConn}) {
        if (const std::shared_ptr<NetworkConn> conn = *slot) conn->Update(seconds);
    }
    NetworkProfiler::Instance().Update();
    if (m_isReconnectDue) MendLine();
}

NetworkConn* NetworkManager::m_loginConn() const {
    return Links::Instance().m_loginConn.get();
}

NetworkConn* NetworkManager::m_platConn() const {
    return Links::Instance().m_platConn.get();
}

NetworkConn* NetworkManager::m_gameConn() const {
    return Links::Instance().m_gameConn.get();
}

// ---- opening

std::shared_ptr<NetworkConn> NetworkManager::Open(std::string name, NetworkConnType type, uint32_t protocol) {
    Links& links = Links::Instance();
    MsgHandler& handler = type == eLoginServer      ? links.loginHandler
                          : type == ePlatformServer ? links.platHandler
                                                    : links.gameHandler;
    const bool isDatagram =
        static_cast<msg::EndpointProtocol>(protocol) == msg::EndpointProtocol::ENDPOINT_PROTOCOL_UDP;
    auto conn = std::make_shared<NetworkConn>(handler, std::move(name), type, isDatagram ? &links.sessions() : nullptr);
    conn->AddEventListener(*m_ears);
    return conn;
}

void NetworkManager::ConnectToLS(const std::string& ip, uint32_t port) {
    std::shared_ptr<NetworkConn>& conn = Links::Instance().m_loginConn;
    if (!conn) {
        Debug::Log("New login conn.");
        conn = Open("Login", eLoginServer, 0);
    }
    if (!conn->CanSend()) conn->Connect(ip, PortOf(port));
}

void NetworkManager::ConnectToPS(const std::string& ip, uint32_t port) {
    if (m_platConn()) ClosePlatConn();
    m_isReconnectDue = false;
    const PlatNetwork& platform = PlatNetwork::Instance();
    ClientStatus::Instance().platformAccountId.set(platform.getAccID());
    ClientStatus::Instance().platformServerId = platform.getServerID();

    const auto conn = Links::Instance().m_platConn = Open("Plat", ePlatformServer, m_platConnType);
    conn->cipher.setSecretKey(platform.getSecretKey());
    conn->Connect(ip, PortOf(port));
}

void NetworkManager::ConnectToGS(const std::string& ip, uint32_t port, uint64_t convId) {
    if (m_gameConn()) CloseGameServerConn();
    const auto conn = Links::Instance().m_gameConn = Open("Game", eGameServer, m_gameConnType);
    conn->cipher.setSecretKey(m_gameServerSecretKey);
    conn->Connect(ip, PortOf(port), convId);
    Debug::LogFormat("ConnectToGS, ip:{0} port:{1}", ip, port);
}

void NetworkManager::ConnectToVGS() {
    if (m_gameConn()) CloseGameServerConn();
    const auto conn = std::make_shared<VirtualNetworkConnSimple>(Links::Instance().gameHandler);
    Links::Instance().m_gameConn = conn;
    conn->AddEventListener(*m_ears);
    m_virtualServer = std::make_unique<VirtualGameServer>(*conn, GameManager::Instance().TURN_LENGTH);
    conn->Connect("", 0, 0);
}

void NetworkManager::OnHandshake(NetworkConnType type, const PackPtr& pack) {
    const auto resp = pack->Deserialize<msg::GatewayHandshakeResp>();
    const bool isPlatform = type == ePlatformServer;
    NetworkConn* const conn = isPlatform ? m_platConn() : m_gameConn();
    if (!conn) return;
    if (resp.result != 0) {
        Debug::LogWarningFormat("The gateway of {0} refuses: {1}", type, static_cast<msg::ErrorID>(resp.result));
        isPlatform ? ClosePlatConn() : CloseGameServerConn();
        onServerConnectFailed(type);
        return;
    }
    Debug::Log(isPlatform ? "Plat connected!" : "Gameserver connected!");
    NetworkProfiler& profiler = NetworkProfiler::Instance();
    profiler.LowerTimeout(type, static_cast<float>(resp.heartbeat_timeout));
    if (isPlatform) Debug::LogFormat("Plat time out:{0}", profiler.m_platTimeout());
    conn->SetEventState(NetworkEvent::connected, isPlatform ? "Plat Handshake" : "Game Handshake");
}

// ---- closing

void NetworkManager::CloseLoginConn() {
    Debug::Log("Close login conn.");
    Close(Links::Instance().m_loginConn);
    connLogin = false;
}

void NetworkManager::ClosePlatConn() {
    Close(Links::Instance().m_platConn);
    connPlat = false;
    NetworkProfiler::Instance().Stop(ePlatformServer);
}

void NetworkManager::CloseGameServerConn() {
    m_virtualServer.reset();  // its thread uses the link
    Close(Links::Instance().m_gameConn);
    connGS = false;
    NetworkProfiler::Instance().Stop(eGameServer);
}

void NetworkManager::Exit() {
    m_isReconnectDue = false;
    CloseLoginConn();
    ClosePlatConn();
    if (m_gameConn() && !m_virtualServer) CloseGameServerConn();
}

void NetworkManager::StopVirtualServer() {
    if (m_virtualServer) CloseGameServerConn();
}

// ---- what happens to connections

void NetworkManager::OnEvent(NetworkEvent event, NetworkConn& sender) {
    // Its last message may have closed it: then its end is no news.
    if (&sender != m_loginConn() && &sender != m_platConn() && &sender != m_gameConn()) return;
    const NetworkConnType type = sender.m_type();
    Debug::LogFormat("Network Event -- sender.m_type: {0} nEvent: {1}", type, event);
    if (event == NetworkEvent::connected) ResetNetPara();
    if (type == eGameServer || type == eVirtualServer) return OnGameEvent(event, type);

    if (UIWait* const wait = UIWait::Current()) {
        if (event == NetworkEvent::sendWaitForResponse) wait->ShowWait(false, -1, kSecondsForAnAnswer);
        if (event == NetworkEvent::sendResponsed) wait->StopWait();
    }
    type == eLoginServer ? OnLoginEvent(event) : OnPlatEvent(event);
}

void NetworkManager::OnLoginEvent(NetworkEvent event) {
    if (event == NetworkEvent::connected) {
        if (!std::exchange(connLogin, true)) onServerConnected(eLoginServer);
    } else if (event == NetworkEvent::connectFail) {
        connLogin = false;
        onServerConnectFailed(eLoginServer);
    } else if (event == NetworkEvent::disconnected) {
        connLogin = false;
        onServerDisconnect(eLoginServer);
    }
}

void NetworkManager::OnPlatEvent(NetworkEvent event) {
    NetworkProfiler& profiler = NetworkProfiler::Instance();
    if (event == NetworkEvent::connected) {
        if (LimitLogin::Instance().CheckIsFailCountOut()) return Debug::Log("LimitLogin count out.");
        m_isReconnectDue = false;
        profiler.Start(Links::Instance().m_platConn);
        if (std::exchange(connPlat, true)) return Debug::Log("Warning: Platform server already connected.");
        onServerConnected(ePlatformServer);
        PlatNetwork::Instance().EnterPlatReq();
    } else if (event == NetworkEvent::connectFail) {
        connPlat = false;
        onServerConnectFailed(ePlatformServer);
    } else if (event == NetworkEvent::disconnected) {
        if (std::exchange(connPlat, false)) {
            m_isReconnectDue = true;
            PlatNetwork::Instance().onDisconnected();
        }
        onServerDisconnect(ePlatformServer);
        profiler.Stop(ePlatformServer);
        profiler.Stop(eGameServer);
    }
}

void NetworkManager::OnGameEvent(NetworkEvent event, NetworkConnType type) {
    NetworkProfiler& profiler = NetworkProfiler::Instance();
    if (event == NetworkEvent::connected) {
        if (type == eGameServer) profiler.Start(Links::Instance().m_gameConn);
        if (std::exchange(connGS, true)) return Debug::Log("Warning: GameServer server already connected.");
        onServerConnected(type);
    } else if (event == NetworkEvent::connectFail) {
        connGS = false;
        onServerConnectFailed(type);
    } else if (event == NetworkEvent::disconnected) {
        connGS = false;
        m_isReconnectDue = true;
        onServerDisconnect(type);
        if (type == eGameServer) profiler.Stop(eGameServer);
        profiler.Stop(ePlatformServer);
    }
}

void NetworkManager::OnWaitTimedOut(bool isUIOnly) {
    if (m_loginConn()) CloseLoginConn();
    if (m_platConn() && CurrentGameState != GameState::InGame) ClosePlatConn();
    if (isUIOnly || !m_platConn()) return;
    if (const auto request = m_platConn()->TryGetUnhandledMsg()) {
        Debug::LogErrorFormat("Unhandled pack:{0} found.", request->msgID);
    }
    Debug::Log("===>>>> Reconnect");
    MendLine();
}

// ---- a lost line

void NetworkManager::ResetNetPara() {
    Debug::Log("_ResetNetPara");
    m_nReconnectTime = 0;
}

bool NetworkManager::CanReconn() const {
    if (CurrentGameState != GameState::InGame || ClientStatus::Instance().appPaused) return false;
    if (m_platConn() && m_platConn()->IsConnecting()) return false;
    const GameMatch* const match = m_ears->currentMatch();
    return !match || match->isPVP() || MatchMsgCenter::Instance().isMatchOver();
}

void NetworkManager::MendLine() {
    if (PlatNetwork::Instance().VerifyCDKeyIsNull()) {
        m_isReconnectDue = false;
        return;
    }
    NetLoading* const waitScreen = NetLoading::Current();
    m_isReconnectDue = !CanReconn() || (waitScreen && waitScreen->play());
    if (m_isReconnectDue) return;
    waitScreen ? waitScreen->ReconnectToPS() : ReturnToLogin();
}

void NetworkManager::ReconnectToPS() {
    if (ClientStatus::Instance().IsApplicationExit || !CanReconn()) return;
    m_isReconnectDue = false;
    Debug::LogWarningFormat("NetworkManager.Reconnect, CurReconnTimes:{0}", m_nReconnectTime);
    if (m_nReconnectTime >= kMostAttempts) return;

    const bool isFirst = m_nReconnectTime++ == 0;
    if (NetLoading* const waitScreen = NetLoading::Current()) {
        waitScreen->onReconnectTimeOut = [this, isFirst] {
            isFirst ? ReconnectPrompt(GetConstString("NETWORK_UNSTABLE_RETRY_LATER"))
                    : DisconnectPrompt(GetConstString("KICK_OFFLINE"));
        };
    }
    ClosePlatConn();
    if (!m_virtualServer) CloseGameServerConn();
    ConnectToPS(PlatNetwork::Instance().reconnectPlatId, PlatNetwork::Instance().reconnectPort);
}

void NetworkManager::ReconnectPrompt(std::string_view tip) {
    Debug::LogFormat("ReconnectPrompt, tip:{0}", tip);
    m_isReconnectDue = false;  // the player decides
    UIManager::Current()->ClearPopups();
    const ClickHandler again = Prompts::Clicked([] {
        Debug::Log("===>>>> Reconnect");
        Current()->ClosePlatConn();
        Current()->MendLine();
    });
    KeepAcrossScenes(Prompts::Raise(
        CommonFunction::ShowPopupMsg(tip, nullptr, again, Prompts::ToLogin(), GetConstString("BUTTON_RECONN")),
        Prompts::kOverAll));
}

void NetworkManager::DisconnectPrompt(std::string_view tip) {
    Debug::LogFormat("DisconnectPrompt, tip:{0}", tip);
    m_isReconnectDue = false;
    KeepAcrossScenes(Prompts::Raise(CommonFunction::ShowPopupMsg(tip, nullptr, Prompts::ToLogin()), Prompts::kOverAll));
    ClosePlatConn();
    CloseGameServerConn();
}

void NetworkManager::AccreditPrompt(std::string_view tip) {
    const ClickHandler ok = Prompts::Clicked([] { Current()->ReturnToRegister(); });
    SceneObject* const popup = Prompts::Raise(CommonFunction::ShowPopupMsg(tip, nullptr, ok), Prompts::kOverAll);
    if (popup) popup->name = "accreditPrompt";
}

void NetworkManager::PlayerGoOutEvent() {
    if (m_takeOver.done()) m_takeOver = Scheduler::Instance().StartRoutine(TellOfTakeOver());
}

// In real time: the player may have paused his match.
Routine NetworkManager::TellOfTakeOver() {
    while (IsLoading()) co_await WaitRealSeconds(3);
    co_await WaitRealSeconds(1);
    AccreditPrompt(GetConstString("LOGIN_ANOTHER_DEVICE"));
}

// ---- the ways back

void NetworkManager::ReturnToLogin() {
    onLeavingGame();
    PlatNetwork::Instance().ClearSession();
    if (m_backToLogin.done()) m_backToLogin = Scheduler::Instance().StartRoutine(BackToLogin());
}

// The session is gone, so the player must not stay where a scene that is just loading brings him.
Routine NetworkManager::BackToLogin() {
    while (ClientStatus::Instance().CurrentSceneState == LoadSceneState::Loading) co_await NextFrame();
    if (!SceneManager::Instance().IsCanChangeScene(GlobalConst::SCENE_STARTUP)) co_return;
    Client& client = *Client::Current();
    client.set_pause(false);
    Exit();
    CommonFunction::Logout();

    while (client.curClientState() == ClientState::gameLoading) co_await NextFrame();
    client.Reset();
    Guarded([] {
        CallScript("RoomByTypeCtrl.CloseRoom");
        const LuaTable scene = ScriptTable("Scene");
        for (const char* const key : {"targetUI", "subID", "params"}) scene.Set(key, nullptr);
    });
    SceneManager::Instance().ChangeScene(GlobalConst::SCENE_STARTUP);
    CurrentGameState = GameState::Loging;
}

void NetworkManager::ReturnToRegister() {
    onLeavingGame();
    Client::Current()->set_pause(false);
    Client::Current()->Reset();
    CurrentGameState = GameState::Loging;
    if (Scenes::Instance().active() == GlobalConst::SCENE_STARTUP) {
        SceneManager::Instance().ChangeSceneSimple(GlobalConst::SCENE_STARTUP);
    } else {
        SceneManager::Instance().ChangeScene(GlobalConst::SCENE_STARTUP);
    }
    SDKManager::LoginManager::Instance().CancelLogin();
}

}  // namespace hc
