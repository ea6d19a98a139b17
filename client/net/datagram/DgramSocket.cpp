/*
 * Runs one bound UDP port with a receiving thread of its own. The constructor binds the port and
 * starts the thread, whose step hands arriving datagrams to the receiver callback. Close() raises
 * m_isClosed first, which makes later Send() calls do nothing and ends the receiving loop, and
 * only then shuts the port down and stops the thread.
 */
#include "client/net/datagram/DgramSocket.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "client/net/sockets/Network.h"

namespace KcpLink {

DgramSocket::DgramSocket(Receiver receiver, uint16_t port)
    : m_receiver(std::move(receiver)), m_port(hc::Network::Current().Bind("0.0.0.0", port)) {
    m_thread.Start("datagrams", hc::Network::Current().pause(), [this] { Receive(); });
}

DgramSocket::~DgramSocket() {
    Close();
}

void DgramSocket::Send(const Endpoint& remote, std::string_view datagram) {
    try {
        if (!m_isClosed) m_port->Send(remote, datagram);
    } catch (const hc::Error& error) {
        hc::Debug::LogWarningFormat("udp async warning:{0}.", error.what());
    }
}

// Keeps `m_port` until the destructor, since another thread may still be sending on it.
void DgramSocket::Close() {
    // The exchange lets only the first call through, so the destructor does nothing after an
    // explicit Close().
    if (m_isClosed.exchange(true)) return;
    m_port->Shutdown();
    m_thread.Stop();
    hc::Debug::Log("Socket closed.");
}

uint16_t DgramSocket::port() const {
    return m_port->port();
}

void DgramSocket::Receive() {
    m_port->Wait(std::chrono::milliseconds(100));
    try {
        while (const std::optional<hc::Datagram> datagram = m_port->Receive()) {
            if (m_isClosed) return;
            m_receiver(datagram->remote, datagram->bytes);
        }
    } catch (const hc::Error& error) {
        hc::Debug::LogErrorFormat("udp recv done,{0}", error.what());
        m_thread.Stop();
    }
}

}  // namespace KcpLink
