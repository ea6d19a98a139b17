#include "client/session/NetworkManager.h"

#include <limits>
#include <utility>

#include "base/Debug.h"
#include "client/common/ISessionControl.h"
#include "client/net/Links.h"
#include "client/net/NetworkProfiler.h"
#include "client/session/Client.h"
#include "client/session/GameManager.h"
#include "client/session/handlers/PlatMsgHandler.h"
#include "client/session/login/LimitLogin.h"
#include "client/session/login/LoginMsgHandler.h"
#include "client/session/login/PlatNetwork.h"
#include "client/session/match/GameMsgHandler.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/session/match/VirtualGameServer.h"
#include "client/session/match/VirtualNetworkConnSimple.h"
#include "client/ui/UIWait.h"
#include "matchcore/engine/GameMatch.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Enums.h"
#include "schema/msg/Login.h"

namespace hc {

namespace {

using enum NetworkConnType;

constexpr float kResponseTimeoutSeconds = 5;

// Returns 0 for an invalid port. Nothing listens on port 0, so the connection then fails like any other wrong address.
uint16_t PortOf(uint32_t number) {
    return number <= std::numeric_limits<uint16_t>::max() ? static_cast<uint16_t>(number) : 0;
}

void Close(std::shared_ptr<NetworkConn>& conn) {
    if (const auto closing = std::exchange(conn, nullptr)) closing->Close();
}

}  // namespace

// Implements the interfaces through which connections, heartbeats and lower modules call NetworkManager. So
// NetworkManager.h needn't include these interfaces.
class NetworkManager::ConnectionListener : public NetworkConn::Listener,
                                           public NetworkProfiler::IOwner,
                                           public ISessionControl {
public:
    explicit ConnectionListener(NetworkManager& manager) : m_manager(manager), m_game(GameManager::Instance()) {}

    void OnEvent(NetworkEvent event, NetworkConn& sender) override { m_manager.OnEvent(event, sender); }

    void RequestAccountCheck() override { m_game.PushEvent(GameManagerEvent::MainPlayeronCheckUpdate); }
    bool CanReconn() const override { return m_manager.CanReconn(); }

    void ReturnToLogin() override { m_manager.ReturnToLogin(); }
    void OnWaitTimedOut(bool isUIOnly) override { m_manager.OnWaitTimedOut(isUIOnly); }
    GameMatch* currentMatch() const override { return Client::Current() ? Client::Current()->mCurMatch() : nullptr; }

private:
    NetworkManager& m_manager;
    GameManager& m_game;
};

NetworkManager::NetworkManager()
    : m_connectionListener(std::make_unique<ConnectionListener>(*this))
    , m_login(std::make_unique<LoginMsgHandler>())
    , m_plat(std::make_unique<PlatMsgHandler>())
    , m_game(std::make_unique<GameMsgHandler>()) {
    NetworkProfiler::Instance().owner = m_connectionListener.get();

    MatchMsgCenter& center = MatchMsgCenter::Instance();
    m_subscriptions.push_back(
        onServerConnected.Add([&center](NetworkConnType type) { center.OnGameServerConn(type); }));
    m_subscriptions.push_back(PlatNetwork::Instance().onReconnected.Add([&center] { center.OnEnterPlat(); }));
}

NetworkManager::~NetworkManager() {
    CloseLoginConn();
    ClosePlatConn();
    CloseGameServerConn();
    Links::Instance().EndSessions();
    NetworkProfiler::Instance().owner = nullptr;
}

void NetworkManager::Update(float seconds) {
    const Links& links = Links::Instance();
    // A message handler may close any connection. So each pointer is read just before that connection is updated, and
    // the copy keeps the connection alive during the update.
    for (const auto* slot : {&links.m_loginConn, &links.m_platConn, &links.m_gameConn}) {
        const std::shared_ptr<NetworkConn> conn = *slot;
        if (!conn) continue;
        conn->Update(seconds);
        if (conn->HasReceivedMuch() && conn == *slot) RestartTimeouts(conn->m_type());
    }
    NetworkProfiler::Instance().Update();
    m_line.Update();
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
    conn->AddEventListener(*m_connectionListener);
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
    conn->AddEventListener(*m_connectionListener);
    m_virtualServer = std::make_unique<VirtualGameServer>(*conn, GameManager::Instance().TURN_LENGTH);
    conn->Connect("", 0, 0);
}

void NetworkManager::OnHandshake(NetworkConnType type, const PackPtr& pack) {
    const auto resp = pack->Deserialize<msg::GatewayHandshakeResp>();
    const bool isPlatform = type == ePlatformServer;
    NetworkConn* const conn = isPlatform ? m_platConn() : m_gameConn();
    if (!conn) return;
    conn->handshakeResult = resp.result;
    if (resp.result == 0) {
        Debug::Log(isPlatform ? "Plat connected!" : "Gameserver connected!");
    } else {
        Debug::LogWarningFormat("The gateway of {0} refuses: {1}", type, static_cast<msg::ErrorID>(resp.result));
    }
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
    m_virtualServer.reset();  // first, because its thread uses the connection
    Close(Links::Instance().m_gameConn);
    if (!m_platConn() || !m_platConn()->m_isUDP()) Links::Instance().EndSessions();
    connGS = false;
    NetworkProfiler::Instance().Stop(eGameServer);
}

void NetworkManager::Exit() {
    CloseLoginConn();
    ClosePlatConn();
    if (m_gameConn() && !m_virtualServer) CloseGameServerConn();
}

void NetworkManager::StopVirtualServer() {
    if (m_virtualServer) CloseGameServerConn();
}

// ---- events of connections

void NetworkManager::OnEvent(NetworkEvent event, NetworkConn& sender) {
    // The handler of the connection's last message may have closed the connection. Its events no longer matter then.
    if (&sender != m_loginConn() && &sender != m_platConn() && &sender != m_gameConn()) return;
    const NetworkConnType type = sender.m_type();
    Debug::LogFormat("Network Event -- sender.m_type: {0} nEvent: {1}", type, event);
    const bool isOfMatch = type == eGameServer || type == eVirtualServer;
    UIWait* const wait = isOfMatch ? nullptr : UIWait::Current();
    if (event == NetworkEvent::sendWaitForResponse && wait) wait->ShowWait(false, -1, kResponseTimeoutSeconds);
    if (event == NetworkEvent::sendResponsed && wait) wait->StopWait();

    bool& stands = type == eLoginServer ? connLogin : isOfMatch ? connGS : connPlat;
    if (event == NetworkEvent::connected) OnConnected(type, stands);
    const bool isLost = event == NetworkEvent::disconnected;
    if (event == NetworkEvent::connectFail || (isLost && HasRefused(sender))) return OnConnectFailed(sender, stands);
    if (isLost) OnDisconnected(type, stands);
}

void NetworkManager::OnConnected(NetworkConnType type, bool& stands) {
    const bool isPlatform = type == ePlatformServer;
    if (isPlatform && LimitLogin::Instance().CheckIsFailCountOut()) return Debug::Log("LimitLogin count out.");
    if (isPlatform) NetworkProfiler::Instance().Start(Links::Instance().m_platConn);
    if (type == eGameServer) NetworkProfiler::Instance().Start(Links::Instance().m_gameConn);
    if (std::exchange(stands, true)) {
        return Debug::LogFormat("Warning: {0} server already connected.", isPlatform ? "Platform" : "GameServer");
    }
    onServerConnected(type);
    if (isPlatform) PlatNetwork::Instance().EnterPlatReq();
}

// Returns whether a lost connection has never been of use: its gateway has refused the handshake, and the server hasn't
// let the player in. At the login, the platform may also hang up without a refusal. The login server has no gateway. It
// may hang up without an answer, for example if it is down and a load balancer has accepted the connection.
bool NetworkManager::HasRefused(const NetworkConn& conn) const {
    if (conn.m_type() == eLoginServer) return !m_login->IsQueue(conn);
    if (conn.m_type() == ePlatformServer && m_line.state() == LineState::closed) return true;
    if (conn.handshakeResult == 0) return false;
    return conn.m_type() == ePlatformServer ? m_line.state() != LineState::connected
                                            : MatchMsgCenter::Instance().phase() <= MatchPhase::entering;
}

void NetworkManager::OnConnectFailed(const NetworkConn& conn, bool& stands) {
    stands = false;
    const NetworkConnType type = conn.m_type();
    const bool isPlatform = type == ePlatformServer;
    const auto refusal = static_cast<msg::ErrorID>(conn.handshakeResult);
    if (refusal != msg::ErrorID::SUCCESS) isPlatform ? ClosePlatConn() : CloseGameServerConn();
    if (isPlatform && refusal == msg::ErrorID::INVALID_SESSION) {
        return PlatNetwork::Instance().OnEntryRefused({.result = conn.handshakeResult});
    }
    onServerConnectFailed(type);
    if (isPlatform) m_line.OnBroken();
}

void NetworkManager::OnDisconnected(NetworkConnType type, bool& stands) {
    const bool stood = std::exchange(stands, false);
    if (stood && type == ePlatformServer) PlatNetwork::Instance().onDisconnected();
    onServerDisconnect(type);
    if (type == eLoginServer) return;
    // A game server may hang up once its match is over. The connection to the platform must stay open then, because the
    // platform still has to respond to the match's result.
    if (type == eGameServer && !MatchMsgCenter::Instance().needsGameServer()) return CloseGameServerConn();
    m_line.OnBroken();
    for (const NetworkConnType silent : {ePlatformServer, eGameServer}) NetworkProfiler::Instance().Stop(silent);
}

// Restarts the time-outs that wait for this connection. Call this when much data has arrived: the awaited response may
// be a part of this data, or follow it.
void NetworkManager::RestartTimeouts(NetworkConnType type) {
    // A wait that just shows the spinner is for the phone or the player, not for a server.
    UIWait* const wait = type == eGameServer ? nullptr : UIWait::Current();
    if (wait && !wait->m_bJustShow) wait->Renew();
    if (type == eLoginServer) return;
    NetworkProfiler::Instance().RestartTimeout(type);
    MatchMsgCenter::Instance().RestartTimeout(type);
    if (type == ePlatformServer) PlatNetwork::Instance().RestartTimeout();
}

void NetworkManager::OnWaitTimedOut(bool isUIOnly) {
    if (m_loginConn()) CloseLoginConn();
    // If the player is still on the login screen, discards the session, because the platform may have forgotten it. The
    // next attempt to log in gets a new one.
    if (m_line.state() == LineState::closed && m_platConn()) PlatNetwork::Instance().ClearSession();
    if (isUIOnly) return;
    if (const auto request = m_platConn() ? m_platConn()->TryGetUnhandledMsg() : std::nullopt) {
        Debug::LogErrorFormat("Unhandled pack:{0} found.", request->msgID);
    }
    Debug::Log("===>>>> Reconnect");
    ReconnectToPS();
}

bool NetworkManager::CanReconn() const {
    const ClientStatus& status = ClientStatus::Instance();
    if (CurrentGameState != GameState::InGame || status.appPaused || status.IsApplicationExit) return false;
    return !(m_platConn() && m_platConn()->IsConnecting()) && MatchMsgCenter::Instance().needsPlatform();
}

void NetworkManager::PlayerGoOutEvent() {
    m_line.End(DisconnectReason::Of(msg::LogoutType::LOGOUT_REPEATED_LOGIN));
}

}  // namespace hc
