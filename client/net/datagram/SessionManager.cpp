/*
 * Keeps sessions in two collections: a map, under m_lock, finds them by id for any thread, and a
 * vector lists those that the session thread updates. Adding or removing a session changes the map
 * at once, but the vector through a posted action in a later Update(). Datagrams pass through
 * FindReceiver() into the session's queue.
 */
#include "client/net/datagram/SessionManager.h"

#include <utility>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/LittleEndian.h"
#include "client/net/datagram/Session.h"

namespace KcpLink {

std::shared_ptr<Session> SessionManager::CreateSession(std::shared_ptr<DgramSocket> socket, const Endpoint& remote,
                                                       uint64_t convId, ISessionListener& listener) {
    const auto session = std::make_shared<Session>(std::move(socket), remote, convId, listener);
    // Comes before AddSession(), while no other thread can reach the session, so this is its first
    // message.
    session->Send("connect", Session::kByRcp);
    if (!AddSession(session)) throw hc::Error(hc::Format("conversation {0} is taken", convId));
    return session;
}

void SessionManager::Destroy(Session& session) {
    session.Destroy();
    RemoveSession(session);
}

bool SessionManager::AddSession(const std::shared_ptr<Session>& session) {
    const std::lock_guard lock(m_lock);
    if (!mConcurrentSessions.emplace(session->Conv(), session).second) return false;
    // Posted under m_lock, so that actions queue up in the order of the map's changes. Otherwise a
    // removal could overtake its addition, and the session would stay in mSessions.
    Post([this, session] {
        mSessions.push_back(session);
        EventSessionAdded(*this, *session);
    });
    return true;
}

bool SessionManager::RemoveSession(Session& session) {
    const std::lock_guard lock(m_lock);
    const auto at = mConcurrentSessions.find(session.Conv());
    // Another session may have taken this id, so the pointer must match too.
    if (at == mConcurrentSessions.end() || at->second.get() != &session) return false;
    Post([this, removed = at->second] {
        std::erase(mSessions, removed);
        EventSessionRemoved(*this, *removed);
    });
    mConcurrentSessions.erase(at);
    return true;
}

std::shared_ptr<Session> SessionManager::GetSession(uint64_t convId) const {
    const std::lock_guard lock(m_lock);
    const auto at = mConcurrentSessions.find(convId);
    return at == mConcurrentSessions.end() ? nullptr : at->second;
}

bool SessionManager::HandleSessionPacket(const Endpoint& remote, std::string_view datagram) {
    if (datagram.size() < ReliableDefines::CONVERSATION_SIZE) return true;
    const std::shared_ptr<Session> session = FindReceiver(hc::ReadLittleEndian<uint64_t>(datagram), remote);
    if (session) session->HandlePacket(Session::s_PacketTypeRcp, datagram);
    return session != nullptr;
}

// Returns the session to which a datagram belongs, or nullptr. Ids are easy to guess. So a session accepts datagrams
// only from its own server, and a server can't move its session to the id of another session.
std::shared_ptr<Session> SessionManager::FindReceiver(uint64_t convId, const Endpoint& remote) {
    const std::lock_guard lock(m_lock);
    const auto Find = [&](uint64_t id) {
        const auto at = mConcurrentSessions.find(id);
        return at != mConcurrentSessions.end() && at->second->remote() == remote ? at : mConcurrentSessions.end();
    };
    auto at = Find(convId);
    if (at == mConcurrentSessions.end()) {
        // Clears the low half to find a session whose id is still incomplete: 0x500000007 becomes
        // 0x500000000.
        at = Find(convId >> 32 << 32);
        if (at == mConcurrentSessions.end() || mConcurrentSessions.contains(convId)) return nullptr;
        // Changes the key and the session's own id under one lock, since RemoveSession() searches
        // by Conv(). The insertion can't collide, as contains() has ruled out the new id.
        auto entry = mConcurrentSessions.extract(at);
        entry.key() = convId;
        entry.mapped()->set_Conv(convId);
        at = mConcurrentSessions.insert(std::move(entry)).position;
        hc::Debug::LogFormat("udp connected, conv:{0}", convId);
    }
    return at->second;
}

void SessionManager::Update(uint32_t tick) {
    mLastFrameTime = tick;
    for (const auto& action : mEventQueue.Switch()) action();
    for (const std::shared_ptr<Session>& session : mSessions) {
        // m_lock is free here, so a listener may call CreateSession(). Additions and removals wait
        // for the next Update(), so mSessions doesn't change during the loop.
        session->Update(tick);
        if (session->IsClosed()) RemoveSession(*session);
    }
}

}  // namespace KcpLink
