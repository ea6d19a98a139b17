// Opens and closes the client's three connections, and raises events for what happens to them. It owns their listeners,
// the in-process server of an offline match, and the two classes that decide what follows: PlatformLine when the
// connection to the platform is lost, and LogoutSequence when the player leaves. To send or to receive messages, use
// Links.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/EnumNames.h"
#include "base/Event.h"
#include "base/Singleton.h"
#include "client/net/IClientSocket.h"
#include "client/session/LogoutSequence.h"
#include "client/session/PlatformLine.h"

namespace hc {

class GameMsgHandler;
class LoginMsgHandler;
class NetworkConn;
class PlatMsgHandler;
class VirtualGameServer;

// NetworkManager::GameState
enum class NetworkGameState { Loging, InGame };
HC_ENUM_NAMES(NetworkGameState, Loging, InGame)

class NetworkManager : public CurrentOne<NetworkManager> {
public:
    using GameState = NetworkGameState;

    // Also joins the match session to its events, and is the ISessionControl of the rooms below.
    NetworkManager();
    ~NetworkManager();

    // Once a frame: what has arrived is handled, then what has happened to the connections.
    void Update(float seconds);

    // None while closed.
    NetworkConn* m_loginConn() const;
    NetworkConn* m_platConn() const;
    NetworkConn* m_gameConn() const;
    LoginMsgHandler& m_loginMsgHandler() const { return *m_login; }
    PlatMsgHandler& m_platMsgHandler() const { return *m_plat; }

    // ---- opening
    void ConnectToLS(const std::string& ip, uint32_t port);
    void ConnectToPS(const std::string& ip, uint32_t port);
    void ConnectToGS(const std::string& ip, uint32_t port, uint64_t convId);
    // Starts the in-process server, and connects to it.
    void ConnectToVGS();
    // For the next connection to a game server.
    void SetSecretKey(uint32_t key) { m_gameServerSecretKey = key; }

    // The gateway in front of the platform or a game server has answered; only now does the connection stand.
    void OnHandshake(NetworkConnType type, const PackPtr& pack);

    // ---- closing
    void CloseLoginConn();
    void ClosePlatConn();
    void CloseGameServerConn();
    // All, but for the link of an offline match.
    void Exit();
    // With its link, and whatever that still holds.
    void StopVirtualServer();

    // ---- a lost line
    PlatformLine& line() { return m_line; }
    // In the game and in front, unless an offline match is running: that needs no platform until its end.
    bool CanReconn() const;
    // Now, or as soon as that may be.
    void ReconnectToPS() { m_line.Mend(); }
    void ReconnectPrompt(std::string_view tip) { m_line.Ask(std::string(tip)); }
    void DisconnectPrompt(std::string_view tip) { m_line.End({std::string(tip)}); }
    void AccreditPrompt(std::string_view tip) { m_line.End({std::string(tip), LogoutTarget::ToChoiceOfAccount}); }
    // The account was taken over by another device.
    void PlayerGoOutEvent();

    // ---- the ways back
    void Leave(LogoutTarget way) { m_logout.Begin(way); }
    void ReturnToLogin() { Leave(LogoutTarget::ToLogin); }
    void ReturnToRegister() { Leave(LogoutTarget::ToChoiceOfAccount); }

    GameState CurrentGameState = GameState::Loging;
    bool connLogin = false;
    bool connPlat = false;
    bool connGS = false;
    // How the next connection travels, as an EndpointProtocol: 2 in datagrams, else as a stream.
    uint32_t m_platConnType = 0;
    uint32_t m_gameConnType = 0;

    Event<NetworkConnType> onServerConnected;
    Event<NetworkConnType> onServerConnectFailed;
    Event<NetworkConnType> onServerDisconnect;
    // For what belongs to being in the game (tutorial, voice room, statistics): the player is on his way out.
    Event<> onLeavingGame;
    // A server has sent the player away.
    Event<> onThrownOut;

private:
    class ConnectionListener;

    std::shared_ptr<NetworkConn> Open(std::string name, NetworkConnType type, uint32_t protocol);
    void OnEvent(NetworkEvent event, NetworkConn& sender);
    void OnConnected(NetworkConnType type, bool& stands);
    void OnDisconnected(NetworkConnType type, bool& stands);
    void OnWaitTimedOut(bool isUIOnly);

    std::unique_ptr<ConnectionListener> m_connectionListener;
    std::unique_ptr<LoginMsgHandler> m_login;
    std::unique_ptr<PlatMsgHandler> m_plat;
    std::unique_ptr<GameMsgHandler> m_game;
    std::unique_ptr<VirtualGameServer> m_virtualServer;
    std::vector<Subscription> m_subscriptions;
    PlatformLine m_line{*this};
    LogoutSequence m_logout{*this};
    uint32_t m_gameServerSecretKey = 0;
};

}  // namespace hc
