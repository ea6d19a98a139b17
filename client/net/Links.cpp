#include "client/net/Links.h"

#include "client/net/NetworkProfiler.h"
#include "client/net/datagram/SessionManager.h"

namespace hc {

// Connections report to the profiler, so it has to be the older one.
Links::Links() : m_sessions(std::make_unique<KcpLink::SessionManager>()) {
    NetworkProfiler::Instance();
}

// Somebody may still hold a connection: once it is closed, it needs nothing of ours.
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

}  // namespace hc
