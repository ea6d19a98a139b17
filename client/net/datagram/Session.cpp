/*
 * Carries data between a socket and a listener through two protocol engines. HandlePacket() merely
 * queues datagrams; Update() later feeds them to the engines under m_pass, then announces each
 * arrived piece to the listener, which takes it with Receive(). The status goes from CONNECTING to
 * ESTABLISHED to CLOSED, or straight to CLOSED.
 */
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
    , mKcp(static_cast<uint32_t>(convId),
           [this](std::string datagram) { m_socket->Send(m_remote, datagram += s_PacketTypeKcp); })
    , mRcp(convId, remote.family() == AF_INET6 ? ReliableDefines::IPV6_SIZES : ReliableDefines::IPV4_SIZES,
           [this](std::string_view datagram) { m_socket->Send(m_remote, datagram); }) {
    mKcp.Tune(SessionConfigure::Fast);
}

void Session::Send(std::string_view bytes, uint32_t flag) {
    if (IsClosed()) throw hc::Error("session closed");
    flag& kByRcp ? mRcp.Send(bytes) : mKcp.Send(bytes);
}

void Session::Destroy() {
    // Waits for a running Update(). Later ones see CLOSED under the same lock, so the listener
    // hears nothing more.
    const std::lock_guard pass(m_pass);
    m_status = Status::CLOSED;
}

void Session::set_Conv(uint64_t convId) {
    m_convId = convId;
    mRcp.set_convId(convId);
}

void Session::set_Configure(const SessionConfigure& configure) {
    const std::lock_guard pass(m_pass);
    mKcp.Tune(configure);
}

void Session::HandlePacket(char type, std::string_view datagram) {
    if (IsClosed()) return;
    if (type == s_PacketTypeRcp) mRcpSwitchQueue.Push(std::string(datagram));
    if (type == s_PacketTypeKcp) mKcpSwitchQueue.Push(std::string(datagram));
}

void Session::Update(uint32_t tick) {
    const std::lock_guard pass(m_pass);
    if (IsClosed()) return;
    UpdateKcp(tick);
    UpdateRcp(tick);
}

// Runs under m_pass, held by Update(). Otherwise a Destroy() between the check and the assignment
// would be undone. Callers do this before Input(), so OnConnected() precedes any data.
void Session::NoteContact() {
    if (m_status != Status::CONNECTING) return;
    m_status = Status::ESTABLISHED;
    m_listener.OnConnected(*this);
}

void Session::UpdateKcp(uint32_t tick) {
    for (const std::string& datagram : mKcpSwitchQueue.Switch()) {
        NoteContact();
        mKcp.Input(tick, datagram);
    }
    mKcp.Update(tick);
    while (std::optional<std::string> message = mKcp.Recv()) {
        m_kcpArrival = std::move(*message);
        m_listener.OnPacketReceived(*this, false);
    }
    m_kcpArrival.clear();
}

void Session::UpdateRcp(uint32_t tick) {
    bool isGoodbye = false;
    for (const std::string& datagram : mRcpSwitchQueue.Switch()) {
        NoteContact();
        // After a goodbye, mRcp gets no more datagrams of this batch.
        isGoodbye = isGoodbye || !mRcp.Input(datagram);
    }
    mRcp.Update(tick);
    // Delivers the data that arrived before the server's disconnect, and reports the disconnect afterwards.
    while (std::optional<std::string> bytes = mRcp.Recv()) {
        // The first piece answers the opening message and isn't meant for the listener, so it is
        // dropped while mInit is still false.
        if (!std::exchange(mInit, true)) continue;
        m_rcpArrival = std::move(*bytes);
        m_listener.OnPacketReceived(*this, true);
    }
    m_rcpArrival.clear();
    if (!isGoodbye) return;
    // Set before the call, so that the listener already sees a closed session.
    // SessionManager::Update() then removes it.
    m_status = Status::CLOSED;
    m_listener.OnDisconnected(*this);
}

}  // namespace KcpLink
