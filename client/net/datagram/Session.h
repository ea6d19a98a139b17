// One conversation with a server over datagrams. The session thread drives it through its manager; Send and Destroy
// may be called from any thread.
#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "client/net/datagram/Endpoint.h"
#include "client/net/datagram/RcpEx.h"
#include "client/net/datagram/SwitchQueue.h"

namespace KcpLink {

class DgramSocket;
class Session;

// Whoever holds a session hears of it on the session thread, and no more once Destroy has returned.
class ISessionListener {
public:
    virtual ~ISessionListener() = default;
    // The server has answered.
    virtual void OnConnected(Session& session) = 0;
    virtual void OnDisconnected(Session& session) = 0;
    // A piece of the server's bytes.
    virtual void OnReceived(std::string_view bytes) = 0;
};

class Session {
public:
    Session(std::shared_ptr<DgramSocket> socket, const Endpoint& remote, uint64_t convId, ISessionListener& listener);

    // Throws Error on a closed session.
    void Send(std::string_view bytes);
    // Ends the session without a word. Not for its listener's own functions: it waits until the session thread has left.
    void Destroy();

    bool IsConnecting() const { return m_status == Status::CONNECTING; }
    bool IsEstablished() const { return m_status == Status::ESTABLISHED; }
    bool IsClosed() const { return m_status == Status::CLOSED; }

    uint64_t Conv() const { return m_convId; }
    const Endpoint& remote() const { return m_remote; }

private:
    friend class SessionManager;
    enum class Status { CONNECTING, ESTABLISHED, CLOSED };

    void set_Conv(uint64_t convId);
    void HandlePacket(std::string_view datagram);
    void Update(uint32_t tick);
    void ProcessReceiveQueue();

    const std::shared_ptr<DgramSocket> m_socket;
    const Endpoint m_remote;
    ISessionListener& m_listener;
    std::atomic<uint64_t> m_convId;
    std::atomic<Status> m_status = Status::CONNECTING;

    std::mutex m_pass;          // held while the session thread is here
    bool m_isAnswered = false;  // the answer to the opening message has come
    RcpEx m_rcp;
    SwitchQueue<std::string> m_received;
};

}  // namespace KcpLink
