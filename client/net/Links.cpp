#include "client/net/Links.h"

#include "client/net/NetworkProfiler.h"
#include "client/net/datagram/SessionManager.h"

namespace hc {

// Creates the profiler first, so that it outlives the connections, which report to it.
Links::Links() : m_sessions(std::make_unique<KcpLink::SessionManager>()) {
    NetworkProfiler::Instance();
}

// Closes the connections, since other code may still hold them. A closed connection no longer uses Links.
Links::~Links() {
    for (const auto& conn : {m_loginConn, m_platConn, m_gameConn}) {
        if (conn) conn->NetworkConn::Close();
    }
}

KcpLink::SessionManager& Links::sessions() {
    if (!m_sessionThread.isRunning()) {
        m_sessionThread.Start("sessions", std::chrono::milliseconds(5),
                              [this] { m_sessions->Update(static_cast<uint32_t>(Clock::Milliseconds())); });
    }
    return *m_sessions;
}

void Links::EndSessions() {
    if (!m_sessionThread.isRunning()) return;
    m_sessionThread.Stop();
    m_sessions->Update(static_cast<uint32_t>(Clock::Milliseconds()));  // frees closed sessions and their sockets
}

}  // namespace hc
