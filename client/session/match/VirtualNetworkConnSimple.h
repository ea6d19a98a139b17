// The game connection of an offline match: two queues instead of a socket. The in-process server takes the client's
// messages on its own thread. The client handles the server's messages in its next frame, like any packet. Bodies
// aren't obfuscated.
#pragma once

#include <mutex>
#include <vector>

#include "client/net/NetworkConn.h"
#include "client/session/match/ILoopbackLink.h"

namespace hc {

class VirtualNetworkConnSimple : public NetworkConn, public ILoopbackLink {
public:
    explicit VirtualNetworkConnSimple(MsgHandler& handler);

    // ---- the client's end
    void Connect(const std::string& ip, uint16_t port, uint64_t convId) override;
    void Close() override {}
    void Update(float seconds) override;
    using NetworkConn::SendPack;
    bool SendPack(const PackPtr& pack) override;

    // ---- the server's end
    std::vector<Message> ServerReceive() override;
    void ServerSendPack(Message message) override;
    size_t CountWaiting() override;

private:
    std::mutex m_lock;
    std::vector<Message> m_serverMsgQ;  // to the server
    std::vector<PackPtr> m_sendMsgQ;    // to the client
};

}  // namespace hc
