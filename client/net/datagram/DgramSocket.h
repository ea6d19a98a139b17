// A datagram socket. A thread passes each received datagram to the receiver, until Close().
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

    // Binds to `port`, or to any free port if it is 0. Throws Error on failure.
    explicit DgramSocket(Receiver receiver, uint16_t port = 0);
    ~DgramSocket();

    // Any thread may call this. If a datagram can't be sent, that is only logged.
    void Send(const Endpoint& remote, std::string_view datagram);
    // Ends the thread. Afterwards the receiver isn't called any more.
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
