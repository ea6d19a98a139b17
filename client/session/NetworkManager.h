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

// Also called NetworkManager::GameState.
enum class NetworkGameState { Loging, InGame };
HC_ENUM_NAMES(NetworkGameState, Loging, InGame)

class NetworkManager : public CurrentOne<NetworkManager> {
public:
    using GameState = NetworkGameState;

    // Also connects MatchMsgCenter to this class's events, and provides the ISessionControl for lower modules.
    NetworkManager();
    ~NetworkManager();

    // Call this once a frame. Handles the messages that have arrived, and then the events of the connections.
    void Update(float seconds);

    // These return nullptr while the connection is closed.
    NetworkConn* m_loginConn() const;
    NetworkConn* m_platConn() const;
    NetworkConn* m_gameConn() const;
    LoginMsgHandler& m_loginMsgHandler() const { return *m_login; }
    PlatMsgHandler& m_platMsgHandler() const { return *m_plat; }

    // ---- opening
    void ConnectToLS(const std::string& ip, uint32_t port);
    void ConnectToPS(const std::string& ip, uint32_t port);
    void ConnectToGS(const std::string& ip, uint32_t port, uint64_t convId);
    // Starts the in-process server of an offline match, and connects to it.
    void ConnectToVGS();
    // Sets the key that obfuscates the next connection to a game server.
    void SetSecretKey(uint32_t key) { m_gameServerSecretKey = key; }

    // Handles the handshake response of the gateway in front of the platform or a game server. The connection counts as
    // established after any response. If the gateway refuses and then hangs up, the connection has failed.
    void OnHandshake(NetworkConnType type, const PackPtr& pack);

    // ---- closing
    void CloseLoginConn();
    void ClosePlatConn();
    void CloseGameServerConn();
    // Closes all connections, except that of an offline match.
    void Exit();
    // Stops the in-process server, and closes its connection. Messages that are still queued there are lost.
    void StopVirtualServer();

    // ---- a lost connection
    PlatformLine& line() { return m_line; }
    // Returns whether to reconnect to the platform now. Returns false on the login screen, in the background, during a
    // connection attempt, and during an offline match, which needs the platform only at its end.
    bool CanReconn() const;
    // Reconnects now, or as soon as CanReconn() allows it.
    void ReconnectToPS() { m_line.Reconnect(); }
    // Asks the player whether to reconnect.
    void ReconnectPrompt(std::string_view tip) { m_line.Ask(std::string(tip)); }
    // These give up the connection, and show the player why.
    void DisconnectPrompt(std::string_view tip) { m_line.End({std::string(tip)}); }
    void AccreditPrompt(std::string_view tip) { m_line.End({std::string(tip), LogoutTarget::ToChoiceOfAccount}); }
    // Ends the connection because another device has taken over the account.
    void PlayerGoOutEvent();

    // ---- leaving the game
    void Leave(LogoutTarget target) { m_logout.Begin(target); }
    void ReturnToLogin() { Leave(LogoutTarget::ToLogin); }
    void ReturnToRegister() { Leave(LogoutTarget::ToChoiceOfAccount); }

    GameState CurrentGameState = GameState::Loging;
    bool connLogin = false;
    bool connPlat = false;
    bool connGS = false;
    // The protocol of the next connection, as an EndpointProtocol: 2 for datagrams, any other value for a stream.
    uint32_t m_platConnType = 0;
    uint32_t m_gameConnType = 0;

    Event<NetworkConnType> onServerConnected;
    Event<NetworkConnType> onServerConnectFailed;
    Event<NetworkConnType> onServerDisconnect;
    // Raised when the player leaves the game. The handlers end the tutorial, the voice room and the usage statistics.
    Event<> onLeavingGame;
    // Raised when the platform has logged the player out.
    Event<> onForcedLogout;

private:
    class ConnectionListener;

    std::shared_ptr<NetworkConn> Open(std::string name, NetworkConnType type, uint32_t protocol);
    void OnEvent(NetworkEvent event, NetworkConn& sender);
    void OnConnected(NetworkConnType type, bool& stands);
    void OnDisconnected(NetworkConnType type, bool& stands);
    bool HasRefused(const NetworkConn& conn) const;
    void OnConnectFailed(const NetworkConn& conn, bool& stands);
    void RestartTimeouts(NetworkConnType type);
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
