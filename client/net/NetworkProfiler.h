// Keeps the platform and game connections alive with heartbeats, and notices when a server falls silent. Heartbeats
// that come back also set the client's clock. When the game stays in the background for long it hangs up, and on
// returning the player finds a line that was lost.
//
// The one instance is older than Links, and so outlives all connections.
#pragma once

#include <atomic>
#include <memory>

#include "base/Singleton.h"
#include "client/net/HeartbeatThread.h"
#include "client/net/IClientSocket.h"

namespace zarn::proto::msg {
struct Heartbeat;
}

namespace hc {

class NetworkProfiler : public Singleton<NetworkProfiler> {
public:
    // Whoever opens and closes the connections.
    class IOwner {
    public:
        virtual ~IOwner() = default;
        // On the thread that receives. It must not wait for the main thread, which may be waiting for it to end.
        virtual void RequestAccountCheck() = 0;
        virtual bool CanReconn() const = 0;
    };

    NetworkProfiler();

    // Not owned: set before the first connection, and cleared once the last one is closed.
    std::atomic<IOwner*> owner = nullptr;

    // For a connection to a platform or game server, from when it stands until it is closed or lost.
    void Start(const std::shared_ptr<NetworkConn>& conn);
    void Stop(NetworkConnType type);
    // Once a frame.
    void Update();
    // When the program quits. Ends the threads and nothing else: connections may still bring heartbeats.
    void Destroy();

    // A heartbeat came back, on the thread that receives it.
    void UpdateTime(NetworkConnType type, const zarn::proto::msg::Heartbeat& heartbeat);

    // Seconds of silence after which a connection counts as lost. Servers may ask for less, but not for less than two
    // heartbeats take, and never for more; 0 says nothing.
    float m_platTimeout() const { return m_platSilence; }
    float m_gameTimeout() const { return m_gameSilence; }
    void LowerTimeout(NetworkConnType type, float seconds);
    // Two of the platform's heartbeats are missing: its connection may be lost.
    bool isPlatSilent() const;

    // Milliseconds.
    int m_platAvgLatency() const { return m_plat.ping.m_avgLatency(); }
    int m_gameAvgLatency() const { return m_game.ping.m_avgLatency(); }
    int gameUsualLatency() const { return m_game.ping.usualLatency(); }

    int platSendpackFailCount = 0;  // what the scripts had for the platform while there was no line

private:
    HeartbeatThread& LinkOf(NetworkConnType type);

    HeartbeatThread m_plat;
    HeartbeatThread m_game;
    float m_platSilence = 16;
    float m_gameSilence = 16;
};

}  // namespace hc
