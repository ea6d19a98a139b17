// All conversations over datagrams. Sockets bring what they receive, and the datagram's first bytes tell which session
// it belongs to; a thread of its own, the session thread, moves everything on every few milliseconds.
#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <string_view>

#include "client/net/datagram/Endpoint.h"

namespace KcpLink {

class DgramSocket;
class ISessionListener;
class Session;

class SessionManager {
public:
    // Opens a conversation. The id may leave its low half zero: then the server's first datagram fills it in. Throws
    // Error when another session has this id.
    std::shared_ptr<Session> CreateSession(std::shared_ptr<DgramSocket> socket, const Endpoint& remote, uint64_t convId,
                                           ISessionListener& listener);
    // Afterwards the session's listener is not called any more.
    void Destroy(Session& session);

    // For the sockets, from their threads.
    void HandleSessionPacket(const Endpoint& remote, std::string_view datagram);
    // For the session thread.
    void Update(uint32_t tick);

    std::shared_ptr<Session> GetSession(uint64_t convId) const;

private:
    std::shared_ptr<Session> FindReceiver(uint64_t convId, const Endpoint& remote);

    mutable std::mutex m_lock;
    std::map<uint64_t, std::shared_ptr<Session>> m_sessions;
};

}  // namespace KcpLink
