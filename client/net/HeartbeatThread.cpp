#include "client/net/HeartbeatThread.h"

#include <utility>

#include "client/net/NetworkConn.h"
#include "client/net/datagram/Ticks.h"
#include "schema/msg/Connection.h"

namespace hc {

HeartbeatThread::~HeartbeatThread() {
    {
        const std::lock_guard lock(m_lock);
        m_isQuitting = true;
    }
    m_changed.notify_all();
    if (m_thread.joinable()) m_thread.join();
}

void HeartbeatThread::Start(std::weak_ptr<NetworkConn> conn) {
    const std::lock_guard lock(m_lock);
    m_conn = std::move(conn);
    m_due = Clock::now() + m_first;
    m_isRunning = true;
    if (!m_thread.joinable()) m_thread = std::thread([this] { Run(); });
    m_changed.notify_all();
}

void HeartbeatThread::Stop() {
    const std::lock_guard lock(m_lock);
    m_isRunning = false;
    ping.Stop();
}

std::shared_ptr<NetworkConn> HeartbeatThread::conn() const {
    const std::lock_guard lock(m_lock);
    return m_conn.lock();
}

void HeartbeatThread::Run() {
    std::unique_lock lock(m_lock);
    while (!m_isQuitting) {
        if (!m_isRunning) {
            m_changed.wait(lock);
        } else if (Clock::now() < m_due) {
            m_changed.wait_until(lock, m_due);
        } else {
            m_due = Clock::now() + m_next;
            ping.BeginSend(KcpLink::Utils::TickSinceStartup64());
            auto target = m_conn.lock();
            lock.unlock();
            if (target) target->SendPack(0, msg::Heartbeat{}, msg::MsgID::HeartbeatID, true);
            target.reset();
            lock.lock();
        }
    }
}

}  // namespace hc
