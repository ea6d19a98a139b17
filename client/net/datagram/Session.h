// One conversation with a server over datagrams. It has two reliable protocols: RcpEx, which carries all traffic of the
// game, and MessageEngine, for sends without the flag `kByRcp`. The session manager drives it on the session thread.
// Any thread may call Send() and Destroy().
#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <utility>

#include "client/net/datagram/MessageEngine.h"
#include "client/net/datagram/RcpEx.h"
#include "client/net/datagram/SwitchQueue.h"
#include "client/net/sockets/Endpoint.h"

namespace KcpLink {

class DgramSocket;
class Session;

// Receives a session's events. Called on the session thread, and never after Session::Destroy() has returned.
class ISessionListener {
public:
    virtual ~ISessionListener() = default;
    // Called when the server's first datagram has arrived.
    virtual void OnConnected(Session& session) = 0;
    virtual void OnDisconnected(Session& session) = 0;
    // Called when Session::Receive(isRcp) has data. The listener must fetch it during this call, or it is dropped.
    virtual void OnPacketReceived(Session& session, bool isRcp) = 0;
};

class Session {
public:
    static constexpr char s_PacketTypeKcp = 'K';  // also the last byte of each datagram that MessageEngine sends
    static constexpr char s_PacketTypeRcp = 'R';
    static constexpr uint32_t kByRcp = 1;  // flag of Send(): uses RcpEx. Without it, MessageEngine carries the bytes

    Session(std::shared_ptr<DgramSocket> socket, const Endpoint& remote, uint64_t convId, ISessionListener& listener);

    // Throws Error if the session is closed.
    void Send(std::string_view bytes, uint32_t flag);
    // Session thread only. Returns a piece of the server's bytes (RcpEx) or a whole message (MessageEngine), or an
    // empty string if there is nothing.
    std::string Receive(bool isRcp) { return std::exchange(isRcp ? m_rcpArrival : m_kcpArrival, {}); }
    // Passes a received datagram to the protocol of this type. Any thread may call this.
    void HandlePacket(char type, std::string_view datagram);
    // Ends the session without notifying the server or the listener. The listener's own functions must not call this,
    // since it waits until the session thread has left the session.
    void Destroy();

    bool IsConnecting() const { return m_status == Status::CONNECTING; }
    bool IsEstablished() const { return m_status == Status::ESTABLISHED; }
    bool IsClosed() const { return m_status == Status::CLOSED; }

    uint64_t Conv() const { return m_convId; }
    const Endpoint& remote() const { return m_remote; }
    // The listener's own functions must not call this, since it waits for the session thread.
    void set_Configure(const SessionConfigure& configure);

private:
    friend class SessionManager;
    enum class Status { CONNECTING, ESTABLISHED, CLOSED };

    void set_Conv(uint64_t convId);
    void Update(uint32_t tick);
    void NoteContact();
    void UpdateKcp(uint32_t tick);
    void UpdateRcp(uint32_t tick);

    const std::shared_ptr<DgramSocket> m_socket;
    const Endpoint m_remote;
    ISessionListener& m_listener;
    std::atomic<uint64_t> m_convId;
    std::atomic<Status> m_status = Status::CONNECTING;

    std::mutex m_pass;  // held while the session thread updates this session
    MessageEngine mKcp;
    RcpEx mRcp;
    SwitchQueue<std::string> mKcpSwitchQueue, mRcpSwitchQueue;
    std::string m_kcpArrival, m_rcpArrival;
    bool mInit = false;  // whether the answer to the opening message has arrived
};

}  // namespace KcpLink
