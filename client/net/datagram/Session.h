// One conversation with a server over datagrams. It runs two reliable protocols side by side: RcpEx, which carries all
// that the game says, and a MessageEngine for whoever asks for it. The session thread drives it through its manager;
// Send and Destroy may be called from any thread.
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

// Whoever holds a session hears of it on the session thread, and no more once Destroy has returned.
class ISessionListener {
public:
    virtual ~ISessionListener() = default;
    // The server has answered.
    virtual void OnConnected(Session& session) = 0;
    virtual void OnDisconnected(Session& session) = 0;
    // That protocol has something for Session::Receive. What is not taken now is dropped.
    virtual void OnPacketReceived(Session& session, bool isRcp) = 0;
};

class Session {
public:
    static constexpr char s_PacketTypeKcp = 'K';  // also closes each datagram of the message engine
    static constexpr char s_PacketTypeRcp = 'R';
    static constexpr uint32_t kByRcp = 1;  // as a flag of Send; without it the message engine carries the bytes

    Session(std::shared_ptr<DgramSocket> socket, const Endpoint& remote, uint64_t convId, ISessionListener& listener);

    // Throws Error on a closed session.
    void Send(std::string_view bytes, uint32_t flag);
    // On the session thread. Of RcpEx a piece of the server's bytes, of the other a whole message; empty for none.
    std::string Receive(bool isRcp) { return std::exchange(isRcp ? m_rcpArrival : m_kcpArrival, {}); }
    // A datagram for the protocol of that type, from any thread.
    void HandlePacket(char type, std::string_view datagram);
    // Ends the session without a word. Not for its listener's own functions: it waits until the session thread has left.
    void Destroy();

    bool IsConnecting() const { return m_status == Status::CONNECTING; }
    bool IsEstablished() const { return m_status == Status::ESTABLISHED; }
    bool IsClosed() const { return m_status == Status::CLOSED; }

    uint64_t Conv() const { return m_convId; }
    const Endpoint& remote() const { return m_remote; }
    // Not from the listener's own functions either.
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

    std::mutex m_pass;  // held while the session thread is here
    MessageEngine mKcp;
    RcpEx mRcp;
    SwitchQueue<std::string> mKcpSwitchQueue, mRcpSwitchQueue;
    std::string m_kcpArrival, m_rcpArrival;
    bool mInit = false;  // the answer to the opening message has come
};

}  // namespace KcpLink
