// Moves all sessions on, every few milliseconds, for as long as this object lives.
#pragma once

#include <atomic>
#include <chrono>
#include <thread>

#include "client/net/datagram/SessionManager.h"
#include "client/net/datagram/Ticks.h"

namespace KcpLink {

class SessionThread {
public:
    explicit SessionThread(SessionManager& manager)
        : m_thread([this, &manager] {
            while (!m_isClosed) {
                manager.Update(Utils::TickSinceStartup32());
                std::this_thread::sleep_for(std::chrono::milliseconds(5));
            }
        }) {}
    ~SessionThread() {
        m_isClosed = true;
        m_thread.join();
    }
    SessionThread(const SessionThread&) = delete;
    SessionThread& operator=(const SessionThread&) = delete;

private:
    std::atomic<bool> m_isClosed = false;
    std::thread m_thread;
};

}  // namespace KcpLink
