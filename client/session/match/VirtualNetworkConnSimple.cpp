/*
 * Carries packs between the client and the in-process server through two vectors under one lock.
 * SendPack() and ServerSendPack() append, while Update() and ServerReceive() swap a whole vector
 * for an empty one, so the order is kept and nothing is taken twice.
 */
#include "client/session/match/VirtualNetworkConnSimple.h"

#include <utility>

namespace hc {

VirtualNetworkConnSimple::VirtualNetworkConnSimple(MsgHandler& handler)
    : NetworkConn(handler, "simple virtual", NetworkConnType::eVirtualServer) {}

void VirtualNetworkConnSimple::Connect(const std::string& ip, uint16_t port, uint64_t convId) {
    // Reports success at once; the address and convId aren't used.
    SetEventState(NetworkEvent::connected, "Virtual Connect");
}

void VirtualNetworkConnSimple::Update(float seconds) {
    {
        const std::lock_guard guard(m_lock);
        AddRecvPacks(std::exchange(m_sendMsgQ, {}));
    }
    // Runs after the lock is released. m_lock isn't recursive, so a SendPack() from inside this
    // call would otherwise deadlock.
    NetworkConn::Update(seconds);
}

bool VirtualNetworkConnSimple::SendPack(const PackPtr& pack) {
    const std::lock_guard guard(m_lock);
    m_serverMsgQ.push_back({pack->MessageID, pack->BodyBuffer.GetByteBuffer()});
    return true;
}

std::vector<ILoopbackLink::Message> VirtualNetworkConnSimple::ServerReceive() {
    const std::lock_guard guard(m_lock);
    return std::exchange(m_serverMsgQ, {});
}

void VirtualNetworkConnSimple::ServerSendPack(Message message) {
    // The size is read here, before the body is moved away below.
    auto pack = std::make_shared<PackTCP>(0, message.id, static_cast<uint32_t>(message.body.size()), 0);
    pack->BodyBuffer.Assign(std::move(message.body));
    const std::lock_guard guard(m_lock);
    m_sendMsgQ.push_back(std::move(pack));
}

size_t VirtualNetworkConnSimple::CountWaiting() {
    const std::lock_guard guard(m_lock);
    return m_sendMsgQ.size();
}

}  // namespace hc
