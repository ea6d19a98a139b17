// Sends heartbeats on a connection, and measures how long they take. The first Start() starts the thread. It is idle
// between a Stop() and the next Start(). Each Start() may pass a different connection.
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
    // Makes the heartbeat thread end the connection in its next step. Any thread may call this.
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
