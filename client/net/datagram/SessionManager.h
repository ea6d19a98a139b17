// All conversations over datagrams. Sockets bring what they receive, and the datagram's first bytes tell which session
// it belongs to; a thread of its own, the session thread, moves everything on every few milliseconds.
#pragma once

#include <atomic>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string_view>
#include <vector>

#include "base/Event.h"
#include "client/net/datagram/SwitchQueue.h"
#include "client/net/sockets/Endpoint.h"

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
    // False when its id is taken, and when it isn't there.
    bool AddSession(const std::shared_ptr<Session>& session);
    bool RemoveSession(Session& session);

    // Runs on the session thread, at the beginning of its next pass.
    void Post(std::function<void()> action) { mEventQueue.Push(std::move(action)); }
    // On the session thread; listen from there, or before it starts.
    hc::Event<SessionManager&, Session&> EventSessionAdded, EventSessionRemoved;
    uint32_t LastFrameTime() const { return mLastFrameTime; }

    // For the sockets, from their threads. False when it is for no session.
    bool HandleSessionPacket(const Endpoint& remote, std::string_view datagram);
    // For the session thread.
    void Update(uint32_t tick);

    std::shared_ptr<Session> GetSession(uint64_t convId) const;

private:
    std::shared_ptr<Session> FindReceiver(uint64_t convId, const Endpoint& remote);

    mutable std::mutex m_lock;
    std::map<uint64_t, std::shared_ptr<Session>> mConcurrentSessions;
    std::vector<std::shared_ptr<Session>> mSessions;  // the session thread's own, which only posted actions change
    SwitchQueue<std::function<void()>> mEventQueue;
    std::atomic<uint32_t> mLastFrameTime = 0;
};

}  // namespace KcpLink
