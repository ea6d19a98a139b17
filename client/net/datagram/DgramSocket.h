// A datagram socket. What arrives is handed on from a thread of its own, which ends with Close().
#pragma once

#include <atomic>
#include <functional>
#include <string_view>
#include <thread>

#include "client/net/datagram/Endpoint.h"
#include "client/net/datagram/FileHandle.h"

namespace KcpLink {

class DgramSocket {
public:
    using Receiver = std::function<void(const Endpoint& remote, std::string_view datagram)>;

    // Binds to the port, or to any free one. Throws Error when that fails.
    explicit DgramSocket(Receiver receiver, uint16_t port = 0);
    ~DgramSocket();
    DgramSocket(const DgramSocket&) = delete;
    DgramSocket& operator=(const DgramSocket&) = delete;

    // From any thread. A datagram that can't be sent is lost, like so many on their way.
    void Send(const Endpoint& remote, std::string_view datagram);
    // Afterwards nothing is received any more. Not for the receiver itself to call.
    void Close();

    uint16_t port() const;

private:
    void Receive();

    Receiver m_receiver;
    hc::FileHandle m_socket;
    hc::WakeUp m_wakeUp;
    std::atomic<bool> m_isClosed = false;
    std::thread m_thread;
};

}  // namespace KcpLink
