#include "client/net/datagram/SessionManager.h"

#include <utility>
#include <vector>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/LittleEndian.h"
#include "client/net/datagram/Session.h"

namespace KcpLink {

std::shared_ptr<Session> SessionManager::CreateSession(std::shared_ptr<DgramSocket> socket, const Endpoint& remote,
                                                       uint64_t convId, ISessionListener& listener) {
    const auto session = std::make_shared<Session>(std::move(socket), remote, convId, listener);
    session->Send("connect");
    const std::lock_guard lock(m_lock);
    if (!m_sessions.emplace(convId, session).second) {
        throw hc::Error(hc::Format("conversation {0} is taken", convId));
    }
    return session;
}

void SessionManager::Destroy(Session& session) {
    session.Destroy();
    const std::lock_guard lock(m_lock);
    const auto at = m_sessions.find(session.Conv());
    if (at != m_sessions.end() && at->second.get() == &session) m_sessions.erase(at);
}

std::shared_ptr<Session> SessionManager::GetSession(uint64_t convId) const {
    const std::lock_guard lock(m_lock);
    const auto at = m_sessions.find(convId);
    return at == m_sessions.end() ? nullptr : at->second;
}

void SessionManager::HandleSessionPacket(const Endpoint& remote, std::string_view datagram) {
    if (datagram.size() < ReliableDefines::CONVERSATION_SIZE) return;
    const auto convId = hc::ReadLittleEndian<uint64_t>(datagram);
    if (const std::shared_ptr<Session> session = FindReceiver(convId, remote)) {
        session->HandlePacket(datagram);
    } else {
        hc::Debug::LogErrorFormat("no session found:{0}", convId);
    }
}

// Ids are easy to guess, so only the server that a session talks to may answer in it.
std::shared_ptr<Session> SessionManager::FindReceiver(uint64_t convId, const Endpoint& remote) {
    const std::lock_guard lock(m_lock);
    const auto Find = [&](uint64_t id) {
        const auto at = m_sessions.find(id);
        return at != m_sessions.end() && at->second->remote() == remote ? at : m_sessions.end();
    };
    auto at = Find(convId);
    if (at == m_sessions.end()) {
        at = Find(convId >> 32 << 32);
        if (at == m_sessions.end()) return nullptr;
        auto entry = m_sessions.extract(at);
        entry.key() = convId;
        entry.mapped()->set_Conv(convId);
        at = m_sessions.insert(std::move(entry)).position;
        hc::Debug::LogFormat("udp connected, conv:{0}", convId);
    }
    return at->second;
}

void SessionManager::Update(uint32_t tick) {
    std::vector<std::shared_ptr<Session>> sessions;
    {
        const std::lock_guard lock(m_lock);
        std::erase_if(m_sessions, [](const auto& entry) { return entry.second->IsClosed(); });
        for (const auto& [id, session] : m_sessions) sessions.push_back(session);
    }
    for (const auto& session : sessions) session->Update(tick);
}

}  // namespace KcpLink
