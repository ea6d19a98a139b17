/*
 * Builds datagrams in one string that is reused. Start() writes the head after room for the
 * conversation id, Ack() and Push() append commands through Begin(), and End() hands over what is
 * left. Each flush needs this order: the callback may change the string, and Start() resets it.
 */
#include "client/net/datagram/ReliableFlusher.h"

#include <utility>

#include "base/LittleEndian.h"

using namespace KcpLink::ReliableDefines;
using hc::AppendLittleEndian;

namespace KcpLink {

ReliableFlusher::ReliableFlusher(const Sizes& sizes, std::function<void(std::string&)> finish)
    : m_sizes(sizes), m_finish(std::move(finish)) {}

void ReliableFlusher::Start(const DatagramHead& head) {
    m_head = head;
    m_datagram.assign(CONVERSATION_SIZE, '\0');
    AppendLittleEndian(m_datagram, head.ts);
    AppendLittleEndian(m_datagram, head.una);
    AppendLittleEndian(m_datagram, head.wnd);
}

void ReliableFlusher::Ack(uint32_t sn, uint32_t ts) {
    Begin(ACK, 9);
    AppendLittleEndian(m_datagram, sn);
    AppendLittleEndian(m_datagram, ts);
}

void ReliableFlusher::Push(uint32_t sn, std::string_view payload) {
    Begin(PUSH, 7 + payload.size());
    AppendLittleEndian(m_datagram, sn);
    AppendLittleEndian(m_datagram, static_cast<uint16_t>(payload.size()));
    m_datagram += payload;
}

void ReliableFlusher::End() {
    if (HasCommands()) m_finish(m_datagram);
}

bool ReliableFlusher::HasRoomForCopy(size_t payload) const {
    // Push() adds 7 bytes besides the payload; 6 with `<` amounts to the same. For IPv4 without
    // commands yet: 521 + 18 + 6 = 545, below 554.
    return payload + m_datagram.size() + 6 < m_sizes.stopIndex;
}

// Begins a command of `size` bytes. If the current datagram has no room for the command, passes the datagram to the
// callback, and begins a new one.
void ReliableFlusher::Begin(uint8_t command, size_t size) {
    // The IPv4 limit is 546 bytes, which a full packet reaches exactly: 18 + 7 + 521.
    // HasCommands() prevents sending a mere head.
    if (m_datagram.size() + size > m_sizes.mssSize + CONVERSATION_SIZE && HasCommands()) {
        m_finish(m_datagram);
        Start(m_head);
    }
    m_datagram.push_back(static_cast<char>(command));
}

bool ReliableFlusher::HasCommands() const {
    return m_datagram.size() > CONVERSATION_SIZE + HEAD_SIZE;
}

}  // namespace KcpLink
