// A connection's datagram socket, which carries one reliable session. The session restores the order and resends what
// is lost, so requests needn't be kept. Its events are queued on the session thread, and handled on the main thread in
// Update().
#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "client/net/IClientSocket.h"
#include "client/net/datagram/Session.h"
#include "client/net/datagram/SwitchQueue.h"
#include "client/net/sockets/Network.h"

namespace KcpLink {
class SessionManager;
}

namespace hc {

class ReliableUDP : public IClientSocket, private KcpLink::ISessionListener {
public:
    ReliableUDP(IClientSocketParent& parent, KcpLink::SessionManager& manager);
    ~ReliableUDP() override { Close(); }

    // There is no time-out: a server that never answers leaves the socket connecting.
    void Connect(const std::string& host, uint16_t port, uint64_t convId) override;
    void Close() override;
    void Update(float seconds) override;

    bool IsConnected() const override;
    bool IsConnecting() const override;
    // Throws Error while there is no session.
    void SendPack(std::string_view bytes) override;

private:
    // A host name that is being looked up. Failed look-ups are repeated until one succeeds.
    struct PendingLookup {
        std::string host;
        uint16_t port = 0;
        uint64_t convId = 0;
        std::unique_ptr<HostLookup> lookup{};
        float pause = 0;  // seconds until the next try
    };

    std::shared_ptr<KcpLink::Session> session() const;
    void OnDatagram(const KcpLink::Endpoint& remote, std::string_view datagram) const;
    void ContinueLookup(float seconds);
    void StartSession(const KcpLink::Endpoint& remote, uint64_t convId);

    void OnConnected(KcpLink::Session& session) override;
    void OnDisconnected(KcpLink::Session& session) override;
    void OnPacketReceived(KcpLink::Session& session, bool isRcp) override;

    IClientSocketParent& m_parent;
    KcpLink::SessionManager& m_kcpManager;
    std::optional<PendingLookup> m_pendingLookup;

    mutable std::mutex m_sessionLock;
    std::shared_ptr<KcpLink::Session> m_session;

    KcpLink::SwitchQueue<std::function<void()>> m_eventQueue;
    KcpLink::SwitchQueue<std::vector<PackPtr>> m_recvPacks;
    std::shared_ptr<KcpLink::DgramSocket> m_socket;  // last member, because its thread must end first
};

}  // namespace hc
