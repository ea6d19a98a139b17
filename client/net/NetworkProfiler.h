// Keeps the platform and game connections alive with heartbeats, and detects when a server falls silent. Heartbeats
// that come back also set the client's server time. If the game stays in the background for more than five minutes,
// both connections are ended, and the player finds them lost when he returns.
//
// Links creates this singleton before any connection, so it outlives all connections.
#pragma once

#include <atomic>
#include <cstdint>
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
    // Implemented by the class that opens and closes the connections.
    class IOwner {
    public:
        virtual ~IOwner() = default;
        // Called on a receiving thread. Must not wait for the main thread, which may be waiting for that thread to end.
        virtual void RequestAccountCheck() = 0;
        virtual bool CanReconn() const = 0;
    };

    NetworkProfiler();

    // Set this before the first connection, and clear it after the last one is closed. The profiler doesn't delete
    // the owner.
    std::atomic<IOwner*> owner = nullptr;

    // Call Start() when a connection to a platform or game server is established, and Stop() when it is closed or lost.
    void Start(const std::shared_ptr<NetworkConn>& conn);
    void Stop(NetworkConnType type);
    // Call this once a frame. Reports a connection as lost if its server is silent for too long, or if this device has
    // changed to another network.
    void Update();
    // Call this when the program quits. Ends the heartbeat threads, but doesn't delete this object, because connections
    // may still call UpdateTime().
    void Destroy();

    // Call this when a heartbeat comes back, on the receiving thread.
    void UpdateTime(NetworkConnType type, const zarn::proto::msg::Heartbeat& heartbeat);

    // Seconds of silence after which a connection counts as lost.
    float m_platTimeout() const { return m_platTimeoutSeconds; }
    float m_gameTimeout() const { return m_gameTimeoutSeconds; }
    // Lowers the time-out at a server's request, but not below two heartbeat intervals. Ignores 0 and longer times.
    void LowerTimeout(NetworkConnType type, float seconds);
    // Restarts the time-out. Call this when much data has arrived, because heartbeats can't come back before this data.
    // Main thread only.
    void RestartTimeout(NetworkConnType type);
    // Returns whether two heartbeats to the platform server are unanswered. The connection may then be lost.
    bool isPlatSilent() const;
    // Returns whether the platform server has answered a heartbeat sent after `time`, in Clock::Milliseconds().
    bool HasPlatAnsweredSince(int64_t time) const;
    // Returns whether there is a connection to a game server.
    bool isInMatch() const { return m_game.conn() != nullptr; }

    // Latencies in milliseconds.
    int m_platAvgLatency() const { return m_plat.ping.m_avgLatency(); }
    int m_gameAvgLatency() const { return m_game.ping.m_avgLatency(); }
    int gameMedianLatency() const { return m_game.ping.medianLatency(); }

    int platSendpackFailCount = 0;  // how many messages scripts couldn't send, because there was no platform connection

private:
    HeartbeatThread& HeartbeatOf(NetworkConnType type);

    HeartbeatThread m_plat;
    HeartbeatThread m_game;
    float m_platTimeoutSeconds = 16;
    float m_gameTimeoutSeconds = 16;
    int64_t m_platRestart = 0;  // time of the last RestartTimeout(), as Clock::Milliseconds()
    int64_t m_gameRestart = 0;
};

}  // namespace hc
