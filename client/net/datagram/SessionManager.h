// Owns all sessions over datagrams. Sockets pass it what they receive; the first bytes of a datagram say which session
// it belongs to. The session thread, which Links starts, updates all sessions every few milliseconds.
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
    // Opens a conversation. If the low half of its id is 0, the server's first datagram fills it in. Throws Error if
    // another session has this id.
    std::shared_ptr<Session> CreateSession(std::shared_ptr<DgramSocket> socket, const Endpoint& remote, uint64_t convId,
                                           ISessionListener& listener);
    // Ends the session. Afterwards its listener isn't called any more.
    void Destroy(Session& session);
    // Returns false if another session has the same id.
    bool AddSession(const std::shared_ptr<Session>& session);
    // Returns false if this manager doesn't have the session.
    bool RemoveSession(Session& session);

    // Runs the action on the session thread, at the beginning of its next update.
    void Post(std::function<void()> action) { mEventQueue.Push(std::move(action)); }
    // Raised on the session thread. Subscribe on that thread, or before it starts.
    hc::Event<SessionManager&, Session&> EventSessionAdded, EventSessionRemoved;
    uint32_t LastFrameTime() const { return mLastFrameTime; }

    // Called by the sockets, on their threads. Returns false if the datagram belongs to no session.
    bool HandleSessionPacket(const Endpoint& remote, std::string_view datagram);
    // Called by the session thread.
    void Update(uint32_t tick);

    std::shared_ptr<Session> GetSession(uint64_t convId) const;

private:
    std::shared_ptr<Session> FindReceiver(uint64_t convId, const Endpoint& remote);

    mutable std::mutex m_lock;
    std::map<uint64_t, std::shared_ptr<Session>> mConcurrentSessions;
    std::vector<std::shared_ptr<Session>> mSessions;  // session thread only; changed through Post()
    SwitchQueue<std::function<void()>> mEventQueue;
    std::atomic<uint32_t> mLastFrameTime = 0;
};

}  // namespace KcpLink
