// Keeps the platform and game connections alive with heartbeats, and notices when a server falls silent. Heartbeats that
// come back also set the client's clock. A player who leaves the game for long loses the platform connection, and gets it
// back on returning.
//
// The first connection makes the one instance, which must outlive all of them.
#pragma once

#include <atomic>
#include <chrono>
#include <memory>

#include "base/Singleton.h"
#include "client/net/HeartbeatThread.h"
#include "client/net/IClientSocket.h"

namespace zarn::proto::msg {
struct Heartbeat;
}

namespace hc {

class INetworkHost;

class NetworkProfiler : public Singleton<NetworkProfiler> {
public:
    // For instances made from now on.
    static inline std::chrono::milliseconds m_heartInterval{3000};

    NetworkProfiler();

    // Not owned; set before the first connection.
    INetworkHost* host = nullptr;

    // For a connection to a platform or game server, from when it stands until it is closed or lost.
    void Start(const std::shared_ptr<NetworkConn>& conn);
    void Stop(NetworkConnType type);
    // Once a frame.
    void Update();
    void OnApplicationPause(bool isPaused);

    // A heartbeat came back, on the thread that receives it.
    void UpdateTime(NetworkConnType type, const zarn::proto::msg::Heartbeat& heartbeat);

    // Seconds of silence after which a connection counts as lost. Servers may ask for less, never for more; 0 says
    // nothing.
    float m_platTimeout() const { return m_platSilence; }
    float m_gameTimeout() const { return m_gameSilence; }
    void LowerTimeout(NetworkConnType type, float seconds);

    // Milliseconds.
    int m_platAvgLatency() const { return m_plat.ping.m_avgLatency(); }
    int m_gameAvgLatency() const { return m_game.ping.m_avgLatency(); }

private:
    HeartbeatThread& LinkOf(NetworkConnType type);
    void CloseWhenAway();

    HeartbeatThread m_plat;
    HeartbeatThread m_game;
    float m_platSilence = 16;
    float m_gameSilence = 16;
    std::atomic<bool> m_isAwayTooLong = false;
    bool m_stopInBackground = false;
};

}  // namespace hc
