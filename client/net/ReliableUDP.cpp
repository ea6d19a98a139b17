/*
 * Runs one session over a datagram socket, from finding the server's address to closing. Connect()
 * starts the session at once if the host is a numeric address. Otherwise Update() drives a look-up
 * until it yields one. Incoming datagrams go through the session manager to the session, whose
 * callbacks only fill two queues, and Update() empties these into the parent. m_sessionLock guards
 * just the session pointer, so methods work on a copy from session().
 */
#include "client/net/ReliableUDP.h"

#include <exception>
#include <utility>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/LittleEndian.h"
#include "client/net/IPV6Helper.h"
#include "client/net/datagram/DgramSocket.h"
#include "client/net/datagram/SessionManager.h"

namespace hc {

// The socket is constructed last, so the members that OnDatagram() uses exist before a datagram
// can arrive.
ReliableUDP::ReliableUDP(IClientSocketParent& parent, KcpLink::SessionManager& manager)
    : m_parent(parent)
    , m_kcpManager(manager)
    , m_socket(std::make_shared<KcpLink::DgramSocket>(
          [this](const KcpLink::Endpoint& remote, std::string_view datagram) { OnDatagram(remote, datagram); })) {}

// Datagrams that arrive after the end of the session are no error, and aren't logged.
void ReliableUDP::OnDatagram(const KcpLink::Endpoint& remote, std::string_view datagram) const {
    if (m_kcpManager.HandleSessionPacket(remote, datagram)) return;
    const auto current = session();
    if (current && !current->IsClosed()) {
        Debug::LogErrorFormat("no session found:{0}", ReadLittleEndian<uint64_t>(datagram));
    }
}

void ReliableUDP::Connect(const std::string& host, uint16_t port, uint64_t convId) {
    // Close() resets m_socket, so a closed object can't connect again.
    if (!m_socket || m_pendingLookup || session()) return;
    const std::string address = IPV6Helper::getIPType(host, std::to_string(port)).text;
    if (const auto remote = KcpLink::Endpoint::Parse(address, port)) {
        StartSession(*remote, convId);
    } else {
        Debug::LogWarningFormat("Error 0 host format. {0}", host);
        m_pendingLookup = PendingLookup{.host = address, .port = port, .convId = convId};
        ContinueLookup(0);
    }
}

// Requires m_pendingLookup. The pause starts at 0, so the first call begins a look-up at once.
// After a failure it is 1, so with frames of 0.25 seconds the fourth call tries again.
void ReliableUDP::ContinueLookup(float seconds) {
    PendingLookup& pending = *m_pendingLookup;
    pending.pause -= seconds;
    if (!pending.lookup && pending.pause <= 0) {
        pending.lookup = Network::Current().LookUp(pending.host, pending.port, AF_INET);
    }
    const auto addresses = pending.lookup ? pending.lookup->Take() : std::nullopt;
    if (!addresses) return;
    if (!addresses->empty()) {
        const KcpLink::Endpoint& remote = addresses->front();
        Debug::LogFormat(">>>>>>>>>>>>get url ip :{0} for {1}", remote, pending.host);
        // Copied before reset() destroys what `pending` refers to. `remote` stays valid, because
        // it points into the local `addresses`.
        const uint64_t convId = pending.convId;
        m_pendingLookup.reset();
        StartSession(remote, convId);
    } else {
        Debug::Log("gethost fail!try again!");
        pending.lookup.reset();
        pending.pause = 1;
    }
}

void ReliableUDP::StartSession(const KcpLink::Endpoint& remote, uint64_t convId) {
    try {
        auto created = m_kcpManager.CreateSession(m_socket, remote, convId, *this);
        const std::lock_guard lock(m_sessionLock);
        m_session = std::move(created);
    } catch (const std::exception& exception) {
        Debug::LogError(exception.what());
        m_parent.OnConnectFailed();
    }
}

void ReliableUDP::Close() {
    m_pendingLookup.reset();
    std::shared_ptr<KcpLink::Session> ended;
    {
        const std::lock_guard lock(m_sessionLock);
        // Emptying m_session first makes OnDatagram() treat datagrams that arrive from now on as
        // late. Destroy() then runs without the lock, so it can't block a thread that calls
        // session().
        ended.swap(m_session);
    }
    if (ended) m_kcpManager.Destroy(*ended);
    if (m_socket) m_socket->Close();
    m_socket.reset();
}

std::shared_ptr<KcpLink::Session> ReliableUDP::session() const {
    const std::lock_guard lock(m_sessionLock);
    return m_session;
}

bool ReliableUDP::IsConnected() const {
    const auto current = session();
    return current && current->IsEstablished();
}

// Returns false during a host look-up, because there is no session yet. That is why Connect() also
// tests m_pendingLookup.
bool ReliableUDP::IsConnecting() const {
    const auto current = session();
    return current && current->IsConnecting();
}

void ReliableUDP::SendPack(std::string_view bytes) {
    // Checks only that a session exists, not that it is established.
    const auto current = session();
    if (!current) throw MissingError("There is no session.");
    current->Send(bytes, KcpLink::Session::kByRcp);
}

void ReliableUDP::Update(float seconds) {
    if (m_pendingLookup) ContinueLookup(seconds);
    // Events and packets wait in separate queues, and events go first, so the order between the
    // two kinds isn't kept within a call.
    for (const auto& event : m_eventQueue.Switch()) event();
    for (auto& packs : m_recvPacks.Switch()) m_parent.AddRecvPacks(std::move(packs));
}

void ReliableUDP::OnConnected(KcpLink::Session& session) {
    // Copies the conversation number, because the session may be gone when Update() runs this.
    m_eventQueue.Push([this, convId = session.Conv()] {
        m_parent.OnConnected();
        Debug::LogFormat("udp:connected,conv:{0}", convId);
    });
}

void ReliableUDP::OnDisconnected(KcpLink::Session& session) {
    m_eventQueue.Push([this, convId = session.Conv()] {
        m_parent.OnDisconnected();
        Debug::LogFormat("udp:disconnected,conv:{0}", convId);
    });
}

void ReliableUDP::OnPacketReceived(KcpLink::Session& session, bool isRcp) {
    // Decodes on the calling thread, so only finished packets are handed to the main thread.
    m_recvPacks.Push(m_parent.DecodeBuffer(session.Receive(isRcp)));
}

}  // namespace hc
