// Sends heartbeats on one connection after another, and measures them. Its thread begins with the first Start, and
// idles between a Stop and the next Start.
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
    // The time from a start to the first heartbeat, and from each to the next.
    HeartbeatThread(Clock::Duration first, Clock::Duration next) : m_first(first), m_next(next) {}

    void Start(std::weak_ptr<NetworkConn> conn);
    void Stop();
    // Ends the connection from this thread, with the next step: the one that receives can't end itself.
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
    std::optional<Clock::Duration> m_due;  // none while it idles
    std::atomic<bool> m_hangsUp = false;
    StepThread m_thread;
};

}  // namespace hc
