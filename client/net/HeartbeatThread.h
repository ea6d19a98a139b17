// Sends heartbeats on a connection, and measures how long they take. The thread begins with the first Start(), and
// idles between a Stop() and the next Start(), which may bring another connection.
#pragma once

#include <atomic>
#include <chrono>
#include <memory>
#include <mutex>
#include <optional>

#include "base/StepThread.h"
#include "client/net/CustomPing.h"

namespace hc {

class NetworkConn;

class HeartbeatThread {
public:
    // `first` is the time from Start() to the first heartbeat, `next` the time between two heartbeats.
    HeartbeatThread(Clock::Duration first, Clock::Duration next) : m_first(first), m_next(next) {}

    void Start(std::weak_ptr<NetworkConn> conn);
    void Stop();
    // Ends the connection in this thread's next step. The connection's receiving thread calls this, because it can't
    // end itself.
    void HangUp() { m_hangsUp = true; }
    // Ends the thread.
    void Quit() { m_thread.Stop(); }
    std::shared_ptr<NetworkConn> conn() const;

    CustomPing ping;

private:
    void Step();

    const Clock::Duration m_first;
    const Clock::Duration m_next;

    mutable std::mutex m_lock;
    std::weak_ptr<NetworkConn> m_conn;
    std::optional<Clock::Duration> m_due;  // when the next heartbeat is due; nullopt while idle
    std::atomic<bool> m_hangsUp = false;
    StepThread m_thread;
};

}  // namespace hc
