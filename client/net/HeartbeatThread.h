// Sends heartbeats on one connection after another, and measures them. Its thread begins with the first Start, sleeps
// while there is nothing to do, and ends with this object.
#pragma once

#include <chrono>
#include <condition_variable>
#include <memory>
#include <mutex>
#include <thread>

#include "client/net/CustomPing.h"

namespace hc {

class NetworkConn;

class HeartbeatThread {
public:
    using Clock = std::chrono::steady_clock;

    // The time from a start to the first heartbeat, and from each to the next.
    HeartbeatThread(Clock::duration first, Clock::duration next) : m_first(first), m_next(next) {}
    ~HeartbeatThread();

    void Start(std::weak_ptr<NetworkConn> conn);
    void Stop();
    std::shared_ptr<NetworkConn> conn() const;

    CustomPing ping;

private:
    void Run();

    const Clock::duration m_first;
    const Clock::duration m_next;

    mutable std::mutex m_lock;
    std::condition_variable m_changed;
    std::weak_ptr<NetworkConn> m_conn;
    Clock::time_point m_due;
    bool m_isRunning = false;
    bool m_isQuitting = false;
    std::thread m_thread;
};

}  // namespace hc
