// The game link of an offline match: two queues in place of a socket. What the client sends, the in-process server takes
// on its own thread; what that sends, the client handles in its next frame like any packet. Nothing is enciphered.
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

    // ---- the server's
    std::vector<Message> ServerReceive() override;
    void ServerSendPack(Message message) override;
    size_t CountWaiting() override;

private:
    std::mutex m_lock;
    std::vector<Message> m_serverMsgQ;  // to the server
    std::vector<PackPtr> m_sendMsgQ;    // from it
};

}  // namespace hc
