// Opens and closes the client's three connections, and decides what follows when one is lost: up to three counted
// attempts behind the wait screen, then a prompt, and in the end the way back to the login. It owns what listens on the
// connections, and the in-process server of an offline match. To send, or to hear of a message, go to Links.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/EnumNames.h"
#include "base/Event.h"
#include "base/Routine.h"
#include "base/Singleton.h"
#include "client/net/IClientSocket.h"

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
    // In the game and in front, unless an offline match is running: that needs no platform until its end.
    bool CanReconn() const;
    // Reconnects behind the wait screen: now, or as soon as that may be.
    void MendLine();
    // One counted attempt.
    void ReconnectToPS();
    void ReconnectPrompt(std::string_view tip);   // try again, or give up
    void DisconnectPrompt(std::string_view tip);  // back to the login
    void AccreditPrompt(std::string_view tip);    // back to the choice of an account
    // The account was taken over by another device.
    void PlayerGoOutEvent();

    // ---- the ways back
    void ReturnToLogin();
    void ReturnToRegister();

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
    class Ears;

    std::shared_ptr<NetworkConn> Open(std::string name, NetworkConnType type, uint32_t protocol);
    void OnEvent(NetworkEvent event, NetworkConn& sender);
    void OnLoginEvent(NetworkEvent event);
    void OnPlatEvent(NetworkEvent event);
    void OnGameEvent(NetworkEvent event, NetworkConnType type);
    void OnWaitTimedOut(bool isUIOnly);
    void ResetNetPara();
    Routine TellOfTakeOver();
    Routine BackToLogin();

    std::unique_ptr<Ears> m_ears;
    std::unique_ptr<LoginMsgHandler> m_login;
    std::unique_ptr<PlatMsgHandler> m_plat;
    std::unique_ptr<GameMsgHandler> m_game;
    std::unique_ptr<VirtualGameServer> m_virtualServer;
    std::vector<Subscription> m_subscriptions;
    RoutineHandle m_takeOver;
    RoutineHandle m_backToLogin;

    uint32_t m_nReconnectTime = 0;  // attempts since a connection last stood
    uint32_t m_gameServerSecretKey = 0;
    bool m_isReconnectDue = false;  // a line was lost when nothing could be done about it
};

}  // namespace hc
