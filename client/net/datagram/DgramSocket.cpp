#include "client/net/datagram/DgramSocket.h"

#include <poll.h>

#include <array>
#include <cerrno>
#include <cstring>

#include "base/Debug.h"
#include "base/Errors.h"

namespace KcpLink {
namespace {

constexpr int BUFFER_SIZE = 262144;  // of the system, in each direction
constexpr size_t MAX_DATAGRAM = 2000;

}  // namespace

DgramSocket::DgramSocket(Receiver receiver, uint16_t port)
    : m_receiver(std::move(receiver)), m_socket(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)) {
    setsockopt(m_socket.get(), SOL_SOCKET, SO_SNDBUF, &BUFFER_SIZE, sizeof(BUFFER_SIZE));
    setsockopt(m_socket.get(), SOL_SOCKET, SO_RCVBUF, &BUFFER_SIZE, sizeof(BUFFER_SIZE));
    const timeval timeout = {1, 0};
    setsockopt(m_socket.get(), SOL_SOCKET, SO_SNDTIMEO, &timeout, sizeof(timeout));

    const Endpoint local = *Endpoint::Parse("0.0.0.0", port);
    if (bind(m_socket.get(), local.address(), local.size()) != 0) {
        throw hc::Error(hc::Format("No datagram socket on port {0}: {1}", port, std::strerror(errno)));
    }
    m_thread = std::thread([this] { Receive(); });
}

DgramSocket::~DgramSocket() {
    Close();
}

void DgramSocket::Send(const Endpoint& remote, std::string_view datagram) {
    if (m_isClosed) return;
    if (sendto(m_socket.get(), datagram.data(), datagram.size(), 0, remote.address(), remote.size()) < 0) {
        hc::Debug::LogWarningFormat("udp async warning:{0}.", std::strerror(errno));
    }
}

// The handle itself lives on with this object, as a last datagram may be leaving just now.
void DgramSocket::Close() {
    if (m_isClosed.exchange(true)) return;
    m_wakeUp.Signal();
    m_thread.join();
    hc::Debug::Log("Socket closed.");
}

uint16_t DgramSocket::port() const {
    sockaddr_storage address{};
    socklen_t size = sizeof(address);
    getsockname(m_socket.get(), reinterpret_cast<sockaddr*>(&address), &size);
    return Endpoint(address).port();
}

void DgramSocket::Receive() {
    std::array<char, MAX_DATAGRAM> buffer;
    pollfd waits[] = {{m_socket.get(), POLLIN, 0}, {m_wakeUp.handle(), POLLIN, 0}};
    while (!m_isClosed) {
        if (poll(waits, 2, -1) < 0 && errno != EINTR) break;
        if (m_isClosed) return;
        sockaddr_storage remote{};
        socklen_t size = sizeof(remote);
        const ssize_t count = recvfrom(m_socket.get(), buffer.data(), buffer.size(), MSG_DONTWAIT,
                                       reinterpret_cast<sockaddr*>(&remote), &size);
        if (count > 0) {
            m_receiver(Endpoint(remote), {buffer.data(), static_cast<size_t>(count)});
        } else if (count < 0 && errno != EAGAIN && errno != EINTR) {
            break;
        }
    }
    if (!m_isClosed) hc::Debug::LogErrorFormat("udp recv done,{0}", std::strerror(errno));
}

}  // namespace KcpLink
