/*
 * Each step first serves a requested hang-up, and otherwise sends a heartbeat if one is due. A
 * lock guards the connection and the due time, which Start() and Stop() change.
 */
#include "client/net/HeartbeatThread.h"

#include <utility>

#include "client/net/NetworkConn.h"

namespace hc {

void HeartbeatThread::Start(std::weak_ptr<NetworkConn> conn) {
    {
        const std::lock_guard lock(m_lock);
        m_conn = std::move(conn);
        m_due = Clock::Now() + m_first;
        m_hangsUp = false;  // an earlier HangUp() was meant for the previous connection
    }
    if (!m_thread.isRunning()) m_thread.Start("heartbeat", std::chrono::milliseconds(50), [this] { Step(); });
}

void HeartbeatThread::Stop() {
    const std::lock_guard lock(m_lock);
    m_due.reset();
    ping.Stop();
}

std::shared_ptr<NetworkConn> HeartbeatThread::conn() const {
    const std::lock_guard lock(m_lock);
    return m_conn.lock();
}

void HeartbeatThread::Step() {
    if (m_hangsUp.exchange(false)) {
        Stop();
        if (const auto target = conn()) target->HangUp();
        return;
    }
    {
        const std::lock_guard lock(m_lock);
        if (!m_due || Clock::Now() < *m_due) return;
        // Counts from now, so a delay causes no burst of overdue heartbeats.
        m_due = Clock::Now() + m_next;
        // Still under the lock, or a Stop() could slip in after the check and leave the ping
        // started.
        ping.BeginSend(Clock::Milliseconds());
    }
    // Outside the block above, because conn() takes the same lock, which isn't recursive.
    if (const auto target = conn()) target->SendHeartbeat();
}

}  // namespace hc
