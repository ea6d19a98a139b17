// A server for text protocols with lines, such as HTTP and FTP. It serves one client after another.
#pragma once

#include <netinet/in.h>
#include <sys/socket.h>

#include <functional>
#include <string>
#include <thread>
#include <utility>

#include "client/net/sockets/Endpoint.h"
#include "client/net/sockets/FileHandle.h"

namespace hc {

// A listening socket on a free port of this machine.
class Listener4 {
public:
    static constexpr int kDeaf = -1;  // as `queue`: reserves the port, but refuses connections

    explicit Listener4(int queue = 4) : m_socket(socket(AF_INET, SOCK_STREAM, 0)) {
        const auto local = *KcpLink::Endpoint::Parse("127.0.0.1", 0);
        if (bind(m_socket.get(), local.address(), local.size()) == 0 && queue != kDeaf) Listen(queue);
    }
    void Listen(int queue) const { listen(m_socket.get(), queue); }
    uint16_t port() const {
        sockaddr_storage address{};
        socklen_t size = sizeof(address);
        getsockname(m_socket.get(), reinterpret_cast<sockaddr*>(&address), &size);
        return KcpLink::Endpoint(address).port();
    }
    FileHandle Accept() const { return FileHandle(accept(m_socket.get(), nullptr, nullptr)); }
    void Stop() const { shutdown(m_socket.get(), SHUT_RDWR); }

private:
    FileHandle m_socket;
};

class LineServer {
public:
    using Reply = std::function<void(const std::string& text)>;
    // Handles a line, and returns false to close the connection. It is called with an empty line for each new client.
    using Answer = std::function<bool(const std::string& line, const Reply& reply)>;

    explicit LineServer(Answer answer) : m_answer(std::move(answer)), m_thread([this] { Run(); }) {}
    ~LineServer() {
        m_listener.Stop();
        m_thread.join();
    }
    uint16_t port() const { return m_listener.port(); }

private:
    void Run() {
        while (const FileHandle client = m_listener.Accept()) {
            const Reply reply = [&](const std::string& text) {
                send(client.get(), text.data(), text.size(), MSG_NOSIGNAL);
            };
            std::string line;
            bool isOpen = m_answer("", reply);
            char letter = 0;
            while (isOpen && recv(client.get(), &letter, 1, 0) == 1) {
                if (letter != '\n') {
                    if (letter != '\r') line += letter;
                } else if (!line.empty()) {
                    isOpen = m_answer(std::exchange(line, {}), reply);
                }
            }
            // If we closed the socket while the client is still sending, our answer would be lost.
            shutdown(client.get(), SHUT_WR);
            while (recv(client.get(), &letter, 1, 0) == 1) {
            }
        }
    }

    Answer m_answer;
    Listener4 m_listener;
    std::thread m_thread;
};

}  // namespace hc
