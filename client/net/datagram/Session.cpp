#include "client/net/datagram/Session.h"

#include <utility>

#include "base/Errors.h"
#include "client/net/datagram/DgramSocket.h"

namespace KcpLink {

Session::Session(std::shared_ptr<DgramSocket> socket, const Endpoint& remote, uint64_t convId,
                 ISessionListener& listener)
    : m_socket(std::move(socket))
    , m_remote(remote)
    , m_listener(listener)
    , m_convId(convId)
    , m_rcp(convId, remote.family() == AF_INET6 ? ReliableDefines::IPV6_SIZES : ReliableDefines::IPV4_SIZES,
            [this](std::string_view datagram) { m_socket->Send(m_remote, datagram); }) {}

void Session::Send(std::string_view bytes) {
    if (IsClosed()) throw hc::Error("session closed");
    m_rcp.Send(bytes);
}

void Session::Destroy() {
    const std::lock_guard pass(m_pass);
    m_status = Status::CLOSED;
}

void Session::set_Conv(uint64_t convId) {
    m_convId = convId;
    m_rcp.set_convId(convId);
}

void Session::HandlePacket(std::string_view datagram) {
    if (!IsClosed()) m_received.Push(std::string(datagram));
}

void Session::Update(uint32_t tick) {
    const std::lock_guard pass(m_pass);
    if (IsClosed()) return;
    ProcessReceiveQueue();
    m_rcp.Update(tick);
    // What came before a goodbye still counts.
    while (const std::optional<std::string> bytes = m_rcp.Recv()) {
        // The first piece only answers the opening message.
        if (std::exchange(m_isAnswered, true)) m_listener.OnReceived(*bytes);
    }
}

void Session::ProcessReceiveQueue() {
    for (const std::string& datagram : m_received.Switch()) {
        if (m_status == Status::CONNECTING) {
            m_status = Status::ESTABLISHED;
            m_listener.OnConnected(*this);
        }
        if (m_rcp.Input(datagram)) continue;
        m_status = Status::CLOSED;
        m_listener.OnDisconnected(*this);
        return;
    }
}

}  // namespace KcpLink
