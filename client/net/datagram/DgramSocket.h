// A datagram socket. What arrives is handed on from a thread of its own, which ends with Close().
#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <string_view>

#include "base/StepThread.h"
#include "client/net/sockets/Endpoint.h"

namespace hc {
class DatagramPort;
}

namespace KcpLink {

class DgramSocket {
public:
    using Receiver = std::function<void(const Endpoint& remote, std::string_view datagram)>;

    // Binds to the port, or to any free one. Throws Error when that fails.
    explicit DgramSocket(Receiver receiver, uint16_t port = 0);
    ~DgramSocket();

    // From any thread. A datagram that can't be sent is lost, like so many on their way.
    void Send(const Endpoint& remote, std::string_view datagram);
    // Afterwards nothing is received any more.
    void Close();

    uint16_t port() const;

private:
    void Receive();

    Receiver m_receiver;
    std::unique_ptr<hc::DatagramPort> m_port;
    std::atomic<bool> m_isClosed = false;
    hc::StepThread m_thread;
};

}  // namespace KcpLink
