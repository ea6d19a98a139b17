/*
 * Accepts TCP clients on the loopback address and serves them one after another on a single
 * thread. Run takes a connection, and Serve hands its bytes to Receive until the client leaves or
 * the server ends. Other threads may send or hang up meanwhile, so m_clientLock guards m_client
 * against being replaced under them.
 */
#include "standin/StreamServer.h"

#include <poll.h>

#include <array>
#include <cerrno>
#include <cstring>

#include "base/Errors.h"
#include "base/Format.h"
#include "client/net/datagram/Endpoint.h"

using KcpLink::Endpoint;

namespace hc {

StreamServer::StreamServer(Answer answer, uint16_t port)
    : Server(std::move(answer)), m_listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    const int on = 1;
    setsockopt(m_listener.get(), SOL_SOCKET, SO_REUSEADDR, &on, sizeof(on));
    const Endpoint local = *Endpoint::Parse("127.0.0.1", port);
    if (bind(m_listener.get(), local.address(), local.size()) != 0 || listen(m_listener.get(), 8) != 0) {
        throw Error(Format("No server on port {0}: {1}", port, std::strerror(errno)));
    }
    // Starts last, since Run needs a listening socket, and a failure above must not leave a
    // running thread behind.
    m_thread = std::thread([this] { Run(); });
}

StreamServer::~StreamServer() {
    // Set before the signal, so that WaitFor sees it on waking.
    m_isEnding = true;
    m_wakeUp.Signal();
    m_thread.join();
}

uint16_t StreamServer::port() const {
    sockaddr_storage address{};
    socklen_t size = sizeof(address);
    getsockname(m_listener.get(), reinterpret_cast<sockaddr*>(&address), &size);
    return Endpoint(address).port();
}

void StreamServer::SendBytes(const std::string& bytes) {
    // Held for the whole loop, because send may accept only part of the bytes, and another
    // thread's packet must not land in between.
    const std::lock_guard lock(m_clientLock);
    size_t sent = 0;
    while (sent < bytes.size()) {
        const ssize_t count = send(m_client.get(), bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
        if (count < 0) return;  // the client has left
        sent += static_cast<size_t>(count);
    }
}

void StreamServer::HangUp() {
    const std::lock_guard lock(m_clientLock);
    // Doesn't close the handle: recv in Serve then returns 0, and Run drops the client itself.
    shutdown(m_client.get(), SHUT_RDWR);
}

bool StreamServer::WaitFor(const FileHandle& socket) const {
    pollfd waits[] = {{socket.get(), POLLIN, 0}, {m_wakeUp.handle(), POLLIN, 0}};
    poll(waits, 2, -1);
    return !m_isEnding;
}

void StreamServer::Run() {
    while (WaitFor(m_listener)) {
        FileHandle client(accept(m_listener.get(), nullptr, nullptr));
        {
            const std::lock_guard lock(m_clientLock);
            m_client = std::move(client);
        }
        Serve();
        const std::lock_guard lock(m_clientLock);
        m_client = FileHandle();
    }
}

// Reads m_client without the lock, as only this thread ever assigns it.
void StreamServer::Serve() {
    ForgetClient();
    std::array<char, 4096> buffer;
    while (WaitFor(m_client)) {
        const ssize_t count = recv(m_client.get(), buffer.data(), buffer.size(), 0);
        if (count <= 0) return;
        Receive({buffer.data(), static_cast<size_t>(count)});
    }
}

}  // namespace hc
